/*
 * Drives the income editor and the list through their screens against a test database, and checks
 * both what is shown and what is stored. Each test starts with one client in the database. Small
 * helpers open the editor, choose that client, type a payment, save, and read the stored incomes
 * back with their documents. Failures are brought about by temporary triggers that refuse a write,
 * or by one rejected call. Steps within a test build on those before them, so their order matters.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { anEntry, at, emptySchool } from '../../../test/school';
import { acknowledge, arrives, openScreen, rowsOf, startScreens, tapRow } from '../../../test/screens';
import { controllerEvents } from '../../core/events/controllerEvents';
import { UserError } from '../../core/UserError';
import type { Database } from '../../database/Database';
import { incomesManager } from '../../managers/IncomesManager';
import { settingsManager } from '../../managers/SettingsManager';
import { testOtherStudentsIncomesManager } from '../../managers/TestOtherStudentsIncomesManager';
import { Client } from '../../model/Client';
import { Entry } from '../../model/Entry';
import { OtherStudent } from '../../model/OtherStudent';
import { Person } from '../../model/Person';
import { TestOtherStudents } from '../../model/TestOtherStudents';
import { findField, type NavigationView, NumberField } from '../../platform/ui';
import { fill, press, seen } from '../../platform/ui/testing';
import { PaymentLine } from '../payments/PaymentLine';

const events = controllerEvents;

let db: Database;
let navigation: NavigationView;
let client: Client;

beforeEach(async () => {
  db = await emptySchool();
  await db.query('DELETE FROM clients');
  client = new Client();
  client.person = new Person({ firstName: 'אורט', lastName: 'חולון' });
  await client.saveIncludingHasOneAssociations();
  navigation = await startScreens();
});

const editor = () => navigation.activeView!;
/**
 * The date and the hour are separate fields, and each takes its part of the same moment. The fixed
 * default lets a test compare the stored start exactly.
 */
const create = async (date = '2026-03-05 10:00') => {
  await openScreen(navigation, new events.IncomeCreationRequested());
  findField(editor(), 'entryDate')!.value = new Date(date);
  findField(editor(), 'entryHour')!.value = new Date(date);
};
/**
 * The choice is taken over asynchronously, so this waits for the name in the field before the test
 * goes on.
 */
const chooseClient = async () => {
  press('בחר לקוח קיים...');
  await vi.waitFor(() => press('אורט חולון'));
  await expect.poll(() => findField(editor(), 'partner')?.value).toBe('אורט חולון');
};
/**
 * Types into the last payment line, so that after a line was added the sum goes to the new one.
 */
const pay = (sum: number) => {
  press('אמצעי תשלום');
  fill('סכום', sum, editor().all(PaymentLine).at(-1)!);
};
/**
 * Saves and declines the offer to send the document. That offer comes after the save, and the
 * return to the diary shows that the editor has closed.
 */
const store = async () => {
  press('אישור');
  await acknowledge('שליחת מסמך כספי', 'ביטול');
  await arrives(navigation, 'יומן');
};
/**
 * Passes no conditions on status or date, so that an income stored twice would show up here.
 */
const stored = async () => {
  const { records } = await incomesManager.loadIncomesByConfig({
    associations: {
      entry: {},
      incomeInvoice: { associations: { invoice: { associations: { entry: {}, receipt: { optional: true } } } } },
      incomeReceipt: { associations: { receipt: { associations: { entry: {} } } } },
    },
  });
  return records;
};

test('an invoice-receipt is paid in lines; what was typed is stored once, and remembered', async () => {
  await create();
  // Each try to save gets one obstacle further: first the missing client, then the missing
  // payment, then the missing sum.
  press('אישור');
  await acknowledge('לא נבחר לקוח');
  await chooseClient();
  fill('תאור', 'הרצאה');
  // An emptied amount is stored as 1, which is checked below.
  fill('כמות', null);
  press('אישור');
  await acknowledge('איו אמצעי תשלום');
  // The refusal before this opened the payments tab, which began a line. This time it is therefore
  // the empty sum of that line that is refused.
  press('אישור');
  await acknowledge('סכום לא יכול להיות ריק, שלילי או 0');
  pay(0.1);
  // In floating point 0.1 + 0.2 gives 0.30000000000000004, so a total of exactly 0.3 shows that
  // sums are rounded to cents. The line of 5 is there to be removed again.
  for (const [sum, count] of [
    [0.2, 2],
    [5, 3],
  ] as const) {
    press('הוסף');
    await vi.waitFor(() => expect(editor().all(PaymentLine)).toHaveLength(count));
    await new Promise((resolve) => setTimeout(resolve));
    pay(sum);
  }
  press('הסר אמצעי תשלום זה');
  await vi.waitFor(() => expect(editor().all(PaymentLine)).toHaveLength(2));
  press('כללי');
  // Payment lines have a field with this label too. The general tab comes after the payments tab,
  // so the last match is the sum of the document.
  const sum = editor()
    .all(NumberField)
    .findLast(({ label }) => label === 'סכום');
  expect(sum?.value).toBe(0.3);
  // Pressed twice in a row on purpose: the second press must not store another income.
  press('אישור');
  press('אישור');
  await acknowledge('שליחת מסמך כספי', 'ביטול');
  await arrives(navigation, 'יומן');

  const [income, ...others] = await stored();
  expect(others).toEqual([]);
  expect(income).toMatchObject({ amount: 1, clientId: client.id, description: 'הרצאה' });
  expect(income!.incomeInvoices.first()!.invoice).toMatchObject({ sum: 0.3, receipt: { readonly_sum: 0.3 } });
  // One entry each for the income, its invoice and the receipt of that invoice, all starting at
  // the same moment.
  expect(await db.values('SELECT start FROM entries')).toEqual(Array(3).fill(at('2026-03-05 10:00')));
  expect((await incomesManager.loadDescriptions()).getCount()).toBe(1);
});

