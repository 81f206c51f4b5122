/*
 * Checks the series and the totals at their edges, with a few records made by hand. Each test
 * starts from an empty school with one student, born on 15 June 2005 and entered on 1 February
 * 2025. The tests then add lessons, tests, charges or documents right at the border of a month, an
 * hour, an age or the year, and compare the answers with numbers that can be counted from the
 * lines above them.
 */
import { beforeEach, expect, test } from 'vitest';
import { aCharge, aLesson, anEntry, anInvoice, aReceipt, aStudent, aTest, at, emptySchool } from '../../../test/school';
import { TimeSpan } from '../../core/TimeSpan';
import { Income } from '../../model/Income';
import { IncomeReceipt } from '../../model/IncomeReceipt';
import type { Student } from '../../model/Student';
import { fromSeconds } from '../../platform/DateUtils';
import type { Database } from '../Database';

const time = (text: string) => fromSeconds(at(text));
const year = new TimeSpan(time('2025-01-01'), time('2025-12-31 23:59:59'));
/**
 * Spread into a record to give it a teacher and a vehicle; a record without this is there to show
 * that lists of chosen ids pass it over.
 */
const booked = { teacherId: 1, vehicleId: 1 };

let db: Database;
let student: Student;
let fileId: number;
beforeEach(async () => {
  db = await emptySchool();
  const birthDate = at('2005-06-15');
  student = await aStudent({ student: { birthDate, creationDate: at('2025-02-01') }, person: { gender: 1 } });
  fileId = student.files.first()!.id;
});

test('months and days begin with their first second, and all of them are there', async () => {
  // The first lesson lies in the last second of January and the second one in the first second of
  // February, so a border that is off by one second changes both months.
  for (const start of ['2025-01-31 23:59:59', '2025-02-01', '2025-02-28 10:00']) {
    await aLesson({ fileId, ...booked, start });
  }
  await aLesson({ fileId, ...booked, start: '2025-02-28 11:00', status: 3 });
  await aLesson({ fileId, ...booked, vehicleId: 2, start: '2025-02-28 12:00' });

  const byMonth = await db.countingMonthlyLessonsByYear(time('2025-08-08'));
  // February has three: two with vehicle 1 and one with vehicle 2. The cancelled lesson is not
  // counted.
  expect(byMonth.map(({ cnt }) => cnt)).toEqual([1, 3, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0]);
  const ofThese = await db.countingAllStatusMonthlyLessonsByYearFilterVehicle(time('2025-08-08'), [1], [1]);
  expect(ofThese[1]).toEqual({ cntComplete: 2, cntCancelled: 1, cntCancelledCharged: 0 });
  // With 0 in the list, the lesson of vehicle 2 counts as well, so 2 completed lessons become 3.
  const all = await db.countingAllStatusMonthlyLessonsByYearFilterVehicle(time('2025-08-08'), [0, 1], [0, 1]);
  expect(all[1]).toEqual({ cntComplete: 3, cntCancelled: 1, cntCancelledCharged: 0 });
  const byDay = await db.countingDailyLessonsByMonthFilterVehicle(time('2025-02-10 12:00'), [1]);
  // February 2025 has 28 days: a lesson on the first, 26 empty days, and one on the last. The
  // cancelled lesson and that of vehicle 2 are left out.
  expect(byDay.map(({ cnt }) => cnt)).toEqual([1, ...Array(26).fill(0), 1]);
  // A leap year, with no lessons at all: empty days still get their rows.
  expect(await db.countingDailyLessonsByMonthFilterVehicle(time('2024-02-10'), [1])).toHaveLength(29);
  expect((await db.countingMonthlyNewStudentsByYear(year.start))[1]).toEqual({ cnt: 1 });
});

test('income is what came in, with a receipt of its own or one that an invoice carries', async () => {
  const studentId = student.id;
  await aReceipt({ studentId, sum: 100.5, start: '2025-03-01' });
  await aReceipt({ studentId, sum: 70, start: '2025-03-01', status: 3 });
  await anInvoice({ studentId, sum: 50, start: '2025-03-31 23:00', withReceipt: true });
  await anInvoice({ studentId, sum: 900, start: '2025-03-31' });
  // The receipt of 100.5 and the invoice of 50 that carries a receipt. The cancelled receipt of 70
  // and the invoice of 900 without one bring in nothing.
  expect((await db.sumMonthlyReceiptsByYear(year.start))[2]).toEqual({ sumIncome: 150.5 });
  // The totals choose by the vehicle and teacher on the link between student and document, so
  // these are set there and not on the document.
  await db.query('UPDATE studentReceipts SET vehicleId = 1, teacherId = 1');
  await db.query('UPDATE studentInvoices SET vehicleId = 1, teacherId = 1');
  expect(await db.sumStudentReceiptsByTimeSpanAndVehicles(year, [1], [1])).toEqual({ amount: 150.5, count: 2 });
  // Here both invoices count, 50 + 900, whether or not a receipt came with them.
  expect(await db.sumStudentInvoicesByTimeSpanAndVehicles(year, [1], [1])).toEqual({ amount: 950, count: 2 });
  // A list of nothing but 0 chooses no invoice, unlike a list that has 0 beside an id.
  expect(await db.sumStudentInvoicesByTimeSpanAndVehicles(year, [0], [1])).toEqual({ amount: 0, count: 0 });

  // Once, the receipt of a cancelled income stayed valid.
  const cancelled = new Income();
  cancelled.entry = anEntry({ start: '2025-03-01', status: 3 });
  const { id: incomeId } = await cancelled.saveIncludingHasOneAssociations();
  const { receiptId } = await aReceipt({ studentId, sum: 30, start: '2025-03-01' });
  // This link is what ties the receipt to the cancelled income. If the receipt still counted,
  // March would come to 180.5.
  await new IncomeReceipt({ incomeId, receiptId }).save();
  expect((await db.sumMonthlyReceiptsByYear(year.start))[2]).toEqual({ sumIncome: 150.5 });
});

