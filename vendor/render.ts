import { labels } from './labels.ts';
import type { Members } from './reports.ts';

/** A report of ten years would make a page that no browser shows. */
const ROWS = 200;

const STATUSES = ['', 'הזמנה', 'בוצע', 'בוטל', 'בוטל וחוייב'];
/** Lists whose items fill a section each. */
const SECTIONS = ['cards', 'movements', 'stages', 'chapters'];
/** What belongs to a record so closely that it is shown as its own. */
const OWNED = [
  'Person',
  'entry',
  'Entry',
  'StudentEntry',
  'StudentFile',
  'Invoice',
  'Receipt',
  'invoice',
  'receipt',
  'document',
  'card',
  'lists',
];
/** The one document of an income or expense, which says its sum; the item itself only says how many. */
const DOCUMENTS = ['incomeInvoices', 'incomeReceipts', 'expenseInvoices', 'expenseReceipts'];

export const toHtml = (text: unknown) =>
  String(text).replace(/[&<>"]/g, (character) => `&#${character.charCodeAt(0)};`);

/** The letters and descriptions that are built in have some form; no other element comes through. */
const toRichText = (text: string) =>
  toHtml(text)
    .replace(/&#60;(\/?)(strong|b|u|p|h[1-4]|ul|ol|li|br)(?: dir=&#34;rtl&#34;)?\s*\/?&#62;/gi, '<$1$2>')
    .replace(/&#38;(lt|gt|amp|quot|nbsp);/g, '&$1;');

const isRecord = (value: unknown): value is Members =>
  typeof value === 'object' && value !== null && !Array.isArray(value);
const isSaid = (value: unknown) => value !== undefined && value !== null && value !== '' && value !== 0;

export function nameOf({ Person, name, description, ...person }: Members): string {
  if (isRecord(Person)) return nameOf(Person);
  return [person.firstName, person.lastName].filter(Boolean).join(' ') || String(name || description || '');
}

const numbers = new Intl.NumberFormat('he', { maximumFractionDigits: 2, useGrouping: false });
const timeZone = 'Asia/Jerusalem';
const days = new Intl.DateTimeFormat('he', { dateStyle: 'short', timeZone });
const moments = new Intl.DateTimeFormat('he', { dateStyle: 'short', timeStyle: 'short', timeZone });
const isMoment = (key: string) => /^(date|start|lastEvent)$/.test(key);
const isDay = (key: string) => /Date$|^(from|to|until|redemption)$/.test(key);

export function toMoment(seconds: number): string {
  const moment = moments.format(seconds * 1000);
  return moment.endsWith('00:00') || moment.endsWith('23:59') ? days.format(seconds * 1000) : moment;
}

function toCell(key: string, value: unknown): string {
  if (isRecord(value)) return toHtml(nameOf(value) || Object.values(value).filter(Number.isFinite).join(' / '));
  if (typeof value === 'boolean' || /^is[A-Z]/.test(key)) return value ? 'כן' : 'לא';
  if (typeof value === 'number') {
    if (key === 'status') return STATUSES[value] ?? '';
    if (isMoment(key)) return value > 0 ? toMoment(value) : '';
    if (isDay(key)) return value > 0 ? days.format(value * 1000) : '';
    return numbers.format(value);
  }
  if (typeof value !== 'string') return '';
  return value.startsWith('data:image/') ? `<img alt="" src="${toHtml(value)}">` : toRichText(value);
}

/** The record with the date of its entry, the sum of its document and the like. */
function flatten(record: Members): Members {
  const parts = OWNED.map((key) => record[key]).filter(isRecord);
  const flat: Members = Object.assign({}, ...parts.map(flatten), record);
  const { invoiceNumber, receiptNumber, readonly_sum, ...others } = flat;
  return { ...others, number: flat.number ?? invoiceNumber ?? receiptNumber, sum: flat.sum ?? readonly_sum };
}

function toRow(record: Members): Members {
  const [document] = DOCUMENTS.flatMap((key) => (record[key] as Members[] | undefined) ?? []);
  if (!document) return flatten(record);
  const { amount: quantity, ...item } = record;
  return flatten({ ...flatten(document), ...item, quantity });
}

export function toTable(records: readonly Members[]): string {
  const rows = records.slice(0, ROWS).map(toRow);
  const columns = Object.keys(labels).filter((key) => rows.some((row) => isSaid(row[key]) && !Array.isArray(row[key])));
  const head = columns.map((key) => `<th>${labels[key]}`).join('');
  const body = rows.map((row) => `<tr>${columns.map((key) => `<td>${toCell(key, row[key])}`).join('')}`).join('');
  const rest = records.length > ROWS ? `<p>ועוד ${records.length - ROWS} שורות</p>` : '';
  return `<table><tr>${head}${body}</table>${rest}`;
}

/** Rows of values alone take their names from the report's columns. */
function toRecords(key: string, list: readonly unknown[], columns: Members): Members[] {
  const names = columns[key];
  if (!Array.isArray(names)) return list.filter(isRecord);
  return (list as unknown[][]).map((row) => Object.fromEntries(names.map((name, i) => [name, row[i]])));
}

/** Single values first, then what is more than that under headings of its own. */
export function toSection(content: Members, columns: Members = {}, level = 2): string {
  const heading = (text: string) => `<h${level}>${toHtml(text)}</h${level}>`;
  let facts = '';
  let others = '';
  for (const [key, value] of Object.entries(flatten(content))) {
    const label = labels[key];
    if (!label || !isSaid(value) || OWNED.includes(key)) continue;
    if (isRecord(value)) {
      const name = nameOf(value);
      others += heading(name ? `${label}: ${name}` : label) + toSection(value, columns, level + 1);
    } else if (!Array.isArray(value)) facts += `<dt>${label}<dd>${toCell(key, value)}`;
    else if (typeof value[0] === 'string') others += value.map((line) => `<p>${toRichText(line)}`).join('');
    else if (SECTIONS.includes(key)) {
      const items = value.slice(0, ROWS) as Members[];
      others += items.map((item) => heading(nameOf(item)) + toSection(item, columns, level + 1)).join('');
    } else if (value.length) others += heading(`${label} (${value.length})`) + toTable(toRecords(key, value, columns));
  }
  return `${facts && `<dl>${facts}</dl>`}${others}`;
}
