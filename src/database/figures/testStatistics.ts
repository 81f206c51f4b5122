import type { TimeSpan } from '../../core/TimeSpan';
import { CONDITION, FAILED, PASSED, UNKNOWN } from '../../model/testResults';
import { fromSeconds } from '../../platform/DateUtils';
import type { Binding } from '../../platform/sqlite/protocol';
import type { Database } from '../Database';
import { entriesWith, IN_PERIOD, IS_DONE } from '../fragments';
import { secondsOf } from '../periods';
import { broughtBy } from '../students/broughtAlong';

/** How the driving tests of one group ended. */
export interface TestCounts {
  passed: number;
  failed: number;
  unknown: number;
}

/** Birth dates in whole seconds: of the group's youngest and of its oldest; 0 for no oldest. */
export interface AgeGroup {
  minBirthDate: number;
  maxBirthDate: number;
}

const DAY = 86_400;

const TESTS = `${entriesWith('tests')}
  LEFT JOIN studentFiles ON studentFiles.rowid = studentEntries.studentFileId
  LEFT JOIN students ON students.rowid = studentFiles.studentId
  LEFT JOIN people ON people.rowid = students.personId`;

/** Which group, which result, how many tests. */
type Result = [group: number, passed: number, count: number];

/** Any value that is no result reads as unknown. */
const RESULT = `iif(passed IN (${FAILED}, ${PASSED}, ${CONDITION}), passed, ${UNKNOWN})`;

async function resultsBy(
  db: Database,
  timeSpan: TimeSpan,
  group: string,
  values: readonly Binding[] = [],
): Promise<Result[]> {
  const { rows } = await db.query(
    `SELECT ${group}, ${RESULT}, count(*) FROM ${TESTS}
     WHERE ${IN_PERIOD} AND ${IS_DONE} AND tests.isInternal = 0 GROUP BY 1, 2`,
    [...secondsOf(timeSpan), ...values],
  );
  return rows as Result[];
}

function toCounts(groups: readonly number[], results: readonly Result[]): TestCounts[] {
  const count = (group: number, result: number) =>
    results.reduce((sum, [of, passed, tests]) => (of === group && passed === result ? sum + tests : sum), 0);
  return groups.map((group) => ({
    passed: count(group, PASSED) + count(group, CONDITION),
    failed: count(group, FAILED),
    unknown: count(group, UNKNOWN),
  }));
}

/** One element for each of `groups`, in their order; `group` tells which one a test belongs to. */
async function countByGroup(
  db: Database,
  timeSpan: TimeSpan,
  groups: readonly number[],
  group: string,
  values?: readonly Binding[],
): Promise<TestCounts[]> {
  return groups.length ? toCounts(groups, await resultsBy(db, timeSpan, group, values)) : [];
}

/** The place in a bound list of the first element that the test matches. */
const placeOf = (condition: string) => `(SELECT key FROM json_each(?3) WHERE ${condition} ORDER BY key LIMIT 1)`;

/** Which of the student's driving tests this one is, counted from the first; those brought along came before. */
const ATTEMPT = `(
  SELECT count(*) + ${broughtBy('studentFiles.studentId', 'tests')} FROM studentFiles AS earlierFiles
  CROSS JOIN studentEntries AS earlier ON earlier.studentFileId = earlierFiles.rowid
  CROSS JOIN tests AS earlierTests ON earlierTests.studentEntryId = earlier.rowid AND earlierTests.isInternal = 0
  CROSS JOIN entries AS earlierEntries ON earlierEntries.rowid = earlier.entryId
  WHERE earlierFiles.studentId = studentFiles.studentId
    AND earlierEntries.status = 2 AND earlierEntries.isDeleted IS NOT 1
    AND (earlierEntries.start, earlierEntries.rowid) <= (entries.start, entries.rowid))`;

const range = (length: number) => Array.from({ length }, (_, index) => index);

/** How the driving tests of a time span ended, by one thing at a time. */
export const testStatistics = {
  countingTestsForTeachers(this: Database, timeSpan: TimeSpan, teacherIds: readonly number[]): Promise<TestCounts[]> {
    return countByGroup(this, timeSpan, teacherIds, 'coalesce(studentEntries.teacherId, 0)');
  },

  countingTestsForVehicles(this: Database, timeSpan: TimeSpan, vehicleIds: readonly number[]): Promise<TestCounts[]> {
    return countByGroup(this, timeSpan, vehicleIds, 'coalesce(studentEntries.vehicleId, 0)');
  },

  /** The id 0 stands for tests without a known tester. */
  countingTestsForTesters(this: Database, timeSpan: TimeSpan, testerIds: readonly number[]): Promise<TestCounts[]> {
    return countByGroup(this, timeSpan, testerIds, 'coalesce(tests.testerId, 0)');
  },

  /** Men, then women. */
  countingTestsForGender(this: Database, timeSpan: TimeSpan): Promise<TestCounts[]> {
    return countByGroup(this, timeSpan, [0, 1], 'people.gender');
  },

  /** The groups from young to old, then the students whose birth date is not known. */
  countingTestsForAge(this: Database, timeSpan: TimeSpan, ageGroups: readonly AgeGroup[]): Promise<TestCounts[]> {
    // A birthday belongs to the older group, though the bounds that are given leave that day out.
    const bounds = ageGroups.map(({ minBirthDate, maxBirthDate }) => [
      maxBirthDate || Number.MIN_SAFE_INTEGER,
      minBirthDate + DAY,
    ]);
    const group = placeOf('students.birthDate > value ->> 0 AND students.birthDate <= value ->> 1');
    return countByGroup(
      this,
      timeSpan,
      range(ageGroups.length + 1),
      `iif(coalesce(students.birthDate, 0) = 0, ${ageGroups.length}, ${group})`,
      [JSON.stringify(bounds)],
    );
  },

  async countingTestsForFullHours(
    this: Database,
    timeSpan: TimeSpan,
    hourRanges: readonly TimeSpan<number>[],
  ): Promise<TestCounts[]> {
    const results = await resultsBy(this, timeSpan, 'entries.start');
    const rangeOf = (start: number) => {
      const hour = fromSeconds(start).getHours();
      return hourRanges.findIndex((range) => hour >= range.start && hour < range.finish);
    };
    return toCounts(
      range(hourRanges.length),
      results.map(([start, ...result]) => [rangeOf(start), ...result]),
    );
  },

  /** The students' first tests, their second ones and so on; the last element counts all that follow. */
  countingTestsForNumTest(this: Database, timeSpan: TimeSpan, maxNumberTest: number): Promise<TestCounts[]> {
    return countByGroup(this, timeSpan, range(maxNumberTest + 1), `min(${ATTEMPT} - 1, ?3)`, [maxNumberTest]);
  },
};
