/*
 * Lists the students who may be put up for the driving test on a day, with the figures needed to
 * choose among them. The work has two stages: facts about the files are narrowed in SQL and then
 * judged by isCandidate, and a second query reads names, counts, dates and balances for the files
 * that remain. Sorting comes last, in memory, by the keys the caller gives.
 */
import { endOfDay, toSeconds } from '../../platform/DateUtils';
import { isCandidate, loadFacts } from '../calendar/candidacy';
import type { Database } from '../Database';
import { AGREEMENT_END, chosen, IS_DONE, isChosen, VEHICLE_NAME } from '../fragments';
import { keepBilledEntries } from '../money/billedEntries';
import { reservedCents, studentBalances } from '../money/studentBalances';
import { broughtInFile } from '../students/broughtAlong';
import type { SortKey } from './studentReports';

/**
 * The names are tied to the column aliases in CANDIDATES and to SORT_FIELDS, so they have to
 * change together.
 */
export interface TestCandidate {
  studentId: number;
  firstName: string;
  lastName: string;
  phone: string;
  numOfTest: number;
  /** Dates are whole seconds, 0 for none. */
  lastTestDate: number;
  numOfLessons: number;
  lastLessonDate: number;
  numOfInternalTest: number;
  lastInternalTestDate: number;
  theoryDate: number;
  creationDate: number;
  vehicleDescription: string;
  /** What is left when all that is reserved has been paid. */
  balanceWithResevartions: number;
}

/** What the numbers of the sort options stand for. */
const SORT_FIELDS: Record<number, keyof TestCandidate> = {
  1: 'numOfTest',
  2: 'lastTestDate',
  3: 'numOfLessons',
  4: 'lastLessonDate',
  5: 'numOfInternalTest',
  6: 'lastInternalTestDate',
  7: 'balanceWithResevartions',
  8: 'vehicleDescription',
  9: 'theoryDate',
  10: 'creationDate',
};

/**
 * The first key on which two students differ decides; numbers without a field are skipped. With
 * keys 1 descending and 4 ascending, 3 tests come before 2, and among equals the earlier last
 * lesson comes first. If no key tells them apart, the stable sort keeps the order of the query.
 */
function compareBy(keys: readonly SortKey[]) {
  return (a: TestCandidate, b: TestCandidate): number => {
    for (const { value, descOrder } of keys) {
      const field = SORT_FIELDS[value];
      if (!field) continue;
      const [first, second] = [a[field], b[field]];
      const order = typeof first === 'string' ? first.localeCompare(String(second), 'he') : first - Number(second);
      if (order) return descOrder ? -order : order;
    }
    return 0;
  };
}

/**
 * Counts within one file, not over all files of the student. The coalesce turns max(start) over no
 * rows, which is null, into the 0 that stands for no date.
 */
const of = (table: string, answer: string, condition = 'true') => `coalesce((
  SELECT ${answer} FROM studentEntries
  CROSS JOIN ${table} ON ${table}.studentEntryId = studentEntries.rowid
  CROSS JOIN entries ON entries.rowid = studentEntries.entryId AND ${IS_DONE}
  WHERE studentEntries.studentFileId = studentFiles.rowid AND ${condition}), 0)`;

/**
 * Counts belong to the file, but the balance and what is reserved belong to the student. Reserved
 * sums are in cents: a balance of 50 with 26500 reserved gives 50 - 265 = -215. An empty phone
 * number is passed over like a missing one.
 */
const CANDIDATES = `
  SELECT students.rowid AS studentId, coalesce(firstName, '') AS firstName, coalesce(lastName, '') AS lastName,
    coalesce(nullif(cellPhone, ''), nullif(homePhone, ''), workPhone, '') AS phone,
    ${of('tests', 'count(*)', 'isInternal = 0')} + ${broughtInFile('tests')} AS numOfTest,
    ${of('tests', 'max(start)', 'isInternal = 0')} AS lastTestDate,
    ${of('lessons', 'count(*)')} + ${broughtInFile('lessons')} AS numOfLessons,
    ${of('lessons', 'max(start)')} AS lastLessonDate,
    ${of('tests', 'count(*)', 'isInternal = 1')} + ${broughtInFile('internalTests')} AS numOfInternalTest,
    ${of('tests', 'max(start)', 'isInternal = 1')} AS lastInternalTestDate,
    coalesce(theoryDate, 0) AS theoryDate, coalesce(creationDate, 0) AS creationDate,
    ${VEHICLE_NAME} AS vehicleDescription,
    round(balance - ${reservedCents('students.rowid')} / 100, 2) AS balanceWithResevartions
  FROM studentFiles
  JOIN students ON students.rowid = studentFiles.studentId
  JOIN people ON people.rowid = students.personId
  JOIN vehicles ON vehicles.rowid = studentFiles.defaultVehicleId
  JOIN (${studentBalances(
    'SELECT studentId FROM studentFiles WHERE rowid IN (SELECT value FROM json_each(?1))',
  )}) AS balances ON balances.studentId = students.rowid
  WHERE studentFiles.rowid IN (SELECT value FROM json_each(?1))`;

/**
 * Of the agreements that end after the moment ?1, the one that ends soonest; null if there is
 * none.
 */
const AGREEMENT = `(
  SELECT agreementId FROM studentFileAgreements AS links
  WHERE links.studentFileId = studentFiles.rowid AND links.isDeleted IS NOT 1 AND ${AGREEMENT_END} > ?1
  ORDER BY ${AGREEMENT_END} LIMIT 1)`;

export const testCandidates = {
  /**
   * The students who may be put up for the driving test on a day, by the same rules as one alone. Without a licence
   * category, as tests of old schools have none, those for all of them.
   */
  async loadTestCandidatesStudents(
    this: Database,
    date: Date,
    licenseCategory: number | null | undefined,
    sortKeys: readonly SortKey[],
    vehicleIds: readonly number[],
    agreementIds: readonly number[],
  ): Promise<TestCandidate[]> {
    // The end of the day, so that the rules are judged with the whole day included.
    const time = toSeconds(endOfDay(date));
    // The values given here begin at ?2, as ?1 is the time that AGREEMENT also uses. A category of
    // 0 becomes null, like a missing one, and lifts that limit.
    const facts = await loadFacts(
      this,
      time,
      `studentFiles.active = 1 AND NOT hasTest AND (?2 IS NULL OR licenseCategory = ?2)
       AND ${isChosen('studentFiles.defaultVehicleId', '?3')} AND ${isChosen(AGREEMENT, '?4')}`,
      [licenseCategory || null, chosen(vehicleIds), chosen(agreementIds)],
    );
    const files = facts.filter((file) => isCandidate(file, time)).map(({ studentFileId }) => studentFileId);
    // Awaited before the query that reads the balances, the same order as in the report of debts.
    await keepBilledEntries(this);
    const { rows } = await this.executeQuery(CANDIDATES, [files]);
    return (rows as unknown as TestCandidate[]).sort(compareBy(sortKeys));
  },
};
