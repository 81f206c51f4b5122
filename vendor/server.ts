import type { IncomingMessage, ServerResponse } from 'node:http';
import { showDeliveries } from './deliveries.ts';
import { type Answer, type Behaviour, json, Party, type Received, readBody, readBytes, send } from './party.ts';
import { routes } from './routes.ts';

const parties = new Map<string, Party>();

function partyOf(name: string): Party {
  const party = parties.get(name) ?? new Party();
  parties.set(name, party);
  return party;
}

/**
 * Answers as the vendor's servers do, under `/vendor/`. `/vendor/~name/…` is another vendor with a memory of its own.
 * For a look: `deliveries` shows each report that came in, and whom it went to. For tests: `GET received` lists
 * everything, `POST behave` {path, behaviour} makes a path refuse, garble, fail or stay silent, `POST lay` {name, value}
 * lays data ready.
 */
export async function answerAsVendor(request: IncomingMessage, response: ServerResponse): Promise<void> {
  const url = new URL(request.url ?? '/', 'http://localhost');
  const [, name = '', path = ''] = /^\/(?:vendor\/)?(?:~([\w-]+)\/)?(.*)$/.exec(url.pathname) ?? [];
  const party = partyOf(name);
  try {
    const bytes = await readBytes(request);
    const received: Received = {
      at: new Date().toISOString(),
      method: request.method ?? 'GET',
      path,
      query: Object.fromEntries(url.searchParams),
      body: readBody(bytes, request.headers['content-type']),
    };
    const delivery = /^deliveries(?:\/(\d+))?$/.exec(path);
    if (delivery) return send(response, showDeliveries(party, delivery[1]));
    const control = controls[`${received.method} ${path}`];
    if (control) return send(response, control(party, received.body));
    party.received.push(received);
    const behaviour = party.behaviours.get(path) ?? party.behaviours.get('*') ?? 'answer';
    if (behaviour === 'silent') return;
    if (behaviour === 'fail') return send(response, { status: 500, body: 'The server failed' });
    if (behaviour === 'garble') return send(response, { body: '<html>not what you expect' });
    if (behaviour === 'refuse') return send(response, json({ status: 'error', message: 'refused' }));
    const handler = routes.find(([pattern]) =>
      typeof pattern === 'string' ? pattern === path : pattern.test(path),
    )?.[1];
    if (!handler) return send(response, { status: 404, body: `Nothing at ${path}` });
    send(response, await handler({ ...received, party, bytes }));
  } catch (error) {
    send(response, { status: 400, body: error instanceof Error ? error.message : 'Unreadable' });
  }
}

const controls: Record<string, (party: Party, body: unknown) => Answer> = {
  'GET received': (party) => json(party.received),
  'POST behave': (party, body) => {
    const { path, behaviour } = body as { path: string; behaviour: Behaviour };
    party.behaviours.set(path, behaviour);
    return json({ status: 'ok' });
  },
  'POST lay': (party, body) => {
    const { name, value } = body as { name: string; value: unknown };
    party.data.set(name, value);
    return json({ status: 'ok' });
  },
};
