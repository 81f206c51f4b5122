// Takes the picture of a working day that README.md shows: `npm run picture`.
import { chromium } from 'playwright-core';
import { createServer } from 'vite';

const server = await createServer({ root: process.cwd(), server: { port: 0, hmr: false }, logLevel: 'error' });
await server.listen();
const { findChromium, leaveOut } = await server.ssrLoadModule('/test/chromium.ts');
const { openDemoSchool } = await server.ssrLoadModule('/test/journeys/teacher.ts');

const browser = await chromium.launch({ executablePath: findChromium(), args: [leaveOut()] });
try {
  const page = await browser.newPage({
    baseURL: server.resolvedUrls.local[0],
    viewport: { width: 390, height: 844 },
    deviceScaleFactor: 2,
    isMobile: true,
    hasTouch: true,
    locale: 'he-IL',
    timezoneId: 'Asia/Jerusalem',
    reducedMotion: 'reduce',
  });
  page.on('pageerror', (error) => console.error(error));
  await page.clock.setFixedTime(new Date('2027-03-02T11:15+02:00'));
  await openDemoSchool(page);
  await page.evaluate(async () => (await import('/docs/day.ts')).enterDay());
  // The calendar as it opens, without what the entering has left on the screen.
  await page.reload();
  await page.getByText('מוסך').waitFor();
  await page.waitForLoadState('networkidle');
  await page.screenshot({ path: 'docs/day.png' });
} finally {
  await browser.close();
  await server.close();
}
