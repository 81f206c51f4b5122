/*
 * Checks how runs of taps on an hour label turn into chosen times, with fake timers in place of
 * real waiting.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { userInterfaceManager } from '../managers/UserInterfaceManager';
import { create } from '../platform/ui/Component';
import { Hour } from './Hour';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
});

test('one tap asks for a time near it, each further one adds five minutes', async () => {
  const tapped = vi.fn();
  const hour = create(Hour, { hour: 480, onTap: tapped });
  const tap = () => hour.querySelector('button')!.click();
  expect(hour.textContent).toBe('8:00');
  tap();
  tap();
  tap();
  // The first tap only opens the run; the other two add five minutes each: 480, 485, 490.
  expect(hour.textContent).toBe('8:10');
  await vi.advanceTimersByTimeAsync(800);
  expect(tapped).toHaveBeenLastCalledWith(490);
  expect(hour.textContent).toBe('8:00');

  const ask = vi.spyOn(userInterfaceManager, 'promptUserForDateTime');
  // The first prompt is answered with 8:25, which is 8 * 60 + 25 = 505 minutes, the second with no
  // time at all.
  ask.mockResolvedValueOnce(new Date('2026-03-01 08:25')).mockResolvedValueOnce(undefined);
  tap();
  await vi.advanceTimersByTimeAsync(800);
  expect(ask.mock.lastCall?.[0].selectedDateTime?.getHours()).toBe(8);
  expect(tapped).toHaveBeenLastCalledWith(505);
  tap();
  await vi.advanceTimersByTimeAsync(800);
  // Still the calls with 490 and 505: an unanswered prompt emits nothing.
  expect(tapped).toHaveBeenCalledTimes(2);
  hour.destroy();
});
