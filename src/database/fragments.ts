/** An entry that took place, or a document that was issued. */
export const IS_DONE = 'entries.status = 2 AND entries.isDeleted IS NOT 1';

/** The driving test was passed. The sign keeps the index on results away, which finds every student's tests. */
export const PASSED = 'tests.isInternal = 0 AND +tests.passed = 1';

/** What a student entry costs. A price of -1 is none, but a charge of -1 is a discount. */
export const PRICE = `iif(
  price = -1 AND NOT EXISTS (SELECT 1 FROM charges WHERE charges.studentEntryId = studentEntries.rowid),
  0, coalesce(price, 0))`;

/** The date lies in the period of the first two values, both ends included. */
export const IN_PERIOD = 'entries.start BETWEEN ?1 AND ?2';

/** The id is in the list that is bound there; the 0 that stands for "all" in a prompt's answer is none. */
export const isAmong = (id: string, mark: string) => `${id} IN (SELECT value FROM json_each(${mark}) WHERE value > 0)`;

/** The student entries of one kind, beginning with their dates. */
export const entriesWith = (table: 'lessons' | 'tests' | 'theories' | 'charges') =>
  `entries CROSS JOIN studentEntries ON studentEntries.entryId = entries.rowid
  CROSS JOIN ${table} ON ${table}.studentEntryId = studentEntries.rowid`;

/** For a row of `students`: a student is active while one of the files is. */
export const IS_ACTIVE = `EXISTS (
  SELECT 1 FROM studentFiles WHERE studentId = students.rowid AND active = 1 AND isDeleted IS NOT 1)`;

/** First and last name of a row of `people`, or of the alias that it has. */
export const fullName = (person = 'people') =>
  `trim(coalesce(${person}.firstName, '') || ' ' || coalesce(${person}.lastName, ''))`;

/** The names of a row of `people`, each a text also where the row has none. */
export const NAMES = `coalesce(people.firstName, '') AS firstName, coalesce(people.lastName, '') AS lastName,
  coalesce(people.nickName, '') AS nickName`;

/** What the user calls a row of `vehicles`. */
export const VEHICLE_NAME = "coalesce(nullif(vehicles.description, ''), vehicles.licensePlate, '')";
