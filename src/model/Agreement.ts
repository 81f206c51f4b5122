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
  /** A price for each entry. */
  static readonly AGREEMENT_TYPE_SIMPLE = 1;
  /** A package: an amount at one price, what follows at another. */
  static readonly AGREEMENT_TYPE_COMPLEX = 2;
  /** A package with free lessons or a price of its own after a test. */
  static readonly AGREEMENT_TYPE_COMPLEX_PLUS = 3;

  static readonly associations = {
    agreementDateRange: hasMany(() => AgreementDateRange, 'agreementId', { property: 'dateRanges' }),
  };
  declare dateRanges: RecordStore<AgreementDateRange>;
}
