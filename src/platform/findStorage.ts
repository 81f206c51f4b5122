import { showNotice } from './notice';

const PAUSE = 300;
const INSECURE = {
  title: 'הכתובת אינה מאובטחת',
  text: 'בכתובת כזו הדפדפן אינו שומר נתונים. יש לפתוח את התוכנה בכתובת שמתחילה ב-https.',
};
const PRIVATE = {
  title: 'הדפדפן אינו מאפשר לשמור נתונים כאן',
  text: 'זה קורה בחלון פרטי (גלישה בסתר). יש לפתוח את התוכנה בחלון רגיל.',
};

async function findObstacle() {
  if (!isSecureContext) return INSECURE;
  const isOpen = await navigator.storage.getDirectory().then(
    () => true,
    () => false,
  );
  return isOpen ? undefined : PRIVATE;
}

/** Resolves once the browser keeps files for this page. Until then the page says what is in the way, and what to do. */
export async function findStorage(): Promise<void> {
  // Who has a browser without any has been told so already: see public/old.js.
  if (document.querySelector('#tooOld:not([hidden])')) await new Promise(() => {});
  let notice: HTMLElement | undefined;
  for (let tries = 1; ; tries++) {
    const obstacle = await findObstacle();
    if (!obstacle) break;
    // One refusal may be passing.
    if (tries === 2) notice = showNotice(obstacle.title, obstacle.text);
    await new Promise((resolve) => setTimeout(resolve, PAUSE));
  }
  notice?.remove();
}
