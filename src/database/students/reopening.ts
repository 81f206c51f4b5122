import { notice } from '../../schema/triggers';
import type { Database } from '../Database';
import { IS_ACTIVE, IS_DONE, PASSED } from '../fragments';

const REOPEN = [
  notice('StudentChangedActiveState', 'studentId', '(SELECT studentId FROM studentFiles WHERE rowid = ?)'),
  'UPDATE studentFiles SET active = 1 WHERE rowid = ?',
];

export const reopen = (db: Database, studentFileId: number): Promise<void> =>
  db.run(REOPEN.map((query) => ({ query, values: [studentFileId] })));

/** The last study file that a passed test has ended, of a student who isn't active any more. */
const FINISHED = `
  SELECT studentFiles.rowid FROM students
  JOIN studentFiles ON studentId = students.rowid AND studentFiles.isDeleted IS NOT 1
  JOIN studentEntries ON studentFileId = studentFiles.rowid
  JOIN tests ON studentEntryId = studentEntries.rowid AND ${PASSED}
  JOIN entries ON entries.rowid = entryId AND ${IS_DONE}
  WHERE students.rowid = ? AND NOT ${IS_ACTIVE}
  ORDER BY start DESC LIMIT 1`;

/** Whose a stored payment, charge or discount is. */
const OWNERS = {
  studentInvoices: 'SELECT studentId FROM studentInvoices WHERE rowid = ?',
  studentReceipts: 'SELECT studentId FROM studentReceipts WHERE rowid = ?',
  receipts: 'SELECT studentId FROM studentReceipts WHERE receiptId = ?',
  charges: `
    SELECT studentId FROM charges
    JOIN studentEntries ON studentEntries.rowid = studentEntryId
    JOIN studentFiles ON studentFiles.rowid = studentFileId
    WHERE charges.rowid = ?`,
} as const;

/**
 * Stores or deletes a payment, charge or discount. Whoever has passed the driving test and owes nothing has left; who owes
 * again, because a payment or discount is taken back, is among the students again. A new document says itself whose it is;
 * a new charge brings nobody back.
 */
export function reopenIfUnpaid<T>(
  database: Database,
  table: keyof typeof OWNERS,
  { id, studentId: newOwner = 0 }: { id: number; studentId?: number },
  change: (db: Database) => Promise<T>,
): Promise<T> {
  return database.transaction(async (db) => {
    const studentId = id ? await db.number(OWNERS[table], [id]) : newOwner;
    const fileId = await db.number(FINISHED, [studentId]);
    const getBalance = () => (fileId ? db.getStudentBalanceNoCache(studentId) : null);
    const wasPaid = (await getBalance()) === 0;
    const changed = await change(db);
    if (wasPaid && Number(await getBalance()) < 0) await reopen(db, fileId);
    return changed;
  });
}
