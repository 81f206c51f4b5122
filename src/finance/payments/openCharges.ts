import { database } from '../../database/Database';
import { receiptsManager } from '../../managers/ReceiptsManager';
import { formatDate } from '../../platform/formatDate';
import { alert } from '../../platform/ui/messageBox';

/** "000" says that the payment was cleared. */
export const CLEARED = '000';

const KEY = 'openCharges';
const DAY = 24 * 60 * 60_000;

/** A card payment that has begun, and whose document isn't stored yet. */
interface Charge {
  guid: string;
  sum: number;
  begun: number;
}

const read = (): Charge[] => JSON.parse(localStorage.getItem(KEY) ?? '[]');
const write = (charges: readonly Charge[]) => localStorage.setItem(KEY, JSON.stringify(charges));

export const forgetCharge = (guid: string): void => write(read().filter((charge) => charge.guid !== guid));
export const rememberCharge = (guid: string, sum: number): void => write([...read(), { guid, sum, begun: Date.now() }]);

/** Phones end a page without asking: then a card may have paid for a document that was never stored. */
export async function tellOfLostCharges(): Promise<void> {
  for (const { guid, sum, begun } of read()) {
    const answer = await receiptsManager.getTransactionResponseByGuid(guid);
    // The next start asks again: the page may have ended while the card was paying.
    if (answer === 'unanswered' || (answer === 'unknown' && Date.now() - begun < DAY)) continue;
    const code = typeof answer === 'object' && answer.response === CLEARED && answer.transactionConfirmCode;
    if (code !== false && !(await database.isCardPaymentStored(code, sum))) {
      const details = `${sum}₪ ב-${formatDate(new Date(begun), 'd/m/y H:i')}, מספר אישור ${code}`;
      await alert('הכרטיס חויב', `התוכנה נסגרה לפני שנשמר מסמך על התשלום: ${details}. יש להפיק אותו.`);
    }
    forgetCharge(guid);
  }
}
