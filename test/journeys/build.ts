import { build } from 'vite';

/** Not in `dist/`, which goes to servers. */
export const BUILT = '.vite/journeys';

/** Builds the application as `npm start` does, once for all journeys. */
export default async function buildApplication(): Promise<void> {
  // The test runner's own mode would make it a development build.
  process.env.NODE_ENV = 'production';
  await build({ logLevel: 'error', mode: 'production', build: { outDir: BUILT } });
}
