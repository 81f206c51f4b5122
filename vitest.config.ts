/*
 * Sets up three test projects on top of the Vite configuration. Two run in headless Chromium and
 * inherit the root's plugins and settings through `extends: true`; the journeys run in Node, don't
 * extend the root, and start once the other group is done.
 */
import { playwright } from '@vitest/browser-playwright';
import { defineConfig, mergeConfig, type TestProjectConfiguration } from 'vitest/config';
import { findChromium, leaveOut } from './test/chromium.ts';
import { keptSchool } from './test/keptSchool.ts';
import viteConfig from './vite.config.ts';

/**
 * Found once on loading, and shared by both browser projects.
 */
const executablePath = findChromium();

/**
 * Time zone and locale are fixed so that dates and formats don't depend on the machine. Movement
 * stays on unless the caller asks for `reduce`.
 */
const inBrowser = (
  name: string,
  files: { include: string[]; exclude?: string[] },
  reducedMotion: 'reduce' | 'no-preference' = 'no-preference',
): TestProjectConfiguration => ({
  extends: true,
  test: {
    name,
    ...files,
    setupFiles: ['test/setup.ts'],
    expect: { poll: { timeout: 10_000 } },
    testTimeout: 60_000,
    hookTimeout: 60_000,
    browser: {
      enabled: true,
      headless: true,
      screenshotFailures: false,
      provider: playwright({
        launchOptions: { executablePath, args: [leaveOut()] },
        contextOptions: { timezoneId: 'Asia/Jerusalem', locale: 'he-IL', reducedMotion },
      }),
      instances: [{ browser: 'chromium', viewport: { width: 390, height: 844 } }],
    },
  },
});

/**
 * `application` leaves out `src/platform`, whose tests its pattern would otherwise match, so they
 * run only in `kit`, with movement.
 */
export default mergeConfig(
  viteConfig,
  defineConfig({
    plugins: [keptSchool()],
    test: {
      projects: [
        inBrowser('kit', { include: ['src/platform/**/*.test.{ts,tsx}'] }),
        // What builds on the kit needn't wait for its movements.
        inBrowser('application', { include: ['src/**/*.test.{ts,tsx}'], exclude: ['src/platform/**'] }, 'reduce'),
        {
          // Whole journeys through the built application.
          test: {
            name: 'journeys',
            include: ['test/journeys/**/*.test.ts'],
            globalSetup: ['test/journeys/build.ts'],
            environment: 'node',
            maxWorkers: 4,
            // When all else is done: whoever waits for a page shouldn't wait for the machine.
            sequence: { groupOrder: 1 },
            expect: { poll: { timeout: 30_000 } },
            testTimeout: 240_000,
            hookTimeout: 60_000,
          },
        },
      ],
    },
  }),
);
