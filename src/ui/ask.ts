import { eventCentral } from '../core/events/EventCentral';
import type { BusEvent, EventClass } from '../core/events/event';

/** How a screen has ended: its work was done, and there may be an event that tells of it. Undefined: the user left it. */
export type Completion = { event: BusEvent | undefined } | undefined;

const completions = new WeakMap<BusEvent, Promise<Completion>>();

/** The router says here what comes of a request. */
export function answer(request: BusEvent, completion: Promise<Completion>): void {
  completions.set(request, completion);
}

/**
 * Requests a screen and waits until that very screen has closed. Answers whether its work was done; where events are
 * expected, the one that it completed with.
 */
export async function ask(sender: unknown, request: BusEvent): Promise<boolean>;
export async function ask<F extends object>(
  sender: unknown,
  request: BusEvent,
  ...expected: EventClass<F>[]
): Promise<(BusEvent & F) | undefined>;
export async function ask(sender: unknown, request: BusEvent, ...expected: EventClass[]): Promise<unknown> {
  eventCentral.fire(sender, request);
  const completion = await completions.get(request);
  if (!expected.length) return completion !== undefined;
  return expected.some(({ ID }) => ID === completion?.event?.eventId) ? completion?.event : undefined;
}
