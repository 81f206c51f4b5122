/*
 * Drives one queue through four notifications added at once, each ended differently: by its timer,
 * an answer button, its `manualDismiss` function and the close button. A fifth then finds the
 * queue empty.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { type Notification, NotificationQueue } from './NotificationQueue';
import { press, seen } from './testing';

beforeEach(() => void vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] }));
afterEach(() => void vi.useRealTimers());

const shown = () => seen('.notification p')?.textContent;
const notification = (text: string, more: Partial<Notification> = {}): Notification => ({
  text,
  notificationType: 'warning',
  duration: 0,
  dismissable: false,
  ...more,
});

test('notifications follow one another as each ends in its own way', () => {
  const queue = new NotificationQueue();
  const callback = vi.fn();
  const manualDismiss = vi.fn<NonNullable<Notification['manualDismiss']>>();
  queue.add(notification('א', { duration: 3000 }));
  queue.add(notification('ב', { buttons: ['yes', 'no'], duration: 3000, callback }));
  queue.add(notification('ג', { manualDismiss }));
  queue.add(notification('ד'));
  expect(shown()).toBe('א');
  vi.advanceTimersByTime(3000);
  expect(shown()).toBe('ב');
  press('לא');
  expect(callback.mock.calls).toEqual([['no']]);
  // The press cleared ב's timer, so the time it had left must not end ג.
  vi.advanceTimersByTime(3000);
  expect(shown()).toBe('ג');
  const [dismiss] = manualDismiss.mock.lastCall!;
  dismiss();
  // By now ד is first, so this second call must do nothing; otherwise it would take ד off unread.
  dismiss();
  expect(shown()).toBe('ד');
  // Nothing else could end ד, so it gets a close button although `dismissable` is false.
  press('סגור');
  expect(shown()).toBeUndefined();
  queue.add(notification('ה', { duration: 1 }));
  expect(shown()).toBe('ה');
  vi.advanceTimersByTime(1);
  expect(shown()).toBeUndefined();
});
