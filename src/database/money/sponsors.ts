/*
 * Lists what sponsors can be billed for, stores and cancels their invoices, and works out which
 * part of an invoice concerns one student. Whether something is billed is not kept as a flag: it
 * follows from link rows whose invoice still stands. Billing therefore adds links, and cancelling
 * changes only the status of the invoice's entry, after which the same links stop counting. The
 * SQL fragments above the methods hold these rules, and the methods bind ids and shape the rows.
 */
import type { LoadConfig } from '../../data/loadConfig';
import { Entry } from '../../model/Entry';
import type { SponsorInvoice } from '../../model/SponsorInvoice';
import { toSeconds } from '../../platform/DateUtils';
import type { RecordStore } from '../../platform/RecordStore';
import type { Database } from '../Database';
import { IS_DONE, NAMES, PRICE, VEHICLE_NAME } from '../fragments';
import { among } from '../loads';
import { BILLED_ENTRIES, keepBilledEntries } from './billedEntries';

/** An entry of a student that a sponsor pays for. */
export interface BillableEntry {
  studentId: number;
  firstName: string;
  lastName: string;
  nickName: string;
  /** 1 lesson, 2 test, 3 internal test, 4 theory lesson, 5 charge, 6 discount. */
  entryType: number;
  studentEntryId: number;
  price: number;
  /** Whole seconds. */
  start: number;
  /**
   * 0 when the entry has no vehicle or the vehicle has no plate.
   */
  licensePlate: number;
}

export interface AssignedStudent {
  firstName: string;
  nickName: string;
  lastName: string;
  idNum: number;
  isActive: boolean;
  /** What the user calls the vehicle of the file. */
  vehicle: string;
}

/** Links of invoices that stand: neither cancelled nor deleted. */
const BILLED = (links: string) => `${links} AS billed
  JOIN invoices ON invoices.rowid = billed.invoiceId
  JOIN entries AS issued ON issued.rowid = invoices.entryId AND issued.status = 2 AND issued.isDeleted IS NOT 1`;

/**
 * Selects the billable entries of one type; the join to `table` is what picks the type. `?1` is
 * the sponsor and `?2` the exclusive limit in seconds. An entry drops out if a standing student
 * invoice paid for it or a standing invoice links to it. NULL ids must be kept out of the NOT IN
 * list, because a single NULL there would make the test fail for every entry. SQLite keeps the
 * written order for CROSS JOIN, so the search starts from the sponsor's files.
 */
const ofType = (table: string, type: string) => `
  SELECT students.rowid AS studentId, ${NAMES}, ${type} AS entryType, studentEntries.rowid AS studentEntryId,
    ${PRICE} AS price, entries.start AS start, coalesce(licensePlate, 0) AS licensePlate
  FROM studentFiles
  CROSS JOIN studentEntries ON studentEntries.studentFileId = studentFiles.rowid
  CROSS JOIN entries ON entries.rowid = studentEntries.entryId AND ${IS_DONE}
  CROSS JOIN ${table} ON ${table}.studentEntryId = studentEntries.rowid
  JOIN students ON students.rowid = studentFiles.studentId
  JOIN people ON people.rowid = students.personId
  LEFT JOIN vehicles ON vehicles.rowid = studentEntries.vehicleId
  WHERE studentFiles.sponsorId = ?1 AND studentFiles.isDeleted IS NOT 1 AND entries.start < ?2
    AND NOT EXISTS (SELECT 1 FROM ${BILLED('studentInvoices')} WHERE billed.rowid = studentInvoiceId)
    AND studentEntries.rowid NOT IN (
      SELECT studentEntryId FROM ${BILLED('invoiceStudentEntries')}
      WHERE billed.isDeleted IS NOT 1 AND studentEntryId IS NOT NULL)`;

