/** Within so many milliseconds a second tap belongs to the first. */
export const DOUBLE_TAP = 450;

/** How far apart the two may land, in pixels. */
const NEAR = 30;

/** What a tap is on: a dialog, a menu, or the view on top, whose buttons the bar has too. */
const surfaceOf = (target: Element) =>
  target.closest('dialog, nav, .view') ?? document.querySelector('.view:not([hidden], [inert])');

interface Tap {
  time: number;
  x: number;
  y: number;
  target: Element;
  surface: Element | null;
}
let first: Tap | undefined;

/**
 * The second of two quick taps isn't for what the first has brought under the finger: it would confirm unread. Only a
 * button of the class "repeats" is meant again, on whatever it has led to.
 */
function swallowSecondTap(event: PointerEvent): void {
  // A mouse and the keyboard don't press twice by mistake.
  if (event.pointerType !== 'touch') return;
  const { timeStamp: time, clientX: x, clientY: y } = event;
  const target = event.target as Element;
  const tap = { time, x, y, target, surface: surfaceOf(target) };
  const isSecond = first && time - first.time < DOUBLE_TAP && Math.hypot(x - first.x, y - first.y) < NEAR;
  if (!isSecond || tap.surface === first?.surface || target.closest('.repeats')?.contains(first!.target)) {
    first = tap;
    return;
  }
  event.stopImmediatePropagation();
  event.preventDefault();
}

addEventListener('click', (event) => swallowSecondTap(event as PointerEvent), { capture: true });
