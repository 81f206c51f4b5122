/*
 * Gives the ways to split test results, each with a `count` that turns a time span and ids into
 * labelled groups. The splits by teacher, vehicle and tester come from `chosen`, which adds a
 * total; the others ignore the ids and cut by fixed bounds. The managers answer bare counts, and
 * labels are put on by position, so the order of the counts must match the order of the ids,
 * ranges or groups that were asked for.
 */
import type { TimeSpan } from '../../core/TimeSpan';
import type { TestCounts } from '../../database/figures/testStatistics';
import { testersManager } from '../../managers/TestersManager';
import { testsManager } from '../../managers/TestsManager';
import type { Tester } from '../../model/Tester';
import { addDays, today, toSeconds } from '../../platform/DateUtils';
import type { Selection, TextSetting } from '../../ui/selections';
import { teachers, vehicles } from '../../ui/selections';

/** How the tests of one group ended. One that isn't `always` shown is left out without tests. */
export interface Group extends TestCounts {
  label: string;
  always?: boolean;
}

export interface Category {
  text: string;
  /** Whose tests are counted, where the user chooses. */
  among?: { selection: Selection<{ id: number }>; setting: TextSetting };
  /**
   * The ids matter only to a category with `among`; the others take the span alone.
   */
  count: (span: TimeSpan, ids: readonly number[]) => Promise<Group[]>;
}

/**
 * The lower bounds of the age groups. Each group ends where the next begins, and the last has no
 * end, so the labels run 0-18, 18-22, 22-30, 30-45 and 45 and above.
 */
const AGES = [0, 18, 22, 30, 45];
const FIRST_HOUR = 7;
const LAST_HOUR = 16;
const ATTEMPTS = 8;

/**
 * Pairs each count with a label by its index. The groups count as `always` shown unless the caller
 * passes false.
 */
const label = (counts: readonly TestCounts[], labelOf: (index: number) => string, always = true): Group[] =>
  counts.map((count, index) => ({ ...count, label: labelOf(index), always }));

const sum = (counts: readonly TestCounts[], key: keyof TestCounts) =>
  counts.reduce((total, count) => total + count[key], 0);

/** The groups of records, and what they come to. */
function chosen<R extends { id: number }>(
  text: string,
  selection: Selection<R>,
  setting: TextSetting,
  total: string,
  load: (span: TimeSpan, ids: readonly number[]) => Promise<TestCounts[]>,
  unknown?: string,
): Category {
  return {
    text,
    among: { selection: selection as unknown as Selection<{ id: number }>, setting },
    // With `unknown` given, id 0 stays and its group takes that text; without it 0 is dropped
    // before loading, so that `wanted` and the counts keep the same indices.
    count: async (span, ids) => {
      // For a record, 0 would be tests without any.
      const wanted = unknown ? ids : ids.filter((id) => id);
      const [{ records }, counts] = await Promise.all([selection.load(), load(span, wanted)]);
      // An id whose record is no longer found still gets its group, under `unknown` or an empty
      // label.
      const nameOf = (id: number) => {
        const record = records.find((one) => one.id === id);
        return record ? selection.labelFn(record) : (unknown ?? '');
      };
      const [passed, failed, without] = [sum(counts, 'passed'), sum(counts, 'failed'), sum(counts, 'unknown')];
      // The groups of single records vanish when they have no tests, but the total stays even at
      // zero.
      return [
        ...label(counts, (index) => nameOf(wanted[index]!), false),
        { label: total, passed, failed, unknown: without, always: true },
      ];
    },
  };
}

const testers: Selection<Tester> = {
  title: 'בוחנים',
  prompt: 'בחר בוחנים',
  labelForAll: 'כל הבוחנים',
  labelFn: (tester) => tester.getFormattedName(),
  labelClsFn: () => '',
  load: async () => testersManager.getTesters(),
};

