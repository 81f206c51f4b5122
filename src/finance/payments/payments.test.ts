/*
 * Drives the receipt screens through their labels, buttons and dialogs, then reads what the save
 * left in the tables. Each test begins with a new school, one student and freshly started screens;
 * `open` brings up a new receipt, `edit` a stored one, and `confirm` and `finish` lead through the
 * dialogs back to the calendar. In the card tests an answer is laid at the vendor under the guid
 * taken from the payment page's address, so it has to be there before the step that asks for it.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { aStudent, emptySchool } from '../../../test/school';
import { acknowledge, arrives, openScreen, startScreens } from '../../../test/screens';
import { useOwnVendor } from '../../../test/vendor';
import { calendarEvents } from '../../core/events/calendarEvents';
import { controllerEvents } from '../../core/events/controllerEvents';
import type { Database } from '../../database/Database';
import { loadStudent } from '../../entries/StudentField';
import { settingsManager } from '../../managers/SettingsManager';
import type { Student } from '../../model/Student';
import { alert, findField, type NavigationView } from '../../platform/ui';
import { fill, press, seen } from '../../platform/ui/testing';
import { tellOfLostCharges } from './openCharges';
import { PaymentLine } from './PaymentLine';

let db: Database;
let noa: Student;
let navigation: NavigationView;
let vendor: ReturnType<typeof useOwnVendor>;

beforeEach(async () => {
  vendor = useOwnVendor();
  db = await emptySchool();
  noa = await aStudent({ file: { active: 1 } });
  navigation = await startScreens();
  // The blank and the ampersand must survive in the path of the payment page as well as in its
  // query.
  await settingsManager.setUserSetting('terminalName', 'shop 1&2');
});

const open = (credit = false) =>
  openScreen(
    navigation,
    new calendarEvents.EntryCreationRequested({
      entryType: 'studentReceipt',
      entryDateAndTime: new Date('2026-03-05 10:00'),
      studentId: noa.id,
      credit,
    }),
  );
const edit = (entryId: number) =>
  openScreen(navigation, new controllerEvents.EntryEditRequested({ entryId, modelName: 'StudentReceipt' }));
const lines = () => navigation.activeView!.all(PaymentLine);
/**
 * The default line is looked up at each call, so right after a line was added it is the new one.
 */
const choose = (method: string, line = lines().at(-1)!) => fill('אמצעי תשלום', method, line);
/**
 * Sum and method are filled within the last line, since the lines above have fields with the same
 * labels.
 */
const addLine = (method: string, sum: number) => {
  press('הוסף אמצעי תשלום נוסף');
  choose(method);
  fill('סכום', sum, lines().at(-1)!);
};
/**
 * For new documents. A stored one is saved by the button alone, without this question.
 */
const confirm = async () => {
  press('אישור');
  await acknowledge('האם להמשיך?', 'כן');
};
const finish = async () => {
  await acknowledge('שליחת מסמך כספי', 'ביטול');
  await arrives(navigation, 'יומן');
};

