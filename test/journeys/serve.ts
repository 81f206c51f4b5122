import { build, preview } from 'vite';
import type { TestProject } from 'vitest/node';

declare module 'vitest' {
  interface ProvidedContext {
    address: string;
  }
}

/** Builds the application and serves it as `npm start` does. */
export default async function serve(project: TestProject): Promise<() => Promise<void>> {
  // The test runner's own mode would make it a development build.
  process.env.NODE_ENV = 'production';
  await build({ logLevel: 'error', mode: 'production', build: { outDir: 'dist/journeys' } });
  const server = await preview({
    logLevel: 'error',
    build: { outDir: 'dist/journeys' },
    preview: { port: 0, strictPort: false },
  });
  project.provide('address', server.resolvedUrls!.local[0]!);
  return () => server.close();
}
