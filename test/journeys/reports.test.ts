/*
 * Sends the reports listed in `cases` from the menu and compares one figure of each with the
 * school itself. A lesson is given and paid in February and another booked on 1 March, then the
 * reports are run one by one and their bodies kept by path. After that the school is backed up and
 * fetched, so the figures are held against stored tables and not against the screen. Reports with
 * nothing to tell must show their message instead, and take no part in the comparison.
 */
import { expect, test } from 'vitest';
import { backUp, fetchReceived, fetchSchool } from './backups.ts';
import { enter, newTeacher, openDemoSchool, useBrowser } from './teacher.ts';

useBrowser();

// biome-ignore lint/suspicious/noExplicitAny: the vendor's side has read the report already
type Body = any;
/**
 * Cells pass through `Number`, so a column of text holds NaN here and is of no use for a
 * comparison.
 */
type Row = Record<string, number>;
type School = (table: string) => Row[];

const invoiced = (invoices: readonly Body[]) => invoices.reduce((sum, { Invoice }) => sum + Invoice.sum, 0);
/**
 * With one paid lesson this is 100. A report may split it, as the VAT report does, where net sales
 * and tax must add up to it.
 */
const sold = (school: School) => school('invoices').reduce((total, { sum = 0 }) => total + sum, 0);
/**
 * The flag is stored as a number, so it is compared with 1 and not with true.
 */
const active = (school: School) => school('studentFiles').filter((file) => file.active === 1);
const courses = (school: School) => school('studentFiles').length;
const lessons = (school: School) => school('lessons').length;
/**
 * For reports that must go out with an empty list: their length has to be 0.
 */
const none = () => 0;

/**
 * The longer form is a report that is sent, with its path, a figure from its body and the same
 * figure from the school. The shorter one ends with the message that is shown when there is
 * nothing to send.
 */
type Case =
  | readonly [report: string, path: string, figure: (body: Body) => number, stored: (school: School) => number]
  | readonly [report: string, nothing: string];

const DAYS_OF_FEBRUARY = 28;

/**
 * Each report of the menu with a figure in it that agrees with the school, or what the user reads where it is empty. Of
 * two lessons one is given, and one still to come.
 */
const cases: readonly Case[] = [
  ['כרטסת תלמידים', 'studentCards', ({ cards }) => cards.length, (school) => active(school).length],
  ['שליחת תנועות לבית ספר', 'אין תנועות בתנאים המבוקשים'],
  ['יומן יומי', 'dailyJournal', ({ lists }) => lists.lessons.length + 1, lessons],
  ['חשבוניות/קבלות', 'invoicesReport', ({ studentInvoices }) => invoiced(studentInvoices), sold],
  ['דו"ח מע"מ', 'vatReport', ({ sales, salesTax }) => sales + salesTax, sold],
  ['פרטי דו"ח מע"מ', 'vatDetails', ({ sales }) => sales[0].sum, sold],
  ['ממשק פתוח', 'openFormat', ({ studentInvoices }) => studentInvoices.length, none],
  ['דו"ח מקדמות מס הכנסה', 'incomeTaxReport', ({ sales }) => sales[0].sum, sold],
  ['יתרות תלמידים', 'אין תלמידים בתנאים המבוקשים'],
  ['תלמידים ללא ארוע', 'studentsWithoutEvent', ({ rows }) => rows.length + 1, (school) => active(school).length],
  ['תאריכי תלמידים פגי תוקף', 'אין תלמידים בנתונים המבוקשים'],
  ['רשימת תלמידים', 'studentsList', ({ rows }) => rows.length, courses],
  ['תלמידים לברוש', 'licensingOfficeList', ({ rows }) => rows.length, (school) => active(school).length],
  ['דו"ח טסטים', 'אין תלמידים בתנאים המבוקשים'],
  ['דו"ח מבחנים פנימיים', 'אין תלמידים בתנאים המבוקשים'],
  ['תלמידים מועמדים לטסט', 'אין תלמידים בנתונים המבוקשים'],
  ['סיכום חודשי לשנה', 'monthlySummary', ({ months }) => months[1].lessons.cntComplete + 1, lessons],
  ['מד אוץ', 'mileage', ({ days }) => days.length, () => DAYS_OF_FEBRUARY],
  ['הכנסות מאמצעי תשלום', 'אין נתונים בתנאים הנבחרים'],
  ['דוח מאזן תקופתי', 'periodicBalance', ({ rows }) => rows.length, (school) => school('invoices').length],
  ['דוח הוצאות לפי סוג הוצאה', 'אין הוצאות בטווח המבוקש'],
  ['דוח רשומות בהזמנה', 'reservedEntries', ({ rows }) => rows.length, none],
  ['יצוא חשבוניות/קבלות לאקסל', 'invoicesSpreadsheet', ({ studentInvoices }) => invoiced(studentInvoices), sold],
  ['דו"ח מבחנים פנימיים(ת.אחרים)', 'אין תלמידים בתנאים המבוקשים'],
  ['דו"ח ריכוז נתוני תלמיד', 'studentData', ({ rows }) => rows.length, courses],
];