/**
 * The numbered parameters are shared by all four selects, so two values serve the whole statement.
 * A test with NULL in `isInternal` becomes type 2. A charge of 30 becomes type 5, and one of -1
 * type 6. Sorting by `studentId` after the names keeps two students of the same name apart.
 */
const BILLABLE = `
  ${ofType('lessons', '1')}
  UNION ALL ${ofType('tests', 'iif(isInternal = 1, 3, 2)')}
  UNION ALL ${ofType('theories', '4')}
  UNION ALL ${ofType('charges', 'iif(price > 0, 5, 6)')}
  ORDER BY firstName, lastName, studentId, start`;

/** What each invoice bills for one student, if anything: entries and agreements. */
const PARTS = `
  SELECT billed.invoiceId, sum(billed.cents) / 100 FROM (
    SELECT invoiceId, round(${PRICE} * 100) AS cents FROM studentFiles
    CROSS JOIN studentEntries ON studentEntries.studentFileId = studentFiles.rowid
    CROSS JOIN ${BILLED_ENTRIES}
    WHERE studentFiles.studentId = ?1 AND found.studentEntryId = studentEntries.rowid
    UNION ALL
    SELECT invoiceId, round(links.sum * 100) FROM studentFiles
    JOIN studentFileAgreements ON studentFileAgreements.studentFileId = studentFiles.rowid
      AND studentFileAgreements.isDeleted IS NOT 1
    JOIN invoiceStudentFileAgreements AS links ON links.studentFileAgreementId = studentFileAgreements.rowid
    WHERE studentFiles.studentId = ?1 AND studentFiles.isDeleted IS NOT 1 AND links.isDeleted IS NOT 1
  ) AS billed GROUP BY billed.invoiceId HAVING sum(billed.cents) != 0`;

