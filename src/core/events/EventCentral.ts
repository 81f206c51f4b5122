import { type BusEvent, type EventClass, eventClass } from './event';

export type Listener<F extends object = object> = (sender: unknown, event: BusEvent & F, tag: unknown) => void;

interface Registration {
  callback: Listener;
  scope: object | undefined;
  tag: unknown;
}

/** The bus: calls back, in order, everyone who listens to an event's identifier. */
export class EventCentral {
  readonly #listeners = new Map<string, Registration[]>();

  /** Answers a function that ends the listening. */
  listen<F extends object>(event: EventClass<F>, callback: Listener<F>, scope?: object, tag?: unknown): () => void {
    if (this.hasListener(event, callback, scope)) {
      console.error('listening twice to the same event with the same callback and scope');
      throw new Error(`Listening twice to ${event.fullName}`);
    }
    const registrations = this.#listeners.get(event.ID) ?? [];
    this.#listeners.set(event.ID, registrations);
    registrations.push({ callback: callback as Listener, scope, tag });
    return () => {
      if (this.hasListener(event, callback, scope)) this.unlisten(event, callback, scope);
    };
  }

  unlisten<F extends object>(event: EventClass<F>, callback: Listener<F>, scope?: object): void {
    const registrations = this.#listeners.get(event.ID);
    if (!registrations) return;
    const index = registrations.findIndex((known) => known.callback === callback && known.scope === scope);
    if (index < 0) {
      console.error('trying to unlisten to an event that isnt listened to');
      throw new Error(`Not listening to ${event.fullName}`);
    }
    registrations.splice(index, 1);
  }

  hasListener<F extends object>(event: EventClass<F>, callback: Listener<F>, scope?: object): boolean {
    const registrations = this.#listeners.get(event.ID) ?? [];
    return registrations.some((known) => known.callback === callback && known.scope === scope);
  }

  /** Calls everyone who listens now; who joins or leaves meanwhile counts from the next event on. */
  fire(sender: unknown, event: BusEvent): void {
    for (const { callback, scope, tag } of [...(this.#listeners.get(event.eventId) ?? [])]) {
      callback.call(scope, sender, event, tag);
    }
  }

  fireByName(sender: unknown, fullName: string, fields?: object): void {
    this.fire(sender, new (eventClass(fullName))(fields));
  }

  /** How many listeners there are: screens that close must leave none behind. */
  get size(): number {
    return [...this.#listeners.values()].reduce((sum, { length }) => sum + length, 0);
  }
}

export const eventCentral = new EventCentral();
