import { type Browser, type BrowserContext, chromium, type Locator, type Page } from 'playwright-core';
import { afterAll, beforeAll, onTestFailed } from 'vitest';
import { findChromium, leaveOut } from '../chromium.ts';
import { getAddress, OTHER_HOST, useServer } from './server.ts';

let browser: Browser;

/** Gives a file of journeys a server and a browser of its own. Call once in the file. */
export function useBrowser(): void {
  useServer();
  beforeAll(async () => {
    browser = await chromium.launch({
      executablePath: findChromium(),
      args: [leaveOut(), `--host-resolver-rules=MAP ${OTHER_HOST} localhost`],
    });
  });
  afterAll(() => browser.close());
}

interface Teacher {
  page: Page;
  context: BrowserContext;
  /** Presses the uppermost button of that name. */
  press: (name: string) => Promise<void>;
  /** Opens a screen from the side menu. */
  open: (screen: string) => Promise<void>;
}

/** A teacher with a phone of their own, on which nothing has been installed yet. */
export async function newTeacher(options: { tablet?: boolean } = {}): Promise<Teacher> {
  const context = await browser.newContext({
    baseURL: getAddress(),
    locale: 'he-IL',
    timezoneId: 'Asia/Jerusalem',
    viewport: options.tablet ? { width: 1024, height: 768 } : { width: 390, height: 844 },
    hasTouch: true,
    isMobile: true,
    // A mouse loses what still slides in under it, so it would hold in vain; a finger doesn't.
    reducedMotion: 'reduce',
  });
  const page = await context.newPage();
  page.on('pageerror', (error) => console.error('On the page:', error));
  onTestFailed(async () => {
    if (!page.isClosed()) console.error('The page shows:', await page.locator('body').innerText());
  });
  const press = (name: string) => page.getByRole('button', { name, exact: true }).last().click();
  const open = async (screen: string) => {
    await press('תפריט');
    await page.getByText(screen, { exact: true }).last().click();
  };
  return { page, context, press, open };
}

/** Types into a field as soon as a finger can reach it: what is typed under a mask goes nowhere. */
export async function enter(field: Locator, text: string): Promise<void> {
  await field.click();
  await field.fill(text);
}

/** Has the page draw its lots alike each time. With this beginning, no two active students share a name. */
function drawAlike(): void {
  let drawn = 37;
  Math.random = () => {
    drawn = (drawn * 48_271) % 0x7fffffff;
    return drawn / 0x7fffffff;
  };
}

/** Starts the application with the demo school: one teacher, two vehicles and twenty active students. */
export async function openDemoSchool(page: Page): Promise<void> {
  await page.addInitScript(drawAlike);
  await page.goto('/');
  await page.getByRole('dialog', { name: 'ייבוא נתונים' }).getByRole('button', { name: 'ביטול' }).click();
  // Five quick taps on the first form ask for it.
  const heading = page.getByRole('heading', { name: 'הקמת מערכת' });
  await heading.waitFor();
  await heading.evaluate((element) => {
    for (let tap = 0; tap < 5; tap++) (element as unknown as { click(): void }).click();
  });
  await page.getByRole('button', { name: 'כן' }).click();
  await page.getByRole('button', { name: 'יומי או שבועי' }).waitFor();
}
