/*
 * Checks how buttons and list rows tell a tap from a hold, with pointer events sent by hand and
 * real time passing between them. A hold is due after 600 ms, so the waits of 650 ms lie just
 * beyond it.
 */
import { expect, onTestFinished, test, vi } from 'vitest';
import { Button } from './Button';
import { create } from './Component';
import { List } from './lists/List';

/**
 * Plays a slow finger. Events sent by script bring no click after them, so the click that a
 * browser would add is made here.
 */
const slowly = async (element: HTMLElement) => {
  const held = { bubbles: true, isPrimary: true };
  element.dispatchEvent(new PointerEvent('pointerdown', held));
  await new Promise((resolve) => setTimeout(resolve, 650));
  element.dispatchEvent(new PointerEvent('pointerup', held));
  element.click();
};

test('a long press holds what can be held, and taps all else', async () => {
  const [tap, hold] = [vi.fn(), vi.fn()];
  const button = create(Button, { text: 'שמור', onTap: () => tap('button') });
  const clear = create(Button, { text: 'נקה', onTap: () => tap('clear'), onHold: () => hold('clear') });
  const list = create(List<string>, { records: ['נועה'], onItemtap: (name: string) => tap(name) });
  document.body.append(button, clear, list);
  onTestFinished(() => {
    for (const shown of [button, clear, list]) shown.destroy();
  });
  const pressed = [button, clear].map((one) => one.querySelector('button')!);
  // One after another, because the click that ends a hold is caught on the whole window and could
  // otherwise be that of another element.
  for (const element of [...pressed, list.rowElements[0]!]) await slowly(element);
  // Without a listener for the hold, the slow press still counts as a tap; with one, its click is
  // swallowed.
  expect(tap.mock.calls).toEqual([['button'], ['נועה']]);
  expect(hold.mock.calls).toEqual([['clear']]);
});

test('the click that ends a hold does nothing, also where the hold has closed its screen', async () => {
  const tap = vi.fn();
  const below = create(Button, { text: 'מחק', onTap: () => tap() });
  const held = create(Button, { text: 'יומן', onTap: () => tap(), onHold: () => held.destroy() });
  document.body.append(held, below);
  onTestFinished(() => below.destroy());
  const pointer = { bubbles: true, isPrimary: true };
  held.querySelector('button')!.dispatchEvent(new PointerEvent('pointerdown', pointer));
  // The hold comes by its timer while the finger is still down, and destroys the button under it.
  await vi.waitFor(() => expect(held.isDestroyed).toBe(true));
  const next = below.querySelector('button')!;
  next.dispatchEvent(new PointerEvent('pointerup', pointer));
  next.click();
  expect(tap).not.toHaveBeenCalled();
  // Swallowing ended with the first click, so this one must get through.
  next.click();
  expect(tap).toHaveBeenCalledOnce();
});

test('a finger that lay long enough has held, also where the page was busy meanwhile', async () => {
  const hold = vi.fn();
  const clear = create(Button, { text: 'נקה', onHold: () => hold() });
  document.body.append(clear);
  onTestFinished(() => clear.destroy());
  const button = clear.querySelector('button')!;
  const pointer = { bubbles: true, isPrimary: true };
  button.dispatchEvent(new PointerEvent('pointerdown', pointer));
  // Blocks the thread on purpose, so the timer of the hold can't run. The lifted finger is then
  // heard first, and the hold must be recognised from the time stamps of the two events.
  for (const start = performance.now(); performance.now() - start < 650; );
  button.dispatchEvent(new PointerEvent('pointerup', pointer));
  expect(hold).toHaveBeenCalledOnce();
});
