/*
 * Pins down the date helpers and the pattern formatter with fixed dates in local time. The
 * comparisons give 1 for an earlier first date, the reverse of what a sort in rising order
 * expects. Some helpers change the date they are given and others return a new one, and the tests
 * hold them to that.
 */
import { expect, test } from 'vitest';
import * as DateUtils from './DateUtils';
import { formatDate } from './formatDate';

test('a comparison gives 1 when its first date is the earlier one', () => {
  const { compare, compareDates, compareTimes } = DateUtils;
  const at = (text: string) => new Date(text);
  expect(compareDates(at('2024-03-05T23:59'), at('2024-03-06T00:01'))).toBe(1);
  expect(compareDates(at('2024-03-05T08:00'), at('2024-03-05T22:00'))).toBe(0);
  expect(compareDates(at('2025-01-01T00:00'), at('2024-12-31T00:00'))).toBe(-1);
  // Seconds and days don't count here: both times are minute 630 of their day.
  expect(compareTimes(at('2024-03-05T10:30:59'), at('2024-03-09T10:30:00'))).toBe(0);
  expect(compareTimes(at('2024-03-05T09:59'), at('2024-03-04T10:00'))).toBe(1);
  expect(compare(at('2024-03-05T09:59'), at('2024-03-05T09:59:01'))).toBe(1);
});

test('a week starts on its Sunday at midnight, also where a day has 23 hours', () => {
  const saturday = new Date('2024-03-30T15:00');
  // Saturday is day 6, so 30 - 6 gives the 24th. Going back 6 times 24 hours would miss midnight
  // if the clock changed in between.
  expect(DateUtils.getSundayOfWeek(saturday)).toEqual(new Date('2024-03-24T00:00'));
  expect(saturday).toEqual(new Date('2024-03-30T15:00'));
  expect(DateUtils.getSundayOfWeek(new Date('2024-03-31T15:00'))).toEqual(new Date('2024-03-31T00:00'));
});

test('days have bounds, which lie outside the time between them', () => {
  const [start, finish] = [new Date('2024-03-05T12:00'), new Date('2024-03-05T12:00')];
  DateUtils.setTimeToMidnight(start);
  DateUtils.changeTimeTo235959(finish);
  expect([start, finish]).toEqual([new Date('2024-03-05T00:00'), new Date('2024-03-05T23:59:59.999')]);
  expect(DateUtils.doesDateFallBetween(start, start, finish)).toBe(false);
  expect(DateUtils.doesDateFallBetween(new Date('2024-03-05T23:59:59'), start, finish)).toBe(true);
});

test.each([
  ['l, j F Y, H:i', 'שלישי, 5 מרץ 2024, 08:07'],
  ['D d/m/y', 'ג 05/03/24'],
  ['j/n/y G:i:s', '5/3/24 8:07:09'],
])('a date reads "%s"', (pattern, text) => {
  const date = new Date('2024-03-05T08:07:09');
  expect(formatDate(date, pattern)).toBe(text);
  // The date has no milliseconds, so whole seconds lose nothing.
  expect(formatDate(DateUtils.toSeconds(date), pattern)).toBe(text);
});
