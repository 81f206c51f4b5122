import { hasMany } from '../data/associations';
import { float, int, text } from '../data/fields';
import { record } from '../data/Model';
import type { RecordStore } from '../platform/RecordStore';
import { Vehicle } from './Vehicle';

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
  declare vehicle: RecordStore<Vehicle>;
}