test('a save that fails leaves nothing, and the second try of a credit stays a credit', async () => {
  await create();
  await chooseClient();
  press('קבלה');
  press('זיכוי');
  pay(100);
  // Refuses the payment row alone. That no entry is found afterwards shows that a failed save
  // leaves none of its other rows behind.
  await db.query(`CREATE TEMP TRIGGER refuse BEFORE INSERT ON main.cashPayments BEGIN SELECT RAISE(ABORT, 'x'); END`);
  press('אישור');
  await acknowledge('הנתונים לא נשמרו');
  expect(await db.number('SELECT count(*) FROM entries')).toBe(0);
  await db.query('DROP TRIGGER refuse');
  await store();
  const [income] = await stored();
  expect(income!.incomeReceipts.first()!.receipt!.readonly_sum).toBe(-100);
  expect(await db.values('SELECT sum FROM cashPayments')).toEqual([-100]);

  await openScreen(navigation, new events.IncomeEditionRequested({ incomeId: income!.id }));
  // The editor shows the credit of -100 as 100. Saving it again must bring the minus back, or the
  // payment would turn into a charge.
  expect(findField(editor(), 'sum')?.value).toBe(100);
  fill('הערה', 'הוחזר');
  await store();
  expect(await db.values('SELECT sum FROM cashPayments')).toEqual([-100]);
  // The comment is written to the entry of the income and to that of its receipt, hence 2.
  expect(await db.number(`SELECT count(*) FROM entries WHERE comment = 'הוחזר'`)).toBe(2);
});

test('what was cancelled while its editor was open is neither stored nor sent from there', async () => {
  await create();
  await chooseClient();
  pay(100);
  await store();
  const [income] = await stored();
  await openScreen(navigation, new events.IncomeEditionRequested({ incomeId: income!.id }));
  // Cancels behind the editor's back, through the manager, while the editor still shows the income
  // as it was.
  await incomesManager.changeStatus(income!, Entry.STATUS_CANCELLED);
  pay(200);
  press('אישור');
  await acknowledge('הרשומה בוטלה בינתיים');
  // The 200 typed after the cancellation has not replaced the stored payment.
  expect(await db.values('SELECT sum FROM cashPayments')).toEqual([100]);
});

test('a client who is exempt from VAT gets documents without it', async () => {
  const other = new Client({ exemptFromVat: 1 });
  other.person = new Person({ firstName: 'עמותה' });
  await other.saveIncludingHasOneAssociations();
  await create();
  await chooseClient();
  // VAT above 0 for the first client proves that the 0 further down comes from changing the
  // client.
  expect(findField(editor(), 'vat')?.value).toBeGreaterThan(0);
  press('בחר לקוח קיים...');
  await vi.waitFor(() => press('עמותה'));
  await expect.poll(() => findField(editor(), 'vat')?.value).toBe(0);
  pay(100);
  await store();
  expect((await stored())[0]!.incomeInvoices.first()!.invoice!.isZeroVat).toBe(1);
});

