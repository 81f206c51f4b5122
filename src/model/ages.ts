import { addMonths, fromSeconds } from '../platform/DateUtils';
import type { License } from './License';

export interface Age {
  years: number;
  months: number;
}

export const learningAge = (license: License): Age => ({
  years: Math.trunc(license.minAgeLearning),
  months: license.getMinAgeLearningMonths(),
});

export const practicalTestAge = (license: License): Age => ({
  years: Math.trunc(license.minAgePracticalTest),
  months: license.getMinAgePracticalTestMonths(),
});

/** The moment from which somebody born at a time, in seconds, has an age. Leap days count as 1 March elsewhere. */
export function dateOfAge(birthDate: number, { years, months }: Age): Date {
  const date = fromSeconds(birthDate);
  date.setFullYear(date.getFullYear() + years);
  return addMonths(date, months);
}
