/*
 * Pins down the arithmetic on times of day: fractions of a minute, midnight, and seconds that are
 * dropped.
 */
import { expect, test } from 'vitest';
import { atTimeOf, finishOf, minutesUntil } from './times';

const at = (time: string) => new Date(`2026-03-01 ${time}`);

// 40.5 minutes are 2430 seconds. A third of a minute has no exact binary form, so the last row
// needs the rounding to whole seconds.
test.each([
  ['10:00', 40.5, '2026-03-01 10:40:30'],
  ['10:00', 0, '2026-03-01 10:00'],
  ['23:30', 40, '2026-03-02 00:10'],
  ['10:00:20', 40 + 1 / 3, '2026-03-01 10:40:40'],
])('%s and %d minutes end at %s', (start, minutes, finish) => {
  expect(finishOf(at(start), minutes)).toEqual(new Date(finish));
});

// From 23:30 to 00:10 the difference is -1400 minutes, and a day of 1440 added makes 40.
test.each([
  ['10:00', '11:15', 75],
  ['10:00', '10:45:59', 45],
  ['23:30', '00:10', 40],
  ['10:00', '10:00', 0],
])('from %s to %s are %d minutes, on whichever days', (start, finish, minutes) => {
  expect(minutesUntil(at(start), new Date(`2026-05-07 ${finish}`))).toBe(minutes);
});

test('a day takes the hour and minute of another moment', () => {
  expect(atTimeOf(new Date('2026-03-27 18:00'), at('10:40:30'))).toEqual(new Date('2026-03-27 10:40'));
});