test('documents follow the dates of their own series', async () => {
  // Fills in an invoice without a receipt, whose sum is typed and not taken from payments. Saving
  // is left to the caller, as some of these are to be refused.
  const invoice = async (date: string, sign = 'רגיל') => {
    await create(date);
    await chooseClient();
    press('חשבונית');
    press(sign);
    fill('סכום', 50);
  };
  await invoice('2026-03-05 10:00');
  await store();
  // The very same moment as the stored invoice is refused too, since a new document must be later
  // than the latest one.
  await invoice('2026-03-05 10:00');
  press('אישור');
  await acknowledge('כבר קיימת חשבונית מאוחרת מתאריך זה, יש לבחור תאריך אחרי: 10:00 05/03/2026');
  // Credits are counted apart.
  press('זיכוי');
  await store();
  await invoice('2026-03-06 12:00');
  await store();

  const [first] = await stored();
  await openScreen(navigation, new events.IncomeEditionRequested({ incomeId: first!.id }));
  // The hour stays 10:00, so the new moment is still before the next invoice at 12:00 that day.
  // The date is accepted and the save gets as far as the trigger.
  findField(editor(), 'entryDate')!.value = new Date('2026-03-06');
  await db.query(`CREATE TEMP TRIGGER refuse BEFORE UPDATE ON main.entries BEGIN SELECT RAISE(ABORT, 'x'); END`);
  press('אישור');
  await acknowledge('הנתונים לא נשמרו');
  await db.query('DROP TRIGGER refuse');
  // Now the moment is past the next invoice, on March 6th at 12:00. The message has nothing before
  // the line break because no earlier invoice bounds it.
  findField(editor(), 'entryDate')!.value = new Date('2026-03-07');
  press('אישור');
  await acknowledge('לא ניתן לעדכן לשעה זו, יש לבחור שעה בין: \n12:00 06/03/2026');
  findField(editor(), 'entryDate')!.value = new Date('2099-03-07');
  press('אישור');
  await acknowledge('אין לבחור תאריך עתידי');
  // Nothing precedes the first invoice, so it may move to an earlier day. What is left to refuse
  // is the sum of 0.
  findField(editor(), 'entryDate')!.value = new Date('2026-03-04');
  fill('סכום', 0);
  press('אישור');
  await acknowledge('לא ניתן להוציא חשבונית בסכום 0');
  fill('סכום', 70);
  await store();
  // In the order of creation: the first invoice with its new sum, the credit stored below 0, and
  // the last invoice untouched.
  expect(await db.values('SELECT sum FROM invoices ORDER BY rowid')).toEqual([70, -50, 50]);
});

test('an income pays the test of another school’s student; cancelled, it lets the test be charged again', async () => {
  const student = new OtherStudent();
  student.person = new Person({ firstName: 'דן', lastName: 'כהן', idNum: 123 });
  await student.saveIncludingHasOneAssociations();
  const exam = new TestOtherStudents({ otherStudentId: student.id });
  exam.entry = anEntry();
  await exam.saveIncludingHasOneAssociations();
  // The sum and the client of the income come from these two settings, so the test saves without
  // choosing or paying anything.
  await settingsManager.setUserSetting('internalTestsSum', 180);
  await settingsManager.setUserSetting('internalTestsClient', client.id);

  await openScreen(navigation, new events.TestOtherStudentIncomeRequested({ testOtherStudentsId: exam.id }));
  expect(findField(editor(), 'comment')?.value).toBe('דן כהן 123');
  await store();
  const isPaid = () => db.number('SELECT isPaid FROM testsOtherStudents');
  const [income] = await stored();
  expect(await isPaid()).toBe(1);
  expect(income).toMatchObject({ description: 'מבחן פנימי', clientId: client.id });
  expect(income!.findDocument()!.getSum()).toBe(180);
  expect(testOtherStudentsIncomesManager.getIncomeIdByTestOtherStudentsId(exam.id)).toBe(income!.id);

  // The document as it is now counts, not as it was when the list was loaded.
  const markPrinted = (mark: number) => db.query('UPDATE invoices SET originalPrinted = ?', [mark]);
  await markPrinted(1);
  const list = await openScreen(navigation, new events.IncomesListRequested());
  await vi.waitFor(() => expect(rowsOf(list)).toHaveLength(1));
  await markPrinted(0);
  await tapRow(list, 'אורט חולון');
  // It is allowed once the document is known to be the latest of its series.
  await vi.waitFor(() => expect(seen('[aria-label=ביטול]')).toMatchObject({ disabled: false }));
  press('ביטול');
  await vi.waitFor(() => expect(rowsOf(list)).toHaveLength(0));
  // Cancelling the income has also taken the paid mark off the test, so it can be charged again.
  expect(await isPaid()).toBe(0);
});

test('a month has its own incomes, to the second, and their sums are those of the documents', async () => {
  // The first two dates are one second apart on either side of the start of March, and the last
  // two on either side of its end. Only 20.5 and 30.25 belong to the month.
  for (const [date, sum] of [
    ['2026-02-28 23:59:59', 10],
    ['2026-03-01 00:00:00', 20.5],
    ['2026-03-31 23:59:59', 30.25],
    ['2026-04-01 00:00:00', 40],
  ] as const) {
    await create(date);
    await chooseClient();
    pay(sum);
    await store();
  }
  const shown = await openScreen(navigation, new events.IncomesListRequested());
  fill('תאריך', new Date('2026-03-01'));
  await vi.waitFor(() => expect(rowsOf(shown)).toHaveLength(2));
  // The newest comes first, so the income of March 31st is above that of March 1st.
  expect(rowsOf(shown)[0]).toContain('30.25');
  expect(rowsOf(shown)[1]).toContain('20.5');

  // A month that can't be loaded leaves the rows with their own.
  vi.spyOn(incomesManager, 'loadIncomesByConfig').mockRejectedValueOnce(new UserError('אין גישה'));
  // Only the next load is rejected. The list must then go back to the month whose rows it still
  // shows, not stay on April.
  fill('תאריך', new Date('2026-04-01'));
  await acknowledge('אין גישה');
  await vi.waitFor(() => expect(shown.textContent).toContain('3/2026'));
  expect(rowsOf(shown)).toHaveLength(2);
});
