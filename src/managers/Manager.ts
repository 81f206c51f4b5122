import { eventCentral } from '../core/events/EventCentral';
import type { EventClass } from '../core/events/event';
import { managerEvents } from '../core/events/managerEvents';
import { logger } from '../core/Log';
import { database } from '../database/Database';
import type { SaveOptions } from '../model/services';

type ManagerEvents = typeof managerEvents;
/** What a sender says: all that the event promises. */
type Given<K extends keyof ManagerEvents> = ConstructorParameters<ManagerEvents[K]>;

/** For saves that join the transaction of a `db`. */
export type Joining = Pick<SaveOptions, 'db'>;

/** The base of the services. */
export abstract class Manager {
  protected readonly db = database;
  protected readonly eventCentral = eventCentral;
  protected readonly logger = logger;
  #isReady = false;

  get isReady(): boolean {
    return this.#isReady;
  }

  /**
   * Called once by the start-up, which goes on to the next service when this one reports ready. It does so in any
   * case; what went wrong reaches the caller.
   */
  async init(): Promise<void> {
    try {
      await this.prepare();
    } finally {
      this.fireManagerReadyEvent();
    }
  }

  /** Loads what the service keeps. */
  protected async prepare(): Promise<void> {}

  protected fireManagerReadyEvent(): void {
    if (this.#isReady) return;
    this.#isReady = true;
    this.fireManagerEvent('ManagerReady');
  }

  /** Announces something before the caller has its result. */
  protected fireManagerEvent<K extends keyof ManagerEvents>(name: K, ...fields: Given<K>): void {
    const Announced: EventClass = managerEvents[name];
    this.eventCentral.fire(this, new Announced(...fields));
  }

  /** Announces something once the caller has its result: the caller's next lines run first. */
  protected postManagerEvent<K extends keyof ManagerEvents>(name: K, ...fields: Given<K>): void {
    setTimeout(() => this.fireManagerEvent(name, ...fields));
  }
}