test('the work of a time span, for chosen vehicles and teachers', async () => {
  await aLesson({ fileId, ...booked, start: '2025-01-01', minutes: 45 });
  await aLesson({ fileId, ...booked, start: '2025-12-31 23:59:59', minutes: 30, status: 4 });
  // One second after the span, so it must not count.
  await aLesson({ fileId, ...booked, start: '2026-01-01' });
  await aLesson({ fileId, start: '2025-05-05', minutes: 90 });
  await aTest({ fileId, ...booked, start: '2025-05-05', passed: 1 });
  await aTest({ fileId, ...booked, start: '2025-05-05', passed: 1, isInternal: 1 });
  await aTest({ fileId, ...booked, start: '2025-05-05' });
  await aCharge({ fileId, ...booked, start: '2025-05-05', price: -20.25 });

  // The 0 that stands for "all" in a prompt's answer must not match entries without a vehicle.
  const work = [year, [0, 1], [0, 1]] as const;
  expect(await db.countingLessonsByTimeSpanAndVehicles(...work)).toBe(2);
  // 45 + 30 minutes: the first and the last second of the year both belong to it, and so does the
  // lesson with status 4. The 90 minutes without a vehicle do not.
  expect(await db.sumLessonsByTimeSpanAndVehicles(...work)).toBe(75);
  expect(await db.countingTestsByTimeSpanAndVehicles(...work)).toBe(1);
  expect(await db.countingInternalTestsByTimeSpanAndVehicles(...work)).toBe(1);
  // A discount is stored as a negative price and comes back as a positive amount.
  expect(await db.sumDiscountsByTimeSpanAndVehicles(...work)).toEqual({ amount: 20.25, count: 1 });
  // An empty list chooses nothing, rather than everything.
  expect(await db.countingLessonsByTimeSpanAndVehicles(year, [], [1])).toBe(0);
});

test('how driving tests ended, by one thing at a time', async () => {
  const unknown = (await aStudent({ file: { testBalance: 1 } })).files.first()!.id;
  const at0 = { ...booked, testerId: 3 };
  // Outside the year, so no answer counts it, yet it makes the test in March the student's second.
  await aTest({ fileId, ...at0, start: '2024-12-01 07:00', passed: 0 });
  await aTest({ fileId, ...at0, start: '2025-03-01 06:59:59', passed: 0 });
  await aTest({ fileId, ...booked, start: '2025-04-01 07:00', passed: 1 });
  await aTest({ fileId: unknown, ...at0, start: '2025-05-01 23:59:59', passed: 2 });
  // An internal test, which must not show up in any of the answers below.
  await aTest({ fileId, ...booked, start: '2025-05-01', passed: 1, isInternal: 1 });
  // Tests without a stored result have to count as unknown too.
  await db.query('UPDATE tests SET passed = NULL WHERE passed = 2');

  // Writes each group as three digits, so '011' is none passed, one failed, one unknown. It stays
  // readable only while counts are below 10.
  const results = async (counts: Promise<{ passed: number; failed: number; unknown: number }[]>) =>
    (await counts).map(({ passed, failed, unknown }) => `${passed}${failed}${unknown}`).join(' ');
  const hours = [new TimeSpan(0, 7), new TimeSpan(7, 8), new TimeSpan(8, 16), new TimeSpan(16, 24)];
  // The answer keeps the order of the ids asked for, and a teacher without tests gets a row of
  // zeros.
  expect(await results(db.countingTestsForTeachers(year, [2, 1]))).toBe('000 111');
  expect(await results(db.countingTestsForTeachers(year, []))).toBe('');
  // The first group, for 0, holds the passed test, which was entered without a tester.
  expect(await results(db.countingTestsForTesters(year, [0, 3]))).toBe('100 011');
  expect(await results(db.countingTestsForGender(year))).toBe('001 110');
  // 06:59:59 falls in the first span and 07:00 in the second: a span includes its start and
  // excludes its end.
  expect(await results(db.countingTestsForFullHours(year, hours))).toBe('010 100 000 001');
  // The one student's first test was the year before, the other's at another school.
  expect(await results(db.countingTestsForNumTest(year, 2))).toBe('000 011 100');

  // As the screen gives them: the youngest of a group a day before the birthday, the oldest to the second.
  const group = (minAge: number, maxAge: number) => ({
    minBirthDate: at(`${2025 - minAge}-06-15`) - 86_400,
    maxBirthDate: maxAge && at(`${2025 - maxAge}-06-15`) + 3600,
  });
  // The student's birthday lies exactly on the border at 20, and the tests belong to the older
  // group. Three groups give four rows, the last for a test that fits none of them.
  expect(await results(db.countingTestsForAge(year, [group(0, 20), group(20, 22), group(22, 0)]))).toBe(
    '000 110 000 001',
  );
});
