/*
 * Works out in SQL, from the documents themselves, what students, clients, suppliers and sponsors
 * owe or have left. For all but students, `invoiced` and `received` turn linked documents into
 * signed cents, and `partyBalance` adds them up; in these queries ?1 is the party and ?2 the end
 * in seconds, or NULL for no end. Student balances come from `studentBalances`, and
 * `keepBilledEntries` has to run on the connection before they are read.
 */
import { roundToCents } from '../../core/money';
import { toSeconds } from '../../platform/DateUtils';
import type { Database } from '../Database';
import { chosen, IS_ACTIVE, NAMES } from '../fragments';
import { broughtBy } from '../students/broughtAlong';
import { keepBilledEntries } from './billedEntries';
import { IS_ALONE } from './documents';
import { reservedCents, studentBalances } from './studentBalances';

export interface StudentInDebt {
  firstName: string;
  lastName: string;
  nickName: string;
  /** What the student owes, above 0. */
  balance: number;
  isActive: boolean;
  studentId: number;
  registrationFees: number;
  /** Times in whole seconds, 0 for none. */
  testDate: number;
  numLesson: number;
  lastLesson: number;
}

/** What a party owes or has paid: an invoice lowers its balance, a receipt raises it, both in one leave it. */
const dated = 'entries.isDeleted IS NOT 1 AND (?2 IS NULL OR entries.start <= ?2)';
/**
 * `IS NOT 1` also keeps rows where `isDeleted` is NULL, which `!= 1` would drop.
 */
const issued = `${dated} AND entries.status = 2`;
/**
 * An invoice that carries a receipt is left out, since the two cancel out. The argument must be a
 * FROM item with the alias `links`. SQLite doesn't reorder a CROSS JOIN, so the links are read
 * first and their documents are then found by rowid.
 */
const invoiced = (links: string, document = issued) => `
  SELECT -round(invoices.sum * 100) FROM ${links}
  CROSS JOIN invoices ON invoices.rowid = links.invoiceId AND coalesce(invoices.receiptId, 0) = 0
  CROSS JOIN entries ON entries.rowid = invoices.entryId AND ${document}`;
const received = (links: string, document = issued) => `
  SELECT round(receipts.readonly_sum * 100) FROM ${links}
  CROSS JOIN receipts ON receipts.rowid = links.receiptId AND ${IS_ALONE}
  CROSS JOIN entries ON entries.rowid = receipts.entryId AND ${document}`;
/**
 * The NULL row names the column and adds nothing to the sum. UNION ALL keeps equal amounts apart,
 * where UNION would merge two invoices of 50.1. `round` gives a REAL, so dividing by 100 keeps the
 * cents: -29950 becomes -299.5.
 */
const partyBalance = (...movements: string[]) =>
  `SELECT sum(cents) / 100 FROM (SELECT NULL AS cents UNION ALL ${movements.join(' UNION ALL ')})`;

const SPONSOR = partyBalance(
  'SELECT round(existingBalance * 100) FROM sponsors WHERE rowid = ?1',
  invoiced('(SELECT invoiceId FROM sponsorInvoices WHERE sponsorId = ?1) AS links'),
  received('(SELECT receiptId FROM sponsorReceipts WHERE sponsorId = ?1) AS links'),
);

/** Older versions left the documents of a cancelled income valid. */
const ofIncomes = (links: 'incomeInvoices' | 'incomeReceipts') => `(
  SELECT links.* FROM incomes CROSS JOIN ${links} AS links ON links.incomeId = incomes.rowid
  LEFT JOIN entries AS own ON own.rowid = incomes.entryId
  WHERE clientId = ?1 AND coalesce(own.status, 2) = 2 AND own.isDeleted IS NOT 1) AS links`;
const CLIENT = partyBalance(invoiced(ofIncomes('incomeInvoices')), received(ofIncomes('incomeReceipts')));

/**
 * An expense is never cancelled; what old ones say of that doesn't count. Those that older versions deleted have left their
 * documents behind.
 */
const ofExpenses = (links: 'expenseInvoices' | 'expenseReceipts') => `(
  SELECT links.* FROM expenses CROSS JOIN ${links} AS links ON expenseId = expenses.rowid
  LEFT JOIN entries AS own ON own.rowid = expenses.entryId
  WHERE supplierId = ?1 AND own.isDeleted IS NOT 1) AS links`;
