import { type PreviewServer, preview } from 'vite';
import { afterAll, beforeAll } from 'vitest';
import { BUILT } from './build.ts';

/** Another name for this machine, which browsers don't trust as they do `localhost`. */
export const OTHER_HOST = 'tamrix.example';

let server: PreviewServer;

/** Serves a build of the application, beside a vendor's server that knows of nobody else. */
export const serve = (folder: string): Promise<PreviewServer> =>
  preview({
    logLevel: 'error',
    build: { outDir: folder },
    preview: { port: 0, strictPort: false, allowedHosts: [OTHER_HOST] },
  });

export const addressOf = ({ resolvedUrls }: PreviewServer): string => resolvedUrls!.local[0]!;

/** Gives a file of journeys a server of its own. Call once in the file, or `useBrowser`, which does. */
export function useServer(): void {
  beforeAll(async () => {
    server = await serve(BUILT);
  });
  afterAll(() => server.close());
}

/** Where the application of this file's journeys is. */
export const getAddress = (): string => addressOf(server);