test('on the first of the month every report of the menu goes out, and agrees with the school', {
  timeout: 300_000,
}, async () => {
  const { page, context, press, open } = await newTeacher();
  page.setDefaultTimeout(30_000);
  const home = page.getByRole('button', { name: 'יומי או שבועי' });
  // The wait for the price of 100 makes sure that the lesson is on the calendar before the next
  // step.
  const book = async (time: string, student: number) => {
    await press(`קביעת רשומה ב-${time}`);
    await press('כן');
    await page.locator('.student-list:visible [data-row]').nth(student).click();
    await press('אישור');
    await page.locator('.calendar-carouselitembodyentry').filter({ visible: true }).getByText('100').waitFor();
  };

  // The first lesson falls in February, so that on 1 March it belongs to the month before. That is
  // why the monthly summary is read at index 1.
  await page.clock.setFixedTime(new Date('2027-02-10T12:10:00+02:00'));
  await openDemoSchool(page);
  await open('הגדרות');
  await page.getByRole('tab', { name: 'כללי' }).click();
  await enter(page.getByLabel('אי-מייל שלי'), 'teacher@school.example');
  await press('אישור');
  await book('12:00', 0);
  await press('הזמנה');
  await press('בוצע ושולם');
  await enter(page.getByLabel('סכום').filter({ visible: true }).first(), '100');
  await press('אישור');
  await press('כן');
  await press('ביטול');
  await page.clock.setFixedTime(new Date('2027-03-01T12:10:00+02:00'));
  await press('היום');
  // At 12:10 this lesson is still to come. Reports of what was given leave it out, so some figures
  // in `cases` add one: 1 + 1 equals the two stored lessons.
  await book('12:40', 3);

  const received = new Map<string, Body>();
  // In the shorter form `path` is the message to be read and `figure` is undefined, which is what
  // tells the two forms apart.
  for (const [report, path, figure] of cases) {
    await open('דו"חות');
    await page.getByRole('option', { name: report, exact: true }).click();
    await press('אישור');
    if (!figure) {
      await page.getByRole('dialog').getByText(path).waitFor();
      await press('אישור');
      await press('חזור');
    } else {
      const last = async () => (await fetchReceived<{ path: string; body: Body }>()).at(-1)!;
      // The report may arrive some time after the press. Its body is taken once the latest request
      // has the expected path.
      await expect.poll(async () => (await last()).path).toBe(`reports/${path}.php`);
      received.set(path, (await last()).body);
      // Some screens tell that the report has gone out before they close.
      const told = page.getByRole('dialog').getByRole('button', { name: 'אישור' });
      // Whichever comes first ends the wait, the message or the calendar. The message is then
      // confirmed if it is there, and either way the calendar must be back before the next report.
      await told.or(home).first().waitFor();
      if (await told.isVisible()) await told.click();
      await home.waitFor();
      if (path === 'openFormat') await page.keyboard.press('Escape');
    }
  }

  // The backup comes after the loop, because it also sends to the server and `last` looks at the
  // newest request.
  const tables = await fetchSchool(await backUp(page));
  const school: School = (name) => {
    // Columns and cells are matched by position: columns `id, sum` with the row `7, 100` give `{
    // id: 7, sum: 100 }`. A table that is not in the backup makes this line throw.
    const { columns, rows } = tables.get(name)!;
    return rows.map((row) => Object.fromEntries(columns.map((column, index) => [column, Number(row[index])])));
  };
  // Cases that end in a message have no figure and drop out here.
  const sent = cases.flatMap(([report, path, figure, stored]) =>
    figure && stored ? [{ report, figure: figure(received.get(path)), stored: stored(school) }] : [],
  );
  // Whole lists are compared, so a failure shows by name every report that disagrees and not just
  // the first.
  expect(sent.map(({ report, figure }) => [report, figure])).toEqual(
    sent.map(({ report, stored }) => [report, stored]),
  );
  await context.close();
});
