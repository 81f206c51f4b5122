/*
 * Answers report requests by holding the body against the member kinds that the application's own
 * protocol declares. A body with a fault gets an error naming the first one. A sound body gets the
 * reply laid ready under `reply`, or else a made-up one followed by the separator and a delivery
 * number. That number is the length of the party's list of received requests, which the server
 * extends before it calls the handler, so a party's first request gets 1.
 */
import {
  type Kind,
  type OpenFormatReply,
  pathOf,
  type Reply,
  type ReportName,
  reports,
  SEPARATOR,
} from '../src/managers/reports/protocol.ts';
import { type Answer, type Handler, json, type Request } from './party.ts';

export type Members = Readonly<Record<string, unknown>>;

const isRecord = (value: unknown): value is Members =>
  typeof value === 'object' && value !== null && !Array.isArray(value);
/**
 * An empty list passes, since `every` holds when there is nothing to test.
 */
const isListOf = (isItem: (item: unknown) => boolean) => (value: unknown) =>
  Array.isArray(value) && value.every(isItem);
const isText = (value: unknown) => typeof value === 'string';
const isNumber = (value: unknown) => typeof value === 'number';

const isOfKind: Record<Kind, (value: unknown) => boolean> = {
  text: isText,
  texts: isListOf(isText),
  number: isNumber,
  numbers: isListOf(isNumber),
  flag: (value) => typeof value === 'boolean',
  record: isRecord,
  records: isListOf(isRecord),
};

const FRAME = { version: 'text', recipients: 'record', teachers: 'records' } as const;

/** What keeps a request from being read, if anything. */
function faultOf(name: ReportName, body: unknown): string | undefined {
  if (!isRecord(body)) return 'no report';
  // The report's own members come last, so they win over a frame member of the same name.
  const members: Readonly<Record<string, string>> = { ...FRAME, ...reports[name].members };
  for (const [member, kind] of Object.entries(members)) {
    const value = body[member];
    // A kind ending in `?` may be missing, but not null: null under `numbers?` goes on to the
    // check and fails.
    if (value === undefined && kind.endsWith('?')) continue;
    if (!isOfKind[kind.replace('?', '') as Kind](value)) return `"${member}" is no ${kind}`;
  }
  // A member that the protocol doesn't declare is a fault too, and its bare name is the message.
  return Object.keys(body).find((member) => !(member in members));
}

const count = (list: unknown) => (Array.isArray(list) ? list.length : 0);

/** Makes no files, but counts what would be in them. */
function countRecords(body: Members): OpenFormatReply {
  const invoices = ['studentInvoices', 'incomeInvoices', 'clientInvoices', 'sponsorInvoices'];
  const receipts = ['studentReceipts', 'incomeReceipts', 'sponsorReceipts'];
  const total = (kinds: string[]) => kinds.reduce((sum, kind) => sum + count(body[kind]), 0);
  // Two student invoices, one client invoice and one student receipt give D110 = 3, D120 = 1 and
  // C100 = 4. Missing lists count as 0.
  const D110 = total(invoices);
  const D120 = total(receipts);
  const date = Math.floor(Date.now() / 1000);
  return { status: 'ok', counts: { B110: 1, C100: D110 + D120, D110, D120, M100: 0, date } };
}

function answer(name: ReportName, { body, party }: Request): Answer {
  const fault = faultOf(name, body);
  if (fault) return json({ status: 'error', message: `${name}: ${fault}` } satisfies Reply);
  // Looked up only after the check, so a laid reply can't hide a faulty body. It goes out as bare
  // JSON, without separator or delivery number.
  const laid = party.data.get('reply');
  if (laid) return json(laid);
  const reply: Reply = name === 'openFormat' ? countRecords(body as Members) : { status: 'ok' };
  return {
    type: 'text/plain; charset=utf-8',
    body: `${JSON.stringify(reply)}${SEPARATOR}delivery ${party.received.length}`,
  };
}

/** One route for each report. */
export const reportRoutes = (Object.keys(reports) as ReportName[]).map((name): [string, Handler] => [
  pathOf(name),
  (request) => answer(name, request),
]);
