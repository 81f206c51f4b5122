/*
 * Writes one SQL statement for each kind of history and loads its rows, either for chosen students
 * or for everybody in a period. A kind is a function that joins its tables in one of two orders,
 * depending on whether students were named. loadStudentHistory picks the function, binds the
 * filter and, for invoices and receipts, has addPayments replace the receipt's id by a text. The
 * fragments share the numbers ?1 to ?6, so the order of the bound values must match them.
 */
import { toCents } from '../../core/money';
import type { Value } from '../../platform/sqlite/protocol';
import type { Database } from '../Database';
import { chosen, entriesWith, formattedName, isChosen, PRICE, VEHICLE_NAME } from '../fragments';
import { OWN_NUMBER, refreshNumbers, SERIES, SERIES_OF_INVOICE } from '../money/documentSeries';
import { VAT } from '../money/vat';

type Ids = readonly number[];

export interface HistoryFilter {
  /** Everybody when left out; the period then keeps it short. */
  studentIds?: Ids;
  /** In whole seconds; the end no longer counts. */
  from?: number;
  to?: number;
  /** Any when left out. */
  statuses?: Ids;
  teacherIds?: Ids;
  vehicleIds?: Ids;
}

/** Rows without their names, which would be most of what is sent. The first column is the student's id. */
export interface HistoryTable {
  columns: string[];
  rows: Value[][];
}

/**
 * The period is half open: with 100 and 200 as bounds, an entry at 100 counts and one at 200
 * doesn't. An entry without a start fails the comparison and is left out. Null for ?4 lets any
 * status through.
 */
const IN_TIME = `entries.start >= ?2 AND entries.start < ?3 AND entries.isDeleted IS NOT 1
  AND (?4 IS NULL OR entries.status IN (SELECT value FROM json_each(?4)))`;
/**
 * The owner is the table or alias that bears teacherId and vehicleId: studentEntries for items,
 * the linking table for documents.
 */
const chosenOf = (owner: string) =>
  `${isChosen(`${owner}.teacherId`, '?5')} AND ${isChosen(`${owner}.vehicleId`, '?6')}`;
/**
 * Left joins, so that a row without teacher or vehicle stays in the history. Here people is the
 * teacher's person, while in the sponsors' statement it is the sponsor's, so the same
 * formattedName() serves both.
 */
const BOOKED = (owner: string) => `
  LEFT JOIN teachers ON teachers.rowid = ${owner}.teacherId
  LEFT JOIN people ON people.rowid = teachers.personId
  LEFT JOIN vehicles ON vehicles.rowid = ${owner}.vehicleId`;

/** A student's own rows are few; those of everybody are found by their dates. */
type Statement = (isOfFew: boolean) => string;
/**
 * The second form holds because loadStudentHistory asks for it only when studentIds is null.
 */
const ofStudents = (isOfFew: boolean, studentId: string) =>
  isOfFew ? `${studentId} IN (SELECT value FROM json_each(?1))` : '?1 IS NULL';

/**
 * SQLite keeps the order of a CROSS JOIN, so the order written here is the order of the search:
 * from the students' files down to the table, or from the entries up to the file. Start and finish
 * are in seconds, so a lesson of 2700 seconds has 45 minutes. Extra columns must bring their own
 * leading comma, as they follow entries.comment directly.
 */
const items =
  (table: 'lessons' | 'tests' | 'theories' | 'charges', columns = '', condition = 'true'): Statement =>
  (isOfFew) =>
    `
    SELECT studentFiles.studentId, entries.start AS date, (entries.finish - entries.start) / 60 AS minutes,
      entries.status, ${PRICE} AS price, ${formattedName()} AS teacher, ${VEHICLE_NAME} AS vehicle, entries.comment ${columns}
    FROM ${
      isOfFew
        ? `studentFiles CROSS JOIN studentEntries ON studentEntries.studentFileId = studentFiles.rowid
           CROSS JOIN entries ON entries.rowid = studentEntries.entryId
           CROSS JOIN ${table} ON ${table}.studentEntryId = studentEntries.rowid`
        : `${entriesWith(table)} CROSS JOIN studentFiles ON studentFiles.rowid = studentEntries.studentFileId`
    } ${BOOKED('studentEntries')}
    WHERE ${ofStudents(isOfFew, 'studentFiles.studentId')} AND ${IN_TIME} AND ${chosenOf('studentEntries')}
      AND ${condition}
    ORDER BY entries.start`;

/** The number that people see. */
const numberOf = (table: 'invoices' | 'receipts') =>
  `coalesce(nullif(${OWN_NUMBER[table]}, ''), kept.number) AS number`;

