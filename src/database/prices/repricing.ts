import type { Model } from '../../data/Model';
import { AgreementDateRange } from '../../model/AgreementDateRange';
import { Lesson } from '../../model/Lesson';
import type { StudentEntry } from '../../model/StudentEntry';
import { Test } from '../../model/Test';
import type { Theory } from '../../model/Theory';
import type { Database } from '../Database';
import { loadFileTerms } from './fileTerms';
import { type PricedType, priceEntries } from './priceRules';

const { TYPE_LESSON, TYPE_TEST, TYPE_INTERNAL_TEST, TYPE_THEORY } = AgreementDateRange;
const ALL_TYPES: readonly PricedType[] = [TYPE_LESSON, TYPE_TEST, TYPE_INTERNAL_TEST, TYPE_THEORY];

/** The entries of one file from a time on. */
export interface RepricingSpan {
  studentFileId: number;
  start: number;
}

export type PricedRecord = Lesson | Theory | Test;
type Owner = Model & { studentEntry?: StudentEntry };

/** The kinds whose prices follow from an entry of this kind: after some tests, lessons can cost something else. */
function typesAfter(record: Model): readonly PricedType[] {
  if (record instanceof Lesson) return [TYPE_LESSON];
  if (!(record instanceof Test)) return [TYPE_THEORY];
  return record.isInternal ? [TYPE_INTERNAL_TEST] : [TYPE_TEST, TYPE_LESSON];
}

/** Prices a file's entries anew. Belongs into a transaction: prices are written for all of them or for none. */
async function reprice(
  db: Database,
  { studentFileId, start }: RepricingSpan,
  types: readonly PricedType[] = ALL_TYPES,
): Promise<void> {
  const { terms, entries } = await loadFileTerms(db, studentFileId);
  const wanted = entries.filter((entry) => entry.start >= start && types.includes(entry.type));
  const prices = priceEntries(
    terms,
    wanted.map((entry) => ({ ...entry, minutes: (entry.finish - entry.start) / 60 })),
  );
  const changes = wanted.flatMap(({ studentEntryId, price }, i) =>
    price === prices[i] ? [] : [[studentEntryId, prices[i]!]],
  );
  if (!changes.length) return;
  await db.query(
    `UPDATE studentEntries SET price = change.value ->> 1
     FROM json_each(?) AS change WHERE studentEntries.rowid = change.value ->> 0`,
    [JSON.stringify(changes)],
  );
}

/** Prices these spans anew after a record was saved, and tells it what it costs by now. */
async function repriceAfter(db: Database, record: Owner, spans: readonly RepricingSpan[]): Promise<void> {
  // Tests that wait for a student have no file, and no price.
  for (const span of spans) if (span.studentFileId > 0) await reprice(db, span, typesAfter(record));
  const { studentEntry } = record;
  if (!spans.length || !studentEntry) return;
  const [price] = await db.values<number | null>('SELECT price FROM studentEntries WHERE rowid = ?', [studentEntry.id]);
  studentEntry.learn({ price });
}

const HAS_PACKAGE = `
  SELECT count(*) FROM studentFileAgreements AS links
  JOIN agreements ON agreements.rowid = links.agreementId AND agreements.agreementType IN (2, 3)
  WHERE links.studentFileId IN (SELECT value FROM json_each(?)) AND links.isDeleted IS NOT 1`;

const STORED = `
  SELECT studentFileId, start, finish, status, coalesce(isDeleted, 0)
  FROM studentEntries JOIN entries ON entries.rowid = studentEntries.entryId
  WHERE studentEntries.rowid = ?`;

export const repricing = {
  /**
   * Which entries lose their price when this one is saved as it now stands. Only a package makes prices depend on
   * earlier entries, and only a stored entry that changes its place in it moves the others; a new one never does.
   */
  async checkRepricingNeeded(this: Database, record: PricedRecord): Promise<RepricingSpan[]> {
    const studentEntry = record.studentEntry;
    const entry = studentEntry?.entry;
    if (record.phantom || !studentEntry || !entry) return [];
    const { studentFileId } = studentEntry;
    const [storedFileId = 0, ...stored] = ((await this.query(STORED, [studentEntry.id])).rows[0] ?? []).map(Number);
    if (!(await this.number(HAS_PACKAGE, [[studentFileId, storedFileId]]))) return [];

    const storedStart = stored[0] ?? entry.start;
    if (storedFileId > 0 && storedFileId !== studentFileId) {
      return [
        { studentFileId: storedFileId, start: storedStart },
        { studentFileId, start: entry.start },
      ];
    }
    const current = [entry.start, entry.finish, entry.status, entry.isDeleted];
    if (current.every((value, i) => value === stored[i])) return [];
    return [{ studentFileId, start: Math.min(storedStart, entry.start) }];
  },

  /** Saves a lesson, a theory lesson or a test with its entry, and prices anew what depends on it. */
  async saveAndReprice<R extends PricedRecord & Model>(this: Database, record: R): Promise<R> {
    return this.transaction(async (db) => {
      const spans = await db.checkRepricingNeeded(record);
      await record.saveIncludingHasOneAssociations(db);
      await repriceAfter(db, record, spans);
      return record;
    });
  },

  /** Prices an entry that took the place of a cancelled one, and what depends on it, as if that one had been moved. */
  async repriceSuccessor(this: Database, successor: Owner): Promise<void> {
    const { studentEntry } = successor;
    if (!studentEntry) return;
    const { studentFileId } = studentEntry;
    if (!(await this.number(HAS_PACKAGE, [[studentFileId]]))) return;
    await repriceAfter(this, successor, [{ studentFileId, start: studentEntry.getEntry().start }]);
  },

  /** Prices all entries of a file by its agreements; from then on the file counts as priced. */
  async retroactiveCalculatureForStudentFileId(this: Database, studentFileId: number): Promise<void> {
    await this.transaction(async (db) => {
      await reprice(db, { studentFileId, start: Number.NEGATIVE_INFINITY });
      await db.query('UPDATE studentFiles SET didAgreementChange = 0 WHERE rowid = ?', [studentFileId]);
    });
  },

  async calculatingRetroactiveForStudent(this: Database, studentId: number): Promise<void> {
    await this.transaction(async (db) => {
      const files = await db.values('SELECT rowid FROM studentFiles WHERE studentId = ?', [studentId]);
      for (const file of files) await db.retroactiveCalculatureForStudentFileId(file);
    });
  },

  /**
   * Prices every active file of an agreement, one after another, telling the whole percentage done. All files are
   * first marked as changed, so whatever is left when this stops, also the inactive files, is priced before its next
   * booking.
   */
  async retroactiveCalculatureForAgreementId(
    this: Database,
    agreementId: number,
    options: { progress?: (percent: number) => void; signal?: AbortSignal } = {},
  ): Promise<void> {
    const assigned = 'SELECT studentFileId FROM studentFileAgreements WHERE agreementId = ? AND isDeleted IS NOT 1';
    const files = await this.transaction(async (db) => {
      await db.query(`UPDATE studentFiles SET didAgreementChange = 1 WHERE rowid IN (${assigned})`, [agreementId]);
      return db.values(
        `SELECT rowid FROM studentFiles WHERE rowid IN (${assigned}) AND active = 1 AND isDeleted IS NOT 1`,
        [agreementId],
      );
    });
    for (const [index, file] of files.entries()) {
      if (options.signal?.aborted) return;
      await this.retroactiveCalculatureForStudentFileId(file);
      options.progress?.(Math.trunc(((index + 1) / files.length) * 100));
    }
  },
};
