import { BASE_URL } from './Constants';

const TIME_OUT = 30_000;

/** Why a request brought no usable answer. */
export type RequestFailure = 'unreachable' | 'timeout' | 'status' | 'unreadable';

export class RequestError extends Error {
  override name = 'RequestError';
  readonly failure: RequestFailure;
  /** The server's status code, where it answered at all. */
  readonly status: number | undefined;

  constructor(path: string, failure: RequestFailure, options: { status?: number | undefined; cause?: unknown } = {}) {
    super(`${path}: ${failure}${options.status ? ` ${options.status}` : ''}`, { cause: options.cause });
    this.failure = failure;
    this.status = options.status;
  }
}

export type Query = Readonly<Record<string, string | number>>;

export interface RequestOptions {
  /** In milliseconds: for the whole answer, or where something is sent, for as long as nothing moves on the line. */
  timeout?: number;
}

/** Where requests go: tests give each other vendors of their own. */
export const server = { baseUrl: BASE_URL };

/** The address of one of the server's paths, with its query. */
export function addressOf(path: string, query: Query = {}): string {
  const url = new URL(server.baseUrl + path, document.baseURI);
  for (const [key, value] of Object.entries(query)) url.searchParams.set(key, String(value));
  return url.href;
}

/** Sends a request and reads its answer to the end, or rejects with a `RequestError` of that name. */
export async function exchange<T>(
  name: string,
  address: string,
  { timeout = TIME_OUT, ...init }: RequestOptions & RequestInit,
  read: (response: Response) => Promise<T>,
): Promise<T> {
  const signal = AbortSignal.timeout(timeout);
  let response: Response;
  let answer: T;
  try {
    response = await fetch(address, { cache: 'no-store', ...init, signal });
    answer = await read(response);
  } catch (cause) {
    throw new RequestError(name, signal.aborted ? 'timeout' : 'unreachable', { cause });
  }
  if (!response.ok) throw new RequestError(name, 'status', { status: response.status });
  return answer;
}

/** Sends a request to the vendor's server. */
export function request(
  path: string,
  { query, ...options }: RequestOptions & RequestInit & { query?: Query } = {},
): Promise<string> {
  return exchange(path, addressOf(path, query), options, (response) => response.text());
}

function parse<T>(path: string, text: string): T {
  try {
    return JSON.parse(text) as T;
  } catch (cause) {
    throw new RequestError(path, 'unreadable', { cause });
  }
}

export async function getJson<T>(path: string, query?: Query, options?: RequestOptions): Promise<T> {
  return parse(path, await request(path, { ...options, query }));
}

/** Posts a value as JSON and answers the text of the reply. A large one may take its time, as long as it moves. */
export function post(path: string, body: unknown, { timeout = TIME_OUT }: RequestOptions = {}): Promise<string> {
  return new Promise((resolve, reject) => {
    const sending = new XMLHttpRequest();
    const fail = (failure: RequestFailure, status?: number) => reject(new RequestError(path, failure, { status }));
    const begin = performance.now();
    const waitOn = () => {
      sending.timeout = performance.now() - begin + timeout;
    };
    sending.open('POST', addressOf(path));
    sending.setRequestHeader('content-type', 'application/json');
    sending.onload = () => {
      if (sending.status >= 200 && sending.status < 300) resolve(sending.responseText);
      else fail('status', sending.status);
    };
    sending.onerror = () => fail('unreachable');
    sending.ontimeout = () => fail('timeout');
    sending.onprogress = waitOn;
    sending.upload.onprogress = waitOn;
    waitOn();
    sending.send(JSON.stringify(body));
  });
}

export async function postJson<T>(path: string, body: unknown, options?: RequestOptions): Promise<T> {
  return parse(path, await post(path, body, options));
}
