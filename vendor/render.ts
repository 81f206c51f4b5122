import { resultOf } from '../src/model/testResults.ts';
import { labels } from './labels.ts';
import type { Members } from './reports.ts';

/** A report of ten years would make a page that no browser shows. */
const ROWS = 200;

/** What numbers stand for. */
const WORDS: Readonly<Record<string, readonly string[]>> = {
  status: ['', 'הזמנה', 'בוצע', 'בוטל', 'בוטל וחוייב'],
  type: ['מנהל מקצועי', 'מורה של תלמידים אחרים'],
  clauseType: ['', 'שיעור', 'טסט', 'מבחן פנימי', 'תאוריה', 'תוספות'],
};
/** The status of a study task. */
const PROGRESS = ['לא בוצע', 'בוצע', 'בוצע חלקית'];
/** What the user leaves out by a choice on the report's screen, though the report holds it. */
const CHOICES: Readonly<Record<string, readonly string[]>> = {
  showAddress: ['address', 'city'],
  showPhone: ['phone', 'cellPhone'],
  showPrice: ['price'],
  includeAddress: ['address', 'city'],
  includePhoneNumber: ['phone', 'cellPhone'],
  includeNumOfLesson: ['numLesson'],
  includePrice: ['price'],
  includeBalance: ['balance'],
  includeReservationBalance: ['balanceWithReservations'],
};
/** Lists whose items fill a section each. */
const SECTIONS = ['cards', 'movements', 'stages', 'chapters', 'studentFileAgreements'];
/** The one document of an income or expense, which says its sum; the item itself only says how many. */
const DOCUMENTS = ['incomeInvoices', 'incomeReceipts', 'expenseInvoices', 'expenseReceipts'];

/** Lists of payments, one for each means. Beside others of its kind a document only says how much it was by each. */
export const PAYMENTS = /payments$/;

