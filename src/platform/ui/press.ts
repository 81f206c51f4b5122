const HOLD = 600;
const SLIP = 10;

/**
 * Tells a tap from a hold on an element. Taps come from the browser's click, so the keyboard and screen readers tap
 * too; the click that ends a hold is no tap, unless `hold` answers that nobody cared for it: then it was just a slow
 * finger. Answers what ends the listening.
 */
export function onPress(
  element: HTMLElement,
  {
    tap,
    hold,
  }: { tap?: ((event: MouseEvent) => void) | undefined; hold?: ((event: PointerEvent) => unknown) | undefined },
): () => void {
  const listening = new AbortController();
  const { signal } = listening;
  let timer = 0;
  let held = false;
  const release = () => clearTimeout(timer);
  if (hold) {
    let start: PointerEvent;
    element.addEventListener(
      'pointerdown',
      (event) => {
        start = event;
        held = false;
        release();
        timer = window.setTimeout(() => {
          held = hold(event) !== false;
        }, HOLD);
      },
      { signal },
    );
    element.addEventListener(
      'pointermove',
      (event) => {
        if (start && Math.hypot(event.clientX - start.clientX, event.clientY - start.clientY) > SLIP) release();
      },
      { signal },
    );
    for (const end of ['pointerup', 'pointercancel', 'pointerleave'])
      element.addEventListener(end, release, { signal });
    // A hold by touch ends without a click, and the next one may be the keyboard's.
    const forget = () => {
      held = false;
    };
    element.addEventListener('pointerup', () => setTimeout(forget, 50), { signal });
    element.addEventListener('contextmenu', (event) => event.preventDefault(), { signal });
    signal.addEventListener('abort', release);
  }
  element.addEventListener(
    'click',
    (event) => {
      if (held) event.stopPropagation();
      else tap?.(event);
      held = false;
    },
    { signal },
  );
  return () => listening.abort();
}
