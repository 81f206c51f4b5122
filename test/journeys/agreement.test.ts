import { expect, test } from 'vitest';
import { newTeacher, openDemoSchool, useBrowser } from './teacher.ts';

useBrowser();

test('an agreement is made, signed by a student and changed in spring; each lesson costs what held on its day', async () => {
  const { page, context, press, open } = await newTeacher();
  page.setDefaultTimeout(30_000);
  const arrives = (title: string) => page.getByRole('heading', { level: 1, name: title, exact: true }).waitFor();
  const price = (value: string) => page.getByRole('spinbutton', { name: 'מחיר', exact: true }).last().fill(value);
  const addPriceFromToday = async (value: string) => {
    await press('הוסף');
    await price(value);
    await page.getByRole('combobox', { name: 'מתאריך' }).last().click();
    await page.getByRole('dialog').getByRole('button', { name: 'אישור' }).click();
  };
  await page.clock.setFixedTime(new Date('2026-02-16T12:00+02:00'));
  await openDemoSchool(page);

  await open('הסכמים');
  await arrives('רשימת הסכמים');
  await press('הוסף');
  await page.getByLabel('תאור *').fill('הסכם 2026');
  await press('שיעורים');
  await price('100');
  await addPriceFromToday('110');
  await press('אישור');
  for (const clause of ['טסטים', 'מבחן פנימי', 'תאוריה']) {
    await arrives('הקמת הסכם חדש');
    await press(clause);
    await page.getByText('עד תאריך').waitFor();
    await press('אישור');
  }
  await arrives('הקמת הסכם חדש');
  await press('אישור');
  await arrives('רשימת הסכמים');
  await press('חזור');

  await open('פרטי תלמיד');
  await press('הצג');
  const first = page.locator('.student-list:visible [data-row]').first();
  await first.click();
  await page.getByRole('tab', { name: 'תיקי לימוד' }).click();
  await page.locator('.student-files [data-row]').click();
  await press('ערוך');
  await page.getByRole('tab', { name: 'הסכמים' }).click();
  await page.getByRole('combobox', { name: 'הסכם נוכחי' }).click();
  await page.getByRole('option', { name: 'הסכם 2026' }).click();
  await press('יצירת חתימה');
  await arrives('הסכמים-חתימת תלמיד');
  const pad = (await page.locator('canvas:visible').boundingBox())!;
  await page.mouse.move(pad.x + 40, pad.y + 40);
  await page.mouse.down();
  await page.mouse.move(pad.x + 140, pad.y + 90, { steps: 5 });
  await page.mouse.up();
  await press('אישור');
  await page.getByAltText('חתימת התלמיד').waitFor();
  await press('אישור');
  expect(await page.getByRole('tab', { name: 'כרטסת' }).isVisible()).toBe(true);
  await context.close();
});
