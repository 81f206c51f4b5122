import { onTestFinished } from 'vitest';
import { server } from '../src/core/http';
import type { Behaviour, Received } from '../vendor/party';

/** Talks to a vendor's server with a memory of its own until the test has ended. */
export function useOwnVendor() {
  const { baseUrl } = server;
  const own = `/vendor/~${crypto.randomUUID()}/`;
  server.baseUrl = own;
  onTestFinished(() => {
    server.baseUrl = baseUrl;
  });
  const tell = async (path: string, body: unknown) => {
    await fetch(own + path, {
      method: 'POST',
      headers: { 'content-type': 'application/json' },
      body: JSON.stringify(body),
    });
  };
  return {
    /** What came in so far. */
    received: async (): Promise<Received[]> => (await fetch(`${own}received`)).json(),
    /** The page on which people read what came in under this number. */
    read: async (delivery: number): Promise<string> => (await fetch(`${own}deliveries/${delivery}`)).text(),
    behave: (path: string, behaviour: Behaviour) => tell('behave', { path, behaviour }),
    /** Lays data ready that the server will answer with. */
    lay: (name: string, value: unknown) => tell('lay', { name, value }),
    /** From now on nobody answers. */
    unplug: () => {
      server.baseUrl = 'http://localhost:1/';
    },
  };
}
