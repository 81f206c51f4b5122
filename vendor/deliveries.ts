import { pathOf, type Role, reports } from '../src/managers/reports/protocol.ts';
import { labels } from './labels.ts';
import { type Answer, json, type Party, type Received } from './party.ts';
import type { Members } from './reports.ts';

/** A report of ten years would make a page that no browser shows. */
const ROWS = 200;

const ROLES: Record<Role, string> = {
  teacher: 'המורה',
  student: 'התלמיד',
  school: 'בית הספר',
  accountant: 'רואה החשבון',
  professional: 'המנהל המקצועי',
  sponsor: 'גוף המימון',
  client: 'הלקוח',
};
const STATUSES = ['', 'הזמנה', 'בוצע', 'בוטל', 'בוטל וחוייב'];

const titles = new Map(Object.entries(reports).map(([name, { title }]) => [pathOf(name), title]));

const toHtml = (text: unknown) => String(text).replace(/[&<>"]/g, (character) => `&#${character.charCodeAt(0)};`);

/** The built-in letters are bold and underlined in places; no other element comes through. */
const rich = (text: string) =>
  toHtml(text).replace(/&#60;(\/?)(strong|u|p|h[1-4]|ul|ol|li|br)(?: dir=&#34;RTL&#34;)?\s*\/?&#62;/gi, '<$1$2>');

const isRecord = (value: unknown): value is Members =>
  typeof value === 'object' && value !== null && !Array.isArray(value);

function nameOf({ Person, name, description, ...person }: Members): string {
  if (isRecord(Person)) return nameOf(Person);
  return [person.firstName, person.lastName].filter(Boolean).join(' ') || String(name || description || '');
}

const isTime = (key: string) => /date$|^(start|finish|from|to|until|lastEvent|lastLesson|redemption)$/i.test(key);
const moment = new Intl.DateTimeFormat('he', { dateStyle: 'short', timeStyle: 'short', timeZone: 'Asia/Jerusalem' });

function cell(key: string, value: unknown): string {
  if (isRecord(value)) return toHtml(nameOf(value));
  if (value === true) return 'כן';
  if (value === false) return 'לא';
  if (key === 'status' && typeof value === 'number') return STATUSES[value] ?? '';
  if (typeof value === 'number' && isTime(key)) return value > 0 ? moment.format(value * 1000) : '';
  if (typeof value === 'number') return value.toLocaleString('he', { maximumFractionDigits: 2 });
  if (typeof value !== 'string') return '';
  return value.startsWith('data:image/') ? `<img alt="" src="${toHtml(value)}">` : toHtml(value);
}

/** A record with what belongs to it: the date of its entry, the sum of its document. */
function flatten(record: Members): Members {
  const owned = ['entry', 'Entry', 'StudentEntry', 'Invoice', 'Receipt', 'IncomeInvoice', 'IncomeReceipt'];
  const parts = owned.map((key) => (Array.isArray(record[key]) ? record[key][0] : record[key])).filter(isRecord);
  return Object.assign({}, ...parts.map(flatten), record);
}

const isSaid = (value: unknown) => value !== undefined && value !== null && value !== '' && value !== 0;

function table(records: readonly Members[]): string {
  const rows = records.slice(0, ROWS).map(flatten);
  const columns = Object.keys(labels).filter((key) => rows.some((row) => isSaid(row[key]) && !Array.isArray(row[key])));
  if (!columns.length) return '<p>אין</p>';
  const head = columns.map((key) => `<th>${labels[key]}`).join('');
  const body = rows.map((row) => `<tr>${columns.map((key) => `<td>${cell(key, row[key])}`).join('')}`).join('');
  const rest = records.length > ROWS ? `<p>ועוד ${records.length - ROWS} שורות</p>` : '';
  return `<table><tr>${head}${body}</table>${rest}`;
}

/** A list of lists takes its own columns from the report. */
function toRecords(key: string, list: readonly unknown[], columns: Members): Members[] {
  const names = columns[key];
  if (!Array.isArray(names)) return list.filter(isRecord);
  return (list as unknown[][]).map((row) => Object.fromEntries(names.map((name, i) => [name, row[i]])));
}

/** Single values in one list, then each list in a table of its own. */
function section(content: Members, columns: Members, level = 2): string {
  let facts = '';
  let lists = '';
  for (const [key, value] of Object.entries(content)) {
    const label = labels[key];
    if (Array.isArray(value)) {
      if (!value.length || !label) continue;
      const heading = `<h${level}>${label} (${value.length})</h${level}>`;
      if (typeof value[0] === 'string')
        lists += `<article>${value.map((line) => `<p>${rich(line)}`).join('')}</article>`;
      else if (key === 'cards' || key === 'movements' || key === 'stages' || key === 'chapters' || key === 'documents')
        lists += value
          .slice(0, ROWS)
          .map(
            (item) =>
              `<section><h${level}>${toHtml(nameOf(item.student ?? item))}</h${level}>${section(item, columns, level + 1)}</section>`,
          )
          .join('');
      else lists += heading + table(toRecords(key, value, columns));
    } else if (key === 'card' || key === 'movements' || key === 'lists' || key === 'document') {
      lists += section(flatten(value as Members), columns, level);
    } else if (label && isSaid(value)) facts += `<dt>${label}<dd>${cell(key, value)}`;
  }
  return `${facts && `<dl>${facts}</dl>`}${lists}`;
}

const STYLE = `
  body { font: 16px/1.5 system-ui; max-width: 62rem; margin: 2rem auto; padding: 0 1rem; color: #1b2a3a; background: #f3f5f8 }
  main, li { background: #fff; border-radius: 12px; padding: 1rem 1.5rem; margin-block: .75rem; list-style: none; overflow-x: auto }
  ol { padding: 0 } a { color: #15508f; font-weight: 600; text-decoration: none } small { color: #5b6b7b; display: block }
  table { border-collapse: collapse; font-size: .875rem } th, td { text-align: start; padding: .3rem .75rem; border-block-end: 1px solid #dfe5ec; white-space: nowrap }
  th { color: #5b6b7b; font-weight: 600 } dl { display: grid; grid-template-columns: max-content 1fr; gap: .25rem 1rem } dt { color: #5b6b7b } dd { margin: 0 }
  h1 { font-size: 1.5rem } h2 { font-size: 1.125rem; margin-block: 1.5rem .5rem } img { max-block-size: 5rem }`;

const page = (title: string, content: string): Answer => ({
  type: 'text/html; charset=utf-8',
  body: `<!doctype html><html lang="he" dir="rtl"><meta name="viewport" content="width=device-width"><title>${toHtml(title)}</title><style>${STYLE}</style><h1>${toHtml(title)}</h1>${content}`,
});

function recipientsOf({ body }: Received): string {
  const { recipients = {} } = body as { recipients?: Partial<Record<Role, string>> };
  const named = Object.entries(recipients).map(([role, address]) => `${ROLES[role as Role]} (${address})`);
  return toHtml(`אל: ${named.join(', ') || 'הספק'}`);
}

/** For people: every report that came in, whom it went to, and by its number what it says. */
export function showDeliveries(party: Party, number?: string): Answer {
  if (number) {
    const delivery = party.received[Number(number)];
    const title = delivery && titles.get(delivery.path);
    if (!title) return json({ status: 'error' }, 404);
    const { columns = {}, recipients, version, teachers, ...content } = delivery.body as Members;
    const sender = (teachers as Members[]).map(nameOf).join(', ');
    return page(
      title,
      `<main><small>${recipientsOf(delivery)}</small><small>מאת: ${toHtml(sender)}</small>${section(content, columns as Members)}</main>`,
    );
  }
  const items = party.received.flatMap((delivery, index) => {
    const title = titles.get(delivery.path);
    const time = moment.format(new Date(delivery.at));
    return title
      ? `<li><a href="deliveries/${index}">${title}</a><small>${recipientsOf(delivery)} · ${time}</small>`
      : [];
  });
  return page('דו״חות ומסמכים שהתקבלו', `<ol>${items.reverse().join('') || '<li>עדיין לא התקבל דבר'}</ol>`);
}
