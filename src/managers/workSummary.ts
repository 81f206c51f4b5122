import { roundToCents, toCents } from '../core/money';
import type { TimeSpan } from '../core/TimeSpan';
import type { Database } from '../database/Database';
import type { PaymentLine, WorkDocument } from '../database/figures/workDocuments';
import { fromSeconds, toSeconds } from '../platform/DateUtils';
import { formatDate } from '../platform/formatDate';

type Row<Names extends string> = Record<Names, string> & {
  /** Whole seconds. */
  date: number;
  sum: number;
  /** Such as חקז (17): an invoice-receipt, a credit one, and its number. */
  type: string;
  payments: string;
};

/** Documents, the latest first, and what they come to. */
export interface DocumentList<Names extends string> {
  rows: Row<Names>[];
  sum: number;
}

export interface WorkSummary {
  /** In kilometres. */
  sumMileage: number;
  countingLessons: number;
  /** In minutes. */
  sumLessons: number;
  countingTests: number;
  countingInternalTests: number;
  studentInvoices: DocumentList<'firstName' | 'lastName'>;
  studentReceipts: DocumentList<'firstName' | 'lastName'>;
  incomeInvoices: DocumentList<'client' | 'description'>;
  incomeReceipts: DocumentList<'client' | 'description'>;
  expenseInvoices: DocumentList<'supplier' | 'expenseType'>;
  expenseReceipts: DocumentList<'supplier' | 'expenseType'>;
  /** All that came in, with or without an invoice. */
  sumIncomes: number;
  /** In whole shekels. */
  vat: number;
  /** What came in but for its VAT. Expenses don't count. */
  gainAndLost: number;
}

/** Payments needn't have one. */
const CONFIRMATION = ', מספר אישור: ';
/** What stands before each detail of a payment line, in the order of the details, and what ends the line. */
const PAYMENT_TEXTS: Readonly<Record<PaymentLine['means'], readonly [means: string, details: string[], end: string]>> =
  {
    cheque: ['שיק', [',  בנק: ', ', סניף: ', ', חשבון: ', ', מספר שיק: ', ', פרעון: '], '. '],
    transfer: ['העברה', [', בנק: ', ', סניף: ', CONFIRMATION], '. '],
    credit: ['אשראי', [CONFIRMATION], '. '],
    cash: ['מזומן', [], '.'],
    app: ['אפליקציה', [', לחשבון: ', CONFIRMATION, ', אפליקציה: '], '. '],
    barter: ['ברטר', [], '.'],
  };
const REDEMPTION = 4;

function describePayment({ means, sum, details }: PaymentLine): string {
  const [name, labels, end] = PAYMENT_TEXTS[means];
  const written = labels.map((label, i) => {
    const detail = details[i] ?? '';
    if (label === CONFIRMATION && !detail) return '';
    return label + (i === REDEMPTION && detail ? formatDate(fromSeconds(Number(detail)), 'd/m/y') : detail);
  });
  return `${name}: ${sum} ש"ח${written.join('')}${end}`;
}

function describeType({ party, sum, number, isInvoice, isReceipt }: WorkDocument, asInvoice: boolean): string {
  if (party === 'client') return 'חש';
  const kind = !isInvoice ? 'קב' : isReceipt ? 'חק' : 'חש';
  const credit = sum < 0 && !(party === 'sponsor' && asInvoice) ? 'ז' : '';
  return `${kind}${credit}${number && ` (${number})`}`;
}

/** An invoice-receipt stands in both lists of its parties. */
function listOf<Who extends string, What extends string>(
  documents: readonly WorkDocument[],
  parties: readonly WorkDocument['party'][],
  kind: 'isInvoice' | 'isReceipt',
  who: Who,
  what: What,
): DocumentList<Who | What> {
  const listed = documents.filter((document) => parties.includes(document.party) && document[kind]);
  const rows = listed.map((document) => ({
    date: document.date,
    [who]: document.who,
    [what]: document.what,
    sum: document.sum,
    type: describeType(document, kind === 'isInvoice'),
    payments: document.payments.map(describePayment).join(''),
  }));
  return {
    rows: rows as unknown as Row<Who | What>[],
    sum: listed.reduce((cents, { sum }) => cents + toCents(sum), 0) / 100,
  };
}

/** Without its fraction, which can't be trusted below a cent. */
const whole = (amount: number) => Math.trunc(roundToCents(amount));

/** The work and the money of a time span; the statements are as many however much there was. */
export async function loadWorkSummary(
  db: Database,
  timeSpan: TimeSpan,
  vehicleIds: readonly number[],
  teacherIds: readonly number[],
): Promise<WorkSummary> {
  const chosen = [timeSpan, vehicleIds, teacherIds] as const;
  const seconds = [toSeconds(timeSpan.start), toSeconds(timeSpan.finish)] as const;
  const [sumMileage, countingLessons, sumLessons, countingTests, countingInternalTests, sold, equipment, other, all] =
    await Promise.all([
      db.sumMileageByTimeSpanAndVehicles(timeSpan, vehicleIds),
      db.countingLessonsByTimeSpanAndVehicles(...chosen),
      db.sumLessonsByTimeSpanAndVehicles(...chosen),
      db.countingTestsByTimeSpanAndVehicles(...chosen),
      db.countingInternalTestsByTimeSpanAndVehicles(...chosen),
      db.transactionsMustSum(...seconds, vehicleIds, teacherIds),
      db.inputTaxForEquipmentAndFixedAssets(...seconds, vehicleIds, teacherIds),
      db.taxOnOtherInputs(...seconds, vehicleIds, teacherIds),
      db.loadWorkDocuments(...chosen),
    ]);
  const studentReceipts = listOf(all, ['student'], 'isReceipt', 'firstName', 'lastName');
  const others = ['income', 'sponsor', 'client'] as const;
  const incomeReceipts = listOf(all, others, 'isReceipt', 'client', 'description');
  const sumIncomes = roundToCents(studentReceipts.sum + incomeReceipts.sum);
  const vat = whole(sold.total - sold.beforeVat) - whole(equipment) - whole(other);
  return {
    sumMileage,
    countingLessons,
    sumLessons,
    countingTests,
    countingInternalTests,
    studentInvoices: listOf(all, ['student'], 'isInvoice', 'firstName', 'lastName'),
    studentReceipts,
    incomeInvoices: listOf(all, others, 'isInvoice', 'client', 'description'),
    incomeReceipts,
    expenseInvoices: listOf(all, ['expense'], 'isInvoice', 'supplier', 'expenseType'),
    expenseReceipts: listOf(all, ['expense'], 'isReceipt', 'supplier', 'expenseType'),
    sumIncomes,
    vat,
    gainAndLost: roundToCents(sumIncomes - vat),
  };
}
