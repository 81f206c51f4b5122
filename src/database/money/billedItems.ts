import type { Database } from '../Database';
import { fullName, PRICE } from '../fragments';

/** A line of a sponsor's invoice: what it bills, for whom. */
export interface BilledItem {
  text: string;
  sum: number;
  /** Whole seconds; 0 for an agreement. */
  date: number;
  /** The student's name. */
  name: string;
}

const STUDENT = `
  LEFT JOIN students ON students.rowid = studentFiles.studentId
  LEFT JOIN people ON people.rowid = students.personId`;

const ITEMS = `
  SELECT coalesce(
      (SELECT 'שיעור' FROM lessons WHERE studentEntryId = studentEntries.rowid),
      (SELECT iif(isInternal = 1, 'מבחן פנימי', 'טסט') FROM tests WHERE studentEntryId = studentEntries.rowid),
      (SELECT 'תאוריה' FROM theories WHERE studentEntryId = studentEntries.rowid),
      iif(price < 0, 'הנחה', 'חיוב')) AS text,
    ${PRICE} AS sum, entries.start AS date, ${fullName()} AS name
  FROM invoiceStudentEntries AS billed
  JOIN studentEntries ON studentEntries.rowid = billed.studentEntryId
  JOIN entries ON entries.rowid = studentEntries.entryId
  LEFT JOIN studentFiles ON studentFiles.rowid = studentEntries.studentFileId ${STUDENT}
  WHERE billed.invoiceId = ?1 AND billed.isDeleted IS NOT 1
  UNION ALL
  SELECT 'הסכם: ' || coalesce(agreements.description, ''), billed.sum, 0, ${fullName()}
  FROM invoiceStudentFileAgreements AS billed
  JOIN studentFileAgreements AS links ON links.rowid = billed.studentFileAgreementId
  LEFT JOIN agreements ON agreements.rowid = links.agreementId
  LEFT JOIN studentFiles ON studentFiles.rowid = links.studentFileId ${STUDENT}
  WHERE billed.invoiceId = ?1 AND billed.isDeleted IS NOT 1 AND billed.sum != 0
  ORDER BY name, date`;

const LECTURES = `
  SELECT coalesce(nullif(subject, ''), 'הרצאה') AS text, sum, entries.start AS date
  FROM lectures JOIN entries ON entries.rowid = lectures.entryId
  WHERE incomeId = ? ORDER BY date`;

/** What was billed stays on the invoice when it is deleted from the calendar. */
export const billedItems = {
  /** What a sponsor's invoice is for. */
  async loadBilledItems(this: Database, invoiceId: number): Promise<BilledItem[]> {
    return (await this.executeQuery(ITEMS, [invoiceId])).rows as unknown as BilledItem[];
  },

  /** The lectures that an income is for. */
  async loadBilledLectures(this: Database, incomeId: number): Promise<Omit<BilledItem, 'name'>[]> {
    return (await this.executeQuery(LECTURES, [incomeId])).rows as unknown as Omit<BilledItem, 'name'>[];
  },
};
