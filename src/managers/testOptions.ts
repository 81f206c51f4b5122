import type { SelectOption } from '../core/selectOptions';
import { Test } from '../model/Test';

const numbered = (first: number, texts: readonly string[]): SelectOption[] =>
  texts.map((text, i) => ({ text, value: first + i }));

/** An option's position is its value. */
export const failureReasonSeverities = numbered(0, ['תקין', 'תקין חלקית', 'לא תקין', 'הפקעת שליטה']);

export const testResults: SelectOption[] = [
  { text: 'עבר', value: Test.PASSED },
  { text: 'נכשל', value: Test.FAILED },
  { text: 'לא ידוע', value: Test.UNKNOWN },
];

/** What the list of test candidates can be sorted by. */
export const candidateSortKeys = numbered(1, [
  'מספר טסטים',
  'תאריך טסט אחרון',
  'מספר שיעורים',
  'תאריך שיעור אחרון',
  'מספר מ.פ.',
  'תאריך מ.פ. אחרון',
  'יתרה',
  'רכב',
  'תאריך מבחן תאוריה',
  'תאריך תחילת לימוד',
]);

/** What the licensing office's list of students can be sorted by. */
export const licensingOfficeSortKeys = numbered(1, [
  'שם מורה',
  'רכב',
  'רגיל/שליטה/המרה',
  'שם פרטי',
  'שם משפחה',
  'תאריך אירוע אחרון',
  'מספר טסטים',
]);
