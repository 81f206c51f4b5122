import { hasMany } from '../data/associations';
import { float, int, text } from '../data/fields';
import { record } from '../data/Model';
import type { RecordStore } from '../platform/RecordStore';
import { AgreementDateRange } from './AgreementDateRange';

export class Agreement extends record('Agreement', 'agreements', {
  description: text(),
  lessonDuration: int(),
  agreementPrice: float(),
  agreementType: int(),
  orderIndex: int(-1),
  isActive: int(1),
  isDefault: int(),
  isDeleted: int(),
}) {
  static readonly associations = {
    agreementDateRange: hasMany(() => AgreementDateRange, 'agreementId', { property: 'dateRanges' }),
  };
  declare dateRanges: RecordStore<AgreementDateRange>;
}
