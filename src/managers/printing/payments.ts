/*
 * Writes out how a receipt was paid, for use within a larger document. Each payment is first
 * reduced to its sum and the lines peculiar to its kind, and then set in a block with a dashed
 * line, the document's date and the amount. The receipt's own total closes the list.
 */
import type { Receipt } from '../../model/Receipt';
import { DASHES } from './paper';
import type { WriteDay } from './parts';

/**
 * Takes text as well as numbers, so a caller can fix the decimals beforehand; 84.5 is written as
 * it is, "84.50" keeps its zero.
 */
export const shekels = (amount: number | string): string => `${amount} ש"ח`;

/** A line for a number that may not have been given. */
const ifGiven = (label: string, number: number) => (number > 0 ? [`${label}: ${number}`] : []);

/**
 * Payments are grouped by kind in a fixed order, cash first and barter last, not by when they were
 * entered. Within a kind they keep the order of their records.
 */
function describePayments(receipt: Receipt, write: WriteDay): { sum: number; lines: string[] }[] {
  // A new kind of payment has to be added both here and to the list below; otherwise it is missing
  // from the blocks while the total, which comes from the receipt, may still include it.
  const { cashpayments, chequepayments, creditpayments, transferpayments, apppayments, barterpayments } = receipt;
  return [
    ...cashpayments.records.map(({ sum }) => ({ sum, lines: ['התקבל במזומן'] })),
    ...chequepayments.records.map(({ sum, redemption, bankId, branch, account, number }) => ({
      sum,
      lines: [
        'התקבל בשיק',
        `פרעון: ${write(redemption)}`,
        `בנק: ${bankId}`,
        `סניף: ${branch}`,
        `חשבון: ${account}`,
        `מספר שיק: ${number}`,
      ],
    })),
    ...creditpayments.records.map(({ sum, confirmationNumber, confirmingPerson }) => ({
      sum,
      lines: [
        'התקבל בכרטיס אשראי',
        ...(confirmationNumber > 0 ? [`מספר אישור: ${confirmationNumber}`, `שם מאשר: ${confirmingPerson}`] : []),
      ],
    })),
    ...transferpayments.records.map(({ sum, bankId, branch, confirmation }) => ({
      sum,
      lines: ['התקבל בהעברה בנקאית', `בנק: ${bankId}`, `סניף: ${branch}`, ...ifGiven('מספר אישור', confirmation)],
    })),
    ...apppayments.records.map(({ sum, account, confirmationNumber, applicationName }) => ({
      sum,
      lines: [
        'התקבל באפליקציה',
        `לחשבון: ${account}`,
        ...ifGiven('מספר אישור', confirmationNumber),
        ...(applicationName ? [`אפליקציה: ${applicationName}`] : []),
      ],
    })),
    ...barterpayments.records.map(({ sum }) => ({ sum, lines: ['התקבל בברטר'] })),
  ];
}

/** How a receipt was paid, payment by payment, and what that comes to. `day` is the document's. */
export function paymentLines(receipt: Receipt, day: string, write: WriteDay): string[] {
  // A cash payment of 100 gives four lines: the dashes, the day, the sum and the words for cash.
  // The day is the document's for every payment; a cheque's redemption date stands among its own
  // lines.
  const blocks = describePayments(receipt, write).flatMap(({ sum, lines }) => [
    DASHES,
    day,
    `סכום: ${shekels(sum)}`,
    ...lines,
  ]);
  // The total is the receipt's and isn't added up from the blocks. It is printed without a sign,
  // while the sums in the blocks keep theirs. A receipt without payments still gets the heading,
  // the dashes and the total.
  return ['פרטי התקבולים:', ...blocks, DASHES, `סה"כ תקבולים: ${shekels(Math.abs(receipt.getSum()))}`];
}
