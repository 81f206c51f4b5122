/*
 * Checks how an installed application moves to a newer build. The test serves a copy of the build,
 * opens it, edits the files on disk as a release would, and reloads. It goes to the copy's full
 * address, since the context's base address belongs to the shared server.
 */
import { cp, mkdtemp, readFile, rm, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, onTestFinished, test } from 'vitest';
import { BUILT } from './build.ts';
import { addressOf, serve } from './server.ts';
import { newTeacher, useBrowser } from './teacher.ts';

useBrowser();

/** Serves a copy of the built application, which can change without disturbing the other journeys. */
async function serveOwnCopy() {
  const folder = await mkdtemp(join(tmpdir(), 'tamrix-update-'));
  await cp(BUILT, folder, { recursive: true });
  const server = await serve(folder);
  // Runs after a failed test too. The server is closed before its folder is removed.
  onTestFinished(async () => {
    await server.close();
    await rm(folder, { recursive: true });
  });
  const change = async (file: string, from: string | RegExp, to: string) => {
    const path = join(folder, file);
    const before = await readFile(path, 'utf8');
    const after = before.replace(from, to);
    // `replace` returns the text unchanged when nothing matches; failing here is clearer than
    // waiting later for an update that never comes.
    expect(after).not.toBe(before);
    await writeFile(path, after);
  };
  return { address: addressOf(server), change };
}

test('a new version offers its reload, and until then the old one stays', async () => {
  const { address, change } = await serveOwnCopy();
  const { page, context } = await newTeacher();
  await page.goto(address);
  await page.getByRole('dialog', { name: 'ייבוא נתונים' }).getByRole('button', { name: 'ביטול' }).click();
  await page.getByText('הקמת מערכת').first().waitFor();
  // The old version must be installed before the files change, or the first installation could
  // already pick up the new ones.
  await page.evaluate(() => navigator.serviceWorker.ready);

  await change('index.html', '<title>Tamrix</title>', '<title>Tamrix 2</title>');
  // The worker tells by the revision whether its stored index.html is out of date, so a new title
  // alone would go unnoticed. `$1` keeps everything up to the opening quote, and `new` replaces
  // the old value.
  await change('sw.js', /(index\.html",\s*"?revision"?: ?")\w+/, '$1new');
  await page.reload();
  const question = page.getByRole('dialog', { name: 'Application Update' });
  await question.getByText('Reload now?').waitFor();
  expect(await page.title()).toBe('Tamrix');
  await question.getByRole('button', { name: 'כן' }).click();
  await page.waitForFunction(() => document.title === 'Tamrix 2');
  await page.getByText('הקמת מערכת').first().waitFor();
  expect(await question.count()).toBe(0);
  await context.close();
});
