/*
 * Swipes a real `Carousel` with made-up pointer events and logs in `told` what it fires:
 * `old→shown` for a turn, `end n` for a finished slide. Both tests begin at 5 among the pages 6,
 * 5, 4. The listener swaps the far page in mid-turn, so the page in view has to keep its place.
 */
import { afterEach, beforeEach, expect, test } from 'vitest';
import { Carousel } from './Carousel';
import { create } from './Component';

let carousel: Carousel;
let told: string[];
const page = (name: string) => Object.assign(document.createElement('div'), { textContent: name });
const seen = () => document.elementFromPoint(150, 50)?.textContent;

beforeEach(() => {
  told = [];
  carousel = create(Carousel, {
    style: 'position: fixed; inset: 0 auto auto 0; inline-size: 300px; block-size: 100px',
    onActiveitemchange: (_, shown, old) => {
      told.push(`${old.textContent}→${shown.textContent}`);
      // As a calendar does: the far page goes, a new one comes, and the one that is seen stays.
      const later = shown === carousel.pages[0];
      // After 5→6, page 6 is the first, so 4 goes and 7 comes in front: 7, 6, 5.
      carousel.removePage(carousel.pages.at(later ? -1 : 0)!);
      carousel.insertPage(page(String(Number(shown.textContent) + (later ? 1 : -1))), later ? 'first' : 'last');
    },
    onCarouselAnimationEnded: (turn) => told.push(`end ${turn}`),
  });
  const pages = ['6', '5', '4'].map(page);
  carousel.setPages(pages, pages[1]);
  document.body.append(carousel);
});
afterEach(() => carousel.destroy());

async function swipe(x: number, y = 0): Promise<void> {
  const send = (type: string, clientX: number, clientY: number) =>
    carousel.dispatchEvent(
      new PointerEvent(type, { clientX, clientY, pointerId: 1, isPrimary: true, bubbles: true, pointerType: 'touch' }),
    );
  // The real method throws for a pointer id that no actual pointer has.
  carousel.setPointerCapture = () => {};
  send('pointerdown', 150, 50);
  for (const part of [0.3, 0.6, 1]) {
    await new Promise((resolve) => setTimeout(resolve, 40));
    send('pointermove', 150 + x * part, 50 + y * part);
  }
  send('pointerup', 150 + x, 50 + y);
  // Outlasts the 250 ms slide, whose timer fires the events.
  await new Promise((resolve) => setTimeout(resolve, 350));
}

test('tells of the user turning a page, and stays on it while pages come and go', async () => {
  expect(seen()).toBe('5');
  await swipe(140);
  expect(told).toEqual(['5→6', 'end 1']);
  expect(seen()).toBe('6');
  await swipe(-140);
  expect(told.slice(2)).toEqual(['6→5', 'end -1']);
  expect(carousel.pages.map(({ textContent }) => textContent)).toEqual(['6', '5', '4']);
});

test('slides back from a short swipe, and leaves scrolling alone', async () => {
  // 25 pixels are short of 90, the 30% of the width that turns a page, and about 0.25 pixels per
  // ms is below 0.4.
  await swipe(25);
  expect(told).toEqual(['end 0']);
  // The first move is 18 across and 60 down, so the carousel drops the pointer before any slide.
  await swipe(60, 200);
  expect(told).toHaveLength(1);
  carousel.activate(carousel.pages[0]!);
  expect(told).toHaveLength(1);
  expect(seen()).toBe('6');
});
