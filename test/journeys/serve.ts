import { build, preview } from 'vite';
import type { TestProject } from 'vitest/node';

declare module 'vitest' {
  interface ProvidedContext {
    address: string;
  }
}

/** Builds the application and serves it as `npm start` does. */
export default async function serve(project: TestProject): Promise<() => Promise<void>> {
  // With the developer's operations, which make the demo school.
  const define = { 'import.meta.env.DEV': 'true' };
  await build({ logLevel: 'error', define, build: { outDir: 'dist/journeys' } });
  const server = await preview({
    logLevel: 'error',
    build: { outDir: 'dist/journeys' },
    preview: { port: 0, strictPort: false },
  });
  project.provide('address', server.resolvedUrls!.local[0]!);
  return () => server.close();
}
