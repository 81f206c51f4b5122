import { toPercent } from '../../core/money';
import { vatManager } from '../../managers/VatManager';

/** The VAT that a document of a date includes, in percent; none where the business is exempt from it. */
export async function loadVatPercent(date: Date, isZeroVat: boolean): Promise<number> {
  return isZeroVat ? 0 : toPercent(await vatManager.getVatForDate(date));
}
