import type { Database } from './Database';

const CAN_DELETE_STUDENT = `SELECT
  NOT EXISTS (SELECT 1 FROM studentFiles
    CROSS JOIN studentEntries ON studentEntries.studentFileId = studentFiles.rowid
    CROSS JOIN entries ON entries.rowid = studentEntries.entryId WHERE studentId = ?1 AND entries.isDeleted IS NOT 1)
  AND NOT EXISTS (
    SELECT 1 FROM studentReceipts JOIN receipts ON receipts.rowid = receiptId
    JOIN entries ON entries.rowid = receipts.entryId WHERE studentId = ?1 AND entries.isDeleted IS NOT 1)
  AND NOT EXISTS (
    SELECT 1 FROM studentInvoices JOIN invoices ON invoices.rowid = invoiceId
    JOIN entries ON entries.rowid = invoices.entryId WHERE studentId = ?1 AND entries.isDeleted IS NOT 1)
  AND NOT EXISTS (
    SELECT 1 FROM studentFiles
    JOIN studentFileAgreements ON studentFileAgreements.studentFileId = studentFiles.rowid
    JOIN invoiceStudentFileAgreements AS billed ON billed.studentFileAgreementId = studentFileAgreements.rowid
    WHERE studentId = ?1 AND billed.isDeleted IS NOT 1 AND billed.sum != 0)`;

const REFERENCES_TO_FILE = `SELECT
  (SELECT count(*) FROM studentEntries JOIN entries ON entries.rowid = studentEntries.entryId
   WHERE studentFileId = ?1 AND entries.isDeleted IS NOT 1)
  + (SELECT count(*) FROM studentFileAgreements
     JOIN invoiceStudentFileAgreements AS billed ON billed.studentFileAgreementId = studentFileAgreements.rowid
     WHERE studentFileId = ?1 AND billed.isDeleted IS NOT 1 AND billed.sum != 0)`;

const withEntry = (table: string) => `(
  SELECT count(*) FROM ${table} AS item JOIN entries ON entries.rowid = item.entryId
  WHERE item.vehicleId = ?1 AND entries.isDeleted IS NOT 1)`;
const REFERENCES_TO_VEHICLE = `SELECT ${[
  withEntry('studentEntries'),
  withEntry('incomes'),
  withEntry('expenses'),
  '(SELECT count(*) FROM studentFiles WHERE defaultVehicleId = ?1 AND isDeleted IS NOT 1)',
  '(SELECT count(*) FROM vehicleMileageEntries WHERE vehicleId = ?1 AND isDeleted IS NOT 1)',
  '(SELECT count(*) FROM studentReceipts WHERE vehicleId = ?1)',
  '(SELECT count(*) FROM studentInvoices WHERE vehicleId = ?1)',
].join(' + ')}`;

/** Whether a record may be deleted; the answers differ by kind, as the screens have always read them. */
export const references = {
  /** 1 when nothing took place, is booked, was paid or was billed to a sponsor. */
  ifCanDeleteStudent(this: Database, studentId: number): Promise<number> {
    return this.number(CAN_DELETE_STUDENT, [studentId]);
  },

  /** How many records still refer to the file; it may go at 0. */
  ifCanDeleteStudentFile(this: Database, studentFileId: number): Promise<number> {
    return this.number(REFERENCES_TO_FILE, [studentFileId]);
  },

  /** How many records still refer to the vehicle; it may go at 0. */
  ifCanDelete(this: Database, vehicleId: number): Promise<number> {
    return this.number(REFERENCES_TO_VEHICLE, [vehicleId]);
  },
};
