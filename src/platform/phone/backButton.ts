/** So many presses in a row are heard. */
const STORE = 20;

const position = (): number => (typeof history.state === 'number' ? history.state : 0);

/**
 * A page hears of the back button only through its history, and browsers pass over entries that were added without a
 * touch. So each touch fills up a store of them, and a press only uses one.
 */
function fillUp(): void {
  for (let next = position() + 1; next <= STORE; next++) history.pushState(next, '');
}

/** Calls the handler whenever the device's back button is pressed. */
export function onBackButton(handler: () => void): () => void {
  window.addEventListener('popstate', handler);
  window.addEventListener('click', fillUp, { capture: true });
  return () => {
    window.removeEventListener('popstate', handler);
    window.removeEventListener('click', fillUp, { capture: true });
  };
}
