/*
 * Checks the layout that `getDayRows` makes by drawing each row as a short string. The builders
 * make items from clock times on one fixed date, and `draw` lays them out on a shared grid that a
 * case can override in part. Cases for the start and end of a day compare just the rows at that
 * end; those for conflicts count the marks.
 */
import { describe, expect, test } from 'vitest';
import { at } from '../../../test/school';
import { Entry } from '../../model/Entry';
import type { CalendarItem } from '../../model/kinds/CalendarItem';
import { Lesson } from '../../model/Lesson';
import { Meeting } from '../../model/Meeting';
import { Receipt } from '../../model/Receipt';
import { StudentEntry } from '../../model/StudentEntry';
import { StudentFile } from '../../model/StudentFile';
import { StudentReceipt } from '../../model/StudentReceipt';
import { Theory } from '../../model/Theory';
import { formatMinutes } from '../Hour';
import { type DayGrid, getDayRows } from './dayRows';

/**
 * A day from 8:00 to 22:00 in steps of 40 minutes, where a gap of under 10 minutes before a
 * lasting entry gets no row.
 */
const GRID: DayGrid = { interval: 40, start: 480, finish: 1320, shortestSlot: 10, pause: 0 };

const anEntry = (from: string, to: string) => {
  const [start, finish] = [at(`2026-03-01 ${from}`), at(`2026-03-01 ${to}`)];
  // The times are in seconds, so a finish that reads earlier than the start moves on by one day:
  // 23:30 to 0:30 lasts an hour. Equal times stay equal, which `receipt` relies on.
  return new Entry({ start, finish: finish < start ? finish + 24 * 3600 : finish });
};

const ofStudent = (Kind: typeof Lesson | typeof Theory, from: string, to: string, data = {}, studentId = 0) => {
  const item = new Kind();
  item.studentEntry = new StudentEntry(data);
  // The student's id sits on the file, while `data` carries the teacher's and the vehicle's. The
  // default of 0 counts as no student, so such lessons don't conflict over it.
  item.studentEntry.studentFile = new StudentFile({ studentId });
  item.studentEntry.entry = anEntry(from, to);
  return item;
};
const lesson = (from: string, to: string, data = {}, studentId = 0) => ofStudent(Lesson, from, to, data, studentId);
const theory = (from: string, to: string, studentId: number) => ofStudent(Theory, from, to, {}, studentId);

function meeting(from: string, to: string, teacherId: number): Meeting {
  const item = new Meeting({ teacherId });
  item.entry = anEntry(from, to);
  return item;
}

function receipt(time: string): StudentReceipt {
  const item = new StudentReceipt();
  item.receipt = new Receipt();
  // Starts and finishes at the same time: the receipt plays the part of an item that takes no
  // time.
  item.receipt.entry = anEntry(time, time);
  return item;
}

/** Each row's time; `[…]` holds an entry, `!` has no room and `#` is in conflict. */
const draw = (items: readonly CalendarItem[], grid: Partial<DayGrid> = {}) =>
  getDayRows(items, { ...GRID, ...grid }).map(({ minutes, item, noRoom, conflicted }) => {
    const time = formatMinutes(minutes);
    return `${item ? `[${time}]` : time}${noRoom ? '!' : ''}${conflicted ? '#' : ''}`;
  });

test('an empty day is free at every interval', () => {
  const rows = draw([]);
  // From 480 up to but not including 1320 in steps of 40 makes 21 rows, the last at 1280, which is
  // 21:20.
  expect(rows).toHaveLength(21);
  expect([rows[0], rows[1], rows.at(-1)]).toEqual(['8:00', '8:40', '21:20']);
});

