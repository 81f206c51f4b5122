/** Within so many milliseconds a second tap belongs to the first. */
export const DOUBLE_TAP = 350;

/** How far apart the two may land, in pixels. */
const NEAR = 30;

interface Tap {
  time: number;
  x: number;
  y: number;
  /** A dialog, a menu, or the view on top, whose buttons the bar has too. */
  surface: Element | null;
  /** The button or the like that it is on; the surface between them. */
  control: Element | null;
}
let first: Tap | undefined;

function readTap({ timeStamp: time, clientX: x, clientY: y, target }: PointerEvent): Tap {
  const place = target as Element;
  // Views can hold other views, which are never the one on top.
  const top = '.navigation-stack > .view:not([hidden], [inert])';
  const surface = place.closest('dialog, nav, .view') ?? document.querySelector(top);
  const control = place.closest('button, a, [data-row]') ?? place.closest('.field') ?? surface;
  return { time, x, y, surface, control };
}

/**
 * Quick taps in one place are all for what the first of them was on, not for what that has brought under the finger: they
 * would answer unread. Only a button of the class "repeats" is meant again, on whatever it has led to, and where its tap
 * has put a new one of the kind in its place. One of the class "once" is never meant twice.
 */
function swallowSecondTap(event: PointerEvent): void {
  // A mouse and the keyboard don't press twice by mistake.
  if (event.pointerType !== 'touch') return;
  const tap = readTap(event);
  const isSecond = first && tap.time - first.time < DOUBLE_TAP && Math.hypot(tap.x - first.x, tap.y - first.y) < NEAR;
  const isSame = tap.control === first?.control && tap.surface === first?.surface && !tap.control?.closest('.once');
  const isRepeated = [first, tap].every((one) => one?.control?.closest('.repeats'));
  if (!isSecond || isSame || isRepeated) {
    first = tap;
    return;
  }
  first!.time = tap.time;
  event.stopImmediatePropagation();
  event.preventDefault();
}

addEventListener('click', (event) => swallowSecondTap(event as PointerEvent), { capture: true });
