import type { Progress, ReportResult } from '../managers/reports/send';
import { mask } from '../platform/ui/Mask';
import { alert } from '../platform/ui/messageBox';
import { texts } from '../platform/ui/texts';
import { run } from './run';

const showProgress: Progress = (part) => mask(`${texts.wait} ${Math.floor(part * 100)}%`);

/**
 * Sends a report under the mask, which shows how far the work is where the operation tells. Answers whether it went
 * out; the user has been told why when it didn't.
 */
export async function deliver(send: (onProgress: Progress) => Promise<ReportResult>): Promise<boolean> {
  let result: ReportResult | undefined;
  const isAnswered = await run(async () => {
    result = await send(showProgress);
  });
  if (isAnswered && typeof result === 'object') await alert(result.title, result.message);
  return result === true;
}
