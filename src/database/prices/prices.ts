import type { Database } from '../Database';
import { loadFileAgreements, loadFileTerms } from './fileTerms';
import { agreementAt, type PricedType, priceEntries } from './priceRules';

const seconds = (time: Date | number) => (typeof time === 'number' ? time : time.getTime() / 1000);

export const prices = {
  /** The price of a lesson under the file's agreement: null where it sets none, 0 for a free one. */
  async getNextPriceForLesson(
    this: Database,
    studentFileId: number,
    time: Date | number,
    minutes: number,
  ): Promise<number | null> {
    const { terms } = await loadFileTerms(this, studentFileId);
    return priceEntries(terms, [{ type: 1, start: seconds(time), minutes }])[0]!;
  },

  /** The price of a test, an internal test or a theory lesson, likewise. */
  async getNextPriceForEntry(
    this: Database,
    type: Exclude<PricedType, 1>,
    studentFileId: number,
    time: Date | number,
  ): Promise<number | null> {
    const { terms } = await loadFileTerms(this, studentFileId);
    return priceEntries(terms, [{ type, start: seconds(time) }])[0]!;
  },

  /** The minutes of a lesson under the agreement that applies to the file at a time; 0 where none does. */
  async getNextLessonLengthForLesson(this: Database, time: Date | number, studentFileId: number): Promise<number> {
    const agreements = await loadFileAgreements(this, studentFileId);
    return agreementAt(agreements, seconds(time))?.lessonDuration ?? 0;
  },
};
