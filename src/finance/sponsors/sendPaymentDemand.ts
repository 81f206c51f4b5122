import { reportsManager } from '../../managers/ReportsManager';
import { canMail, tellWhetherSent } from '../../ui/printOrMail';
import { run } from '../../ui/run';

/** Mails the teacher a demand for the payment of a sponsor's invoice. */
export async function sendPaymentDemand(sponsorInvoiceId: number): Promise<void> {
  if (!(await canMail())) return;
  let isSent = false;
  await run(async () => {
    isSent = (await reportsManager.sendInvoiceToSponsor(sponsorInvoiceId)).success;
  });
  await tellWhetherSent(isSent);
}
