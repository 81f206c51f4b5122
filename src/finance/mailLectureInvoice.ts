import { incomesManager } from '../managers/IncomesManager';
import { reportsManager } from '../managers/ReportsManager';
import { confirm } from '../platform/ui';
import { canMail, tellWhetherSent } from '../ui/printOrMail';
import { run } from '../ui/run';

/** Offers to mail a client's invoice for lectures. The first time it goes out as the original, and is marked. */
export async function mailLectureInvoice(incomeId: number, isPrinted: boolean, asOriginal = false): Promise<void> {
  if (!(await confirm('הדפסה', 'האם לשלוח למייל את החשבונית?')) || !(await canMail())) return;
  let isSent = false;
  await run(async () => {
    const { success, record } = await reportsManager.sendInvoiceToClient(incomeId, {
      asOriginal: asOriginal || !isPrinted,
    });
    isSent = success;
    if (!success || !record || record.isPrinted()) return;
    record.setPrinted();
    await incomesManager.save(record);
  });
  await tellWhetherSent(isSent);
}
