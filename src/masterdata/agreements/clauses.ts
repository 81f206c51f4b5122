import { Agreement } from '../../model/Agreement';
import { AgreementDateRange } from '../../model/AgreementDateRange';

const { TYPE_LESSON, TYPE_TEST, TYPE_INTERNAL_TEST, TYPE_THEORY, TYPE_ADDITIVES } = AgreementDateRange;

/** One of the numbers that a price range is made of. */
export interface Term {
  name: 'amount' | 'price' | 'priceAfter' | 'afterTest' | 'afterTestLessonPrice' | 'freeLessonsAfter';
  label: string;
  /** What a new range begins with. */
  value: number;
  /** Stored without decimals. */
  whole?: true;
  /** Changed in steps. */
  least?: number;
  /** Says nothing while it is 0. */
  counts?: true;
}

const price: Term = { name: 'price', label: 'מחיר', value: 0 };
const packageTerms: readonly Term[] = [
  { name: 'amount', label: 'כמות', value: 1, whole: true, counts: true },
  price,
  { name: 'priceAfter', label: 'מחיר אחרי', value: 0 },
];
const additives: readonly Term[] = [
  { name: 'afterTest', label: 'החל מטסט מספר', value: 0, whole: true, least: 0, counts: true },
  { name: 'afterTestLessonPrice', label: 'מחיר כל שיעור יהיה', value: 0, whole: true },
  { name: 'freeLessonsAfter', label: 'כל שיעור___ ללא תשלום', value: 1, whole: true, least: 1 },
];

export interface Clause {
  type: number;
  name: string;
  /** The title of the screen where its prices are set. */
  title: string;
}

const clauses: readonly Clause[] = [
  { type: TYPE_LESSON, name: 'שיעורים', title: 'עדכון פרטי שיעור ' },
  { type: TYPE_TEST, name: 'טסטים', title: 'עדכון פרטי טסט ' },
  { type: TYPE_INTERNAL_TEST, name: 'מבחן פנימי', title: 'עדכון פרטי מבחן פנימי ' },
  { type: TYPE_THEORY, name: 'תאוריה', title: 'עדכון פרטי תאוריה ' },
  { type: TYPE_ADDITIVES, name: 'תוספות', title: 'עדכון תוספות ' },
];

export const clauseOf = (clauseType: number): Clause | undefined => clauses.find(({ type }) => type === clauseType);

/** What an agreement of that type has to say. */
export const clausesOf = (agreementType: number): readonly Clause[] =>
  agreementType === Agreement.AGREEMENT_TYPE_COMPLEX_PLUS
    ? clauses
    : clauses.filter(({ type }) => type !== TYPE_ADDITIVES);

export function termsOf(agreementType: number, clauseType: number): readonly Term[] {
  if (clauseType === TYPE_ADDITIVES) return additives;
  return agreementType === Agreement.AGREEMENT_TYPE_SIMPLE ? [price] : packageTerms;
}

export const agreementTypes = [
  { text: 'רגיל', value: Agreement.AGREEMENT_TYPE_SIMPLE },
  { text: 'מורכב', value: Agreement.AGREEMENT_TYPE_COMPLEX },
  { text: 'מורכב +', value: Agreement.AGREEMENT_TYPE_COMPLEX_PLUS },
];
