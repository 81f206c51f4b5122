import type { Page } from 'playwright-core';
import { describe, expect, inject, test } from 'vitest';
import { newTeacher, openDemoSchool, useBrowser } from './teacher.ts';

useBrowser();

const importQuestion = (page: Page) => page.getByRole('dialog', { name: 'ייבוא נתונים' });
/** The first screen of a system without a teacher. */
const setup = (page: Page) => page.getByText('הקמת מערכת').first();

/** Makes the vendor's server answer a path in another way. */
const behave = (path: string, behaviour: string) =>
  fetch(`${inject('address')}vendor/behave`, {
    method: 'POST',
    headers: { 'content-type': 'application/json' },
    body: JSON.stringify({ path, behaviour }),
  });

describe('the first start', () => {
  test('offers an import, and without one leads to a new system that stays', async () => {
    const { page, context } = await newTeacher();
    await page.goto('/');
    await importQuestion(page).getByRole('button', { name: 'ביטול' }).click();
    await setup(page).waitFor();
    await page.reload();
    await setup(page).waitFor();
    expect(await importQuestion(page).count()).toBe(0);
    await context.close();
  });

  test('tells why an import failed, and asks again at the next start', async () => {
    const { page, context } = await newTeacher();
    const tryCode = async (code: string) => {
      await page.goto('/');
      await importQuestion(page).getByRole('textbox').fill(code);
      await importQuestion(page).getByRole('button', { name: 'אישור' }).click();
      return (await page.getByRole('dialog', { name: 'שגיאה' }).innerText()).replace(/\s+/g, ' ');
    };
    expect(await tryCode('999')).toContain('לא נמצאו נתונים לקוד שהוקש. הקוד שהוקש: 999');
    await behave('data/import', 'refuse');
    expect(await tryCode('1234')).toContain('refused');
    await behave('data/import', 'fail');
    expect(await tryCode('1234')).toContain('החיבור לשרת כשל');
    await behave('data/import', 'answer');
    await page.goto('/');
    await importQuestion(page).getByRole('textbox').fill('1234');
    await importQuestion(page).getByRole('button', { name: 'אישור' }).click();
    await importQuestion(page).waitFor({ state: 'detached' });
    const students = page.getByRole('button', { name: 'תלמידים', exact: true });
    await students.waitFor();
    await page.reload();
    await students.click();
    await page.getByRole('button', { name: 'הצג', exact: true }).click();
    await page.getByText('נועה').first().waitFor();
    expect(await importQuestion(page).count()).toBe(0);
    await context.close();
  });
});

test('a second window waits until the first is closed', async () => {
  const { page, context } = await newTeacher();
  await page.goto('/');
  await importQuestion(page).waitFor();
  const second = await context.newPage();
  await second.goto('/');
  await second.getByRole('alert').getByText('היישום כבר פתוח בחלון אחר').waitFor();
  await page.close();
  await importQuestion(second).waitFor();
  await context.close();
});

test('needs no network once it has been opened, not even for screens that are still to come', async () => {
  const { page, context } = await newTeacher();
  await openDemoSchool(page);
  await page.waitForFunction(() => navigator.serviceWorker.controller);
  await context.setOffline(true);
  await page.getByRole('button', { name: 'תפריט' }).click();
  await page.getByText('רכבים', { exact: true }).last().click();
  await page.getByText('מזדה אוטומטי').waitFor();
  await page.reload();
  await page.getByRole('button', { name: 'יומי או שבועי' }).waitFor();
  await context.close();
});
