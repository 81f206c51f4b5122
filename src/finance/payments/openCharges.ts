import { logger } from '../../core/Log';
import { database } from '../../database/Database';
import { receiptsManager } from '../../managers/ReceiptsManager';
import { settingsManager } from '../../managers/SettingsManager';
import { formatDate } from '../../platform/formatDate';
import { ask } from '../../platform/ui/messageBox';

/** "000" says that the payment was cleared. */
export const CLEARED = '000';

const DAY = 24 * 60 * 60_000;

/** A payment that a card has begun: until its document is stored, or the card is known to have paid nothing. */
interface Charge {
  sum: number;
  /** Empty where nobody's name is known. */
  payer: string;
  begun: number;
}

const read = (): Record<string, Charge> => JSON.parse(settingsManager.getUserSetting('openCharges'));
const write = (charges: Record<string, Charge>) =>
  settingsManager.setUserSetting('openCharges', JSON.stringify(charges));

/** Where this can't be stored, neither could the document: no card is to be charged then. */
export const rememberCharge = (guid: string, sum: number, payer: string): Promise<void> =>
  write({ ...read(), [guid]: { sum, payer, begun: Date.now() } });

/** What is remembered for too long is found out at the next start. */
export async function forgetCharge(guid: string): Promise<void> {
  const { [guid]: forgotten, ...others } = read();
  if (forgotten) await write(others).catch((error) => logger.error('A card payment was not forgotten', error));
}

/** Phones end a page without asking, and cards pay late: then money came in for which there is no document. */
export async function tellOfLostCharges(): Promise<void> {
  for (const [guid, { sum, payer, begun }] of Object.entries(read())) {
    const answer = await receiptsManager.getTransactionResponseByGuid(guid);
    const code = typeof answer === 'object' && answer.response === CLEARED && answer.transactionConfirmCode;
    // The next start asks again: the page may have ended while the card was paying.
    if (answer === 'unanswered' || (code === false && Date.now() - begun < DAY)) continue;
    if (code !== false && !(await database.isCardPaymentStored(code, sum))) {
      const details = [payer, `${sum}₪ ב-${formatDate(new Date(begun), 'd/m/y H:i')}`, `מספר אישור ${code}`];
      const message = `לא נשמר מסמך על התשלום: ${details.filter(Boolean).join(', ')}. יש להפיק אותו.`;
      // No alert: another one would take its place, and nobody would ever hear of the money.
      await ask({ title: 'הכרטיס חויב', message, choices: [{ text: 'אישור', value: true, look: 'strong' }] });
    }
    await forgetCharge(guid);
  }
}
