/*
 * Puts spies over the window's timer functions that still call the real ones, and notes timers in
 * one shared set. A single timer leaves it when it fires, any timer when it is cancelled. The
 * spies go when the test ends.
 */
import { onTestFinished, vi } from 'vitest';

/** Answers how many of the timers set from now on are neither over nor cancelled. */
export function watchTimers(): () => number {
  const pending = new Set<unknown>();
  // Taken before the spies are in place, or each spy would call itself without end.
  const { setTimeout: wait, setInterval: repeat } = window;
  const waiting = vi.spyOn(window, 'setTimeout').mockImplementation(((work: () => void, ...rest: number[]) => {
    const timer = wait(
      () => {
        // Leaves first, so work that throws or asks for the count doesn't find its own timer
        // pending.
        pending.delete(timer);
        work();
      },
      ...rest,
    );
    pending.add(timer);
    return timer;
  }) as never);
  const repeating = vi.spyOn(window, 'setInterval').mockImplementation(((work: () => void, ...rest: number[]) => {
    const timer = repeat(work, ...rest);
    // A repeating timer is never over by itself: only cancelling takes it out.
    pending.add(timer);
    return timer;
  }) as never);
  const cancelled = (['clearTimeout', 'clearInterval'] as const).map((name) => {
    const clear = window[name].bind(window);
    return vi.spyOn(window, name).mockImplementation((timer) => {
      pending.delete(timer);
      clear(timer);
    });
  });
  onTestFinished(() => {
    for (const spy of [waiting, repeating, ...cancelled]) spy.mockRestore();
  });
  return () => pending.size;
}
