/*
 * Fills a database of an older version with the rows of one small school and lists what queries
 * must return after the upgrade to the current version. The version decides the values, while the
 * database itself decides which tables and columns are filled. So the schema of that version has
 * to be in place before the filling starts. The expected rows are the same for every starting
 * version, so each difference made here by version is one that the upgrade has to level out.
 */
import type { Sql } from '../platform/sqlite/Connection';
import { inserts } from './statements';

/**
 * One table row by column name. Flags are the numbers 0 and 1, since booleans are not among the
 * allowed values.
 */
type Row = Readonly<Record<string, string | number | null>>;

/** Rows get ids from here on, out of the way of everything built in. */
const id = (n: number) => 1000 + n;
/**
 * Whole seconds in UTC, so the values don't depend on the time zone of the machine. Date.UTC
 * counts months from 0, which makes 4 May. at(1, 8) lies 8 * 3600 = 28800 seconds after at(1, 0).
 */
const at = (day: number, hour: number) => Date.UTC(2014, 4, day, hour) / 1000;

/** What a small school had stored at the given version; columns that its tables did not have yet are left out. */
function school(version: number): Record<string, readonly Row[]> {
  // The step is the first version that gets the other value: with before(105, 13, 12), version 104
  // stores 13 and version 105 stores 12. Without a third argument the value becomes null from that
  // step on.
  const before = <T>(step: number, value: T, otherwise: T | null = null) => (version < step ? value : otherwise);
  // Entry n lies on day n, so no two entries overlap, and each lasts 2400 seconds, or 40 minutes.
  // Only the meeting, entry 9, passes another status, 3, and the expected rows look for exactly
  // that one.
  const entry = (n: number, hour: number, comment: string | null = '', status = 2) => ({
    _ROWID_: id(n),
    start: at(n, hour),
    finish: at(n, hour) + 2400,
    comment,
    status,
    isDeleted: 0,
  });
  // Shares its number with its entry: number 1 becomes the lesson at 90, number 2 the test at 150.
  // It names both the file and the student, and whichever column the table lacks is dropped on
  // filling.
  const studentEntry = (n: number, price: number) => ({
    _ROWID_: id(n),
    entryId: id(n),
    studentFileId: id(1),
    studentId: id(1),
    vehicleId: id(1),
    price,
    pickupPlaceId: id(1),
    teacherId: id(1),
    status: 2,
  });
  // Below version 77 the phone number has a space and hyphens, yet the expected rows hold digits
  // only, so a change to either form must keep the digits equal.
  const person = (n: number, firstName: string, lastName: string | null) => ({
    _ROWID_: id(n),
    firstName,
    lastName,
    cellPhone: before(77, '050 111-22-33', '0501112233'),
  });
  // Sponsors hang on documents in one of two ways, never both. Up to version 5 and from 110 on,
  // rows in sponsorReceipts and sponsorInvoices make the link; from 6 to 109 the document's own
  // sponsorId does. At version 50, for example, both link tables stay empty and receipt 1002 and
  // invoice 1001 carry sponsor 1001. The expected rows join through the link tables in either
  // case.
  const links = version < 6 || version >= 110;
  const documentSponsor = links ? null : id(1);

  // The nine entries are shared out so that each has one owner: 1 is the lesson, 2 the test, 3, 4
  // and 8 the receipts, 5 and 7 the invoices, 6 the expense and 9 the meeting. Amounts must agree
  // as well: receipt 1001 over 240 is paid with 140 in cash and a cheque of 100, and receipt 1003
  // over 70 matches the expense of 70. A new document needs an entry of its own.
  return {
    people: [
      person(1, 'דנה', 'לוי'),
      person(2, 'יוסי', 'כהן'),
      person(3, 'קרן "דרך"', before(81, 'רותי', '')),
      person(4, 'תדלוק', ''),
    ],
    students: [
      {
        _ROWID_: id(1),
        personId: id(1),
        existingBalance: 50,
        birthDate: 0,
        pickupPlace: before(95, 'תחנת הרכבת'),
        pickupPlaceId: id(1),
        isDeleted: 0,
      },
    ],
    studentFiles: [
      { _ROWID_: id(1), studentId: id(1), active: 1, sponsorId: id(1), isDeleted: 0, defaultVehicleId: id(1) },
    ],
    studentLicense: [{ studentId: id(1), licenseId: before(105, 13, 12), isDeleted: 0 }],
    teachers: [{ _ROWID_: id(1), personId: id(2), isDeleted: 0, isActive: 1 }],
    sponsors: [{ _ROWID_: id(1), personId: id(3), existingBalance: 0, isDeleted: 0, contactPerson: 'רותי' }],
    supplier: [{ _ROWID_: id(1), personId: id(4), isActive: 1, isDeleted: 0 }],
    vehicles: [{ _ROWID_: id(1), licensePlate: 1234567, licenseId: before(105, 13, 12), active: 1, isDeleted: 0 }],
    places: [{ _ROWID_: id(1), name: 'תחנת הרכבת', address: 'הרצל 1', isDeleted: 0 }],
    branches: [{ name: 'סניף צפון', isActive: 1 }],
    vehiclesVacations: [{ vehicleId: id(1), vacationFrom: at(1, 0), vacationTo: at(2, 0), isDeleted: 0 }],
    teachersVacations: [{ teacherId: id(1), vacationFrom: at(1, 0), vacationTo: at(2, 0), isDeleted: 0 }],
    agreements: [
      { _ROWID_: id(1), description: 'מחיר חבר', agreementPrice: 0, orderIndex: 5, isDefault: 1, isDeleted: 0 },
    ],
    agreementDateRanges: [
      {
        agreementId: id(1),
        type: before(148, 'lesson'),
        clauseType: 1,
        start: 0,
        finish: 9999999999,
        price: 90,
        isDeleted: 0,
      },
    ],
    studentFileAgreements: [{ studentFileId: id(1), agreementId: id(1), expirationDate: 9999999999, isDeleted: 0 }],
    calendarColorRules: [
      { vehicleId: id(1), entryType: version < 123 ? 3 : 'internalTest', status: 2, background: '#fff' },
    ],

    entries: [
      entry(1, 8, 'חניה'),
      entry(2, 9),
      entry(3, 10, before(143, 'תודה', '')),
      entry(4, 11),
      entry(5, 12),
      entry(6, 13),
      entry(7, 14),
      entry(8, 15),
      entry(9, 16, '', 3),
    ],
    studentEntries: [studentEntry(1, 90), studentEntry(2, 150)],
    lessons: [{ _ROWID_: id(1), studentEntryId: id(1) }],
    tests: version < 13 ? [] : [{ studentEntryId: id(2), teacherTesterId: id(1), isInternal: 1, passed: 2 }],
    internalTests: [{ studentEntryId: id(2), teacherTesterId: id(1) }],

    receipts: [
      {
        _ROWID_: id(1),
        entryId: id(3),
        legacy_receiptNumber: '17',
        sum: version >= 58 && version < 64 ? 240 : null,
        readonly_sum: 240,
        description: 'תודה',
      },
      { _ROWID_: id(2), entryId: id(4), legacy_receiptNumber: '18', sponsorId: documentSponsor },
      { _ROWID_: id(3), entryId: id(8), sum: version >= 58 && version < 64 ? 70 : null, readonly_sum: 70 },
    ],
    invoices: [
      { _ROWID_: id(1), entryId: id(5), sum: 300, legacy_invoiceNumber: '7', receiptId: 0, sponsorId: documentSponsor },
      {
        _ROWID_: id(2),
        entryId: id(7),
        sum: 60,
        receiptId: version < 6 ? 0 : id(1),
        legacy_invoiceAndReceiptNumber: '3',
      },
    ],
    invoicesReceipts: [{ invoiceId: id(2), receiptId: id(1), legacy_invoiceAndReceiptNumber: '3' }],
    studentReceipts: [{ receiptId: id(1), studentId: id(1), vehicleId: id(1) }],
    sponsorReceipts: links ? [{ receiptId: id(2), sponsorId: id(1) }] : [],
    sponsorInvoices: links ? [{ invoiceId: id(1), sponsorId: id(1) }] : [],
    cashPayments: [
      { receiptId: id(1), sum: 140, isDeleted: 0 },
      { receiptId: id(3), expenseId: id(1), sum: 70, isDeleted: 0 },
    ],
    chequePayments: [{ receiptId: id(1), sum: 100, number: 5001, isDeleted: 0 }],
    meetings: [{ entryId: id(9), cancelled: 1 }],
    expenseReceipts: [{ expenseId: id(1), receiptId: id(3) }],
    expenseTypes: [{ _ROWID_: id(1), name: 'שטיפה', isActive: 1, isDeleted: 0 }],
    expenses: [
      { _ROWID_: id(1), entryId: id(6), supplierId: id(1), amount: 70, expenseTypeId: id(1), vehicleId: id(1) },
    ],
  };
}