test('a line asks for what its method needs, and a stored one follows a change of its method', async () => {
  await open();
  // The refusal, the field it speaks of and a value that ends it. The order counts: first the sum,
  // then the cheque's `needs` as they are listed, and each round mends just one, so the next press
  // brings the next refusal.
  const refusals: [string, string, unknown][] = [
    ['יש להקיש סכום גדול מאפס', 'סכום', 33.3],
    ['לא הוקש סניף בנק עבור השיק', 'סניף', 600],
    ['לא הוקש מספר חשבון בנק עבור השיק', 'חשבון', 123456],
    ['לא הוקש מספר שיק', 'מספר שיק', 77],
  ];
  choose('cheque');
  for (const [refusal, field, value] of refusals) {
    press('אישור');
    await acknowledge(refusal);
    fill(field, value);
  }
  fill('בנק', 12);
  addLine('barter', 5);
  // The first line can't be removed, so with two lines only one button is meant.
  press('הסר אמצעי תשלום זה');
  await vi.waitFor(() => expect(lines()).toHaveLength(1));
  addLine('cash', 66.6);
  press('אישור');
  // The total is added up in cents: 3330 + 6660 = 9990, shown as 99.9.
  await acknowledge('סה"כ: 99.9₪', 'כן');
  await finish();
  const cheques = () => db.query('SELECT sum, bankId, branch, account, number, isDeleted FROM chequePayments');
  // Nobody filled in this day, so it is the field's default, stored in seconds; it may be up to
  // 600 of them old.
  expect(await db.number('SELECT redemption FROM chequePayments')).toBeGreaterThan(Date.now() / 1000 - 600);
  expect((await cheques()).rows).toEqual([[33.3, 12, 600, 123456, 77, 0]]);
  expect(await db.values('SELECT readonly_sum FROM receipts')).toEqual([99.9]);
  expect(await db.values('SELECT sum FROM barterPayments')).toEqual([]);

  await edit(1);
  const [cash, cheque] = lines();
  expect(cash!.sum).toBe(66.6);
  // The sum belongs to the line and stays when the method changes: 33.3 moves from the cheque to
  // the app payment.
  choose('app', cheque);
  fill('לחשבון', 5550);
  press('אישור');
  await finish();
  // The cheque's row keeps its values and is only marked as deleted.
  expect((await cheques()).rows).toEqual([[33.3, 12, 600, 123456, 77, 1]]);
  expect(await db.values('SELECT sum FROM appPayments')).toEqual([33.3]);

  await open();
  choose('app');
  // What was paid earlier is loaded after the method was chosen, so the field fills a little
  // later.
  const hasAccount = () => vi.waitFor(() => expect(findField(lines()[0]!, 'account')?.value).toBe(5550));
  await hasAccount();
  // An expense is requested without a student and still gets the same account.
  await openScreen(navigation, new controllerEvents.ExpenseCreationRequested());
  press('אמצעי תשלום');
  fill('סוג תשלום', 'app');
  await hasAccount();
});

test('what pays back is stored below 0 and shown above, also when it is opened again', async () => {
  await open(true);
  expect(navigation.activeView!.title).toBe('קב. זיכוי');
  choose('credit');
  // Where money is paid back there is no card to charge, so the button must not be found.
  expect(() => press('סליקה')).toThrow();
  fill('סכום', 100);
  await confirm();
  await finish();
  // UNION ALL keeps both rows; UNION would merge the two equal sums into one.
  const sums = () => db.values('SELECT sum FROM creditPayments UNION ALL SELECT readonly_sum FROM receipts');
  expect(await sums()).toEqual([-100, -100]);
  const editor = await edit(1);
  expect([editor.title, lines()[0]!.sum]).toEqual(['קב. זיכוי', 100]);
  fill('סכום', 80);
  press('אישור');
  await finish();
  expect(await sums()).toEqual([-80, -80]);
});

test('a stored document goes out as it is stored, also after a save that failed', async () => {
  await settingsManager.setUserSetting('myEmail', 'teacher@school.example');
  await open();
  fill('סכום', 100);
  await confirm();
  await finish();
  await edit(1);
  fill('סכום', 80);
  // Lets every update of a cash payment fail, so the 80 typed above can't be stored until the
  // trigger is dropped.
  await db.query(`CREATE TEMP TRIGGER refuse BEFORE UPDATE ON main.cashPayments BEGIN SELECT RAISE(ABORT, 'x'); END`);
  press('אישור');
  await acknowledge('הנתונים לא נשמרו');
  await db.query('DROP TRIGGER refuse');
  press('שלח למייל');
  // Adds the printed mark to the sum, to see both in one number: 100 becomes 101 once the document
  // was sent.
  const stored = () =>
    db.values('SELECT sum FROM cashPayments UNION ALL SELECT readonly_sum + originalPrinted FROM receipts');
  await vi.waitFor(async () => expect(await stored()).toEqual([100, 101]));
  // The screen still shows 80, but what goes out must be the stored 100.
  expect((await vendor.received()).at(-1)!.body).toMatchObject({ document: { cashpayments: [{ sum: 100 }] } });
  press('אישור');
  await finish();
  // The later save changes the sum and keeps the mark: 80 + 1 = 81.
  expect(await stored()).toEqual([80, 81]);
});

