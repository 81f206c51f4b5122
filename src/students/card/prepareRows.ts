import { toCents } from '../../core/money';
import type { Charge } from '../../model/Charge';
import { Entry } from '../../model/Entry';
import type { Lesson } from '../../model/Lesson';
import { SponsorInvoice } from '../../model/SponsorInvoice';
import type { StudentFileAgreement } from '../../model/StudentFileAgreement';
import type { StudentInvoice } from '../../model/StudentInvoice';
import type { StudentReceipt } from '../../model/StudentReceipt';
import { Test } from '../../model/Test';
import type { Theory } from '../../model/Theory';

/** What moved a student's balance, kind by kind. Of records at the same moment, the earlier kind stands above. */
export interface CardStores {
  studentReceipts: readonly StudentReceipt[];
  studentInvoices: readonly StudentInvoice[];
  sponsorInvoices: readonly SponsorInvoice[];
  lessons: readonly Lesson[];
  tests: readonly Test[];
  theories: readonly Theory[];
  charges: readonly Charge[];
}

type Dated = CardStores[keyof CardStores][number];
export type CardRecord = Dated | StudentFileAgreement;

export interface CardRow {
  record: CardRecord;
  /** What the student had or owed right after this. */
  balance: number;
  /** Its place among the student's records of its kind; the oldest is 1. */
  number?: number;
}

export function amountOf(record: CardRecord): number {
  return (record instanceof SponsorInvoice && record.partialSum) || record.getPrice();
}

/** By how many cents the record changed the balance. */
function effectOf(record: CardRecord): number {
  const sign = record instanceof SponsorInvoice && record.partialSum ? 1 : record.getImpactOnBalance();
  return sign * toCents(amountOf(record));
}

export const sumPayments = ({ studentReceipts, studentInvoices }: CardStores): number =>
  [...studentReceipts, ...studentInvoices].reduce((cents, record) => cents + effectOf(record), 0) / 100;

/** Which records are numbered together with this one; none for what was cancelled, but lessons count those apart. */
function sequenceOf(kind: string, record: Dated, countsCharged: boolean): string | undefined {
  const status = record.getStatus();
  const isCounted = status !== Entry.STATUS_CANCELLED && (status !== Entry.STATUS_CANCELLED_CHARGED || countsCharged);
  if (!isCounted) return kind === 'lessons' ? 'cancelledLessons' : undefined;
  return record instanceof Test && record.isInternal ? 'internalTests' : kind;
}

/**
 * Merges a student's records into the rows of the card, newest first, and reckons the balance of each backwards from
 * the present one. The agreements come last; they have no date.
 */
export function prepareRows(
  stores: CardStores,
  agreements: readonly StudentFileAgreement[],
  balance: number,
  countsCharged: boolean,
): CardRow[] {
  const dated = Object.entries(stores)
    .flatMap(([kind, records]: [string, readonly Dated[]]) =>
      records.map((record) => ({ record, start: record.getEntry().start, kind })),
    )
    .sort((a, b) => b.start - a.start);

  const numbers = new Map<Dated, number>();
  const counts = new Map<string, number>();
  for (const { record, kind } of dated.toReversed()) {
    const sequence = sequenceOf(kind, record, countsCharged);
    if (!sequence) continue;
    const number = (counts.get(sequence) ?? 0) + 1;
    counts.set(sequence, number);
    numbers.set(record, number);
  }

  let cents = toCents(balance);
  return [...dated.map(({ record }) => record), ...agreements.filter(amountOf)].map((record) => {
    const row = { record, balance: cents / 100, number: numbers.get(record as Dated) };
    cents -= effectOf(record);
    return row;
  });
}