/**
 * Tables are filled one after another in the order of the object, each with its own run, so a
 * failure leaves the earlier tables filled. The version must be the one the database really has;
 * otherwise its columns would get values in the form of another version.
 */
export async function fillOldSchool(sql: Sql, version: number): Promise<void> {
  for (const [table, rows] of Object.entries(school(version))) {
    const { rows: found } = await sql.query(`SELECT name FROM pragma_table_info('${table}')`);
    const columns = new Set(['_ROWID_', ...found.flat()]);
    // The comparison is case-sensitive, unlike SQLite's own, so a column spelled differently here
    // than in the schema would silently be left out.
    const known = rows.map((row) => Object.fromEntries(Object.entries(row).filter(([column]) => columns.has(column))));
    if (found.length) await sql.run(inserts(table, known));
  }
}

/** What the teacher of that school finds at the current version, whatever version it comes from. */
export const remaining: readonly (readonly [query: string, ...rows: readonly unknown[][]])[] = [
  [
    `SELECT person.firstName, person.cellPhone, home.name, entries.start, entries.status, entries.comment, price,
       licensePlate, licenses.name, teacher.firstName, places.name, places.address
     FROM lessons
     JOIN studentEntries ON studentEntries._ROWID_ = studentEntryId
     JOIN entries ON entries._ROWID_ = entryId
     JOIN vehicles ON vehicles._ROWID_ = vehicleId
     JOIN licenses ON licenses._ROWID_ = licenseId
     JOIN teachers ON teachers._ROWID_ = teacherId
     JOIN people AS teacher ON teacher._ROWID_ = teachers.personId
     JOIN places ON places._ROWID_ = studentEntries.pickupPlaceId
     JOIN studentFiles ON studentFiles._ROWID_ = studentFileId
     JOIN students ON students._ROWID_ = studentId
     JOIN places AS home ON home._ROWID_ = students.pickupPlaceId
     JOIN people AS person ON person._ROWID_ = students.personId`,
    ['דנה', '0501112233', 'תחנת הרכבת', at(1, 8), 2, 'חניה', 90, 1234567, 'A2', 'יוסי', 'תחנת הרכבת', 'הרצל 1'],
  ],
  ['SELECT studentEntryId, teacherTesterId, isInternal, passed FROM tests', [id(2), id(1), 1, 2]],
  ['SELECT status FROM meetings JOIN entries ON entries._ROWID_ = entryId', [3]],
  ['SELECT licenseId FROM studentLicense', [12]],
  [
    `SELECT description, isDefault, clauseType, price
     FROM studentFileAgreements
     JOIN agreements ON agreements._ROWID_ = studentFileAgreements.agreementId
     JOIN agreementDateRanges USING (agreementId)`,
    ['מחיר חבר', 1, 1, 90],
  ],
  [
    `SELECT legacy_receiptNumber, readonly_sum, description, comment, cash.sum, cheque.sum, cheque.number
     FROM studentReceipts
     JOIN receipts ON receipts._ROWID_ = receiptId
     JOIN entries ON entries._ROWID_ = entryId
     JOIN cashPayments AS cash USING (receiptId)
     JOIN chequePayments AS cheque USING (receiptId)
     WHERE cash.isDeleted = 0 AND cheque.isDeleted = 0`,
    ['17', 240, 'תודה', '', 140, 100, 5001],
  ],
  [
    `SELECT firstName, contactPerson, legacy_invoiceNumber, invoices.sum, legacy_receiptNumber
     FROM sponsors
     JOIN people ON people._ROWID_ = personId
     JOIN sponsorInvoices ON sponsorInvoices.sponsorId = sponsors._ROWID_
     JOIN invoices ON invoices._ROWID_ = invoiceId
     JOIN sponsorReceipts ON sponsorReceipts.sponsorId = sponsors._ROWID_
     JOIN receipts ON receipts._ROWID_ = sponsorReceipts.receiptId`,
    ['קרן "דרך"', 'רותי', '7', 300, '18'],
  ],
  ['SELECT legacy_invoiceAndReceiptNumber, sum FROM invoices WHERE receiptId = 1001', ['3', 60]],
  [
    `SELECT amount, expenseTypes.name, firstName, readonly_sum
     FROM expenses
     JOIN expenseTypes ON expenseTypes._ROWID_ = expenseTypeId
     JOIN supplier ON supplier._ROWID_ = supplierId
     JOIN people ON people._ROWID_ = personId
     JOIN expenseReceipts ON expenseId = expenses._ROWID_
     JOIN receipts ON receipts._ROWID_ = receiptId`,
    [70, 'שטיפה', 'תדלוק', 70],
  ],
  ['SELECT entryType, background FROM calendarColorRules', ['internalTest', '#fff']],
  [
    `SELECT vehicleId, teacherId, teacher.vacationFrom, teacher.vacationTo, teacher.isDeleted
     FROM vehiclesVacations AS vehicle JOIN teachersVacations AS teacher USING (vacationFrom, vacationTo, isDeleted)`,
    [id(1), id(1), at(1, 0), at(2, 0), 0],
  ],
];