/**
 * Statement for documents that belong to a student through a linking table. The names are put
 * together from the parts: 'invoices' with 'Invoices' gives studentInvoices AS owner, and cutting
 * the last letter off the table gives owner.invoiceId.
 */
const documents =
  (
    table: 'invoices' | 'receipts',
    link: string,
    series: string | number,
    columns: string,
    condition = 'true',
  ): Statement =>
  (isOfFew) => {
    // The search starts at the student's links when students are named and otherwise at the
    // entries, where the dates are.
    const way = isOfFew
      ? `student${link} AS owner CROSS JOIN ${table} ON ${table}.rowid = owner.${table.slice(0, -1)}Id
         CROSS JOIN entries ON entries.rowid = ${table}.entryId`
      : `entries CROSS JOIN ${table} ON ${table}.entryId = entries.rowid
         CROSS JOIN student${link} AS owner ON owner.${table.slice(0, -1)}Id = ${table}.rowid`;
    // The kept number is joined on the left, so a document without one is still listed. It is
    // matched by series, start and id together, and shows only where the document's own number is
    // null or empty.
    return `
      SELECT owner.studentId, entries.start AS date, entries.status, ${numberOf(table)}, ${columns},
        ${formattedName()} AS teacher, ${VEHICLE_NAME} AS vehicle, entries.comment
      FROM ${way}
      LEFT JOIN documentNumbers AS kept
        ON kept.series = ${series} AND kept.start = entries.start AND kept.id = ${table}.rowid ${BOOKED('owner')}
      WHERE ${ofStudents(isOfFew, 'owner.studentId')} AND ${IN_TIME} AND ${chosenOf('owner')} AND ${condition}
      ORDER BY entries.start`;
  };

/** What sponsors were billed for each student; a sponsor pays whatever the teacher and the vehicle. */
const sponsored: Statement = (isOfFew) => `
  SELECT studentFiles.studentId, entries.start AS date, entries.status, ${numberOf('invoices')},
    sum(billed.cents) / 100 AS sum, ${formattedName()} AS sponsor
  FROM (
    SELECT invoiceId, studentFileId, round(${PRICE} * 100) AS cents
    FROM invoiceStudentEntries AS links CROSS JOIN studentEntries ON studentEntries.rowid = links.studentEntryId
    WHERE links.isDeleted IS NOT 1
    UNION ALL
    SELECT invoiceId, studentFileId, round(links.sum * 100)
    FROM invoiceStudentFileAgreements AS links
    CROSS JOIN studentFileAgreements ON studentFileAgreements.rowid = links.studentFileAgreementId
      AND studentFileAgreements.isDeleted IS NOT 1
    CROSS JOIN studentFiles ON studentFiles.rowid = studentFileId AND studentFiles.isDeleted IS NOT 1
    WHERE links.isDeleted IS NOT 1
  ) AS billed
  CROSS JOIN studentFiles ON studentFiles.rowid = billed.studentFileId
  CROSS JOIN sponsorInvoices AS owner ON owner.invoiceId = billed.invoiceId
  CROSS JOIN invoices ON invoices.rowid = billed.invoiceId
  CROSS JOIN entries ON entries.rowid = invoices.entryId
  LEFT JOIN documentNumbers AS kept
    ON kept.series = ${SERIES_OF_INVOICE} AND kept.start = entries.start AND kept.id = invoices.rowid
  LEFT JOIN sponsors ON sponsors.rowid = owner.sponsorId
  LEFT JOIN people ON people.rowid = sponsors.personId
  WHERE ${ofStudents(isOfFew, 'studentFiles.studentId')} AND ${IN_TIME}
  GROUP BY studentFiles.studentId, invoices.rowid HAVING sum(billed.cents) != 0
  ORDER BY entries.start`;

/**
 * Starts with a comma because items appends it to a finished list of columns.
 */
const RESULT = ', tests.passed, tests.testerComments';

/** Each kind of what students did and paid comes from one statement, however many students there are. */
const statements = {
  lessons: items('lessons'),
  tests: items('tests', RESULT, 'isInternal IS NOT 1'),
  internalTests: items('tests', RESULT, 'isInternal = 1'),
  theories: items('theories'),
  charges: items('charges'),
  invoices: documents(
    'invoices',
    'Invoices',
    SERIES_OF_INVOICE,
    `invoices.sum, ${VAT} AS vat, invoices.description, coalesce(invoices.receiptId, 0) AS receiptId`,
  ),
  receipts: documents(
    'receipts',
    'Receipts',
    SERIES.receipts,
    'receipts.readonly_sum AS sum, receipts.description, receipts.rowid AS receiptId',
    'NOT EXISTS (SELECT 1 FROM invoices WHERE invoices.receiptId = receipts.rowid)',
  ),
  sponsorInvoices: sponsored,
} satisfies Record<string, Statement>;
export type HistoryKind = keyof typeof statements;
/**
 * Taken from the statements themselves, so a kind added there appears here too, in the same order.
 */
