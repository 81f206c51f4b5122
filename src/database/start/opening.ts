import { dataEvents } from '../../core/events/dataEvents';
import { eventCentral } from '../../core/events/EventCentral';
import type { EventClass } from '../../core/events/event';
import { Connection, SqlError } from '../../platform/sqlite/Connection';
import { upgradeDatabase } from '../../schema/DatabaseSchema';
import { renewTriggers } from '../../schema/triggers';
import type { Database } from '../Database';
import { DatabaseFrame } from '../DatabaseFrame';

const POLL_EVERY = 5000;
/** The form that the schema's triggers write, such as {'vehicleId': 12}. */
const NOTICE = /^\{\s*'(vehicleId|studentId)'\s*:\s*(\d+)\s*\}$/;

const notices = {
  StudentChangedActiveState: dataEvents.StudentChangedActiveState,
  VehicleChangedActiveState: dataEvents.VehicleChangedActiveState,
  VehicleCreated: dataEvents.VehicleCreated,
  VehicleDeleted: dataEvents.VehicleDeleted,
};

let isNew = false;
let isFull = false;
let isPolling = false;

/** Goes on as long as the application runs, also while the database is closed for a moment. */
async function pollNotices(database: Database): Promise<never> {
  isPolling = true;
  for (;;) {
    await new Promise((resolve) => setTimeout(resolve, POLL_EVERY));
    if (!database.isOpen) continue;
    await database
      .deliverNotices()
      .catch((error) => console.error('Reading the notices of the triggers failed', error));
  }
}

/** Opening and closing the one database, and what it has to say between the two. */
export const opening = {
  /** `onHeld` is called when something else holds the files for longer. */
  async openConnection(this: Database, onHeld?: () => void): Promise<void> {
    if (this.isOpen) return;
    const opened = await Connection.open(DatabaseFrame.DB_NAME, { onHeld });
    ({ isNew, isFull } = opened);
    this.connect(opened.connection);
  },

  /** True until a first start has gone through: an interrupted one leaves nothing behind. */
  async isFirstRun(this: Database): Promise<boolean> {
    await this.openConnection();
    return isNew;
  },

  /** True where the device had no room left at the start: what is stored can be read. */
  isDeviceFull(): boolean {
    return isFull;
  },

  /** Brings the database to the current version and announces it; `progress` hears what to show meanwhile. */
  async initDatabase(this: Database, progress?: (message: string) => void): Promise<void> {
    await this.openConnection();
    await upgradeDatabase(this.connection, progress ? { progress } : {});
    await renewTriggers(this.connection).catch((error) => {
      // Without room for new ones, the school can still be read.
      if (!(error instanceof SqlError && error.failure === 'full')) throw error;
    });
    if (isNew) {
      await this.connection.keep();
      isNew = false;
    }
    if (!isPolling) void pollNotices(this);
    eventCentral.fire(this, new dataEvents.DatabaseReady());
  },

  async closeConnection(this: Database): Promise<void> {
    await this.connection.close();
    this.connect(undefined);
  },

  /** Announces what triggers have noted since the last time, each note once. */
  async deliverNotices(this: Database): Promise<void> {
    const { rows } = await this.query('SELECT rowid, eventName, jsonParams FROM _triggerEvents ORDER BY rowid');
    for (const [id, name, parameters] of rows) {
      const event: EventClass | undefined = notices[name as keyof typeof notices];
      const [, field, value] = NOTICE.exec(String(parameters)) ?? [];
      if (event && field) {
        try {
          eventCentral.fire(this, new event({ [field]: Number(value) }));
        } catch (error) {
          console.error(`A listener of ${name} failed`, error);
        }
      } else {
        console.error('An unknown notice of the database was dropped', name, parameters);
      }
      await this.query('DELETE FROM _triggerEvents WHERE rowid = ?', [id!]);
    }
  },
};
