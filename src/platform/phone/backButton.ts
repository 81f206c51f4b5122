/** Answers whether it has used the press up. */
export type BackHandler = () => boolean;

const handlers: BackHandler[] = [];
const GUARD = 'tamrix-guard';

/**
 * Calls the handlers, the latest first, when the device's back button is pressed; when none uses the press up, the
 * page is left. A page hears of the button only through its history, so one entry of it always stands guard.
 */
export function onBackButton(handler: BackHandler): () => void {
  if (!handlers.length) {
    if (history.state !== GUARD) history.pushState(GUARD, '');
    window.addEventListener('popstate', pressed);
  }
  handlers.push(handler);
  return () => {
    const index = handlers.indexOf(handler);
    if (index >= 0) handlers.splice(index, 1);
    if (!handlers.length) window.removeEventListener('popstate', pressed);
  };
}

function pressed(): void {
  if ([...handlers].reverse().some((handler) => handler())) history.pushState(GUARD, '');
  else history.back();
}
