import { execFileSync } from 'node:child_process';
import { existsSync } from 'node:fs';
import { delimiter, join } from 'node:path';

/** Chromium as `CHROMIUM_PATH` or PATH names it; Debian's is installed where there is none and root may. */
export function findChromium(): string {
  const named = process.env.CHROMIUM_PATH;
  if (named) return named;
  const find = () =>
    (process.env.PATH ?? '')
      .split(delimiter)
      .flatMap((folder) => ['chromium', 'chromium-browser', 'google-chrome'].map((name) => join(folder, name)))
      .find(existsSync);
  const found = find();
  if (found) return found;
  if (process.getuid?.() === 0 && existsSync('/usr/bin/apt-get')) {
    console.info('Installing Chromium for the tests…');
    execFileSync('apt-get', ['update'], { stdio: 'ignore' });
    execFileSync('apt-get', ['install', '-y', 'chromium'], { stdio: 'ignore' });
  }
  const installed = find();
  if (!installed) throw new Error('The tests need Chromium: install it, or name it in CHROMIUM_PATH');
  return installed;
}

const UNWANTED = [
  // Pages behind the address bar: nobody sees them here, and each window's keep the machine as busy as a test does.
  'WebUIOmniboxPopup',
  'WebUIOmniboxAimPopup',
  // Chromium heeds the last list only, so this one repeats what tests need of Playwright's.
  'AvoidUnnecessaryBeforeUnloadCheckSync',
  'DestroyProfileOnBrowserClose',
  'HttpsFirstBalancedModeAutoEnable',
  'HttpsUpgrades',
  'ThirdPartyStoragePartitioning',
];

/** The argument that starts Chromium without what tests don't need, nor `more`. */
export const leaveOut = (...more: string[]): string => `--disable-features=${[...UNWANTED, ...more]}`;
