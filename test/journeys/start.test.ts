/*
 * Checks what a teacher meets when the application starts: the offer to import, an unsuitable
 * browser, a full device, a second window and a missing network. Each test takes a fresh browser
 * context from newTeacher, so stored data doesn't pass from one to the next. The server is shared
 * by the whole file, and the import test steers its vendor part through `behave`.
 */
import type { Page } from 'playwright-core';
import { describe, expect, test } from 'vitest';
import { getAddress, OTHER_HOST } from './server.ts';
import { enter, newTeacher, openDemoSchool, useBrowser } from './teacher.ts';

useBrowser();

const importQuestion = (page: Page) => page.getByRole('dialog', { name: 'ייבוא נתונים' });
/** The first screen of a system without a teacher. */
const setup = (page: Page) => page.getByText('הקמת מערכת').first();

/** Makes the vendor's server answer a path in another way. */
const behave = (path: string, behaviour: string) =>
  fetch(`${getAddress()}vendor/behave`, {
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
    // `count` answers at once without waiting, so it means something only after the setup screen
    // has appeared; asked earlier, it would be 0 simply because nothing was drawn yet.
    expect(await importQuestion(page).count()).toBe(0);
    await context.close();
  });

  test('tells why an import failed, and asks for the code again until it succeeds', async () => {
    const { page, context } = await newTeacher();
    await page.goto('/');
    const tryCode = async (code: string) => {
      await enter(importQuestion(page).getByRole('textbox'), code);
      await importQuestion(page).getByRole('button', { name: 'אישור' }).click();
    };
    const fails = async (code: string, reason: string) => {
      await tryCode(code);
      const message = page.getByRole('dialog', { name: 'שגיאה' });
      // The reason may run over several elements, and innerText puts line breaks between them.
      // Folding all white space into single spaces lets one plain string match.
      expect((await message.innerText()).replace(/\s+/g, ' ')).toContain(reason);
      // The error has to be closed before the next code, and the next `tryCode` then proves that
      // the question is back.
      await message.getByRole('button').click();
    };
    await fails('999', 'לא נמצאו נתונים לקוד שהוקש. הקוד שהוקש: 999');
    await behave('data/import', 'refuse');
    await fails('1234', 'refused');
    await behave('data/import', 'fail');
    await fails('1234', 'החיבור לשרת כשל');
    await behave('data/import', 'silent');
    // No error is expected this time, so `tryCode` is used without `fails`; the attempt ends with
    // the cancel button, and the question must then take a code again.
    await tryCode('1234');
    await page.getByRole('button', { name: 'ביטול' }).click();
    await behave('data/import', 'answer');
    await tryCode('1234');
    const students = page.getByRole('button', { name: 'תלמידים', exact: true });
    await students.waitFor();
    // Only data that was really stored survives the reload. The locator `students` can be used
    // again because it looks the button up anew at each click.
    await page.reload();
    await students.click();
    await page.getByRole('button', { name: 'הצג', exact: true }).click();
    await page.getByText('אוטומטי').first().waitFor();
    expect(await importQuestion(page).count()).toBe(0);
    await context.close();
  });
});

describe('where the browser keeps no files, the page says so at once, and what to do:', () => {
  // Takes a teacher instead of making one, because init scripts have to be added before the first
  // `goto`.
  const says = async (text: string, { page, context }: Awaited<ReturnType<typeof newTeacher>>, address = '/') => {
    await page.goto(address);
    await page.getByRole('alert').getByText(text).waitFor();
    await context.close();
  };

  test('an old browser', async () => {
    const teacher = await newTeacher();
    // An init script runs before the page's own scripts, so the application finds the function
    // missing from its very first line.
    await teacher.page.addInitScript('delete Promise.withResolvers');
    await says('יש לעדכן את הדפדפן', teacher);
  });

  test('a private window', async () => {
    const teacher = await newTeacher();
    // Rejecting here imitates a browser that has the file system interface but refuses to open it.
    await teacher.page.addInitScript('StorageManager.prototype.getDirectory = () => Promise.reject(new Error())');
    await says('יש לפתוח את התוכנה בחלון רגיל', teacher);
  });

  test('an address that is not secure', async () => {
    const teacher = await newTeacher();
    // Browsers count `localhost` as a secure context even without https, but not the other name.
    // The browser's launch arguments map that name to this machine, so only the host changes and
    // the same server answers.
    await says('שמתחילה ב-https', teacher, getAddress().replace('localhost', OTHER_HOST));
  });
});

test('a device without room shows the school and says so, and a save works once there is room', async () => {
  const { page, context, press } = await newTeacher();
  await openDemoSchool(page);
  const browser = await context.newCDPSession(page);
  const { origin } = new URL(page.url());
  // The limit comes after the school has been stored; set earlier, there would be no school to
  // show on the reload.
  await browser.send('Storage.overrideQuotaForOrigin', { origin, quotaSize: 1000 });
  await page.reload();
  await page.getByRole('dialog', { name: 'אין מקום פנוי במכשיר' }).getByRole('button').click();

  await press('תפריט');
  await page.getByText('נקודות איסוף', { exact: true }).last().click();
  await press('הוסף');
  await enter(page.getByLabel('שם'), 'רכבת');
  await press('אישור');
  await page.getByRole('dialog', { name: 'שגיאה' }).getByText('יש לפנות מקום').waitFor();
  // Closes the error only. The form stays open beneath it with what was typed, which the later
  // press of the same name saves.
  await press('אישור');
  // Leaving out `quotaSize` lifts the override and gives the origin its normal quota back.
  await browser.send('Storage.overrideQuotaForOrigin', { origin });
  await press('אישור');
  await page.getByText('רכבת').waitFor();
  await context.close();
});

test('a second window waits until the first is closed', async () => {
  const { page, context } = await newTeacher();
  await page.goto('/');
  await importQuestion(page).waitFor();
  // A page of the same context shares its storage, as a second window of one browser does; another
  // `newTeacher` would have storage of its own and nothing to wait for.
  const second = await context.newPage();
  await second.goto('/');
  await second.getByRole('alert').getByText('היישום כבר פתוח בחלון אחר').waitFor();
  await page.close();
  // The second window goes on by itself, without a reload.
  await importQuestion(second).waitFor();
  await context.close();
});

test('needs no network once it has been opened, not even for screens that are still to come', async () => {
  const { page, context } = await newTeacher();
  await openDemoSchool(page);
  // The page has a controller only once a service worker handles its requests. Going offline
  // sooner would make the reload below fail.
  await page.waitForFunction(() => navigator.serviceWorker.controller);
  await context.setOffline(true);
  await page.getByRole('button', { name: 'תפריט' }).click();
  // The vehicles screen has not been opened before in this test, so whatever it needs must already
  // be on the device.
  await page.getByText('רכבים', { exact: true }).last().click();
  await page.getByText('מזדה אוטומטי').waitFor();
  await page.reload();
  await page.getByRole('button', { name: 'יומי או שבועי' }).waitFor();
  await context.close();
});
