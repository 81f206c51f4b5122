import type { AssociatedConfig, LoadConfig } from '../data/loadConfig';
import type { ModelClass } from '../data/Model';
import type { Database } from '../database/Database';
import { Entry } from '../model/Entry';
import type { CalendarItem } from '../model/kinds/CalendarItem';
import { StudentEntry } from '../model/StudentEntry';
import { toSeconds } from '../platform/DateUtils';
import { changeEntries } from './changeEntries';
import { EntryManager } from './EntryManager';

type WithStudentEntry = { studentEntryId: number; studentEntry?: StudentEntry };
type StudentItemClass = ModelClass<CalendarItem & WithStudentEntry>;

/** What a new reservation is made of; the item that owns it is saved with it. */
export function reserve(
  start: Date,
  minutes: number,
  data: ConstructorParameters<typeof StudentEntry>[0] = {},
  comment = '',
): StudentEntry {
  const studentEntry = new StudentEntry({ price: 0, ...data });
  const finish = new Date(start.getTime() + minutes * 60_000);
  studentEntry.entry = new Entry({
    start: toSeconds(start),
    finish: toSeconds(finish),
    status: Entry.STATUS_RESERVATION,
    comment,
  });
  return studentEntry;
}

/** For items of reservations that began between two moments, with the student whom their announcement names. */
export const reservedBetween = (from: Date, to: Date): AssociatedConfig<typeof StudentEntry> => ({
  associations: {
    entry: {
      fields: { conditions: { status: { equals: Entry.STATUS_RESERVATION }, start: { between: [from, to] } } },
    },
    studentFile: { optional: true, associations: { student: { optional: true } } },
  },
});

/** What the services of the items on a student's account share. */
export abstract class StudentEntriesManager<C extends StudentItemClass> extends EntryManager<C> {
  /** Whether an invoice includes the entry. */
  doesStudentEntryBelongToInvoice(studentEntry: StudentEntry): Promise<boolean> {
    return this.db.doesStudentEntryBelongToInvoice(studentEntry.id);
  }

  cancel(item: InstanceType<C>): Promise<void> {
    return this.#settle(item, Entry.STATUS_CANCELLED);
  }

  markAsDone(item: InstanceType<C>): Promise<void> {
    return this.#settle(item, Entry.STATUS_COMPLETE);
  }

  /** Cancels an item and stores another one in its place: both or neither. */
  async replace(item: InstanceType<C>, successor: InstanceType<C>): Promise<void> {
    await changeEntries([item.getEntry()], { status: Entry.STATUS_CANCELLED }, () =>
      this.db.transaction(async (db) => {
        await this.store(item, db);
        await this.store(successor, db);
        await this.passOn(item, successor, db);
        await db.repriceSuccessor(successor);
      }),
    );
    this.announce(item, false);
    this.announce(successor, true);
  }

  /** Gives the successor a copy of what else belongs to the item. */
  protected async passOn(_item: InstanceType<C>, _successor: InstanceType<C>, _db: Database): Promise<void> {}

  async #settle(item: InstanceType<C>, status: number): Promise<void> {
    await changeEntries([item.getEntry()], { status }, () => this.store(item));
    this.announceSettled(item);
  }

  /** Not every kind tells of this. */
  protected announceSettled(_item: InstanceType<C>): void {}

  /** Tells no one. */
  async changeVehicle(item: WithStudentEntry, vehicleId: number): Promise<void> {
    await this.db.changeStudentEntryVehicle(item.studentEntryId, vehicleId);
    item.studentEntry?.learn({ vehicleId });
  }

  async changeTeacher(item: WithStudentEntry, teacherId: number): Promise<void> {
    await this.db.changeStudentEntryTeacher(item.studentEntryId, teacherId);
    item.studentEntry?.learn({ teacherId });
  }

  /** Completes the items that a configuration finds, each by itself. */
  protected async completeAll(due: LoadConfig<C>): Promise<void> {
    for (const { id } of await this.loadEntries(due)) {
      await this.#complete(id, due).catch((error) =>
        this.logger.error(`${this.model.modelName} ${id} was not completed`, error),
      );
    }
  }

  /** The teacher may have changed the item since it was found: it counts as it is stored now. */
  async #complete(id: number, due: LoadConfig<C>): Promise<void> {
    const completed = await this.db.transaction(async (db) => {
      const item = await db.loadRecordByIdAndConfig(id, this.model, due);
      item?.setStatus(Entry.STATUS_COMPLETE);
      return item && this.store(item, db);
    });
    if (!completed) return;
    this.fireManagerEvent('EntryAutoDone', { model: this.model, id });
    this.announce(completed, false);
  }
}
