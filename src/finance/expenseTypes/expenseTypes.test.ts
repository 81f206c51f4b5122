/*
 * Changes expense types through the real editor and list screens, then compares what the database
 * holds. Before each test a type with three shares is stored and the screens are opened on a fresh
 * database. The scenarios of the table run the same path: open the editor, change rows with set,
 * confirm, and read the borders back with shares. The variable type is shared state, because edit
 * and shares both take its id at the moment they are called.
 */
import { beforeEach, expect, test } from 'vitest';
import { anEntry, at, emptySchool } from '../../../test/school';
import { acknowledge, arrives, openScreen, showScreens, tapRow } from '../../../test/screens';
import { controllerEvents } from '../../core/events/controllerEvents';
import type { Database } from '../../database/Database';
import { Expense } from '../../model/Expense';
import { ExpenseType } from '../../model/ExpenseType';
import { ExpenseTypeVat } from '../../model/ExpenseTypeVat';
import { OPEN_END } from '../../model/periods';
import { addDays, today, toSeconds } from '../../platform/DateUtils';
import { findField, type NavigationView } from '../../platform/ui';
import { fill, press } from '../../platform/ui/testing';
import { VatShareRow } from './VatShareRow';

const { ExpenseTypeEditRequested, ExpenseTypesListRequested } = controllerEvents;

let db: Database;
let navigation: NavigationView;
let type: ExpenseType;

/** The borders of the stored type: each share with its first and last second. */
const shares = () =>
  db
    .query(
      `SELECT percentage, start, finish FROM expenseTypesVats WHERE expenseTypeId = ? AND isDeleted = 0 ORDER BY start`,
      [type.id],
    )
    .then(({ rows }) => rows);

/**
 * Rows are counted from 0 as they stand on the active screen at that moment. After a change that
 * adds or removes a share, the same index means another one.
 */
const set = (row: number, field: string, value: unknown) => {
  findField(navigation.activeView!.all(VatShareRow)[row]!, field)!.value = value;
};
/**
 * The time in the text makes this local midnight; a bare 2026-04-02 would be parsed as UTC and
 * could miss the border by hours.
 */
const day = (text: string) => new Date(`${text} 00:00`);

beforeEach(async () => {
  db = await emptySchool();
  type = new ExpenseType({ name: 'חניה' });
  // Between the second share, which ends at 23:59:59 on 26 March, and the third, which begins at
  // 01:00 on the 27th, an hour is missing. Scenarios that leave this border alone still expect
  // midnight of the 27th after saving.
  for (const [percentage, start, finish] of [
    [0.25, 0, at('2026-03-01') - 1],
    // Stored 24 hours apart, over the night on which the clock changes.
    [0.5, at('2026-03-01'), at('2026-03-26 23:59') + 59],
    [1, at('2026-03-27') + 3600, OPEN_END],
  ] as const) {
    type.expenseTypeVats.add(new ExpenseTypeVat({ percentage, start, finish }));
  }
  // Has to come before any edit or shares, which look the type up by its id.
  await db.saveExpenseType(type);
  navigation = await showScreens();
});

const edit = () => openScreen(navigation, new ExpenseTypeEditRequested({ expenseTypeId: type.id }));
const save = async () => {
  press('אישור');
  await arrives(navigation, 'יומן');
};

