/*
 * Enters a fuel expense as a teacher would, counting the taps, and then looks for its amount and
 * VAT on the supplier's card. Both local helpers add to one count, which is checked as soon as the
 * expense is in the list, so later presses don't matter to it.
 */
import { expect, test } from 'vitest';
import { newTeacher, openDemoSchool, useBrowser } from './teacher.ts';

useBrowser();

test('fuel is entered with its recognised VAT in a dozen taps, digits and all, and stands on its supplier’s card', async () => {
  const { page, context } = await newTeacher();
  page.setDefaultTimeout(30_000);
  // The card shows this year's expenses: it mustn't end on the way.
  await page.clock.setFixedTime(new Date('2027-03-01T12:00:00+02:00'));
  await openDemoSchool(page);
  let taps = 0;
  const press = async (name: string) => {
    taps++;
    await page.getByRole('button', { name, exact: true }).last().click();
  };
  const tap = async (text: string) => {
    taps++;
    await page.getByText(text, { exact: true }).filter({ visible: true }).last().click();
  };

  await press('תפריט');
  await tap('הוצאות');
  await press('הוסף');
  await press('בחר ספק קיים...');
  await tap('ספק ברירת מחדל');
  await tap('סוג הוצאה');
  await tap('דלק');
  await tap('סכום');
  const sum = page.getByRole('spinbutton', { name: 'סכום' }).filter({ visible: true });
  // The digits go to whatever has the focus, so typing waits until the sum has it.
  await expect.poll(() => sum.evaluate((input) => input === document.activeElement)).toBe(true);
  await page.keyboard.type('117');
  taps += 3;
  await press('אישור');
  const row = page.locator('.month-list [data-row]').first();
  await expect.poll(() => row.innerText()).toContain('117');
  // Eight taps lead to the sum, three digits follow and one tap confirms: 8 + 3 + 1 = 12, which
  // leaves none to spare.
  expect(taps).toBeLessThanOrEqual(12);

  await row.click();
  await press('כרטסת ספק');
  await page.getByRole('heading', { name: 'כרטסת לספק: ספק ברירת מחדל' }).waitFor();
  const card = page.locator('.card-file:visible');
  await expect.poll(() => card.innerText()).toContain('סך הכל תשלום לספק: 117');
  const vat = await page.locator('[data-column=vat]').last().innerText();
  expect(Number(vat)).toBeGreaterThan(0);
  await context.close();
});
