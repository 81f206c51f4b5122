/*
 * Follows one agreement through the browser, from its making to the student's card. The clock is
 * set by hand: a lesson is driven on a first day, the price is raised two weeks later, and a
 * second lesson is driven. The card at the end must show each lesson at the price of its own day.
 * Each step builds on the data that the earlier ones left, so none can be moved or dropped alone.
 */
import { expect, test } from 'vitest';
import { enter, newTeacher, openDemoSchool, useBrowser } from './teacher.ts';

useBrowser();

test('an agreement is made, signed by a student and changed in spring; each lesson costs what held on its day', async () => {
  const { page, context, press, open } = await newTeacher();
  page.setDefaultTimeout(30_000);
  // Waiting for the main heading makes sure that the next press lands on the new screen, not on
  // the one being left.
  const arrives = (title: string) => page.getByRole('heading', { level: 1, name: title, exact: true }).waitFor();
  const openClause = (name: string) => page.getByRole('button', { name: `${name} *` }).click();
  // A clause may hold several prices, and the one added latest stands last.
  const price = (value: string) => enter(page.getByRole('spinbutton', { name: 'מחיר', exact: true }).last(), value);
  // The date picker is opened and confirmed untouched, so the price holds from the day that the
  // page's clock shows.
  const addPriceFromToday = async (value: string) => {
    await press('הוסף');
    await price(value);
    await page.getByRole('combobox', { name: 'מתאריך' }).last().click();
    await page.getByRole('dialog').getByRole('button', { name: 'אישור' }).click();
  };
  // Set before the school is opened, so that its data and the first lesson see the same day. Only
  // the time of day stands still; timers go on running.
  await page.clock.setFixedTime(new Date('2026-02-16T12:00+02:00'));
  await openDemoSchool(page);

  await open('הסכמים');
  await arrives('רשימת הסכמים');
  await press('הוסף');
  await enter(page.getByLabel('תאור *'), 'הסכם 2026');
  await openClause('שיעורים');
  await arrives('עדכון פרטי שיעור');
  // The clause now has two prices, 100 and, from today, 110; a lesson driven today should cost
  // 110.
  await price('100');
  await addPriceFromToday('110');
  await press('אישור');
  // The other clauses are opened and confirmed as they stand.
  for (const [clause, title] of [
    ['טסטים', 'עדכון פרטי טסט'],
    ['מבחן פנימי', 'עדכון פרטי מבחן פנימי'],
    ['תאוריה', 'עדכון פרטי תאוריה'],
  ] as const) {
    await arrives('הקמת הסכם חדש');
    await openClause(clause);
    await arrives(title);
    await press('אישור');
  }
  await arrives('הקמת הסכם חדש');
  await press('אישור');
  await arrives('רשימת הסכמים');
  await press('חזור');

  await open('פרטי תלמיד');
  await press('הצג');
  const rows = page.locator('.student-list:visible [data-row]');
  // Locators are looked up afresh at each use, so the name is kept to find the same student later,
  // even if the rows have changed places.
  const name = await rows.first().locator('.student-name').innerText();
  const student = rows.filter({ hasText: name }).first();
  await student.click();
  await page.getByRole('tab', { name: 'תיקי לימוד' }).click();
  await page.locator('.student-files [data-row]').click();
  await press('ערוך');
  await page.getByRole('tab', { name: 'הסכמים' }).click();
  await page.getByRole('combobox', { name: 'הסכם נוכחי' }).click();
  await page.getByRole('option', { name: 'הסכם 2026' }).click();
  await press('יצירת חתימה');
  await arrives('הסכמים-חתימת תלמיד');
  // Hovering waits until the canvas stands still and can be reached. The raw mouse moves below
  // don't wait, and would miss a pad that was still moving when measured.
  await page.locator('canvas:visible').hover();
  const pad = (await page.locator('canvas:visible').boundingBox())!;
  await page.mouse.move(pad.x + 40, pad.y + 40);
  await page.mouse.down();
  // The steps give the pad points along the way, not just the two ends of the stroke.
  await page.mouse.move(pad.x + 140, pad.y + 90, { steps: 5 });
  await page.mouse.up();
  await press('אישור');
  await page.getByAltText('חתימת התלמיד').waitFor();
  await press('אישור');
  await page.getByRole('tab', { name: 'כרטסת' }).waitFor();
  await press('חזור');
  await press('חזור');

  // The slot's hour is that of the fixed clock.
  const drive = async () => {
    await press('קביעת רשומה ב-12:00');
    await press('כן');
    await student.click();
  };
  const complete = async () => {
    await page.getByRole('dialog', { name: 'פגי תוקף' }).getByRole('button').click();
    const tile = page.locator('.calendar-carouselitembodyentry:visible');
    await tile.getByRole('button', { name: 'הזמנה' }).click();
    await page.getByRole('dialog').getByRole('button', { name: 'בוצע', exact: true }).click();
    // Once the button is gone, the lesson no longer counts as ordered, and the test may move on.
    await tile.getByRole('button', { name: 'הזמנה' }).waitFor({ state: 'detached' });
  };
  await drive();
  // Comes up after the first lesson only, as the student has just been given this agreement.
  await page.getByRole('dialog').filter({ hasText: 'עודכן הסכם לתלמיד' }).getByRole('button', { name: 'כן' }).click();
  await complete();

  // The reload lets the application start on the new day.
  await page.clock.setFixedTime(new Date('2026-03-02T12:00+02:00'));
  await page.reload();
  await open('הסכמים');
  await page.locator('[data-row]:visible').filter({ hasText: 'הסכם 2026' }).click();
  await press('ערוך');
  await arrives('עריכת הסכם');
  await openClause('שיעורים');
  await arrives('עדכון פרטי שיעור');
  await addPriceFromToday('130');
  await press('אישור');
  // The new price brings up a question about recalculating; the lesson already driven must still
  // keep its 110.
  const question = page.getByRole('dialog').filter({ hasText: 'יעברו חישוב רטרואקטיבי' });
  await question.getByRole('button', { name: 'אישור' }).click();
  await arrives('עריכת הסכם');
  await press('אישור');
  await arrives('רשימת הסכמים');
  await press('חזור');

  await drive();
  await complete();

  await open('פרטי תלמיד');
  await press('הצג');
  await student.click();
  await page.getByRole('tab', { name: 'כרטסת' }).click();
  const card = page.getByRole('tabpanel', { name: 'כרטסת' });
  // Cells and rows are parted by tabs and line breaks; single spaces let one pattern span them.
  const read = async () => (await card.innerText()).split(/\s+/).join(' ');
  // The newest comes first, with a running balance: -110 after the first lesson, then -110 - 130 =
  // -240. The `$` makes sure that nothing follows the first lesson.
  await expect
    .poll(read, { timeout: 15_000 })
    .toMatch(/02\/03\/26 12:00 שיעור 130 -240 1 שני 16\/02\/26 12:00 שיעור 110 -110$/);
  await context.close();
});
