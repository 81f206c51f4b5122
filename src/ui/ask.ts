import { eventCentral } from '../core/events/EventCentral';
import type { BusEvent, EventClass } from '../core/events/event';

/** How a screen has ended: with an event, if it has one to tell, or undefined when the user left it. */
export type Completion = { event: BusEvent | undefined } | undefined;

const completions = new WeakMap<BusEvent, Promise<Completion>>();

/** The router says here what comes of a request. */
export function answer(request: BusEvent, completion: Promise<Completion>): void {
  completions.set(request, completion);
}

/**
 * Requests a screen and waits until that very screen has closed. Answers the event it completed with if it is one of
 * those expected, or any where none are named, else undefined.
 */
export async function ask<F extends object>(
  sender: unknown,
  request: BusEvent,
  ...expected: EventClass<F>[]
): Promise<(BusEvent & F) | undefined> {
  eventCentral.fire(sender, request);
  const event = (await completions.get(request))?.event;
  return !expected.length || expected.some(({ ID }) => ID === event?.eventId) ? (event as BusEvent & F) : undefined;
}
