// Takes the picture of a working day that README.md shows: `npm run picture`.
import { chromium } from 'playwright-core';
import { createServer } from 'vite';

/**
 * Five minutes into the lesson that docs/day.ts books at 11:10, so the picture shows a day half
 * done.
 */
const MOMENT = new Date('2027-02-24T11:15+02:00');
const timeZone = 'Asia/Jerusalem';

/**
 * Port 0 lets the system pick a free port; the address is read from the server below.
 */
const server = await createServer({ root: process.cwd(), server: { port: 0, hmr: false }, logLevel: 'error' });
await server.listen();
/**
 * Loaded through Vite, which compiles the TypeScript for Node.
 */
const { findChromium, leaveOut } = await server.ssrLoadModule('/test/chromium.ts');
const { generateSmallSchool } = await server.ssrLoadModule('/school/smallSchool.ts');

const browser = await chromium.launch({ executablePath: findChromium(), args: [leaveOut()] });
try {
  const page = await browser.newPage({
    baseURL: server.resolvedUrls.local[0],
    viewport: { width: 390, height: 844 },
    deviceScaleFactor: 2,
    isMobile: true,
    hasTouch: true,
    locale: 'he-IL',
    timezoneId: timeZone,
    reducedMotion: 'reduce',
  });
  page.on('pageerror', (error) => console.error(error));
  // Set before the page opens, so the application starts at this moment, the same one the school
  // is generated for.
  await page.clock.setFixedTime(MOMENT);
  const school = { schemaVersion: 185, tables: generateSmallSchool(MOMENT, timeZone) };
  await page.request.post('vendor/lay', { data: { name: 'schools', value: { 1234: school } } });
  await page.goto('/');
  await page.getByLabel('הקש קוד').fill('1234');
  await page.getByRole('button', { name: 'אישור' }).click();
  // The garage visit is what enterDay saves last.
  await page.getByText('מוסך').waitFor();
  await page.waitForLoadState('networkidle');
  await page.screenshot({ path: 'docs/day.png' });
} finally {
  // Runs after a failure too, so that neither the browser nor the server keeps the process alive.
  await browser.close();
  await server.close();
}
