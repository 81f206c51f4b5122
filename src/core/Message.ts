import { openAddress, writeTextMessage } from '../platform/phone/handOff';
import { chooseAction } from '../platform/ui/ActionSheet';
import { alert } from '../platform/ui/messageBox';
import { CHAT_URL } from './Constants';

const COUNTRY_CODE = '972';

/** The mobile numbers among these, in their national form. */
export function getMobileNumbers(numbers: readonly string[]): string[] {
  return numbers
    .map((number) => number.trim().replace(/^\+?972[- ]?0?/, '0'))
    .filter((number) => number.startsWith('05'));
}

/** The address that opens a chat with this number, the text already written. */
export function getChatAddress(number: string, text: string): string {
  const digits = number.slice(1).replace(/\D/g, '');
  return `${CHAT_URL}${COUNTRY_CODE}${digits}?text=${encodeURIComponent(text)}`;
}

/** The one number, or the one that the user picks; undefined for none. */
export async function chooseNumber(numbers: readonly string[]): Promise<string | undefined> {
  return numbers.length < 2 ? numbers[0] : askForNumber(numbers);
}

/** The number that the user picks, though it may be the only one. */
export function askForNumber(numbers: readonly string[]): Promise<string | undefined> {
  const choices = numbers.map((number) => ({ text: number, value: number }));
  return chooseAction<string | undefined>([...choices, { text: 'חזור', icon: 'Return', value: undefined }]);
}

async function handOver(numbers: readonly string[], open: (number: string) => Promise<boolean>): Promise<void> {
  const number = await chooseNumber(getMobileNumbers(numbers));
  if (number && !(await open(number))) await alert('שגיאה', 'השליחה נכשלה');
}

/** A student's `messageType` that asks for chats in place of text messages. */
const BY_CHAT = 2;

/** Sends a text the way that a person prefers. */
export function sendMessage(numbers: readonly string[], text: string, messageType = 1): Promise<void> {
  return messageType === BY_CHAT ? sendWhatsApp(numbers, text) : sendSms(numbers, text);
}

/** Sends what the user has just asked to send; without a mobile number he is told that nothing goes out. */
export async function sendAsAsked(numbers: readonly string[], text: string, messageType?: number): Promise<void> {
  if (getMobileNumbers(numbers).length) await sendMessage(numbers, text, messageType);
  else await alert('שגיאה', 'אין מספר טלפון נייד, וההודעה לא נשלחה');
}

/** Opens the phone's text messages with the text for one of a person's numbers. */
function sendSms(numbers: readonly string[], text: string): Promise<void> {
  return handOver(numbers, (number) => writeTextMessage([number], text));
}

/** Opens a chat with the text for one of a person's numbers. */
export function sendWhatsApp(numbers: readonly string[], text: string): Promise<void> {
  return handOver(numbers, (number) => openAddress(getChatAddress(number, text)));
}
