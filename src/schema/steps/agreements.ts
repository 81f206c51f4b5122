/**
 * Holds the rows for four price agreements and for the clauses that set their prices. A clause
 * points to its agreement by agreementId, which has to equal the _ROWID_ written out there, so the
 * two lists must be changed together. Shared columns come from small base objects that are spread
 * into every row.
 */
const simple = 1;
const complex = 2;
/**
 * Both agreements of this type, 3 and 4, have an 'additives' clause as well; agreements 1 and 2
 * have none.
 */
const complexPlus = 3;

/**
 * Spread first in each agreement, so that a field named after it wins: agreement 2 replaces the
 * price 0 by 3000, and agreement 1 alone turns isDefault on.
 */
const agreement = { lessonDuration: 40, agreementPrice: 0, isActive: 1, isDefault: 0, isDeleted: 0 };

/** The price agreements that a new school starts with. */
export const agreements = [
  { ...agreement, _ROWID_: 1, description: 'הסכם רגיל', agreementType: simple, orderIndex: 1, isDefault: 1 },
  {
    ...agreement,
    _ROWID_: 2,
    description: 'הסכם מורכב 28 שיעורים 1 טסט 1 מ.פ',
    agreementPrice: 3000,
    agreementType: complex,
    orderIndex: 2,
  },
  {
    ...agreement,
    _ROWID_: 3,
    description: 'הסכם מורכב + כל שיעור 10 חינם',
    agreementType: complexPlus,
    orderIndex: 3,
  },
  {
    ...agreement,
    _ROWID_: 4,
    description: 'הסכם מורכב + 28 שיעורים 1 טסט 1 מ.פ מחיר שיעור 100',
    agreementPrice: 3000,
    agreementType: complexPlus,
    orderIndex: 4,
  },
];

/**
 * Spread after the clause, so these three fields would win over fields of the same name in a
 * clause.
 */
const always = { start: 0, finish: 9999999999, isDeleted: 0 };

/**
 * One row for each pair of agreement and type. The rows name different columns on purpose: those
 * of agreement 1 give no amount or priceAfter, and an 'additives' row gives no price, so an insert
 * that names only the given columns leaves the others NULL.
 */
const clauses: Record<string, string | number>[] = [
  { agreementId: 1, type: 'lesson', price: 100 },
  { agreementId: 1, type: 'test', price: 265 },
  { agreementId: 1, type: 'internalTest', price: 150 },
  { agreementId: 1, type: 'theory', price: 0 },
  { agreementId: 2, type: 'lesson', price: 0, amount: 28, priceAfter: 100 },
  { agreementId: 2, type: 'test', price: 0, amount: 1, priceAfter: 265 },
  { agreementId: 2, type: 'internalTest', price: 0, amount: 1, priceAfter: 150 },
  { agreementId: 2, type: 'theory', price: 0, amount: 0, priceAfter: 0 },
  { agreementId: 3, type: 'lesson', price: 100, amount: 999, priceAfter: 100 },
  { agreementId: 3, type: 'test', price: 265, amount: 999, priceAfter: 265 },
  { agreementId: 3, type: 'internalTest', price: 150, amount: 9, priceAfter: 150 },
  { agreementId: 3, type: 'theory', price: 0, amount: 0, priceAfter: 0 },
  { agreementId: 3, type: 'additives', afterTest: 999, afterTestLessonPrice: 100, freeLessonsAfter: 10 },
  { agreementId: 4, type: 'lesson', price: 0, amount: 999, priceAfter: 100 },
  { agreementId: 4, type: 'test', price: 0, amount: 1, priceAfter: 265 },
  { agreementId: 4, type: 'internalTest', price: 0, amount: 1, priceAfter: 150 },
  { agreementId: 4, type: 'theory', price: 0, amount: 0, priceAfter: 0 },
  { agreementId: 4, type: 'additives', afterTest: 2, afterTestLessonPrice: 100, freeLessonsAfter: 999 },
];

/** What each kind of entry costs under those agreements. */
export const agreementDateRanges = clauses.map((clause) => ({ ...clause, ...always }));
