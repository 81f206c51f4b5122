import type { IncomingMessage, ServerResponse } from 'node:http';

export interface Received {
  at: string;
  method: string;
  path: string;
  query: Record<string, string>;
  body: unknown;
}

/** How a path answers: as it should, with a refusal, with something unreadable, or not at all. */
export type Behaviour = 'answer' | 'refuse' | 'garble' | 'fail' | 'silent';

/** One vendor, with its own memory: everyone who tests talks to one of their own. */
export class Party {
  readonly received: Received[] = [];
  readonly behaviours = new Map<string, Behaviour>();
  /** What a test or a person has laid ready: holidays, letters, an import. */
  readonly data = new Map<string, unknown>();
}

export interface Answer {
  status?: number;
  type?: string;
  body: string | Uint8Array;
}

export const json = (value: unknown, status = 200): Answer => ({
  status,
  type: 'application/json; charset=utf-8',
  body: JSON.stringify(value),
});

export interface Request extends Received {
  party: Party;
  /** The body as it came. */
  bytes: Uint8Array;
}

export type Handler = (request: Request) => Answer | Promise<Answer>;

const MAX_BODY = 64 * 1024 * 1024;

export async function readBytes(request: IncomingMessage): Promise<Buffer> {
  const chunks: Buffer[] = [];
  let size = 0;
  for await (const chunk of request as AsyncIterable<Buffer>) {
    size += chunk.length;
    if (size > MAX_BODY) throw new Error('Too large');
    chunks.push(chunk);
  }
  return Buffer.concat(chunks);
}

/** What the body says; of a file only its size. */
export function readBody(bytes: Buffer, type = ''): unknown {
  if (!bytes.length) return null;
  if (!/json|text/.test(type)) return { bytes: bytes.length };
  const text = bytes.toString('utf8');
  try {
    return JSON.parse(text);
  } catch {
    return text;
  }
}

export function send(
  response: ServerResponse,
  { status = 200, type = 'text/plain; charset=utf-8', body }: Answer,
): void {
  response.writeHead(status, { 'content-type': type, 'cache-control': 'no-store' });
  response.end(body);
}