export const sponsors = {
  /** What took place before the limit and nobody was billed for yet. */
  async loadStudentEntriesBySponsorUpToDate(this: Database, sponsorId: number, limit: Date): Promise<BillableEntry[]> {
    // The cast relies on the column aliases in `ofType`; renaming one there would break
    // `BillableEntry` without a type error.
    return (await this.executeQuery(BILLABLE, [sponsorId, toSeconds(limit)])).rows as unknown as BillableEntry[];
  },

  /** Saves the invoice with what it bills: entries whole, agreements with what is left of their price. */
  createAndSaveSponsorInvoice(
    this: Database,
    sponsorInvoice: SponsorInvoice,
    studentEntryIds: readonly number[],
    studentFileAgreementIds: readonly number[],
  ): Promise<SponsorInvoice> {
    return this.transaction(async (db) => {
      // Comes first because the links below need the invoice's id. If one of the inserts fails,
      // the transaction takes the invoice back too.
      await sponsorInvoice.saveIncludingHasOneAssociations(db);
      const { invoiceId } = sponsorInvoice;
      // The ids travel as one JSON list that `json_each` unfolds into rows, so an empty list
      // inserts nothing.
      await db.query(
        `INSERT INTO invoiceStudentEntries (invoiceId, studentEntryId, isDeleted)
         SELECT ?, value, 0 FROM json_each(?)`,
        [invoiceId, studentEntryIds],
      );
      // What is left is the agreement's price minus what standing invoices billed of it. With a
      // price of 3000 and nothing billed the link gets 3000, the next one gets 0, and after a rise
      // to 3000.1 the next gets 0.1. Rounding removes the floating point remainder. Sums on
      // cancelled invoices aren't subtracted, so their share can be billed again.
      await db.query(
        `INSERT INTO invoiceStudentFileAgreements (invoiceId, studentFileAgreementId, sum, isDeleted)
         SELECT ?1, links.rowid, round(coalesce(agreementPrice, 0) - coalesce((
           SELECT sum(billed.sum) FROM ${BILLED('invoiceStudentFileAgreements')}
           WHERE billed.studentFileAgreementId = links.rowid AND billed.isDeleted IS NOT 1), 0), 2), 0
         FROM studentFileAgreements AS links JOIN agreements ON agreements.rowid = links.agreementId
         WHERE links.rowid IN (SELECT value FROM json_each(?2))`,
        [invoiceId, studentFileAgreementIds],
      );
      return sponsorInvoice;
    });
  },

  /** What the invoice billed can be billed again. */
  async cancelSponsorInvoice(this: Database, invoiceId: number): Promise<void> {
    // The links stay as they are. They stop counting because `BILLED` asks for an entry with
    // status 2.
    await this.query('UPDATE entries SET status = ? WHERE rowid = (SELECT entryId FROM invoices WHERE rowid = ?)', [
      Entry.STATUS_CANCELLED,
      invoiceId,
    ]);
  },

  /** The sponsors' invoices that bill something for a student, each with the student's part of it. */
  async loadSponsorInvoicesByStudentId(
    this: Database,
    studentId: number,
    config: LoadConfig<typeof SponsorInvoice> = {},
  ): Promise<RecordStore<SponsorInvoice>> {
    // Has to run before `PARTS`, which reads through `BILLED_ENTRIES`.
    await keepBilledEntries(this);
    // Maps each invoice's id to the student's part. Parts are added in whole cents: a lesson of
    // 100 and an agreement of 3000 make 310000 cents, thus 3100. Invoices whose parts come to 0
    // are left out.
    const parts = new Map((await this.query(PARTS, [studentId])).rows as [number, number][]);
    // The links don't say what kind of invoice they belong to, so this keeps the sponsors'
    // invoices and turns invoice ids into ids of `sponsorInvoices`.
    const ids = await this.values(
      'SELECT rowid FROM sponsorInvoices WHERE invoiceId IN (SELECT value FROM json_each(?))',
      [[...parts.keys()]],
    );
    const invoices = await this.loadSponsorInvoicesByConfig(among(config, ids));
    for (const invoice of invoices) invoice.partialSum = parts.get(invoice.invoiceId) ?? 0;
    return invoices;
  },

  // Gives one row per file, so a student with two files under the sponsor appears twice. A file
  // without a default vehicle is still listed, thanks to the LEFT JOIN.
  async loadStudentAssignedToSponsor(this: Database, sponsorId: number): Promise<AssignedStudent[]> {
    const { rows } = await this.executeQuery(
      `SELECT ${NAMES}, idNum, studentFiles.active AS isActive,
         ${VEHICLE_NAME} AS vehicle
       FROM studentFiles
       JOIN students ON students.rowid = studentFiles.studentId AND students.isDeleted IS NOT 1
       JOIN people ON people.rowid = students.personId
       LEFT JOIN vehicles ON vehicles.rowid = studentFiles.defaultVehicleId
       WHERE studentFiles.sponsorId = ? AND studentFiles.isDeleted IS NOT 1 ORDER BY firstName, lastName`,
      [sponsorId],
    );
    // SQLite has no booleans: 1 becomes true, while 0 and NULL become false.
    return rows.map((row) => ({ ...row, isActive: row.isActive === 1 }) as unknown as AssignedStudent);
  },

  /** The sponsor's id in a list when nothing refers to it, or an empty list: it must stay. */
  ifCanDeleteSponsor(this: Database, sponsorId: number): Promise<number[]> {
    // Deleted files don't hold a sponsor back, but any invoice or receipt row does, whatever its
    // state.
    return this.values(
      `SELECT rowid FROM sponsors WHERE rowid = ?1
         AND NOT EXISTS (SELECT 1 FROM studentFiles WHERE sponsorId = ?1 AND isDeleted IS NOT 1)
         AND NOT EXISTS (SELECT 1 FROM sponsorInvoices WHERE sponsorId = ?1)
         AND NOT EXISTS (SELECT 1 FROM sponsorReceipts WHERE sponsorId = ?1)`,
      [sponsorId],
    );
  },
};
