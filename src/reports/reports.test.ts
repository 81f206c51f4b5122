import { afterAll, beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { openSchool, TODAY } from '../../bench/school';
import { anEntry, anInvoice, aReceipt, aTest, at } from '../../test/school';
import { acknowledge, arrives, showScreens, tapRow } from '../../test/screens';
import { useOwnVendor } from '../../test/vendor';
import { controllerEvents } from '../core/events/controllerEvents';
import { eventCentral } from '../core/events/EventCentral';
import { chooseLanguage } from '../core/languages/languages';
import { database } from '../database/Database';
import { settingsManager } from '../managers/SettingsManager';
import { startOrder } from '../managers/startOrder';
import { Entry } from '../model/Entry';
import { Income } from '../model/Income';
import { OtherStudent } from '../model/OtherStudent';
import { Person } from '../model/Person';
import { TestOtherStudents } from '../model/TestOtherStudents';
import type { Connection } from '../platform/sqlite/Connection';
import { CheckboxField } from '../platform/ui/fields/CheckboxField';
import { Form, findField } from '../platform/ui/fields/Form';
import { SelectFieldSet } from '../platform/ui/fields/SelectFieldSet';
import { isMasked } from '../platform/ui/Mask';
import type { NavigationView } from '../platform/ui/NavigationView';
import { closeTopOverlay } from '../platform/ui/Overlay';
import { fill, press, seen } from '../platform/ui/testing';

/**
 * Shared by all the tests, unlike navigation and vendor, which are set anew before each one.
 */
let connection: Connection;
let navigation: NavigationView;
let vendor: ReturnType<typeof useOwnVendor>;

/**
 * Kept without brackets, because CANDIDATE also serves as a whole statement in the cases; inside
 * another statement both need brackets around them. One takes the first active file and the other
 * the last, so that the two students differ.
 */
const EXPIRED = 'SELECT min(rowid) FROM studentFiles WHERE active = 1';
const CANDIDATE = 'SELECT max(rowid) FROM studentFiles WHERE active = 1';

beforeAll(async () => {
  // Only Date is faked. Timers stay real, or the polling of vi.waitFor would never get on. The
  // clock stands twelve hours past TODAY.
  vi.useFakeTimers({ toFake: ['Date'], now: TODAY.getTime() + 12 * 3_600_000 });
  connection = await openSchool({ years: 1, studentsPerYear: 24 });
  // Must come before the first query, which goes through this connection.
  database.connect(connection);
  // Gives one active student an eye test from 2001, long out of date. The case for expired dates
  // counts on exactly one such row.
  await database.query(`UPDATE studentFiles SET eyeDate = ? WHERE rowid = (${EXPIRED})`, [at('2001-01-01')]);
  // Makes the last active student a candidate: the internal test is passed, and the tests they
  // have are turned into internal ones, so no other kind is left among them.
  await database.query(`UPDATE studentFiles SET didPassInternalTestInThePast = 1 WHERE rowid = (${CANDIDATE})`);
  await database.query(`UPDATE tests SET isInternal = 1 WHERE studentEntryId IN (
    SELECT rowid FROM studentEntries WHERE studentFileId = (${CANDIDATE}))`);
  // A name that the tests can look for when they tap this student in a list.
  await database.query(
    `UPDATE people SET firstName = 'אביב', lastName = 'אביב' WHERE rowid = (SELECT personId FROM students WHERE rowid = (${CANDIDATE}))`,
  );
  const student = new OtherStudent({ licenseId: 1 });
  student.person = new Person({ firstName: 'גל' });
  // Saved first, because the examination below needs the student's id.
  await student.saveIncludingHasOneAssociations();
  // The price is the figure that the case for other students' tests compares, and this is the only
  // such examination that is added here.
  const examined = new TestOtherStudents({ otherStudentId: student.id, price: 120 });
  examined.entry = new Entry({ start: at('2026-01-02'), finish: at('2026-01-02'), status: Entry.STATUS_COMPLETE });
  await examined.saveIncludingHasOneAssociations();
  await chooseLanguage('Hebrew');
  // One after another and not all at once, so each service is ready before the next begins.
  for (const service of startOrder) await service.init();
  // Without an address of the teacher's own the menu sends the user to the settings, so nearly
  // everything below depends on this.
  await settingsManager.setUserSetting('myEmail', 'teacher@school.example');
  await settingsManager.setUserSetting('accountantEmail', 'accountant@office.example');
});
afterAll(() => {
  // Disconnects before the connection ends, so that nothing is asked of a closed one.
  database.connect(undefined);
  connection.terminate();
  vi.useRealTimers();
});
beforeEach(async () => {
  vendor = useOwnVendor();
  vi.spyOn(console, 'info').mockImplementation(() => {});
  navigation = await showScreens();
});

/**
 * Opening a screen means importing its file, which can take a while the first time; the short
 * interval keeps the usual quick case quick.
 */
const patience = { timeout: 15_000, interval: 5 };

/** Chooses a report from the menu; answers when its screen has filled its pickers. */
async function choose(report: string): Promise<void> {
  eventCentral.fire(null, new controllerEvents.GenerateReportRequested());
  // Retried, since the menu may not be on the screen yet when its text is first looked for.
  await vi.waitFor(() => press(report), patience);
  // Two views are the first screen and the report's. Both values are compared at once, so they
  // must hold at the same moment.
  await vi.waitFor(() => expect([navigation.views.length, isMasked()]).toEqual([2, false]), patience);
}

/** Sends what the screen shows, and answers when it has closed. */
async function send(): Promise<void> {
  press('אישור');
  // A dialog that tells of success is pressed away within the retries, and a later round finds the
  // screen closed. Any other dialog stays, so an unexpected message ends in a timeout that shows
  // its text.
  await vi.waitFor(() => {
    if (seen('dialog')?.textContent?.includes('הצלחה')) press('אישור');
    expect([navigation.views.length, seen('dialog')?.textContent]).toEqual([1, undefined]);
  }, patience);
}

// biome-ignore lint/suspicious/noExplicitAny: the vendor's side has read the report already
type Body = any;

/**
 * Rounds to two decimals as the SQL does, since adding fractions drifts: 0.1 + 0.2 gives
 * 0.30000000000000004, which becomes 0.3.
 */
const sumOf = (rows: readonly Body[], amount: (row: Body) => number) =>
  Math.round(rows.reduce((sum, row) => sum + amount(row), 0) * 100) / 100;

/**
 * From the start of the given day to the end of 4 January 2026, the day on which the clock stands;
 * the upper bound itself is left out.
 */
const since = (day: string) => `start >= ${at(day)} AND start < ${at('2026-01-05')}`;
/**
 * Follows a table that has a studentEntryId, such as lessons or tests, and brings in the entry
 * with its start and status.
 */
const ENTRIES = 'JOIN studentEntries ON studentEntries.rowid = studentEntryId JOIN entries ON entries.rowid = entryId';
/**
 * Of to, only whether it is truthy matters: if it is, the invoices outside expenseInvoices are
 * summed, and if not, those in it. The period is a condition on entries.start.
 */
const invoices = (period: string, to = "'student', 'income', 'sponsor'") => `
  SELECT round(sum(sum), 2) FROM invoices JOIN entries ON entries.rowid = entryId WHERE ${period} AND status = 2
    AND invoices.rowid ${to ? 'NOT' : ''} IN (SELECT invoiceId FROM expenseInvoices)`;
/**
 * The whole of December is what the tax screens start with, as the clock stands in January.
 */
const SOLD_IN_DECEMBER = invoices(`start >= ${at('2025-12-01')} AND start < ${at('2026-01-01')}`);
/**
 * From 1 December to today, which is what the screens with a free range start with.
 */
const lastMonthOn = since('2025-12-01');

/**
 * The last member runs once the screen is open and before it is sent, for what differs from the
 * screen's own start values.
 */
type Case = readonly [report: string, path: string, (body: Body) => number, statement: string, choose?: () => unknown];

/** The menu's text, where the report goes, a figure in it, the statement that must agree, and what isn't left as it is. */
const cases: readonly Case[] = [
  ['כרטסת תלמידים', 'studentCards', ({ cards }) => cards.length, 'SELECT count(*) FROM studentFiles WHERE active = 1'],
  [
    'שליחת תנועות לבית ספר',
    'movementsSpreadsheet',
    ({ movements }) => sumOf(movements, ({ lessons }) => lessons.length),
    `SELECT count(*) FROM lessons ${ENTRIES} WHERE status = 2 AND ${since('2025-12-20')}`,
    () => fill('תאריך התחלה', new Date(2025, 11, 20)),
  ],
  [
    'יומן יומי',
    'dailyJournal',
    ({ lists }) => lists.lessons.length,
    `SELECT count(*) FROM lessons ${ENTRIES} WHERE status < 3 AND ${since('2026-01-04')}`,
  ],
  [
    'חשבוניות/קבלות',
    'invoicesReport',
    ({ studentInvoices, sponsorInvoices, incomeInvoices }) =>
      sumOf([...studentInvoices, ...sponsorInvoices, ...incomeInvoices], ({ Invoice }) => Invoice.sum),
    invoices(lastMonthOn),
  ],
  [
    'יצוא חשבוניות/קבלות לאקסל',
    'invoicesSpreadsheet',
    ({ studentReceipts }) => studentReceipts.length,
    `SELECT count(*) FROM studentReceipts JOIN receipts ON receipts.rowid = receiptId
     JOIN entries ON entries.rowid = entryId WHERE ${lastMonthOn}`,
  ],
  ['דו"ח מע"מ', 'vatReport', ({ sales, salesTax }) => sales + salesTax, `SELECT round((${SOLD_IN_DECEMBER}))`],
  ['פרטי דו"ח מע"מ', 'vatDetails', ({ sales }) => sumOf(sales, ({ sum }) => sum), SOLD_IN_DECEMBER],
  ['דו"ח מקדמות מס הכנסה', 'incomeTaxReport', ({ sales }) => sumOf(sales, ({ sum }) => sum), SOLD_IN_DECEMBER],
  [
    'יתרות תלמידים',
    'studentBalances',
    ({ rows }) => rows.length,
    'SELECT count(*) FROM students',
    () => {
      // With balances in credit and balances of 0 both shown, every student has a row, so the
      // count of all students must agree.
      fill('האם להציג יתרות זכות?', 1);
      fill('האם להציג יתרות 0?', 1);
    },
  ],
  [
    'תלמידים ללא ארוע',
    'studentsWithoutEvent',
    ({ rows }) => rows.length,
    `SELECT count(*) FROM studentFiles WHERE active = 1 AND rowid NOT IN (
       SELECT studentFileId FROM studentEntries JOIN entries ON entries.rowid = entryId WHERE start >= ${at('2026-01-04')})`,
    () => fill('מספר ימים', 0),
  ],
  ['תאריכי תלמידים פגי תוקף', 'expiredDates', ({ rows }) => rows.length, 'SELECT 1'],
  ['רשימת תלמידים', 'studentsList', ({ rows }) => rows.length, 'SELECT count(*) FROM studentFiles'],
  [
    'תלמידים לברוש',
    'licensingOfficeList',
    ({ rows }) => rows.length,
    'SELECT count(*) FROM studentFiles WHERE active = 1',
  ],
  [
    'דו"ח טסטים',
    'tests',
    ({ rows }) => rows.length,
    `SELECT count(*) FROM tests ${ENTRIES} WHERE isInternal = 0 AND start >= ${at('2026-01-04')}`,
  ],
  [
    'דו"ח מבחנים פנימיים',
    'internalTests',
    ({ rows }) => rows.length,
    `SELECT count(*) FROM tests ${ENTRIES} WHERE isInternal = 1 AND start >= ${at('2026-01-04')}`,
  ],
  ['תלמידים מועמדים לטסט', 'testCandidates', ({ rows }) => rows[0].studentId, CANDIDATE],
  [
    'דוח ימי הולדת',
    'birthdays',
    ({ rows }) => rows.length,
    'SELECT count(*) FROM students WHERE birthDate != 0',
    () => fill('מספר הימים בטווח לפני ואחרי', 182),
  ],
  [
    'סיכום חודשי לשנה',
    'monthlySummary',
    ({ months }) => sumOf(months, ({ income }) => income),
    invoices(since('2025-01-01').replace(String(at('2026-01-05')), String(at('2026-01-01')))),
    () => press('כולל מע"מ'),
  ],
  [
    'מד אוץ',
    'mileage',
    ({ days }) => sumOf(days, ({ kilometres }) => kilometres),
    `SELECT sum(endKm - startKm) FROM vehicleMileageEntries
     WHERE vehicleId = 4 AND date >= ${at('2025-12-01')} AND date < ${at('2026-01-01')}`,
  ],
  [
    'הכנסות מאמצעי תשלום',
    'chequePayments',
    ({ rows }) => sumOf(rows, ({ sum }) => sum),
    `SELECT sum(chequePayments.sum) FROM chequePayments JOIN receipts ON receipts.rowid = receiptId
     JOIN entries ON entries.rowid = entryId WHERE ${lastMonthOn} AND receiptId NOT IN (
       SELECT invoices.receiptId FROM expenseInvoices JOIN invoices ON invoices.rowid = invoiceId)`,
  ],
  ['דוח מאזן תקופתי', 'periodicBalance', ({ income }) => income, invoices(lastMonthOn), () => press('כולל מע"מ')],
  [
    'דוח הוצאות לפי סוג הוצאה',
    'expensesByType',
    ({ rows }) => sumOf(rows, (type) => sumOf(type.children, (supplier) => sumOf(supplier.children, ({ sum }) => sum))),
    invoices(lastMonthOn, ''),
  ],
  [
    'דוח רשומות בהזמנה',
    'reservedEntries',
    ({ rows }) => rows.length,
    `SELECT count(*) FROM entries WHERE status = 1 AND start < ${at('2026-01-05')}`,
    () => fill('עד לתאריך', TODAY),
  ],
  [
    'דו"ח מבחנים פנימיים(ת.אחרים)',
    'testsOtherStudents',
    ({ rows }) => rows[0].price,
    'SELECT price FROM testsOtherStudents',
  ],
  ['דו"ח ריכוז נתוני תלמיד', 'studentData', ({ rows }) => rows.length, 'SELECT count(*) FROM studentFiles'],
  [
    'פירוט תנועות',
    'studentMovements',
    ({ movements }) => movements.lessons.length,
    `SELECT count(*) FROM lessons ${ENTRIES} WHERE status = 1 AND studentFileId = (${CANDIDATE})`,
    async () => {
      // Leads to the list of students, where the candidate is shown and tapped.
      press('תלמיד');
      await arrives(navigation, 'בחר תלמיד');
      press('הצג');
      await tapRow(navigation, 'אביב');
      // Waits for the name to stand in the form before anything is sent, since the choice takes a
      // moment to come back.
      await vi.waitFor(() => expect(navigation.activeView?.textContent).toMatch(/תלמיד.*אביב.*תאריכים/));
    },
  ],
];

for (const [report, path, figure, statement, change] of cases) {
  test(`${report}: its screen sends what the school holds`, async () => {
    await choose(report);
    // Some changes answer with a promise and others don't; await does for both, and for a case
    // without any.
    await change?.();
    await send();
    // Only the last request counts, as others may have gone out before it.
    const { path: asked, body } = (await vendor.received()).at(-1)!;
    expect(asked).toBe(`reports/${path}.php`);
    const stored = await database.number(statement);
    // Two zeros would agree without proving anything, so the school must have something to report.
    expect(stored).not.toBe(0);
    expect(figure(body as Body)).toBe(stored);
  });
}

/**
 * A function, so that it reads what has been received by the time it is called.
 */
const lastBody = async () => (await vendor.received()).at(-1)!.body as Body;
/** Presses the bar's button, reads why nothing went out, and finds the screen still there. */
async function isRefused(message: string): Promise<void> {
  // Needs a report's screen to be open above the first one; afterwards there must be two views
  // still, with no mask left over them.
  press('אישור');
  await acknowledge(message);
  expect([navigation.views.length, isMasked()]).toEqual([2, false]);
}

test('a report that fails leaves its screen as it was, and what was chosen is there the next time', async () => {
  await choose('הכנסות מאמצעי תשלום');
  // 3 stands for apps, so the request goes to appPayments.
  fill('בחר אמצעי תשלום', 3);
  fill('תאריך התחלה', new Date(2025, 11, 31));
  // A day before the start, which the screen itself refuses before anything is sent.
  fill('תאריך סיום', new Date(2025, 11, 30));
  await isRefused('תאריך התחלה צריך להיות לפני תאריך סיום');
  fill('תאריך התחלה', new Date(2025, 11, 1));
  press('סדר יורד');
  press('רכב 2');
  // From here the screen has nothing against the choices, and it is the server that refuses.
  await vendor.behave('reports/appPayments.php', 'refuse');
  await isRefused('השליחה נכשלה');
  // Read before the screen is popped, for comparison with the next one.
  const chosen = navigation.activeView!.get(Form).getValues();
  await navigation.pop();

  await choose('הכנסות מאמצעי תשלום');
  const screen = navigation.activeView!;
  // The choices come back although the sending failed, so they are stored without waiting for a
  // success.
  expect(screen.get(Form).getValues()).toMatchObject({ fromDate: chosen.fromDate });
  expect(screen.all(CheckboxField).map(({ checked }) => checked)).toEqual(
    // Up and down, then all teachers with the three, and of the vehicles all but the second.
    [false, true, true, true, true, true, false, true, false, true, true],
  );
  await vendor.behave('reports/appPayments.php', 'answer');
  await send();
  const { from, to } = await lastBody();
  // The last day counts in full: the end is one less than the start of 31 December.
  expect([from, to]).toEqual([at('2025-12-01'), at('2025-12-31') - 1]);
});

test('invoices count as printed only once the accountant has been sent them', async () => {
  const printed = () => database.number('SELECT sum(originalPrinted) FROM invoices');
  // Starts all invoices from 0, so that the sum counts just those marked in this test.
  await database.query('UPDATE invoices SET originalPrinted = 0');
  // This event opens the same screen for the accountant, which the menu's entry doesn't do.
  eventCentral.fire(null, new controllerEvents.SendInvoicesToAccountantRequested());
  await arrives(navigation, 'דו"ח חשבוניות/קבלות');
  // Possible only in the accountant's mode, where the field is enabled; it also leads to the
  // detailed report's path.
  fill('שליחה מפורטת', 1);
  await vendor.behave('reports/accountantDetails.php', 'fail');
  await isRefused('השליחה נכשלה');
  // A failed sending must leave every invoice unmarked.
  expect(await printed()).toBe(0);
  await vendor.behave('reports/accountantDetails.php', 'answer');
  await send();
  const { studentInvoices, incomeInvoices, sponsorInvoices, recipients } = await lastBody();
  expect(recipients).toEqual({ accountant: 'accountant@office.example' });
  // As many are marked as were in the report, so the two selections of invoices agree.
  expect(await printed()).toBe(studentInvoices.length + incomeInvoices.length + sponsorInvoices.length);
});

test('the journal holds what belongs to no vehicle too, and of the documents those that stand', async () => {
  const today = `start >= ${at('2026-01-04')} AND start < ${at('2026-01-05')}`;
  // Takes teacher and vehicle away from one of today's entries, which must be in the journal
  // nonetheless.
  await database.query(`UPDATE studentEntries SET vehicleId = 0, teacherId = 0 WHERE entryId IN (
    SELECT rowid FROM entries WHERE ${today} LIMIT 1)`);
  // Of these documents only this receipt is expected in the list of receipts: the second is
  // cancelled and the third is tied to an invoice.
  const receipt = await aReceipt({ studentId: 1, start: '2026-01-04 10:00', sum: 70 });
  await aReceipt({ studentId: 1, start: '2026-01-04 11:00', sum: 80, status: Entry.STATUS_CANCELLED });
  const taken = await aReceipt({ studentId: 1, start: '2026-01-04 12:00', sum: 90 });
  const invoice = await anInvoice({ studentId: 1, start: '2026-01-04 12:00', sum: 90 });
  await database.setStudentInvoiceStudentReceiptId(invoice.id, taken.id);
  // A teacher and a vehicle of its own let the test see that both are looked up for the receipt.
  await database.query('UPDATE studentReceipts SET teacherId = 2, vehicleId = 1 WHERE rowid = ?', [receipt.id]);
  await choose('יומן יומי');
  // Cancelled entries are asked for, so the count of lessons below has no condition on status; the
  // cancelled receipt stays out even so.
  fill('הצג רשומות מבוטלות', 1);
  fill('הצג מסמכים כספיים', 1);
  await send();
  const { lists } = await lastBody();
  expect(lists.lessons).toHaveLength(await database.number(`SELECT count(*) FROM lessons ${ENTRIES} WHERE ${today}`));
  // Passes over the lesson whose teacherId was set to 0, as that one has no teacher to compare.
  const booked = lists.lessons.map((lesson: Body) => lesson.StudentEntry).find(({ teacherId }: Body) => teacherId);
  expect(booked.Teacher.id).toBe(booked.teacherId);
  expect(lists.studentReceipts).toMatchObject([{ id: receipt.id, Teacher: { id: 2 }, Vehicle: { id: 1 } }]);
  // Incomes weren't asked for, so the list is absent and not merely empty.
  expect(Object.keys(lists)).not.toContain('incomes');

  const income = new Income({ teacherId: 2, vehicleId: 1 });
  income.entry = anEntry({ start: '2026-01-04 13:00' });
  await income.saveIncludingHasOneAssociations();
  await choose('יומן יומי');
  // Still ticked from the last sending, so only the incomes need ticking now.
  expect(findField(navigation.activeView!, 'includeFinancicalDocument')?.value).toBe(1);
  fill('הצג הכנסות', 1);
  await send();
  expect((await lastBody()).lists.incomes).toMatchObject([{ id: income.id, Teacher: { id: 2 }, vehicle: { id: 1 } }]);

  await choose('יומן יומי');
  fill('תאריך התחלה', new Date(2026, 0, 9));
  // A start later than the finish takes the finish along: both are 9 January, though the finish
  // stood at an earlier day.
  expect(findField(navigation.activeView!, 'toDate')?.value).toEqual(new Date(2026, 0, 9));
});

test('a test that waits for a student is in the journal whichever teachers that is about', async () => {
  // A fileId of 0 makes a test that no student has been given yet.
  const { id } = await aTest({ fileId: 0, start: '2026-01-04 15:00' });
  await choose('יומן יומי');
  press('כל המורים');
  await send();
  // On an array toMatchObject checks the length too, so this test must be the only one in the
  // list.
  expect((await lastBody()).lists.tests).toMatchObject([{ id }]);
});

test('with nothing ticked there is nothing to report', async () => {
  await choose('כרטסת תלמידים');
  press('לא פעילים');
  // Waits until the other list of students has come, so that the next press is on that one.
  await vi.waitFor(() => expect(seen('.field-set-title')?.textContent).toBe('תלמידים לא פעילים'));
  press('הכל', navigation.activeView!.get(SelectFieldSet));
  await isRefused('אין');
  await navigation.pop();
  await choose('חשבוניות/קבלות');
  // Takes the ticks off all the vehicles, which leaves none to report on.
  press('כל הרכבים');
  await isRefused('יש לבחור רכב');
  // Both refusals came from the screens themselves, so nothing was posted at all.
  expect(await vendor.received()).not.toContainEqual(expect.objectContaining({ method: 'POST' }));
});

test("from a student's card the movements go to the student too, up to the last day, also when the clock changes on it", async () => {
  const have = (email: string) =>
    database.query('UPDATE people SET email = ? WHERE rowid = (SELECT personId FROM students WHERE rowid = 1)', [
      email,
    ]);
  // Without an address for the student the first attempt has to be refused.
  await have('');
  const request = { studentId: 1, studentName: 'נועה לוי' };
  eventCentral.fire(null, new controllerEvents.SendStudentMovementsRequested(request));
  await arrives(navigation, 'פירוט תנועות');
  const old = navigation.activeView!;
  eventCentral.fire(null, new controllerEvents.SendStudentMovementsRequested(request));
  // The second request replaces the open screen. Filling fields before the old one is gone could
  // change the wrong screen.
  await vi.waitFor(() => expect(old.isConnected).toBe(false));
  fill('תאריך התחלה', new Date(2025, 0, 1));
  // The clock goes back on this day, which makes it 25 hours long. An end worked out as 24 hours
  // after its start would miss the last hour.
  fill('תאריך סיום', new Date(2025, 9, 26));
  press('הכל');
  await isRefused('כתובת אי-מייל לתלמיד לא תקינה. נא לעדכן!');
  await have('noa@student.example');
  await send();
  expect(await lastBody()).toMatchObject({
    to: at('2025-10-27') - 1,
    recipients: { teacher: 'teacher@school.example', student: 'noa@student.example' },
  });
});

test('the school has the spreadsheet of movements too, if the teacher wants it', async () => {
  // Set only now, after the case for the same report, because with this address the screen asks a
  // question that send doesn't answer.
  await settingsManager.setUserSetting('schoolEmail', 'school@school.example');
  await choose('שליחת תנועות לבית ספר');
  fill('תאריך התחלה', new Date(2025, 11, 20));
  // Pressed here instead of through send, as the question has to be answered with yes before the
  // screen closes.
  press('אישור');
  await acknowledge('האם לשלוח גם לבית ספר?', 'כן');
  await vi.waitFor(() => expect(navigation.views.length).toBe(1), patience);
  // toEqual allows no further recipients beside these two.
  expect((await lastBody()).recipients).toEqual({ teacher: 'teacher@school.example', school: 'school@school.example' });
});

test('the open format tells what was made', async () => {
  await choose('ממשק פתוח');
  fill('תאריך סיום', TODAY);
  // Today isn't over at the time the clock shows, so it can't be the last day.
  await isRefused('תאריך סיום אינו יכול להיות עתידי');
  fill('תאריך סיום', new Date(2025, 11, 31));
  press('אישור');
  // The table lists the kinds in a fixed order, with the opening and closing records once each.
  await vi.waitFor(() => expect(seen('dialog table')?.textContent).toMatch(/A100.*1.*D110.*Z900.*1/), patience);
  // The start wasn't touched, so this is the first day of last year, written without separators.
  expect(seen('dialog')!.textContent).toContain('מתאריך: 01012025');
  // The report's screen has closed, and only the panel lies over the first one.
  expect(navigation.views.length).toBe(1);
  // Takes the panel away, so that it isn't in the way of the next test.
  closeTopOverlay();
});

test('a card, the notices of a day and the standing order need no screen of their own', async () => {
  // Unlike choose, this doesn't wait for a second view, because these entries open no report
  // screen.
  const pick = async (report: string) => {
    eventCentral.fire(null, new controllerEvents.GenerateReportRequested());
    await vi.waitFor(() => press(report), patience);
  };
  const arrived = (path: string) =>
    vi.waitFor(async () => expect((await vendor.received()).at(-1)?.path).toBe(`reports/${path}.php`), patience);
  await pick('כרטסת תלמיד');
  await arrives(navigation, 'בחר תלמיד');
  press('הצג');
  await tapRow(navigation, 'אביב');
  await arrived('studentCard');
  await vi.waitFor(() => expect([navigation.views.length, isMasked()]).toEqual([1, false]));

  await pick('שליחת הודעות על הטסט לתלמידים');
  // The day before the one on which the clock stands, for which no student has a test, so a
  // message comes instead of a sending.
  await vi.waitFor(() => press('שבת, 3 ינואר 2026'), patience);
  press('אישור');
  await acknowledge('אין תלמידים עם טסט ביום זה');

  // Keeps the test from opening a real window, and answers with one as a browser would.
  const opened = vi.spyOn(window, 'open').mockReturnValue(window);
  // Even when the request is refused, the document has to be opened.
  await vendor.behave('reports/directDebit.php', 'refuse');
  await pick('הוראת קבע לVelmora מחשבים');
  await vi.waitFor(() => expect(String(opened.mock.lastCall?.[0])).toMatch(/reports\/DirectDebit\.pdf$/), patience);
  await pick('דוח הכנסות אחרות');
  // This entry has no action yet, so choosing it leaves the first screen alone.
  expect(navigation.views.length).toBe(1);
});

test('without an address of their own, the teacher is sent to the settings', async () => {
  await settingsManager.setUserSetting('myEmail', '');
  eventCentral.fire(null, new controllerEvents.GenerateReportRequested());
  await acknowledge('כתובת אי-מייל לא תקינה. נא לעדכן בהגדרות.');
  // The way to the accountant asks for the teacher's own address too, with a message of its own.
  eventCentral.fire(null, new controllerEvents.SendInvoicesToAccountantRequested());
  await acknowledge('כתובת האי-מייל שלך לא תקינה. נא לעדכן בהגדרות.');
  expect(navigation.views.length).toBe(1);
  // Put back, because settings outlast the test.
  await settingsManager.setUserSetting('myEmail', 'teacher@school.example');
});