export const historyKinds = Object.keys(statements) as HistoryKind[];

/**
 * The keys are names of tables and the values the words shown to people. Both are written straight
 * into the SQL, so a value must not contain a single quote.
 */
const MEANS = {
  cashPayments: 'מזומן',
  chequePayments: 'שיק',
  creditPayments: 'אשראי',
  transferPayments: 'העברה',
  appPayments: 'אפליקציה',
  barterPayments: 'ברטר',
};
/**
 * One branch for each table of payments, and the numbered ?1 lets them share one bound list of
 * receipt ids. addPayments takes the columns apart by position, so receiptId, means and sum must
 * keep this order.
 */
const PAYMENTS = Object.entries(MEANS)
  .map(
    ([table, means]) => `SELECT receiptId, '${means}' AS means, sum FROM ${table}
      WHERE receiptId IN (SELECT value FROM json_each(?1)) AND isDeleted IS NOT 1`,
  )
  .join(' UNION ALL ');

/** Says of each document how it was paid, in the place of its receipt's id: "מזומן 100, אשראי 50". */
async function addPayments(db: Database, { columns, rows }: HistoryTable): Promise<void> {
  // Both kinds that come here select a column receiptId, so the place is found. The column is
  // renamed and the rows are rewritten in the table that was passed in.
  const place = columns.indexOf('receiptId');
  columns[place] = 'payments';
  // The payments of the whole table are fetched at once and then grouped by receipt, instead of
  // one query for each row.
  const lines = await db.query(PAYMENTS, [rows.map((row) => row[place] as number)]);
  const linesOf = Map.groupBy(lines.rows, ([receiptId]) => receiptId);
  for (const row of rows) {
    // A document without payments, such as an invoice whose receiptId was coalesced to 0, gets an
    // empty text.
    const paid = linesOf.get(row[place]!) ?? [];
    // Nothing is added up here: two payments by the same means stay two parts of the text.
    row[place] = paid.map(([, means, sum]) => `${means} ${toCents(Number(sum)) / 100}`).join(', ');
  }
}

const FOREVER = Number.MAX_SAFE_INTEGER;

export const studentHistory = {
  /** What students did or paid, of one kind and in the order of dates. */
  async loadStudentHistory(this: Database, kind: HistoryKind, filter: HistoryFilter = {}): Promise<HistoryTable> {
    // Null stands for no restriction in the SQL, and the defaults apply only to what is undefined.
    // With from left out, entries dated before 1970 don't appear, as their seconds are negative.
    const { studentIds = null, from = 0, to = FOREVER, statuses = null, teacherIds = null, vehicleIds = null } = filter;
    const isDocument = kind === 'invoices' || kind === 'receipts';
    // The statements of these three kinds read documentNumbers, so the numbers must be brought up
    // to date first.
    if (isDocument || kind === 'sponsorInvoices') await refreshNumbers(this);
    const values = [studentIds, from, to, statuses];
    // The sponsors' statement ends at ?4, so it gets four values and the others six. What is
    // chosen of teachers and vehicles therefore has no effect on sponsors' invoices.
    if (kind !== 'sponsorInvoices') values.push(chosen(teacherIds), chosen(vehicleIds));
    // An empty list of students isn't null: it takes the way for few students and finds nobody.
    const { columns, rows } = await this.query(statements[kind](studentIds !== null), values);
    const table = { columns, rows };
    if (isDocument) await addPayments(this, table);
    return table;
  },

  /** Moves the dates on which students began to earlier ones: pairs of an id and whole seconds. */
  async updateCreationDates(this: Database, dates: readonly (readonly [number, number])[]): Promise<void> {
    // A pair such as [7, 1000000] gives student 7 that date; ->> 0 reads the id and ->> 1 the
    // seconds. Each date is written as given, without a comparison with the stored one, and an id
    // that no student has changes nothing.
    await this.query(
      `UPDATE students SET creationDate = dates.value ->> 1 FROM json_each(?) AS dates
       WHERE students.rowid = dates.value ->> 0`,
      [JSON.stringify(dates)],
    );
  },
};
