import type { Overlay } from './Overlay';

/**
 * Shows a panel or a sheet and waits for its answer: what `answer` is called with, which closes it. Undefined where it
 * was closed without.
 */
export function askInPanel<T>(
  make: (answer: (value?: T) => void) => Overlay,
  beside?: Element,
): Promise<T | undefined> {
  return new Promise((resolve) => {
    let answered: T | undefined;
    const panel = make((value) => {
      answered = value;
      void panel.hide();
    });
    panel.on('hide', () => resolve(answered));
    panel.show(beside);
  });
}