test.each([
  {
    change: 'a border is moved, and the neighbour follows by calendar days',
    // The field takes the last day of the share. 2 April is thus stored as the second before 3
    // April begins, and the next share starts at that midnight.
    act: () => set(1, 'finish', day('2026-04-02')),
    expected: [
      [0.25, 0, at('2026-03-01') - 1],
      [0.5, at('2026-03-01'), at('2026-04-03') - 1],
      [1, at('2026-04-03'), OPEN_END],
    ],
  },
  {
    change: 'a border beyond a neighbour is refused',
    // Starting the third share on 1 March would leave no day for the second, which starts then
    // itself. The message must be acknowledged before saving, and the old borders are what is
    // saved.
    act: async () => {
      set(2, 'start', day('2026-03-01'));
      await acknowledge('לא ניתן להגדיר טווחי תאריכים חופפים');
    },
    expected: [
      [0.25, 0, at('2026-03-01') - 1],
      [0.5, at('2026-03-01'), at('2026-03-27') - 1],
      [1, at('2026-03-27'), OPEN_END],
    ],
  },
  {
    change: 'a share that begins with time itself has none before it',
    // Row 2 is the last share. Without a start it reaches back to 0, so the two shares before it
    // disappear.
    act: () => set(2, 'startDateToggle', 0),
    expected: [[1, 0, OPEN_END]],
  },
  {
    change: 'a first share that gets a start gets another before it',
    // The first step removes the 25% share, so the 50% one becomes row 0. Giving that one a start
    // puts a new share before it, which is now row 0 and takes the 7. The 50% share keeps its last
    // day, 26 March, and starts one day earlier, on the 25th.
    act: () => {
      set(1, 'startDateToggle', 0);
      set(0, 'startDateToggle', 1);
      set(0, 'percentage', 7);
    },
    expected: [
      [0.07, 0, at('2026-03-25') - 1],
      [0.5, at('2026-03-25'), at('2026-03-27') - 1],
      [1, at('2026-03-27'), OPEN_END],
    ],
  },
  {
    change: 'an exempt type has one share of nothing',
    act: () => fill('פטור ממע"מ', true),
    expected: [[0, 0, OPEN_END]],
  },
])('$change', async ({ act, expected }) => {
  await edit();
  await act();
  await save();
  expect(await shares()).toEqual(expected);
});

test('a new type holds for all time, comes last, and is exempt only when it says so', async () => {
  await openScreen(navigation, new ExpenseTypesListRequested());
  press('הוסף');
  await arrives(navigation, 'צור סוג הוצאה');
  press('אישור');
  await acknowledge('נדרש שם לסוג הוצאה');
  fill('שם', 'ספרים');
  // The field holds percents and the table fractions: 100.5 is refused, while 100 is the highest
  // value allowed and is stored as 1.
  set(0, 'percentage', 100.5);
  press('אישור');
  await acknowledge('האחוז חייב להיות בין 0% ל-100%');
  set(0, 'percentage', 100);
  // An end on the last share calls for a successor: the first now runs to the end of today, and a
  // second with the same percentage begins tomorrow.
  set(0, 'endDateToggle', 1);
  press('אישור');
  await arrives(navigation, 'סוגי הוצאה');
  const { records } = await db.loadExpenseTypesByConfig({ associations: { expenseTypeVat: {} } });
  const books = records.at(-1)!;
  // From here on shares reads the new type instead of the one stored by beforeEach.
  type = books;
  expect(books).toMatchObject({ name: 'ספרים', orderIndex: Math.max(...records.map((one) => one.orderIndex)) });
  const tomorrow = toSeconds(addDays(today(), 1));
  expect(await shares()).toEqual([
    [1, 0, tomorrow - 1],
    [1, tomorrow, OPEN_END],
  ]);
});

test('a type that an expense uses stays, others go', async () => {
  const expense = new Expense({ expenseTypeId: type.id });
  expense.entry = anEntry();
  await expense.saveIncludingHasOneAssociations();
  await openScreen(navigation, new ExpenseTypesListRequested());
  await tapRow(navigation, 'חניה');
  press('מחק');
  await acknowledge('לא ניתן למחוק סוג הוצאה זה, אשר יש בו שימוש');
  await tapRow(navigation, 'סולר');
  press('מחק');
  // Deletion only marks the row, so it can still be found by name. The query is repeated because
  // pressing the button does not wait for the database.
  await expect.poll(() => db.number(`SELECT isDeleted FROM expenseTypes WHERE name = 'סולר'`)).toBe(1);
});

test('a type left with the back button keeps its shares', async () => {
  const editor = await edit();
  // If confirmed, this would leave a single share, as in the table above. Closing without
  // confirming must leave the three stored ones.
  set(2, 'startDateToggle', 0);
  await editor.close();
  expect(await shares()).toHaveLength(3);
});
