const HOLD = 600;
const SLIP = 10;

/**
 * Swallows the click that ends a hold, wherever it lands: the hold may have closed its screen, and the finger then
 * lifts from another.
 */
function swallowClick(): void {
  const swallowing = new AbortController();
  const { signal } = swallowing;
  const end = () => swallowing.abort();
  const options = { capture: true, signal };
  const swallow = (event: Event) => {
    event.stopImmediatePropagation();
    event.preventDefault();
    end();
  };
  addEventListener('click', swallow, options);
  // A hold by touch ends without a click, and the next one may be the keyboard's.
  for (const lifted of ['pointerup', 'pointercancel']) addEventListener(lifted, () => setTimeout(end, 50), { signal });
  addEventListener('pointerdown', end, options);
}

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
  if (tap) element.addEventListener('click', tap, { signal });
  if (hold) {
    let timer = 0;
    let start: PointerEvent;
    let startTime = 0;
    const release = () => {
      clearTimeout(timer);
      timer = 0;
    };
    const held = () => {
      release();
      if (hold(start) !== false) swallowClick();
    };
    element.addEventListener(
      'pointerdown',
      (event) => {
        start = event;
        startTime = event.timeStamp;
        release();
        timer = window.setTimeout(held, HOLD);
      },
      { signal },
    );
    element.addEventListener(
      'pointerup',
      ({ timeStamp }) => {
        // A page that was busy hears of the lifted finger before it hears of its timer.
        if (timer && timeStamp - startTime >= HOLD) held();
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
    element.addEventListener('contextmenu', (event) => event.preventDefault(), { signal });
    signal.addEventListener('abort', release);
  }
  return () => listening.abort();
}
