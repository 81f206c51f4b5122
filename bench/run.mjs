// Runs the benchmarks in Chromium: `npm run bench`, or `npm run bench -- NAME` for one of them or for a file of them.
import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { chromium } from 'playwright-core';
import { createServer } from 'vite';

const wanted = process.argv[2] ?? '';

const server = await createServer({ root: process.cwd(), server: { port: 0, hmr: false }, logLevel: 'error' });
await server.listen();
const { findChromium, leaveOut } = await server.ssrLoadModule('/test/chromium.ts');

/**
 * Each benchmark has a browser of its own, with a profile on disk as on a phone: a private window reads and writes the
 * database a hundred times slower.
 */
async function inBrowser(work) {
  const profile = await mkdtemp(join(tmpdir(), 'tamrix-bench-'));
  const context = await chromium.launchPersistentContext(profile, {
    executablePath: findChromium(),
    args: [leaveOut()],
    timezoneId: 'Asia/Jerusalem',
    locale: 'he-IL',
  });
  try {
    const page = await context.newPage();
    page.on('console', (message) => message.type() === 'error' && console.error(message.text()));
    page.on('pageerror', (error) => console.error(error));
    page.setDefaultTimeout(0);
    const devtools = await context.newCDPSession(page);
    await devtools.send('Performance.enable', { timeDomain: 'threadTicks' });
    const read = async (metric) => {
      const { metrics } = await devtools.send('Performance.getMetrics');
      return metrics.find(({ name }) => name === metric).value;
    };
    await page.exposeFunction('readMainThreadTime', async () => (await read('TaskDuration')) * 1000);
    await page.exposeFunction('readHeap', () => read('JSHeapUsedSize'));
    await page.goto(`${server.resolvedUrls.local[0]}bench/index.html`);
    await page.waitForFunction(() => 'names' in globalThis);
    return await work(page);
  } finally {
    await context.close();
    await rm(profile, { recursive: true, force: true });
  }
}

let failed = false;
try {
  const names = await inBrowser((page) => page.evaluate(() => globalThis.names));
  const chosen = names.filter((name) => name.includes(wanted));
  if (!chosen.length) throw new Error(`There is no benchmark "${wanted}" among ${names.join(', ')}`);
  for (const name of chosen) {
    const measures = await inBrowser((page) => page.evaluate((name) => globalThis.measure(name), name));
    for (const { name: figure, ratio, limit, note } of measures) {
      console.info(`${figure}: ${ratio.toFixed(2)} (limit ${limit})${note ? ` ${note}` : ''}`);
      if (!(ratio <= limit)) failed = true;
    }
  }
} finally {
  await server.close();
}
if (failed) {
  console.error('A figure is over its limit.');
  process.exit(1);
}
