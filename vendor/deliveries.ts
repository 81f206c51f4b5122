/*
 * Turns what a party received into pages for people: a list with the newest first, or one delivery
 * by its index. The map of titles decides what can be shown. A printed strip becomes a picture. A
 * report first loses what the user chose to hide, then gets names beside its ids, and is then laid
 * out as one paper, several papers or a general section.
 */
import { pathOf, type Role, reports } from '../src/managers/reports/protocol.ts';
import { type Answer, json, type Party, type Received } from './party.ts';
import { PRINTER, toPicture } from './printer.ts';
import { asChosen, nameOf, PAYMENTS, toHtml, toMoment, toSection, toTable, withNames } from './render.ts';
import type { Members } from './reports.ts';

const ROLES: Record<Role, string> = {
  teacher: 'המורה',
  student: 'התלמיד',
  school: 'בית הספר',
  accountant: 'רואה החשבון',
  professional: 'המנהל המקצועי',
  sponsor: 'גוף המימון',
  client: 'הלקוח',
};

/**
 * Also serves as the filter: a delivery whose path is missing here is left out of the list, and
 * asking for it by number gives 404.
 */
const titles = new Map<string, string>(Object.entries(reports).map(([name, { title }]) => [pathOf(name), title]));
titles.set(PRINTER, 'מדפסת הקבלות');

/**
 * The sum comes under either of two names, and `vat` is a fraction such as 0.18.
 */
interface Document {
  type: string;
  document: { number: string; originalPrinted: number; sum?: number; readonly_sum?: number; vat?: number } & Members;
  party: Members;
  items: readonly Members[];
  asOriginal?: boolean;
  note: string;
}

/** A receipt or an invoice as its party gets it. */
function toPaper({ type, document, party, items, asOriginal, note }: Document): string {
  const { number, manualNumber, originalPrinted, vat = 0 } = document;
  const total = document.sum ?? document.readonly_sum ?? 0;
  // The total includes VAT: 118 at 0.18 gives 118 / 1.18 = 100, rounded to two decimals.
  const beforeVat = Math.round((total / (1 + vat)) * 100) / 100;
  const entry = (document.Entry ?? {}) as { start?: number; comment?: string };
  // Payments lie in a nested receipt where there is one, otherwise in the document itself.
  const receipt = (document.Receipt ?? document) as Members;
  // The key is tested first, so a length is read only from lists of payments. Empty lists drop
  // out.
  const payments = Object.entries(receipt).filter(([key, lines]) => PAYMENTS.test(key) && (lines as []).length);
  const details = { ...Object.fromEntries(payments), manualNumber, comment: entry.comment };
  // VAT is what remains of the total, not a rounding of its own, so both amounts add up to it: 100
  // and 18 make 118. At a rate of zero neither is shown.
  const amounts = vat ? { 'לפני מע״מ': beforeVat, [`מע״מ ${Math.round(vat * 100)}%`]: total - beforeVat } : {};
  // It is called a copy only if the original was printed before and this one isn't asked for as an
  // original.
  return `<h2>${toHtml(`${type} מספר ${number}`)} · ${originalPrinted && !asOriginal ? 'העתק' : 'מקור'}</h2>
    <p>${entry.start ? toMoment(entry.start) : ''}<p>לכבוד: <strong>${toHtml(nameOf(party))}</strong>
    ${toTable(items)}
    <dl>${Object.entries({ ...amounts, 'סה״כ': total })
      .map(([label, amount]) => `<dt>${label}<dd>${amount.toFixed(2)} ₪`)
      .join('')}</dl>${toSection(details, {}, 3)}<p>${toHtml(note)}`;
}

/**
 * Recipients, version and teachers are taken out so that the section doesn't show them; the page's
 * heading already names recipients and teachers. The columns are taken out too, but still go along
 * to name the values in rows.
 */
function toContent({ columns, recipients, version, teachers, ...content }: Members): string {
  // A single paper is known by having both a party and items. Several come in `documents` and are
  // divided by a line.
  if ('party' in content && 'items' in content) return toPaper(content as unknown as Document);
  if ('documents' in content) return (content.documents as Document[]).map(toPaper).join('<hr>');
  return toSection(content, columns as Members);
}

const STYLE = `
  body { font: 16px/1.5 system-ui; max-width: 80rem; margin: 2rem auto; padding: 0 1rem; color: #1b2a3a; background: #f3f5f8 }
  main, li { background: #fff; border-radius: 12px; padding: 1rem 1.5rem; margin-block: .75rem; list-style: none; overflow-x: auto }
  ol { padding: 0 } a { color: #15508f; font-weight: 600; text-decoration: none } small { color: #5b6b7b; display: block }
  table { border-collapse: collapse; font-size: .875rem } th, td { text-align: start; padding: .3rem .625rem; border-block-end: 1px solid #dfe5ec; white-space: nowrap; vertical-align: top }
  th { white-space: normal } th, dt { color: #5b6b7b; font-weight: 500 } dl { display: grid; grid-template-columns: max-content 1fr; gap: .25rem 1rem } dd { margin: 0 } dd dl { display: block }
  h1 { font-size: 1.5rem } h2, h3, h4 { font-size: 1.125rem; margin-block: 1.5rem .5rem } h3, h4 { font-size: 1rem } img { max-block-size: 5rem }`;

const page = (title: string, content: string): Answer => ({
  type: 'text/html; charset=utf-8',
  body: `<!doctype html><html lang="he" dir="rtl"><meta name="viewport" content="width=device-width"><link rel="icon" href="data:,">
    <title>${toHtml(title)}</title><style>${STYLE}</style><h1>${toHtml(title)}</h1>${content}`,
});

function recipientsOf({ path, body }: Received): string {
  // A strip is sent to nobody, and its body is a list of bytes rather than a report.
  if (path === PRINTER) return '';
  const { recipients = {} } = (body ?? {}) as { recipients?: Partial<Record<Role, string>> };
  const named = Object.entries(recipients).map(([role, address]) => `${ROLES[role as Role]} (${address})`);
  return toHtml(`אל: ${named.join(', ') || 'הספק'}`);
}

/** For people: every report and every printed strip that came in, or by its number what it says. */
export function showDeliveries(party: Party, number?: string): Answer {
  // The number comes as text, so "0" counts as given and opens the first delivery.
  if (number) {
    const delivery = party.received[Number(number)];
    const title = delivery && titles.get(delivery.path);
    // Covers a number out of range, text that is no number, and a delivery without a title.
    if (!title) return json({ status: 'error' }, 404);
    if (delivery.path === PRINTER) return page(title, toPicture(delivery));
    const body = delivery.body as Members;
    const sender = toHtml((body.teachers as Members[]).map(nameOf).join(', '));
    // Hiding comes before naming, so names are gathered only from what the user left in.
    return page(
      title,
      `<main><small>${recipientsOf(delivery)}<br>מאת: ${sender}</small>${toContent(withNames(asChosen(body)))}</main>`,
    );
  }
  // The index is the place among all deliveries, counted before any is left out, because the link
  // must find the same one in `received`.
  const items = party.received.flatMap((delivery, index) => {
    const title = titles.get(delivery.path);
    if (!title) return [];
    // `Date.parse` gives milliseconds, while `toMoment` takes seconds.
    const time = toMoment(Date.parse(delivery.at) / 1000);
    return `<li><a href="deliveries/${index}">${title}</a><small>${[recipientsOf(delivery), time].filter(Boolean).join(' · ')}</small>`;
  });
  return page('דו״חות ומסמכים שהתקבלו', `<ol>${items.reverse().join('') || '<li>עדיין לא התקבל דבר'}</ol>`);
}
