/*
 * Follows the money of one student: a lesson paid in two ways and printed, then an invoice,
 * receipts and a credit, and at last the card that adds them up. The demo school is opened with a
 * printer in place, and what goes to the printer or by mail is read back from the vendor's server.
 * The clock moves on for each document, so the rows of the card have a known order. Amounts and
 * numbers build on one another, so a document added in the middle changes the expectations after
 * it.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { toStrip } from '../strip.ts';
import { placePrinter } from './printer.ts';
import { enter, newTeacher, openDemoSchool, useBrowser } from './teacher.ts';

useBrowser();

const at = (page: Page, time: string) => page.clock.setFixedTime(new Date(`2027-03-01T${time}:00+02:00`));

test('a lesson is driven and paid, in cash and by card; more documents follow, and the student’s card is right', async () => {
  const { page, context, press, open } = await newTeacher();
  await placePrinter(context);
  page.setDefaultTimeout(30_000);
  const typeSum = (line: number, amount: string) =>
    enter(page.getByLabel('סכום').filter({ visible: true }).nth(line), amount);
  const firstStudent = () => page.locator('.student-list:visible [data-row]').first();
  const entry = (text: string) =>
    page.locator('.calendar-carouselitembodyentry').filter({ visible: true, hasText: text });

  // Waits until something with content has arrived under the path, and answers the latest, since
  // the same path can be used more than once.
  const receivedBy = async (path: string) => {
    const received = () => page.request.get('/vendor/received').then((answer) => answer.json());
    const find = async () => (await received()).findLast((one: { path: string }) => one.path === path)?.body;
    await expect.poll(find).toBeTruthy();
    return find();
  };

  await at(page, '12:10');
  await openDemoSchool(page);
  await open('הגדרות');
  await page.getByRole('tab', { name: 'כללי' }).click();
  await enter(page.getByLabel('אי-מייל שלי'), 'teacher@school.example');
  await press('אישור');

  await press('קביעת רשומה ב-12:00');
  await press('כן');
  const name = (await firstStudent().locator('.student-name').innerText()).replace(/\s*!$/, '');
  await firstStudent().click();
  await press('אישור');

  await entry(name).getByRole('button', { name: 'הזמנה' }).click();
  await press('בוצע ושולם');
  // The lesson costs 100: 60 in the first line and 40 by card in the second.
  await typeSum(0, '60');
  await press('הוסף אמצעי תשלום נוסף');
  await page.getByRole('combobox', { name: 'אמצעי תשלום' }).last().click();
  await page.getByRole('option', { name: 'אשראי' }).click();
  await typeSum(1, '40');
  await press('סליקה');
  await page.frameLocator('iframe').getByText('שלם', { exact: true }).click();
  // The payment page runs in a frame of its own. The changed button shows that its answer has
  // reached the application, and the document is confirmed after that.
  await page.getByRole('button', { name: 'שולם בסליקה' }).waitFor();
  await press('אישור');
  await page.getByText('סה"כ: 100₪').waitFor();
  await press('כן');
  await press('למדפסת');
  await expect.poll(() => entry(name).innerText()).toContain('סליקה');
  const strip = toStrip(await receivedBy('printer'));
  // From left to right, as it is printed: the original of number 1, and its total.
  expect(strip).toContain('רוקמ 1 :הלבק סמ תינובשח רפסמ');
  expect(strip).toContain('ח"ש 100 :םילובקת כ"הס');

  /** Chosen from all the documents that there are. */
  const issue = async (kind: string, time: string, amount: string) => {
    await at(page, time);
    // The button is held for 900 ms, because a long press opens the choice of documents.
    await page.getByRole('button', { name: 'תקבול', exact: true }).click({ delay: 900 });
    await press(kind);
    await press('הצג');
    await firstStudent().click();
    await typeSum(0, amount);
    await press('אישור');
    await press('כן');
    await press('ביטול');
    // The day's heading is back when the dialogs are done, and the next document can begin.
    await page.getByRole('heading', { name: "ב', 1/3" }).waitFor();
  };
  await issue('חשבונית', '12:20', '80');
  await issue('חשבונית/קבלה', '12:30', '30');
  await issue('קבלה', '12:40', '55.5');
  await issue('קב. זיכוי', '12:50', '5.5');
  // This receipt is cancelled again. It must vanish from the day, and the card below has no row
  // for 13:00.
  await issue('קבלה', '13:00', '999');
  await entry('999').getByRole('button', { name: 'בוצע' }).click();
  await page.getByRole('dialog').getByRole('button', { name: 'בטל', exact: true }).click();
  await press('כן');
  await expect.poll(() => entry('999').count()).toBe(0);

  await open('פרטי תלמיד');
  await press('הצג');
  await firstStudent().click();
  await page.getByRole('tab', { name: 'כרטסת' }).click();
  const card = page.getByRole('tabpanel', { name: 'כרטסת' });
  await card.getByText('12:50').waitFor();
  // The text is cut before each date, at the day of the month and the weekday. What comes before
  // the first cut holds the balance, and the rest are the rows, newest first.
  const [balance, ...rows] = (await card.innerText())
    .split(/\s+/)
    .join(' ')
    .split(/ \d שני (?=01)/);
  expect(balance).toMatch(/^יתרה 80 /);
  // From the bottom: the lesson makes -100 and its payment 0, the invoice of 80 alone changes
  // nothing, 30 makes 30, 55.5 makes 85.5 and the credit of 5.5 leaves 80. Numbers run separately
  // for each kind, so the second invoice with receipt is 2 while the first receipt is 1.
  expect(rows).toEqual([
    '01/03/27 12:50 קבלה-ז 2 -5.5 80',
    '01/03/27 12:40 קבלה 1 55.5 85.5',
    '01/03/27 12:30 חש/קב 2 30 30',
    '01/03/27 12:20 חש. 1 80 0',
    '01/03/27 12:00 חש/קב 1* 100 0',
    '01/03/27 12:00 שיעור 100 -100',
  ]);

  // The last match is the oldest such document, number 1 from the lesson.
  await card.getByText('חש/קב').last().click({ delay: 900 });
  await press('למייל');
  const { document } = await receivedBy('reports/studentDocument.php');
  // Its original went to the printer earlier, and the mailed document must still say so.
  expect(document).toMatchObject({ number: '1', sum: 100, originalPrinted: 1 });
  await context.close();
});