/** The same moment so many years ago. */
function yearsAgo(date: Date, years: number): Date {
  // `setFullYear` changes the date it is called on, so a copy is moved. 29 February becomes 1
  // March where the year reached has none.
  const moved = new Date(date);
  moved.setFullYear(moved.getFullYear() - years);
  return moved;
}

/**
 * Turns ages into birth dates: the older the group, the earlier the dates. `minBirthDate`
 * therefore holds the later date and `maxBirthDate` the earlier one. For 18 they are the day
 * before today's date 18 years ago, and this moment 22 years ago. The last group has no next age
 * and passes 0.
 */
function countByAge(span: TimeSpan): Promise<TestCounts[]> {
  const now = new Date();
  const groups = AGES.map((age, index) => {
    const youngest = age ? addDays(yearsAgo(today(), age), -1) : today();
    const next = AGES[index + 1];
    return { minBirthDate: toSeconds(youngest), maxBirthDate: next ? toSeconds(yearsAgo(now, next)) : 0 };
  });
  return testsManager.countingTestsForAge(span, groups);
}

async function countByHour(span: TimeSpan): Promise<Group[]> {
  // One range for each hour from 7 to 15, as the last hour is left out here. With the open ranges
  // 0-7 and 16-24 around them that makes 11, which cover the whole day.
  const hours = Array.from({ length: LAST_HOUR - FIRST_HOUR }, (_, index) => FIRST_HOUR + index);
  const ranges = [[0, FIRST_HOUR], ...hours.map((hour) => [hour, hour + 1]), [LAST_HOUR, 24]] as [number, number][];
  const counts = await testsManager.countingTestsForFullHours(
    span,
    ranges.map(([start, finish]) => ({ start, finish })),
  );
  return counts.map((count, index) => {
    const [start, finish] = ranges[index]!;
    // Start 0 marks the range before the working hours. It and the one that ends at 24 have no
    // `always`, so they show only when they hold tests.
    if (!start) return { ...count, label: `עד ל${FIRST_HOUR}:00` };
    if (finish === 24) return { ...count, label: `מ${LAST_HOUR}:00` };
    return { ...count, label: `בין ${start}:00 ל ${finish}:00`, always: true };
  });
}

/** What the results can be told apart by, in the order in which a setting counts them. */
export const categories: readonly Category[] = [
  chosen('מורים', teachers, 'testsStatisticsCategoryTeachersFilter', 'סך לכלל המורים שנבחרו', (span, ids) =>
    testsManager.countingTestsForTeachers(span, ids),
  ),
  chosen('רכבים', vehicles, 'testsStatisticsCategoryVehiclesFilter', 'סך לכלל הרכבים שנבחרו', (span, ids) =>
    testsManager.countingTestsForVehicles(span, ids),
  ),
  chosen(
    'בוחנים',
    testers,
    'testsStatisticsCategoryTestersFilter',
    'סך לכלל הבוחנים שנבחרו',
    (span, ids) => testsManager.countingTestsForTesters(span, ids),
    'בוחן לא ידוע',
  ),
  {
    text: 'מגדר (זכר ונקבה)',
    // Index 0 is men and any other index women, so the manager has to answer in that order.
    count: async (span) =>
      label(await testsManager.countingTestsForGender(span), (index) => (index ? 'נשים' : 'גברים')),
  },
  {
    text: 'גיל',
    count: async (span) =>
      label(await countByAge(span), (index) => {
        // One count more than there are ages is expected at the end, for those whose age wasn't
        // entered.
        if (index === AGES.length) return 'לא הוזן';
        return index === AGES.length - 1 ? `${AGES[index]} ומעלה` : `${AGES[index]}-${AGES[index + 1]}`;
      }),
  },
  { text: 'שעות', count: countByHour },
  {
    text: 'מספר הטסט',
    // Indices 0 to 7 are the first to the eighth test; index 8 gathers all later ones.
    count: async (span) =>
      label(await testsManager.countingTestsForNumTest(span, ATTEMPTS), (index) =>
        index < ATTEMPTS ? `טסט ${index + 1}` : `מעל טסט ${ATTEMPTS}`,
      ),
  },
];
