/*
 * Defines a driving licence with its age limits and the vehicles that belong to it, and reads the
 * months out of ages written as years.months.
 */
import { hasMany } from '../data/associations';
import { float, int, text } from '../data/fields';
import { record } from '../data/Model';
import type { RecordStore } from '../platform/RecordStore';
import { Vehicle } from './Vehicle';

/** Ages are years.months, the months read as digits: 16.11 is 16 years and 11 months, 16.1 is 16 and one. */
function readMonths(age: number): number {
  // Works on the decimal text: 16.11 yields "11" and so 11, while 17 has no point, so the match is
  // null and the result is 0.
  return Number(/\.([1-9]+)/.exec(String(age))?.[1] ?? 0);
}

export class License extends record('License', 'licenses', {
  name: text(),
  description: text(),
  minAgePracticalTest: float(),
  minAgeTheoreticalTest: float(),
  minAgeLearning: float(),
  minAgeForLicense: float(),
  minAmountLessons: int(),
  specificMinAmountLessons: int(),
  waitingDaysBetweenTests: int(),
  remarks: text(),
  warningOverlap: int(1),
  doesNeedInternalTest: int(),
  licenseCategory: int(),
  doesNeedMoreDatesForTest: int(),
}) {
  static readonly associations = {
    vehicle: hasMany(() => Vehicle, 'licenseId'),
  };
  /**
   * Holds a store of vehicles, in spite of the singular name.
   */
  declare vehicle: RecordStore<Vehicle>;

  getMinAgeLearningMonths(): number {
    return readMonths(this.minAgeLearning);
  }

  getMinAgePracticalTestMonths(): number {
    return readMonths(this.minAgePracticalTest);
  }
}
