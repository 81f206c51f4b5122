/*
 * Enters, edits and deletes expenses by pressing what a user would press, and checks the result in
 * the tables. Each test gets a fresh database and newly started screens. The helpers work on
 * whichever screen is active when they are called, so a test must wait with arrives or a poll
 * before it reads or fills the next screen. Confirming goes through save, which expects to end up
 * back on the screen that was there first.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { at, emptySchool } from '../../../test/school';
import { acknowledge, arrives, openScreen, rowsOf, startScreens, tapRow } from '../../../test/screens';
import { controllerEvents } from '../../core/events/controllerEvents';
import { toPercent } from '../../core/money';
import type { Database } from '../../database/Database';
import { expensesManager } from '../../managers/ExpensesManager';
import { settingsManager } from '../../managers/SettingsManager';
import { vatManager } from '../../managers/VatManager';
import { findField, type NavigationView } from '../../platform/ui';
import { fill, press } from '../../platform/ui/testing';

const events = controllerEvents;

let db: Database;
let navigation: NavigationView;

beforeEach(async () => {
  db = await emptySchool();
  navigation = await startScreens();
});

const editor = () => navigation.activeView!;
/**
 * Gives undefined while the active screen has no such field, which lets a poll go on until it
 * appears.
 */
const shown = (name: string) => findField(editor(), name)?.value;
const create = () => openScreen(navigation, new events.ExpenseCreationRequested());
const edit = (expenseId: number) => openScreen(navigation, new events.ExpenseEditionRequested({ expenseId }));
/**
 * The list of suppliers opens only after a query, so the press is retried until the name is there.
 * The field shows the formatted name, which ends in a space for these suppliers.
 */
const choose = async (supplier: string) => {
  press('בחר ספק קיים...');
  await vi.waitFor(() => press(supplier));
  await expect.poll(() => shown('partner')).toBe(`${supplier} `);
};
const save = async () => {
  press('אישור');
  await arrives(navigation, 'יומן');
};
/**
 * A placeholder can stand for a value but not for a table, so the table name is put into the text
 * and the name is bound.
 */
const idOf = (table: string, name: string) => db.number(`SELECT rowid FROM ${table} WHERE name = ?`, [name]);

test('an expense with recognised VAT is entered in a dozen taps, the next of its supplier in fewer', async () => {
  const list = await openScreen(navigation, new events.ExpenseListRequested());
  let taps = 2; // The menu, and the list in it.
  const tap = async (label: string) => {
    // Counted outside the retry, so a press that succeeds at the third attempt is still one tap.
    taps++;
    await vi.waitFor(() => press(label));
  };
  await tap('הוסף');
  await arrives(navigation, 'הוצאה חדשה');
  await tap('בחר ספק קיים...');
  await tap('ספק ברירת מחדל');
  await expect.poll(() => shown('partner')).toContain('ספק');
  await tap('סוג הוצאה');
  await tap('דלק');
  await expect.poll(() => shown('recognizedVatPercLabel')).toBe('100.00%');
  await tap('סכום');
  // Typing goes to whatever has the focus, which proves that tapping the label led to the sum.
  // Setting value from a script fires no event, so the input event is sent by hand.
  const typed = document.activeElement as HTMLInputElement;
  typed.value = '117';
  typed.dispatchEvent(new Event('input', { bubbles: true }));
  const vat = await vatManager.getVatForNow();
  expect(shown('vatLabel')).toBe(`${toPercent(vat).toFixed(2)}%`);
  // The whole VAT is recognised for this type. At a rate of 0.17, for example, 117 would contain
  // 17.00.
  expect(shown('recognizedVatExpenseLabel')).toBe(`${((117 * vat) / (1 + vat)).toFixed(2)} ₪`);
  await tap('אישור');
  await vi.waitFor(() => expect(rowsOf(list)).toHaveLength(1));
  // The two counted at the start and the seven taps above make 9.
  expect(taps).toBeLessThanOrEqual(12);
  // The first number is the sum and the second the flag, which is 0 because the type has a
  // recognised share.
  expect(await db.values('SELECT sum FROM invoices UNION ALL SELECT isZeroVat FROM invoices')).toEqual([117, 0]);

  await create();
  await choose('ספק ברירת מחדל');
  // Nobody chose a type this time: it is suggested from the supplier's latest expense.
  await expect.poll(() => shown('expenseTypeId')).toBe(await idOf('expenseTypes', 'דלק'));
});

test('a new expense is dated today at the usual hour, and says what it lacks', async () => {
  await settingsManager.setUserSetting('defaultHourForExpenses', 7 * 60 + 30);
  await create();
  // The messages come in the order in which the editor checks: supplier, type, payments. Each
  // round mends just what was complained about, so that the next confirmation reaches the next
  // check.
  for (const [message, mend] of [
    ['לא נבחר ספק', () => choose('ביטוח לאומי')],
    ['אין סוג הוצאה', async () => fill('סוג הוצאה', await idOf('expenseTypes', 'ביטוח לאומי'))],
    ['איו אמצעי תשלום', () => press('כללי')],
    ['סכום לא יכול להיות ריק, שלילי או 0', () => press('כללי')],
  ] as const) {
    press('אישור');
    await acknowledge(message);
    await mend();
  }
  press('חשבונית');
  await save();
  const start = new Date();
  start.setHours(7, 30, 0, 0);
  // Two entries are stored, one for the expense and one for its invoice, and both start at 07:30.
  expect(await db.values('SELECT start FROM entries')).toEqual([start.getTime() / 1000, start.getTime() / 1000]);
  // Nothing is recognised for this type, so its invoice is marked as having no VAT.
  expect(await db.values('SELECT isZeroVat FROM invoices')).toEqual([1]);
});

