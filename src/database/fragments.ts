import { OPEN_END } from '../model/periods';

/** An entry that took place, or a document that was issued. The sign keeps SQLite from sorting all entries by status first. */
export const IS_DONE = '+entries.status = 2 AND entries.isDeleted IS NOT 1';

/** An entry that took place or is booked. */
export const IS_EVENT = 'entries.status IN (1, 2) AND entries.isDeleted IS NOT 1';

/** The driving test was passed. The sign keeps the index on results away, which finds every student's tests. */
export const PASSED = 'tests.isInternal = 0 AND +tests.passed = 1';

/** What a student entry costs. A price of -1 is none, but a charge of -1 is a discount. */
export const PRICE = `iif(
  price = -1 AND NOT EXISTS (SELECT 1 FROM charges WHERE charges.studentEntryId = studentEntries.rowid),
  0, coalesce(price, 0))`;

/** The date lies in the period of the first two values, both ends included. */
export const IN_PERIOD = 'entries.start BETWEEN ?1 AND ?2';

type Ids = readonly number[];

/**
 * Ids that a user chose, as `isChosen` takes them. A list that holds 0, or is left out, stands for all, with what belongs
 * to none in particular; an empty one finds nothing.
 */
export const chosen = (ids: Ids | 0 | null): Ids | null => (ids && !ids.includes(0) ? ids : null);

/** The same for sums of work and money, where a 0 alone finds nothing either. */
export const chosenForSum = (ids: Ids): Ids | null => (ids.some(Boolean) ? chosen(ids) : []);

/** Whether the id is one of those that are bound at the mark. */
export const isChosen = (id: string, mark: string) =>
  `(${mark} IS NULL OR ${id} IN (SELECT value FROM json_each(${mark})))`;

/** The student entries of one kind, beginning with their dates. */
export const entriesWith = (table: 'lessons' | 'tests' | 'theories' | 'charges') =>
  `entries CROSS JOIN studentEntries ON studentEntries.entryId = entries.rowid
  CROSS JOIN ${table} ON ${table}.studentEntryId = studentEntries.rowid`;

/** When a study file's agreement ends, a row of `studentFileAgreements AS links`. */
export const AGREEMENT_END = `coalesce(links.expirationDate, ${OPEN_END})`;

/** For a row of `students`: a student is active while one of the files is. */
export const IS_ACTIVE = `EXISTS (
  SELECT 1 FROM studentFiles WHERE studentId = students.rowid AND active = 1 AND isDeleted IS NOT 1)`;

/** First and last name of a row of `people`, or of the alias that it has, as official papers write them. */
export const fullName = (person = 'people') =>
  `trim(coalesce(${person}.firstName, '') || ' ' || coalesce(${person}.lastName, ''))`;

/** The names of a row of `people`, each a text also where the row has none. */
export const NAMES = `coalesce(people.firstName, '') AS firstName, coalesce(people.lastName, '') AS lastName,
  coalesce(people.nickName, '') AS nickName`;

/** What the user calls a row of `people`, or of the alias that it has: the nickname stands in the middle. */
export const formattedName = (person = 'people') => `trim(
  coalesce(${person}.firstName, '') || iif(coalesce(${person}.nickName, '') = '', '', ' (' || ${person}.nickName || ')')
  || ' ' || coalesce(${person}.lastName, ''))`;

/** A plate of seven digits is written in three groups. */
const PLATE = `iif(length(licensePlate) = 7,
  format('%d-%03d-%02d', licensePlate / 100000, licensePlate / 100 % 1000, licensePlate % 100), CAST(licensePlate AS TEXT))`;

/** What the user calls a row of `vehicles`. */
export const VEHICLE_NAME = `coalesce(nullif(vehicles.description, ''), ${PLATE}, '')`;
