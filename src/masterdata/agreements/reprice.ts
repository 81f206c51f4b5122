import { agreementsManager } from '../../managers/AgreementsManager';
import { mask } from '../../platform/ui/Mask';
import { run } from '../../ui/run';

/** Prices the entries of an agreement's students by its new terms, and shows how far that is. */
export function reprice(agreementId: number): Promise<boolean> {
  const text = 'מתבצע חישוב רטרואקטיבי, אנא המתן';
  const progress = (percent: number) => mask(text, { progress: percent });
  return run(() => agreementsManager.retroactiveCalculatureForAgreementId(agreementId, { progress }), { mask: text });
}