export const toHtml = (text: unknown) =>
  String(text).replace(/[&<>"]/g, (character) => `&#${character.charCodeAt(0)};`);

/** The letters and descriptions that are built in have some form, and a letter is signed; nothing else comes through. */
const toRichText = (text: string) =>
  toHtml(text)
    .replace(/&#60;(\/?)(strong|b|u|p|h[1-4]|ul|ol|li|dl|dt|dd|br)(?:\s[^>]*?)?\/?&#62;/gi, '<$1$2>')
    .replace(/&#60;img src=&#34;(data:image\/[\w+/=;,]+)&#34;.*?&#62;/g, '<img alt="" src="$1">')
    .replace(/&#38;(lt|gt|amp|quot|nbsp);/g, '&$1;');

const isRecord = (value: unknown): value is Members =>
  typeof value === 'object' && value !== null && !Array.isArray(value);
const isSaid = (value: unknown) =>
  Array.isArray(value) ? value.length > 0 : value !== undefined && value !== null && value !== '' && value !== 0;

export function nameOf({ Person, name, description, ...person }: Members): string {
  if (isRecord(Person)) return nameOf(Person);
  return [person.firstName, person.lastName].filter(Boolean).join(' ') || String(name || description || '');
}

/**
 * Leaves out what the user didn't want to show. Where a list's columns are named apart from its rows, the name goes, and a
 * column without a name isn't shown.
 */
export function asChosen(report: Members): Members {
  const choices: Members = { ...report, ...(report.columns as Members), ...(report.include as Members) };
  const hidden = new Set(Object.keys(CHOICES).flatMap((choice) => (choices[choice] === false ? CHOICES[choice]! : [])));
  const show = (key: string, value: unknown) =>
    hidden.has(key) ? undefined : hidden.has(value as string) ? '' : value;
  return JSON.parse(JSON.stringify(report), show);
}

/** Names also those of whom a record has only the id, where the report says elsewhere who that is. */
export function withNames(report: Members): Members {
  const names = new Map((report.teachers as Members[]).map((teacher) => [`teacher${teacher.id}`, nameOf(teacher)]));
  const text = JSON.stringify(report, (key, value) => {
    if (labels[key] && isRecord(value) && value.id) names.set(`${key.toLowerCase()}${value.id}`, nameOf(value));
    return value;
  });
  return JSON.parse(text, (_, value) => {
    if (!isRecord(value)) return value;
    const named: Record<string, unknown> = { ...value };
    for (const [key, id] of Object.entries(value)) {
      const owner = key.replace(/Id$/, '');
      const name = names.get(`${owner.toLowerCase()}${id}`);
      const isNamed = [owner, owner.replace(/^./, (first) => first.toUpperCase())].some((member) => member in value);
      if (name && !isNamed && name !== nameOf(value)) named[owner] = name;
    }
    return named;
  });
}

const numbers = new Intl.NumberFormat('he', { maximumFractionDigits: 2, useGrouping: false });
const shares = new Intl.NumberFormat('he', { maximumFractionDigits: 2, style: 'percent' });
const timeZone = 'Asia/Jerusalem';
const days = new Intl.DateTimeFormat('he', { dateStyle: 'short', timeZone });
const moments = new Intl.DateTimeFormat('he', { dateStyle: 'short', timeStyle: 'short', timeZone });
const isMoment = (key: string) => /^(date|start|lastEvent)$/.test(key);
const isDay = (key: string) => /Date$|^(from|to|until|redemption)$/.test(key);

export function toMoment(seconds: number): string {
  const moment = moments.format(seconds * 1000);
  return / (0:00|23:59)$/.test(moment) ? days.format(seconds * 1000) : moment;
}

function toCell(key: string, value: unknown): string {
  if (Array.isArray(value)) {
    return PAYMENTS.test(key) ? value.map(({ sum }) => toCell('sum', sum)).join(' + ') : toTable(value);
  }
  if (isRecord(value)) return toHtml(nameOf(value) || Object.values(value).filter(Number.isFinite).join(' / '));
  if (typeof value === 'boolean' || /^is[A-Z]/.test(key)) return value ? 'כן' : 'לא';
  if (typeof value === 'number') {
    if (WORDS[key]) return WORDS[key][value] ?? '';
    if (isMoment(key)) return value > 0 ? toMoment(value) : '';
    if (isDay(key)) return value > 0 ? days.format(value * 1000) : '';
    return (key === 'vat' ? shares : numbers).format(value);
  }
  if (typeof value !== 'string') return '';
  return value.startsWith('data:image/') ? `<img alt="" src="${toHtml(value)}">` : toRichText(value);
}

/** Some old documents carry a number of their own, which counts in place of the one in their series. */
function numberOf({ invoiceNumber, receiptNumber, receiptId, ...old }: Members): unknown {
  if (invoiceNumber === undefined) return old.legacy_receiptNumber || receiptNumber;
  return (Number(receiptId) > 0 ? old.legacy_invoiceAndReceiptNumber : old.legacy_invoiceNumber) || invoiceNumber;
}

/** The record with all that has no heading of its own: the date of its entry, the sum of its document and the like. */
function flatten(record: Members): Members {
  const parts = Object.entries(record).flatMap(([key, part]) => (isRecord(part) && !labels[key] ? [toRow(part)] : []));
  const { readonly_sum, firstName, lastName, amount, ...flat }: Members = Object.assign({}, ...parts.reverse(), record);
  const told = {
    number: numberOf(flat) || '',
    sum: readonly_sum,
    name: nameOf({ firstName, lastName }),
    // What is stored comes in pieces, what is reckoned in money.
    [flat.id ? 'quantity' : 'amount']: amount,
    ...flat,
  };
  // Of one test it is the result, of several how many.
  if (typeof flat.passed === 'number' && (flat.date || flat.start)) {
    Object.assign(told, { passed: '', result: resultOf(flat.passed).text });
  }
  if ('completionDate' in flat) Object.assign(told, { status: PROGRESS[Number(flat.status)] });
  return Object.fromEntries(Object.entries(told).filter(([, value]) => (value ?? '') !== ''));
}

function toRow(record: Members): Members {
  const [document] = DOCUMENTS.flatMap((key) => (record[key] as Members[] | undefined) ?? []);
  const item = Object.entries(record).filter(([key]) => !DOCUMENTS.includes(key));
  return flatten({ ...(document && flatten(document)), ...Object.fromEntries(item) });
}

export function toTable(records: readonly Members[]): string {
  const rows = records.slice(0, ROWS).map(toRow);
  const columns = Object.keys(labels).filter((key) => rows.some((row) => isSaid(row[key])));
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

/** Single values first, then whom and what it is about, then lists, each under a heading of its own. */
export function toSection(content: Members, columns: Members = {}, level = 2): string {
  const under = (heading: string, text: string) => text && `<h${level}>${toHtml(heading)}</h${level}>${text}`;
  let facts = '';
  let records = '';
  let lists = '';
  for (const [key, value] of Object.entries(flatten(content))) {
    const label = labels[key];
    if (!label || !isSaid(value)) continue;
    if (isRecord(value)) records += under(label, toSection(value, columns, level + 1));
    else if (!Array.isArray(value)) facts += `<dt>${label}<dd>${toCell(key, value)}`;
    else if (typeof value[0] === 'string') lists += value.map((line) => `<p>${toRichText(line)}`).join('');
    else if (SECTIONS.includes(key)) {
      const items = value.slice(0, ROWS) as Members[];
      lists += items.map((item) => under(nameOf(item), toSection({ ...item, name: '' }, columns, level + 1))).join('');
    } else lists += under(`${label} (${value.length})`, toTable(toRecords(key, value, columns)));
  }
  return `${facts && `<dl>${facts}</dl>`}${records}${lists}`;
}
