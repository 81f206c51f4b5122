/*
 * Follows one new teacher from his creation to his first lesson: a vehicle and the teacher are
 * added and linked, he gets a leave and a branch, and then the student details, the calendar and
 * the lesson form must offer him. It is one long journey in which a step works on what the steps
 * before it have saved, so their order matters. The small helpers at the top share the page and
 * wait for screens and dialogs by their visible text.
 */
import { expect, test } from 'vitest';
import { enter, newTeacher, openDemoSchool, useBrowser } from './teacher.ts';

useBrowser();

test('a second teacher joins with a car of his own, and every screen offers him at once', async () => {
  const { page, context, press } = await newTeacher();
  page.setDefaultTimeout(30_000);
  // Set before the application loads, so its first look at the time already gives noon in the
  // context's zone, Asia/Jerusalem, which is at +02:00 in March.
  await page.clock.setFixedTime(new Date('2026-03-02T12:00:00+02:00'));
  const arrives = (title: string) => page.getByRole('heading', { level: 1, name: title, exact: true }).waitFor();
  const menuLine = (screen: string) => page.locator('.side-menu [data-row]').getByText(screen, { exact: true });
  const open = async (screen: string) => {
    await press('תפריט');
    await menuLine(screen).click();
  };
  const tapRow = (text: string) => page.locator('[data-row]:visible').filter({ hasText: text }).last().click();
  const acknowledge = (message: string) =>
    page.getByRole('dialog').filter({ hasText: message }).getByRole('button', { name: 'אישור' }).click();
  // Filtering by his name makes this a check as well: a choice that lacks him never matches and
  // times out. The wait for the dialog to go keeps the next press, which takes the last button of
  // a name, off a dialog that is closing.
  const confirmChoice = async () => {
    const dialog = page.getByRole('dialog').filter({ hasText: 'רון אלון' });
    await dialog.getByRole('button', { name: 'אישור' }).click();
    await dialog.waitFor({ state: 'detached' });
  };

  await openDemoSchool(page);
  // With one teacher the menu has no line for branches; further down, with two, the same line is
  // opened.
  expect(await menuLine('סניפים').count()).toBe(0);

  await open('רכבים');
  await press('הוסף');
  await enter(page.getByLabel('מספר רכב'), '7654321');
  await enter(page.getByLabel('תיאור', { exact: true }), 'יונדאי');
  await press('אישור');
  await page.getByText('76-543-21').waitFor();

  await open('מורים');
  await arrives('מורים');
  await press('הוסף');
  await enter(page.getByLabel('שם פרטי'), 'רון');
  await enter(page.getByLabel('שם משפחה'), 'אלון');
  // The digits satisfy the check rule of Israeli identity numbers: 1+4+3+8+5+3+7+7+2 = 40, a
  // multiple of ten.
  await enter(page.getByLabel('ת.ז.'), '123456782');
  await press('אישור');
  await arrives('רכבים לרון אלון');
  await page.getByLabel('יונדאי').check();
  await press('אישור');
  await acknowledge('שיוך הרכבים התבצע בהצלחה');

  await arrives('מורים');
  await tapRow('רון אלון');
  await press('חופשות');
  await press('הוסף');
  // Both pickers are accepted as they open, so the fixed clock makes the leave a single day,
  // 2/3/26. Waiting for that text ensures the first date has arrived before the second picker is
  // opened.
  for (const name of ['החל מ', 'עד']) {
    const field = page.getByRole('combobox', { name });
    await field.click();
    await page.getByRole('dialog').getByRole('button', { name: 'אישור' }).click();
    await field.filter({ hasText: '2/3/26' }).waitFor();
  }
  await press('אישור');

  await arrives('מורים');
  await open('סניפים');
  await tapRow('סניף');
  await press('שייך מורים');
  await page.getByLabel('רון אלון').check();
  await press('אישור');
  await acknowledge('שיוך המורים התבצע בהצלחה');

  await open('פרטי תלמיד');
  await press('כל המורים');
  await confirmChoice();
  for (let screen = 0; screen < 4; screen++) await press('חזור');

  await press('(כל המורים)');
  await confirmChoice();
  await press('קביעת רשומה ב-12:00');
  await press('כן');
  await page.locator('.student-list:visible [data-row]').first().click();
  await press('אישור');
  await page.locator('.calendar-entryface:visible').first().click();
  await press('ערוך');
  await page.getByRole('combobox', { name: 'מורה' }).click();
  await page.getByRole('option', { name: 'רון אלון' }).click();
  // Nobody touches the vehicle field: choosing the teacher alone has to bring up the car that was
  // linked to him above.
  await page.getByRole('combobox', { name: 'רכב' }).filter({ hasText: 'יונדאי' }).waitFor();
  await context.close();
});