// Before a lesson at 10:10 the row at 10:00 has exactly the 10 minutes of `shortestSlot`, so it
// stays, but is marked as without room because 10 is less than the interval of 40. Before one at
// 10:05 only 5 minutes are left and the row is dropped. With a pause of 10, a lesson that ends at
// 10:40 is followed by a free row at 10:50.
test.each<[string, CalendarItem[], string, Partial<DayGrid>?]>([
  ['on the grid', [lesson('10:00', '10:40')], '8:00 8:40 9:20 [10:00] 10:40'],
  ['just enough left to show the slot', [lesson('10:10', '10:50')], '8:00 8:40 9:20 10:00! [10:10] 10:50'],
  ['too little left to show it', [lesson('10:05', '10:45')], '8:00 8:40 9:20 [10:05] 10:45'],
  ['a pause after the lesson', [lesson('10:00', '10:40')], '8:00 8:40 9:20 [10:00] 10:50', { pause: 10 }],
  ['a moment leaves its time free', [receipt('8:00'), lesson('9:00', '9:40')], '[8:00] 8:00 8:40! [9:00] 9:40'],
  ['a moment ahead of the day', [receipt('6:00')], '[6:00] 8:00 8:40 9:20'],
  ['a lesson ahead of the day', [lesson('6:00', '6:40'), lesson('7:30', '8:10')], '[6:00] 6:40 7:20! [7:30] 8:10'],
  ['a moment never makes a slot short', [lesson('8:00', '8:40'), receipt('9:00')], '[8:00] 8:40 [9:00] 9:20'],
  ['nor takes it away', [lesson('8:00', '8:40'), receipt('8:45'), receipt('9:15')], '[8:00] 8:40 [8:45] [9:15] 9:20'],
])('the start of a day: %s', (_name, items, expected, grid) => {
  const wanted = expected.split(' ');
  expect(draw(items, grid).slice(0, wanted.length)).toEqual(wanted);
});

// Free rows run up to an entry even past the grid's finish: a lesson at 22:30 brings a row at
// 22:00, short by 10 of the 40 minutes. Once an entry ends at or after 22:00, no free row follows
// it.
test.each<[string, CalendarItem[], string]>([
  ['behind the last hour', [lesson('22:30', '23:10')], '21:20 22:00! [22:30]'],
  ['past midnight', [lesson('23:30', '0:30')], '22:40 23:20! [23:30]'],
  ['from the evening past midnight', [lesson('20:00', '0:30')], '18:40 19:20 [20:00]'],
  ['over the last hour', [lesson('21:30', '22:10')], '20:40 21:20! [21:30]'],
])('the end of a day: %s', (_name, items, expected) => {
  const wanted = expected.split(' ');
  expect(draw(items).slice(-wanted.length)).toEqual(wanted);
});

describe('a conflict', () => {
  test.each<[string, CalendarItem[], boolean]>([
    ['one teacher', [lesson('10:00', '11:00', { teacherId: 1 }), lesson('10:00', '10:40', { teacherId: 1 })], true],
    [
      'one after the other',
      [lesson('10:00', '10:40', { teacherId: 1 }), lesson('10:40', '11:20', { teacherId: 1 })],
      false,
    ],
    [
      'nothing in common',
      [
        lesson('10:00', '11:00', { teacherId: 1, vehicleId: 1 }, 1),
        lesson('10:00', '11:00', { teacherId: 2, vehicleId: 2 }, 2),
      ],
      false,
    ],
    ['no vehicle and no teacher', [lesson('10:00', '11:00'), lesson('10:00', '11:00')], false],
    ['one student', [theory('10:00', '10:40', 5), lesson('10:20', '11:00', { teacherId: 1 }, 5)], true],
    ['a meeting of the teacher', [meeting('9:00', '12:00', 1), lesson('11:00', '11:40', { teacherId: 1 })], true],
  ])('%s', (_name, items, isConflict) => {
    // A conflict marks both of its entries, hence two rows or none.
    const marked = draw(items).filter((row) => row.endsWith('#'));
    expect(marked).toHaveLength(isConflict ? 2 : 0);
  });

  // An entry is compared with all later ones that start before it finishes, not just with its
  // neighbour. The 9:00 lesson lasts until 12:00, so it meets the one at 11:00 over vehicle 1,
  // while the one between them uses vehicle 2 and stays unmarked.
  test('reaches over an entry between', () => {
    const rows = draw([
      lesson('9:00', '12:00', { vehicleId: 1 }),
      lesson('10:00', '10:40', { vehicleId: 2 }),
      lesson('11:00', '11:40', { vehicleId: 1 }),
    ]);
    expect(rows.filter((row) => row.startsWith('['))).toEqual(['[9:00]#', '[10:00]', '[11:00]#']);
  });
});
