/*
 * Checks, with a service whose `prepare` throws, that readiness is announced even so and the error
 * still reaches the caller.
 */
import { expect, test } from 'vitest';
import { eventCentral } from '../core/events/EventCentral';
import { managerEvents } from '../core/events/managerEvents';
import { Manager } from './Manager';

class Failing extends Manager {
  protected override async prepare(): Promise<void> {
    throw new Error('no data');
  }
}

test('a service that fails to start reports ready all the same, once, and its caller learns why', async () => {
  const failing = new Failing();
  const senders: unknown[] = [];
  const unlisten = eventCentral.listen(managerEvents.ManagerReady, (sender) => senders.push(sender));
  await expect(failing.init()).rejects.toThrow('no data');
  // It fails again, but `isReady` is already set, so no second event is fired.
  await failing.init().catch(() => {});
  unlisten();
  expect(senders).toEqual([failing]);
  expect(failing.isReady).toBe(true);
});
