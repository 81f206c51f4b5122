/*
 * Checks the order, numbers and balances of the rows on a student's card. Small builders make
 * model records with a start and a status, which are then put in stores by kind. `table` runs
 * `prepareRows` and reduces each row to four plain values, so that one expected list shows
 * everything at once. Starts are small whole numbers, as only their order matters.
 */
import { expect, test } from 'vitest';
import { Agreement } from '../../model/Agreement';
import { Charge } from '../../model/Charge';
import { Entry } from '../../model/Entry';
import { Invoice } from '../../model/Invoice';
import { Lesson } from '../../model/Lesson';
import { Receipt } from '../../model/Receipt';
import { SponsorInvoice } from '../../model/SponsorInvoice';
import { StudentEntry } from '../../model/StudentEntry';
import { StudentFileAgreement } from '../../model/StudentFileAgreement';
import { StudentInvoice } from '../../model/StudentInvoice';
import { StudentReceipt } from '../../model/StudentReceipt';
import { Test } from '../../model/Test';
import { Theory } from '../../model/Theory';
import { amountOf, type CardStores, prepareRows, sumPayments } from './prepareRows';

const [RESERVED, COMPLETE, CANCELLED, CHARGED] = [1, 2, 3, 4];

/**
 * `priced` passes a status that was left out on as undefined, which takes the default here.
 */
const entry = (start: number, status = COMPLETE) => new Entry({ start, status });

function priced<R extends Lesson | Test | Theory | Charge>(item: R, start: number, price: number, status?: number): R {
  item.studentEntry = new StudentEntry({ price });
  item.studentEntry.entry = entry(start, status);
  return item;
}
const lesson = (start: number, price: number, status?: number) => priced(new Lesson(), start, price, status);

function receipt(start: number, sum: number): StudentReceipt {
  const link = new StudentReceipt();
  link.receipt = new Receipt({ readonly_sum: sum });
  link.receipt.entry = entry(start);
  return link;
}

/**
 * With a `receiptId` of 0 the invoice leaves the balance alone: below, the one of 80 does so,
 * while the one of 100.1 raises it from -260 to -159.9.
 */
function invoice(start: number, sum: number, receiptId = 0): StudentInvoice {
  const link = new StudentInvoice();
  link.invoice = new Invoice({ sum, receiptId });
  link.invoice.entry = entry(start);
  return link;
}

/**
 * `partialSum` is what counts for the student: of the 1000 invoiced below, the card shows 30.
 */
function sponsored(start: number, sum: number, partialSum: number): SponsorInvoice {
  const link = new SponsorInvoice();
  link.invoice = new Invoice({ sum });
  link.invoice.entry = entry(start);
  link.partialSum = partialSum;
  return link;
}

function agreement(agreementPrice: number): StudentFileAgreement {
  const link = new StudentFileAgreement();
  link.agreement = new Agreement({ agreementPrice });
  return link;
}

const none: CardStores = {
  studentReceipts: [],
  studentInvoices: [],
  sponsorInvoices: [],
  lessons: [],
  tests: [],
  theories: [],
  charges: [],
};

/** Each row as its type, its number, its amount and the balance after it. */
const table = (...given: Parameters<typeof prepareRows>) =>
  prepareRows(...given).map(({ record, balance, number }) => [
    record.getEntryTypeStringForStudentCard().split(' ')[0],
    number,
    amountOf(record),
    balance,
  ]);

// Each balance is the one above it less the effect of the record above it: the top invoice brought
// 30, so -410.3 follows -380.3. The reserved test has no effect, so -310.3 repeats. The receipt
// and the lesson at 4 share a moment; the receipt stands first because its store does and the sort
// is stable.
test('the balance is reckoned from the present one back to what the student began with', () => {
  const stores: CardStores = {
    studentReceipts: [receipt(12, -100), receipt(4, 500)],
    studentInvoices: [invoice(7, 100.1, 9), invoice(6, 80)],
    sponsorInvoices: [sponsored(14, 1000, 30)],
    lessons: [lesson(13, -1), lesson(5, 150, CHARGED), lesson(4, 150), lesson(2, 150, CANCELLED), lesson(1, 150)],
    tests: [priced(new Test(), 11, 400, RESERVED), priced(new Test({ isInternal: 1 }), 10, 200.2)],
    theories: [priced(new Theory(), 3, 80)],
    charges: [priced(new Charge(), 9, -50), priced(new Charge(), 8, 0.2)],
  };
  // The student began with 70 and agreed to pay 300.
  expect(table(stores, [agreement(300), agreement(0)], -380.3, true)).toEqual([
    ['זיכוי', 1, 30, -380.3],
    ['שיעור', 4, 0, -410.3],
    ['קבלה-ז', 2, -100, -410.3],
    ['טסט', 1, 400, -310.3],
    ['מ.פ.', 1, 200.2, -310.3],
    ['הנחה', 2, -50, -110.1],
    ['חיוב', 1, 0.2, -160.1],
    ['חש/קב', 2, 100.1, -159.9],
    ['חש.', 1, 80, -260],
    ['שיעור', 3, 150, -260],
    ['קבלה', 1, 500, -110],
    ['שיעור', 2, 150, -610],
    ['תאוריה', 1, 80, -460],
    ['שיעור', 1, 150, -380],
    ['שיעור', 1, 150, -380],
    ['הסכם', undefined, 300, -230],
  ]);
  // 500 and -100 from the receipts, and 100.1 from the invoice with a receipt; the one of 80 adds
  // nothing.
  expect(sumPayments(stores)).toBe(500.1);
});

test('lessons that are not counted have numbers of their own, other records none', () => {
  const stores = {
    ...none,
    lessons: [lesson(4, 10, CHARGED), lesson(3, 10), lesson(2, 10, CANCELLED), lesson(1, 10)],
    theories: [priced(new Theory(), 6, 10, CHARGED), priced(new Theory(), 5, 10)],
  };
  const numbers = (countsCharged: boolean) => prepareRows(stores, [], 0, countsCharged).map(({ number }) => number);
  // The charged theory follows the one at 5 as the second, and the charged lesson is the third
  // after those at 1 and 3. The cancelled lesson at 2 begins a series of its own.
  expect(numbers(true)).toEqual([2, 1, 3, 2, 1, 1]);
  // Now the charged theory has no number, and the charged lesson is the second in the series of
  // the cancelled one.
  expect(numbers(false)).toEqual([undefined, 1, 2, 2, 1, 1]);
});
