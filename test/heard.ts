import { onTestFinished } from 'vitest';
import { eventCentral } from '../src/core/events/EventCentral';
import type { BusEvent, EventClass } from '../src/core/events/event';

export interface Heard {
  /** The event's own name, such as "LessonCreated". */
  name: string;
  event: BusEvent & Record<string, unknown>;
}

/** Everything of these kinds that is announced until the test has ended, in order. */
export function hear(...events: Pick<EventClass, 'fullName'>[]): Heard[] {
  const heard: Heard[] = [];
  for (const kind of events) {
    const name = kind.fullName.split('.').at(-1)!;
    const unlisten = eventCentral.listen(kind as EventClass, (_, event) => heard.push({ name, event } as Heard));
    onTestFinished(unlisten);
  }
  return heard;
}
