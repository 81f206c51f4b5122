/*
 * Checks the arithmetic of the week grid: which rows exist and which are shown, the column of each
 * overlapping entry, the place of its tile in percent, and what surrounds a slot. Times are
 * written as clock text and turned into minutes of the day, the unit in which the grid counts.
 */
import { describe, expect, test } from 'vitest';
import { getColumns, getGridHours, getNeighbours, getShownHours, placeEntries, type Span } from './weekGrid';

/**
 * The end of a day can be written as 24:00, which gives 1440.
 */
const minutes = (time: string) => {
  const [hours = 0, rest = 0] = time.split(':').map(Number);
  return hours * 60 + rest;
};
/** "8:00-8:40" as minutes. */
const span = (text: string): Span => {
  const [start = '', finish = ''] = text.split('-');
  return { start: minutes(start), finish: minutes(finish) };
};

const WORK = span('8:00-22:00');

describe('rows', () => {
  // Gives the first and the last visible row of a 40-minute grid, with the working hours among the
  // spans as in the real view.
  const shown = (...entries: string[]) => {
    const hours = getShownHours(getGridHours(40, WORK.start), 40, [WORK, ...entries.map(span)]);
    return [hours[0], hours.at(-1)];
  };

  // Rows are added only as far as an entry needs them: 7:30 lies in the row of 7:20, and 23:10 in
  // the row of 22:40. The last row of the plain working day, 21:20, ends at 22:00.
  test.each([
    [[], '8:00', '21:20'],
    [['7:30-8:10'], '7:20', '21:20'],
    [['22:30-23:10'], '8:00', '22:40'],
    [['0:10-1:00', '23:30-24:00'], '0:40', '23:20'],
  ])('with %j', (entries, first, last) => {
    expect(shown(...entries)).toEqual([minutes(first), minutes(last)]);
  });

  // Rows are counted back from the start of work: 480 minus ten times 45 leaves 30, so 0:30. An
  // interval longer than the time before work leaves 8:00 as the first row.
  test.each([
    [40, '8:00', '0:40'],
    [45, '8:00', '0:30'],
    [40, '0:00', '0:00'],
    [1000, '8:00', '8:00'],
  ])('every %i minutes around %s the first one is at %s', (interval, start, first) => {
    expect(getGridHours(interval, minutes(start))[0]).toBe(minutes(first));
  });
});

// An entry takes the first free column, and entries that only touch do not overlap. In the second
// case 9:00 reuses column 1, which was freed at 9:00; in the third, 8:30 reuses column 0, freed at
// 8:10.
test.each([
  [
    ['8:00-9:00', '8:30-9:30', '9:00-10:00'],
    [0, 1, 0],
  ],
  [
    ['8:00-10:00', '8:30-9:00', '9:00-9:30'],
    [0, 1, 1],
  ],
  [
    ['7:00-8:10', '8:00-10:00', '8:30-9:00'],
    [0, 1, 0],
  ],
  [
    ['10:00-10:40', '10:00-10:40', '10:00-10:40'],
    [0, 1, 2],
  ],
])('%j stand in columns %j', (entries, columns) => {
  expect(getColumns(entries.map(span))).toEqual(columns);
});

test('a tile is as high as its entry is long, and gives way to those before it', () => {
  const entries = ['8:00-9:24', '8:30-9:30', '8:40-9:00'].map(span);
  const [first, second, third] = placeEntries(entries, WORK);
  // 84 of the 840 working minutes make a height of 10 percent.
  expect(first).toEqual({ top: 0, height: 10, width: 100, right: 0, layer: 0 });
  // In column 1 the tile gives up half of the width, in column 2 two thirds, and lies on a higher
  // layer.
  expect(second).toMatchObject({ width: 50, right: 50, layer: 1 });
  expect(third!.width).toBeCloseTo(33.33);
  expect(third!.right).toBeCloseTo(66.67);
  // Of the 80 minutes shown the entry covers 0:40 to 1:20, hence 50 percent. The entry in the next
  // line ends before the span begins, yet keeps a tile at the top as high as its 20 minutes.
  expect(placeEntries([span('0:10-1:20')], span('0:40-2:00'))[0]).toMatchObject({ top: 0, height: 50 });
  expect(placeEntries([span('0:10-0:30')], span('0:40-2:00'))[0]).toMatchObject({ top: 0, height: 25 });
});

test('a slot knows what is before it, in it and after it', () => {
  const entries = ['8:00-8:40', '9:00-9:40', '9:20-10:00', '9:40-10:20', '12:00-12:40'].map(span);
  const around = (slot: string) => getNeighbours(entries, ({ start }) => start, span(slot));
  // Only the start of an entry counts, and the end of the slot is not part of it: 9:20 lies inside
  // although it lasts until 10:00, while 9:40 is already the next one.
  expect(around('9:00-9:40')).toEqual({
    previous: entries[0],
    intersecting: [entries[1], entries[2]],
    next: entries[3],
  });
  expect(around('7:00-7:40')).toEqual({ previous: undefined, intersecting: [], next: entries[0] });
  expect(around('13:00-13:40')).toEqual({ previous: entries[4], intersecting: [], next: undefined });
});