test('a stored document stays its student’s when the other one was deleted meanwhile', async () => {
  await open();
  fill('סכום', 100);
  await confirm();
  await finish();
  const dan = await aStudent({ person: { firstName: 'דן' } });
  const editor = await edit(1);
  // Loaded before the deletion, so the editor holds a student who is gone by the time it saves.
  findField(editor, 'chooseStudent')!.value = await loadStudent(dan.id);
  await db.deletingStudent(dan.id);
  press('אישור');
  await acknowledge('הרשומה כבר אינה קיימת: תלמיד');
  expect(await db.values('SELECT studentId FROM studentReceipts')).toEqual([noa.id]);
});

/**
 * The confirmation code is text: as a number it would lose its leading 0.
 */
const CLEARED = { response: '000', transactionConfirmCode: '0123', lastCreditDigits: '4580' };
const pages = () => [...document.querySelectorAll('iframe')].map(({ src }) => new URL(src));
/**
 * Waits for one page more than before, as other cards may have theirs open. The new line is the
 * last, and so is its page.
 */
const charge = async (sum: number) => {
  addLine('credit', sum);
  const before = pages().length;
  press('סליקה');
  await vi.waitFor(() => expect(pages()).toHaveLength(before + 1));
  return pages().at(-1)!;
};
const guidOf = (page: URL) => page.searchParams.get('guid')!;
const marks = async () =>
  (await db.query('SELECT sum, isPaymentClearing, transactionConfirmCode, lastCreditDigits FROM creditPayments')).rows;

test('each card has its own payment and answer; one that was refused can be tried again', async () => {
  await open();
  fill('סכום', 10);
  const first = await charge(150);
  expect(first.pathname).toMatch(/\/clearing\/shop%201%262\/iframenew\.php$/);
  // Both values of `cred_type` must arrive, in this order; an object instead of pairs could hold
  // only one.
  expect([...first.searchParams].filter(([key]) => /cred_type|sum/.test(key))).toEqual([
    ['cred_type', '1'],
    ['cred_type', '8'],
    ['sum', '150'],
  ]);
  expect(guidOf(first)).toMatch(/^[\da-f]{8}-[\da-f]{4}-4[\da-f]{3}-[89ab][\da-f]{3}-[\da-f]{12}-shop 1&2$/);
  const second = await charge(20);
  // The answers differ by guid alone, so a mix-up of the two cards would show in the rows below.
  await vendor.lay('transactions', { [guidOf(first)]: CLEARED, [guidOf(second)]: { response: '033' } });
  await confirm();
  await acknowledge('הכרטיס לא חויב');
  // The first card has paid, but nothing is stored while another card of the document is
  // unsettled.
  expect(await marks()).toEqual([]);

  press('סליקה');
  await vi.waitFor(() => expect(pages()).toHaveLength(1));
  const again = pages()[0]!;
  // Under the old guid the refusal would be found again.
  expect(guidOf(again)).not.toBe(guidOf(second));
  await vendor.lay('transactions', { [guidOf(again)]: { ...CLEARED, lastCreditDigits: '1111' } });
  await confirm();
  await finish();
  expect(await marks()).toEqual([
    [150, 1, '0123', '4580'],
    [20, 1, '0123', '1111'],
  ]);
  await edit(1);
  press('הסר אמצעי תשלום זה');
  // Also in a stored document a cleared payment can't be removed: the lines of 10, 150 and 20 all
  // stay.
  await acknowledge('הכרטיס חויב');
  expect(lines()).toHaveLength(3);
});

test('a card that was refused or given up can be charged again at once', async () => {
  await open();
  fill('סכום', 10);
  const page = await charge(150);
  await vendor.lay('transactions', { [guidOf(page)]: { response: '033' } });
  // A page loading in the frame is the sign to ask for the answer; a refusal then closes the frame
  // without a press.
  document.querySelector('iframe')!.dispatchEvent(new Event('load'));
  await vi.waitFor(() => expect(pages()).toEqual([]));
  // Who was about to confirm may have missed it.
  await confirm();
  await acknowledge('הכרטיס לא חויב');
  expect(await marks()).toEqual([]);
  press('סליקה');
  await vi.waitFor(() => expect(pages()).toHaveLength(1));
  choose('cash');
  // With no answer yet, another method is taken only after the payment was given up.
  await acknowledge('עוד לא התקבלה תשובה', 'ותר על התשלום');
  choose('credit');
  press('סליקה');
  await vi.waitFor(() => expect(pages()).toHaveLength(1));
});

