/*
 * Two journeys follow a bill from the lesson to the card of whoever pays it. Both begin with
 * `start()`, which opens the demo school at a fixed 14:00, so that lessons booked for earlier
 * times can be completed at once, and hands out helpers bound to that page. First a sponsor is
 * charged for two students and pays a part, then a client is charged for a lecture. The steps
 * build on what earlier ones stored, so their order matters.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { enter, newTeacher, openDemoSchool, useBrowser } from './teacher.ts';

useBrowser();

/**
 * The page's date stands still until the next call, while its timers go on running.
 */
const at = (page: Page, time: string) => page.clock.setFixedTime(new Date(`2027-03-01T${time}:00+02:00`));

/** The demo school at two in the afternoon, and what a teacher does there. */
async function start() {
  const { page, context, press, open } = await newTeacher();
  page.setDefaultTimeout(30_000);
  const fill = (label: string, text: string) =>
    enter(page.getByLabel(label, { exact: true }).filter({ visible: true }).last(), text);
  const choose = (text: string) => page.getByRole('dialog').getByText(text).last().click();
  const home = () => page.getByRole('heading', { name: "ב', 1/3" }).waitFor();
  const row = (text = '') => page.locator('[data-row]').filter({ visible: true, hasText: text }).first();
  const complete = async (text: string) => {
    const entry = page.locator('.calendar-carouselitembodyentry').filter({ visible: true, hasText: text });
    await entry.getByRole('button', { name: 'הזמנה' }).click();
    await page.getByRole('dialog').getByRole('button', { name: 'בוצע', exact: true }).click();
    // The button has the status as its name, so the new name shows that the completion has taken
    // effect.
    await entry.getByRole('button', { name: 'בוצע' }).waitFor();
  };
  await at(page, '14:00');
  await openDemoSchool(page);
  return { page, context, press, fill, choose, open, home, row, complete };
}

test('a sponsor is billed for two students and pays a part, and all cards agree', async () => {
  const { page, context, press, fill, choose, open, home, row, complete } = await start();
  await open('גופי מימון');
  await press('הוסף');
  await fill('שם', 'משרד הקליטה');
  await press('אישור');
  await row('משרד הקליטה').waitFor();
  await press('חזור');
  await home();

  const students: string[] = [];
  for (const time of ['12:00', '12:40']) {
    await press(`קביעת רשומה ב-${time}`);
    await press('כן');
    // The number of names gathered so far serves as the index: row 0 in the first round and row 1
    // in the second, hence two different students.
    const student = page.locator('.student-list:visible [data-row]').nth(students.length);
    const name = (await student.locator('.student-name').innerText()).replace(/\s*!$/, '');
    students.push(name);
    await student.click();
    await press('אישור');
    await complete(name);

    await open('פרטי תלמיד');
    await press('הצג');
    await row(name).click();
    await page.getByRole('tab', { name: 'תיקי לימוד' }).click();
    await page.locator('.student-files').getByRole('listitem').first().click();
    await press('ערוך');
    await page.getByRole('combobox', { name: 'גוף מימון' }).click();
    await page.getByRole('option', { name: 'משרד הקליטה' }).click();
    await press('אישור');
    // Waits for the student's tabs to return, since the form of the file has a button of the same
    // name as the one pressed next.
    await page.getByRole('tab', { name: 'תיקי לימוד' }).waitFor();
    await press('אישור');
    await press('חזור');
    await home();
  }

  await open('חשבונית גוף מימון');
  await choose('משרד הקליטה');
  // Index 1 is the second line, so both lessons must be listed before the bill is confirmed: 2 ×
  // 100 = 200.
  await page.getByText(', שיעור על').nth(1).waitFor();
  await press('אישור');
  await page.getByText('סה"כ: 200₪').waitFor();
  await press('כן');
  await press('לא');
  await home();
  // The receipt gets a later time than the invoice, which tells the two apart on the card.
  await at(page, '14:10');
  await open('קבלה גוף מימון');
  await choose('משרד הקליטה');
  await page.getByText('יתרה: -200').waitFor();
  await fill('סכום', '150');
  await press('אישור');
  await press('כן');
  await home();

  await open('גופי מימון');
  await row('משרד הקליטה').click();
  await press('כרטסת');
  await page.getByText('יתרה נוכחית: -50').waitFor();
  const rows = page.locator('.sponsor-card:visible [data-row]');
  const texts = await rows.evaluateAll((found) => found.map(({ textContent }) => textContent));
  // The cells of a row run together: balance, amount, kind and time. Read from the bottom, the
  // balance goes from 0 to -200 with the invoice of 200, and to -50 with the receipt of 150.
  expect(texts).toEqual(['-50150קבלה1/3/27 14:10', '-200200חשבונית1/3/27 14:00', '00יתרת פתיחה']);
  await press('חזור');
  await press('חזור');
  await home();
  for (const student of students) {
    await open('פרטי תלמיד');
    await press('הצג');
    await row(student).click();
    await page.getByRole('tab', { name: 'כרטסת' }).click();
    await page.getByText('מגוף מימון: משרד הקליטה').waitFor();
    // The sponsor bears the lesson, so the student's first total is 0.
    expect(await page.locator('.student-card-totals dd').first().innerText()).toBe('0');
    await press('חזור');
    await press('חזור');
    await home();
  }

  await context.close();
});

test('a client is billed for a lecture', async () => {
  const { page, context, press, fill, choose, open, home, row, complete } = await start();
  await press('שיעור');
  await press('הרצאה');
  await press('קביעת רשומה ב-13:20');
  await press('כן');
  await press('לקוח חדש...');
  await fill('שם פרטי', 'אורט');
  await press('אישור');
  await fill('נושא', 'זהירות בדרכים');
  await fill('סכום', '450');
  await press('אישור');
  await complete('זהירות');
  await open('חשבונית לקוח');
  await choose('אורט');
  await fill('הערה', 'סדנה');
  await press('אישור');
  await page.getByText('על סך 450').waitFor();
  await press('כן');
  await press('לא');
  await home();
  await open('לקוחות');
  await row('אורט').click();
  await press('כרטסת');
  // Nothing has been paid yet, so the whole 450 stands as a debt.
  await page.getByText('יתרה נוכחית: -450').waitFor();
  await context.close();
});