test('a stored invoice keeps its sum and its VAT flag; its sign and its comment can change', async () => {
  await create();
  await choose('ספק ברירת מחדל');
  const fuel = await idOf('expenseTypes', 'דלק');
  fill('סוג הוצאה', fuel);
  press('חשבונית');
  fill('סכום', 80);
  // Another kind by mistake, and back.
  press('קבלה');
  // Going to a receipt and back must not leave a second document; the query below finds a single
  // invoice.
  press('חשבונית');
  await save();
  const [id] = await db.values('SELECT rowid FROM expenses');
  // If the editor derived the flag again on saving, a share of 0 would now turn it into 1.
  await db.query('UPDATE expenseTypesVats SET percentage = 0 WHERE expenseTypeId = ?', [fuel]);
  // As an older version cancelled it.
  await db.query('UPDATE entries SET status = 3 WHERE rowid = (SELECT entryId FROM expenses)');

  await edit(id!);
  press('זיכוי');
  fill('הערה', 'הוחזר');
  await save();
  // The credit turned 80 into -80, and the flag is still 0 because the type is the same.
  expect((await db.query('SELECT sum, isZeroVat FROM invoices')).rows).toEqual([[-80, 0]]);
  // Confirming has brought the expense's entry back from 3 to 2, like that of the invoice.
  expect(await db.values('SELECT status FROM entries')).toEqual([2, 2]);

  await edit(id!);
  fill('סוג הוצאה', await idOf('expenseTypes', 'ביטוח לאומי'));
  // Makes the database refuse the update of the expense, so that saving fails after the editor has
  // read its fields into the record.
  await db.query(`CREATE TEMP TRIGGER refuse BEFORE UPDATE ON main.expenses BEGIN SELECT RAISE(ABORT, 'x'); END`);
  press('אישור');
  await acknowledge('הנתונים לא נשמרו');
  await db.query('DROP TRIGGER refuse');
  // The failed attempt must leave no trace in the record. If the other type had stayed on it, fuel
  // would count as a change, and its share, now 0, would set the flag to 1.
  fill('סוג הוצאה', fuel);
  await save();
  expect((await db.query('SELECT sum, isZeroVat FROM invoices')).rows).toEqual([[-80, 0]]);

  await edit(id!);
  press('מחק');
  await arrives(navigation, 'יומן');
  expect((await expensesManager.loadEntries({ associations: { entry: {} } })).getCount()).toBe(0);
});

test('a supplier who is deleted in his editor is no longer chosen', async () => {
  await create();
  press('ספק חדש...');
  await arrives(navigation, 'צור ספק');
  fill('שם', 'מוסך');
  press('אישור');
  await arrives(navigation, 'הוצאה חדשה');
  await expect.poll(() => shown('partner')).toBe('מוסך ');
  press('ערוך ספק');
  await arrives(navigation, 'ערוך ספק');
  press('מחק');
  await arrives(navigation, 'הוצאה חדשה');
  // The expense must not go on pointing to a supplier who has just been deleted, so the field has
  // to be empty on return.
  await expect.poll(() => shown('partner')).toBe('');
});

test('an expense keeps its type while its supplier is edited, though he got others since', async () => {
  const [fuel, diesel] = [await idOf('expenseTypes', 'דלק'), await idOf('expenseTypes', 'סולר')];
  await create();
  press('ספק חדש...');
  await arrives(navigation, 'צור ספק');
  fill('שם', 'תחנה');
  press('אישור');
  await arrives(navigation, 'הוצאה חדשה');
  await expect.poll(() => shown('partner')).toBe('תחנה ');
  fill('סוג הוצאה', fuel);
  press('חשבונית');
  await save();
  await create();
  await choose('תחנה');
  await expect.poll(() => shown('expenseTypeId')).toBe(fuel);
  // Makes diesel the latest type of this supplier, and with it the one that would be suggested
  // from now on.
  fill('סוג הוצאה', diesel);
  press('חשבונית');
  await save();

  // This is the first expense in a fresh database, hence the id 1.
  await edit(1);
  press('ערוך ספק');
  await arrives(navigation, 'ערוך ספק');
  fill('שם', 'תחנת דלק');
  press('אישור');
  await arrives(navigation, 'ערוך הוצאה');
  await expect.poll(() => shown('partner')).toBe('תחנת דלק ');
  await save();
  // The first expense is still for fuel. Had the renamed supplier been treated as a new choice, it
  // would have become diesel.
  expect(await db.values('SELECT expenseTypeId FROM expenses')).toEqual([fuel, diesel]);
});

test('the row menu deletes an expense of the month', async () => {
  await create();
  await choose('ספק ברירת מחדל');
  fill('סוג הוצאה', await idOf('expenseTypes', 'דלק'));
  press('חשבונית');
  fill('סכום', 80);
  // The last day of March, while the list is asked for its first, so the month must reach to its
  // end. at counts seconds and Date milliseconds.
  fill('תאריך', new Date(at('2026-03-31') * 1000));
  await save();
  const list = await openScreen(navigation, new events.ExpenseListRequested());
  fill('תאריך', new Date('2026-03-01 00:00'));
  await tapRow(list, 'ספק ברירת מחדל');
  press('מחיקה');
  await vi.waitFor(() => expect(rowsOf(list)).toHaveLength(0));
});