test('where nothing is known of a card, the user asks again or stores it as not cleared', async () => {
  await open();
  fill('סכום', 10);
  const page = await charge(150);
  await confirm();
  // No answer was laid, so asking again ends in the same dialog.
  await acknowledge('עוד לא התקבלה תשובה', 'בדוק שוב');
  await acknowledge('עוד לא התקבלה תשובה', 'חזור לתשלום');
  expect(pages()).toHaveLength(1);
  // Only now that the server fails may the document be stored without clearing.
  await vendor.behave('reports/getTransactionResponseByGuid.php', 'fail');
  await confirm();
  await acknowledge('אין תשובה מהשרת', 'שמור ללא סליקה');
  await finish();
  expect(await marks()).toEqual([[150, 0, '', '']]);
  // Whatever the card does, there is a document.
  expect([guidOf(page) !== '', settingsManager.getUserSetting('openCharges')]).toEqual([true, '{}']);
});

test('a card that pays after it was given up is told of at the next start, once', async () => {
  await open();
  fill('סכום', 10);
  const page = await charge(150);
  press('חזור');
  await acknowledge('עוד לא התקבלה תשובה', 'ותר על התשלום');
  await arrives(navigation, 'יומן');
  // Without an answer, a charge less than a day old must be kept silently; forgotten here, it
  // could not be told of below.
  await tellOfLostCharges();
  await vendor.lay('transactions', { [guidOf(page)]: CLEARED });
  // Not awaited: it ends only after its dialog was answered, which happens further down.
  const told = tellOfLostCharges();
  await vi.waitFor(() => expect(seen('dialog')?.textContent).toContain('הכרטיס חויב'));
  // A second message comes on top; the one about the money must still be there afterwards.
  void alert('אין מקום פנוי במכשיר');
  await acknowledge('אין מקום פנוי במכשיר');
  await acknowledge(`לא נשמר מסמך על התשלום: ${noa.getFormattedName()}, 150₪`);
  await told;
  expect(settingsManager.getUserSetting('openCharges')).toBe('{}');
});

test('a payment that charged the card is neither left, removed nor made another', async () => {
  const editor = await open();
  fill('סכום', 10);
  const page = await charge(150);
  press('חזור');
  await acknowledge('לא ידוע אם הכרטיס חויב', 'חזור לתשלום');
  await vendor.lay('transactions', { [guidOf(page)]: CLEARED });
  choose('cash');
  await acknowledge('הכרטיס חויב');
  press('חזור');
  await acknowledge('הכרטיס חויב');
  press('הסר אמצעי תשלום זה');
  await acknowledge('הכרטיס חויב');
  expect([navigation.activeView, lines().length]).toEqual([editor, 2]);
  // dispatchEvent returns false when a listener prevented the event, which means the browser would
  // hold the user back.
  const mayUnload = () => window.dispatchEvent(new Event('beforeunload', { cancelable: true }));
  expect(mayUnload()).toBe(false);
  // Taken before the save, which forgets the charge.
  const remembered = settingsManager.getUserSetting('openCharges');
  await confirm();
  await vi.waitFor(() => expect(mayUnload()).toBe(true));
  await finish();
  // As after a page that ended in the very moment in which the document was stored.
  await settingsManager.setUserSetting('openCharges', remembered);
  // The payment is found by its code and sum, 0123 and 150, so the charge is dropped without a
  // dialog. With one, this would wait for an answer.
  await tellOfLostCharges();
  // The first value shows that there was a charge to forget at all.
  expect([remembered.includes(guidOf(page)), settingsManager.getUserSetting('openCharges')]).toEqual([true, '{}']);
  expect(await marks()).toEqual([[150, 1, '0123', '4580']]);
});