/**
 * Passes `dated` in place of the default `issued`, so the status of the documents doesn't matter.
 * The opening balance counts whatever the end is.
 */
const SUPPLIER = partyBalance(
  'SELECT round(existingBalance * 100) FROM supplier WHERE rowid = ?1',
  invoiced(ofExpenses('expenseInvoices'), dated),
  received(ofExpenses('expenseReceipts'), dated),
);

/**
 * `table` must bring the alias `kind`, and `answer` must be an aggregate: then exactly one row
 * comes back even for a student without entries, with 0 from `count` and NULL from `max`.
 */
const lastDone = (table: string, statuses: string, answer: string) => `
  (SELECT ${answer} FROM studentFiles
   CROSS JOIN studentEntries ON studentEntries.studentFileId = studentFiles.rowid
   CROSS JOIN entries ON entries.rowid = studentEntries.entryId
     AND entries.isDeleted IS NOT 1 AND entries.status IN (${statuses})
   CROSS JOIN ${table} ON kind.studentEntryId = studentEntries.rowid
   WHERE studentFiles.studentId = students.rowid)`;

/**
 * In WHERE, `balance` is the column of `balances`, negative for a debt, not the turned value that
 * is selected. A NULL for ?1 lifts the teacher filter, and EXISTS lists a student with several
 * matching files once.
 */
const IN_DEBT = `
  SELECT ${NAMES}, -balance AS balance,
    ${IS_ACTIVE} AS isActive,
    students.rowid AS studentId, coalesce(registrationFees, 0) AS registrationFees,
    coalesce(${lastDone('tests AS kind', '1, 2', 'max(iif(isInternal = 1, NULL, start))')}, 0) AS testDate,
    ${lastDone('lessons AS kind', '2', 'count(*)')} + ${broughtBy('students.rowid', 'lessons')} AS numLesson,
    coalesce(${lastDone('lessons AS kind', '2', 'max(start)')}, 0) AS lastLesson
  FROM (${studentBalances('SELECT rowid FROM students WHERE isDeleted IS NOT 1')}) AS balances
  JOIN students ON students.rowid = balances.studentId
  JOIN people ON people.rowid = students.personId
  WHERE balance < 0 AND (?1 IS NULL OR EXISTS (
    SELECT 1 FROM studentFiles
    WHERE studentId = students.rowid AND isDeleted IS NOT 1
      AND defaultTeacherId IN (SELECT value FROM json_each(?1))))`;

export const balances = {
  /** What the student has left (above 0) or owes, now or at a moment. */
  async getStudentBalanceNoCache(this: Database, studentId: number, moment?: Date): Promise<number | null> {
    if (!studentId) return null;
    await keepBilledEntries(this);
    const { rows } = await this.query(studentBalances('SELECT ?1', '?2'), [
      studentId,
      moment ? toSeconds(moment) : null,
    ]);
    return roundToCents(Number(rows[0]?.[1] ?? 0));
  },

  /** What the student's open reservations will take, as a number not above 0. */
  async loadReservationBalance(this: Database, studentId: number): Promise<number> {
    // Subtracting from 0 gives 0 when nothing is reserved; a plain minus sign would give -0.
    return 0 - (await this.number(`SELECT ${reservedCents('?')}`, [studentId])) / 100;
  },

  /** The students in debt who learn with these teachers. */
  async loadDataStudentsNegBalance(this: Database, teacherIds: readonly number[]): Promise<StudentInDebt[]> {
    await keepBilledEntries(this);
    const { rows } = await this.executeQuery(IN_DEBT, [chosen(teacherIds)]);
    return rows.map((row) => ({ ...row, isActive: row.isActive === 1 }) as unknown as StudentInDebt);
  },

  loadSponsorBalanceById(this: Database, sponsorId: number): Promise<number> {
    // The query names ?2 as well, so null is bound to it: documents of every date count.
    return this.number(SPONSOR, [sponsorId, null]);
  },

  loadClientBalanceByDate(this: Database, clientId: number, end: Date | null): Promise<number> {
    return this.number(CLIENT, [clientId, end && toSeconds(end)]);
  },

  loadSupplierBalanceByDate(this: Database, supplierId: number, end: Date | null): Promise<number> {
    return this.number(SUPPLIER, [supplierId, end && toSeconds(end)]);
  },
};
