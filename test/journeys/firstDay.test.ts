/*
 * Starts from an empty phone, without the demo school, and enters what a teacher needs before a
 * first lesson: own details, a car and a student with a licence grade. The lesson is then booked,
 * moved, lengthened and completed, and the student's card must show the debt. The card is read
 * twice, with a reload in between, to show that it comes from what was stored and not from the
 * memory of the page.
 */
import { expect, test } from 'vitest';
import { enter, newTeacher, useBrowser } from './teacher.ts';

useBrowser();

test('the first day: a car, a student, a lesson that is booked, moved and driven, and what the student owes', async () => {
  const { page, context, press, open } = await newTeacher();
  page.setDefaultTimeout(30_000);
  const turnTo = (tab: string) => page.getByRole('tab', { name: tab }).click();
  const choose = (option: string) => page.getByRole('option', { name: option, exact: true }).click();
  // A lesson counts as driven from an hour before its start.
  await page.clock.install({ time: new Date('2027-03-02T12:00+02:00') });

  await page.goto('/');
  // An empty phone first offers to import a school. Declining leads to the teacher's own details.
  await page.getByRole('dialog', { name: 'ייבוא נתונים' }).getByRole('button', { name: 'ביטול' }).click();
  await enter(page.getByLabel('ת.ז'), '123456782');
  await enter(page.getByLabel('שם פרטי'), 'רותי');
  await enter(page.getByLabel('שם משפחה'), 'כהן');
  await press('אישור');

  await open('רכבים');
  await press('הוסף');
  await enter(page.getByLabel('מספר רכב'), '1234567');
  await enter(page.getByLabel('תיאור', { exact: true }), 'מאזדה');
  await press('אישור');
  // The seven digits are shown in groups, which proves that the car was stored: 1234567 becomes
  // 12-345-67.
  await page.getByText('12-345-67').waitFor();
  await press('חזור');

  await open('צור תלמיד');
  await enter(page.getByLabel('שם פרטי'), 'נועה');
  await enter(page.getByLabel('שם משפחה'), 'לוי');
  await enter(page.getByLabel('ת.ז'), '321456782');
  await page.getByLabel('נקבה').check();
  await turnTo('דרגות רשיון');
  await press('הוסף');
  await page.getByRole('combobox', { name: 'רשיון' }).click();
  await choose('ידני B');
  await press('אישור');
  await choose('הסכם רגיל');
  await press('לא');

  await press('קביעת רשומה ב-12:40');
  await press('כן');
  await page.getByText('נועה לוי').click();
  await page.getByRole('dialog', { name: 'פגי תוקף' }).getByRole('button').click();

  // The locator is resolved anew at each use, so it still finds the lesson after its time has
  // changed.
  const lesson = page.locator('.calendar-carouselitembodyrow:visible').filter({ hasText: 'נועה לוי' });
  await lesson.locator('.calendar-entryface').click();
  await press('שנה שעה');
  await press('שעה אחרת');
  // The minutes stand at 40, the time that was booked; pressing them offers others, and 50 makes
  // it 12:50.
  await press('40');
  await press('50');
  await press('אישור');
  await lesson.filter({ hasText: '12:50' }).locator('.calendar-entryface').click();
  await press('ערוך');
  await enter(page.getByLabel('משך'), '60');
  await press('אישור');

  const moved = page.locator('.calendar-carouselitembodyentry').filter({ hasText: '60' });
  // The clock started at 12:00 and a lesson at 12:50 counts as driven from 11:50, so it can be
  // completed already.
  await moved.getByRole('button', { name: 'הזמנה' }).click();
  await page.getByRole('dialog').getByRole('button', { name: 'בוצע', exact: true }).click();

  const readCard = async () => {
    await open('פרטי תלמיד');
    await press('הצג');
    await page.getByText('נועה לוי').last().click();
    await turnTo('דרגות רשיון');
    await page.getByRole('combobox', { name: 'רשיון' }).filter({ hasText: 'ידני B' }).waitFor();
    await turnTo('כרטסת');
    const card = page.getByRole('tabpanel', { name: 'כרטסת' });
    await card.getByText('12:50').waitFor();
    // Line breaks and runs of spaces become single spaces, so that one pattern fits the whole
    // card.
    return (await card.innerText()).split(/\s+/).join(' ');
  };
  const card = await readCard();
  // The hour costs 150 and nothing has been paid, so the balance is -150 both at the top and in
  // the lesson's row.
  expect(card).toMatch(/^יתרה -150 .* 02\/03\/27 12:50 שיעור 150 -150$/);
  await page.reload();
  expect(await readCard()).toBe(card);
  await context.close();
});
