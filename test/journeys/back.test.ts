/*
 * Checks what the browser's own back button and a sliding finger do to open screens. Each test
 * starts a real Chromium with a profile of its own, loads a plain picture first, and then opens
 * the demo school. Presses go through a small extension, and the tests look at which screen or
 * dialog is left and whether typed text has survived.
 */
import { mkdtemp, rm, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { chromium } from 'playwright-core';
import { expect, onTestFinished, test } from 'vitest';
import { findChromium, leaveOut } from '../chromium.ts';
import { getAddress, useServer } from './server.ts';
import { enter, openDemoSchool } from './teacher.ts';

useServer();

/**
 * A browser whose own back button can be pressed, by an extension. What a page or a driver does with its history counts
 * as the user's wish; this doesn't.
 */
async function openBrowser() {
  // Holds both the extension and the browser's profile, so removing it clears away everything.
  const folder = await mkdtemp(join(tmpdir(), 'tamrix-back-'));
  const manifest = { manifest_version: 3, name: 'back', version: '1', background: { service_worker: 'back.js' } };
  await writeFile(join(folder, 'manifest.json'), JSON.stringify(manifest));
  // The worker has nothing to do by itself; it only gives a place from which `chrome.tabs` can be
  // called.
  await writeFile(join(folder, 'back.js'), '');
  // Extensions need a persistent context, and Playwright turns them off unless its own argument is
  // left out.
  const context = await chromium.launchPersistentContext(join(folder, 'profile'), {
    executablePath: findChromium(),
    baseURL: getAddress(),
    locale: 'he-IL',
    timezoneId: 'Asia/Jerusalem',
    ignoreDefaultArgs: ['--disable-extensions'],
    args: [`--load-extension=${folder}`, leaveOut('DisableLoadExtensionCommandLineSwitch')],
  });
  // The browser must be closed first, as it still writes to its profile in this folder. The hook
  // belongs to the running test, so `openBrowser` can only be called within one.
  onTestFinished(async () => {
    await context.close();
    await rm(folder, { recursive: true });
  });
  // The worker may have started before anyone listened, in which case no event would come.
  const extension = context.serviceWorkers()[0] ?? (await context.waitForEvent('serviceworker'));
  // Passed as text, since `chrome` exists only in the worker.
  const pressBack = () => extension.evaluate('chrome.tabs.goBack()');
  return { page: context.pages()[0]!, pressBack };
}

test('two presses of the back button close two screens, and leave what was typed beneath them', async () => {
  const { page, pressBack } = await openBrowser();
  // Gives the history an entry older than the application, so that going back too far would leave
  // it.
  await page.goto('/icon.svg');
  await openDemoSchool(page);
  const open = async (screen: string) => {
    await page.getByRole('button', { name: 'תפריט' }).click();
    await page.getByText(screen, { exact: true }).last().click();
    // Each screen must be open before the next is asked for, or the presses would count
    // differently.
    await page.getByRole('heading', { name: screen }).waitFor();
  };
  await open('צור תלמיד');
  await enter(page.getByLabel('שם פרטי'), 'נועה');
  await open('רכבים');
  await open('נקודות איסוף');
  // The second press doesn't wait for the first to take effect. Of three open screens, the upper
  // two should close.
  await pressBack();
  await pressBack();
  await page.getByRole('heading', { name: 'צור תלמיד' }).waitFor();
  expect(await page.getByLabel('שם פרטי').inputValue()).toBe('נועה');
});

test('a finger that slides across a form leaves it open', async () => {
  const { page } = await openBrowser();
  await page.goto('/icon.svg');
  await openDemoSchool(page);
  await page.getByRole('button', { name: 'תפריט' }).click();
  await page.getByText('צור תלמיד', { exact: true }).last().click();
  await enter(page.getByLabel('שם פרטי'), 'נועה');
  // Playwright's mouse makes no touches, so the finger is driven through the DevTools protocol.
  const finger = await page.context().newCDPSession(page);
  await finger.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints: [{ x: 100, y: 300 }] });
  // Twelve moves of 50 pixels, about a frame apart, make a slow level slide from 100 to 700.
  for (let x = 150; x <= 700; x += 50) {
    await finger.send('Input.dispatchTouchEvent', { type: 'touchMove', touchPoints: [{ x, y: 300 }] });
    await page.waitForTimeout(16);
  }
  await finger.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] });
  // A browser that goes back does so by now.
  await page.waitForTimeout(500);
  // The text would be lost if the page had been left or loaded anew.
  expect(await page.getByLabel('שם פרטי').inputValue()).toBe('נועה');
});

test('a press is heard also after the pages of a card payment', async () => {
  const { page, pressBack } = await openBrowser();
  await page.goto('/icon.svg');
  await openDemoSchool(page);
  const press = (name: string) => page.getByRole('button', { name, exact: true }).last().click();
  await press('תקבול');
  await press('הצג');
  await page.locator('.student-list:visible [data-row]').first().click();
  await page.getByRole('combobox', { name: 'אמצעי תשלום' }).click();
  await page.getByText('אשראי', { exact: true }).last().click();
  await enter(page.getByRole('spinbutton', { name: 'סכום' }).filter({ visible: true }), '40');
  await press('סליקה');
  // Pages opened within a frame add to the history of the whole tab, so entries that are not the
  // application's own may lie on top.
  await page.frameLocator('iframe').getByText('שלם', { exact: true }).click();
  await page.getByRole('button', { name: 'שולם בסליקה' }).waitFor();
  // Nobody presses sooner than this.
  await page.waitForTimeout(500);
  await pressBack();
  // The press must reach the application, which answers with this dialog now that the card has
  // been charged.
  await page.getByRole('dialog', { name: 'הכרטיס חויב' }).waitFor();
});
