import { askForNumber } from '../../core/Message';
import { instantTextsManager } from '../../managers/InstantTextsManager';
import type { Person } from '../../model/Person';
import { writeTextMessage } from '../../platform/phone/handOff';
import { alert, chooseFromSheet } from '../../platform/ui';

/** Lets the user pick one of his texts, and one of the person's numbers, for the phone's own messages. */
export async function sendQuickText(person: Person | undefined): Promise<void> {
  const numbers = person?.getPhoneNumbersAsArray() ?? [];
  if (!numbers.length) return;
  const texts = await instantTextsManager.loadInstantTextsForPicker({
    fields: { conditions: { isActive: { equals: 1 } }, order: { text: 'asc' } },
  });
  if (!texts.length) return alert('לא נמצאו מסרונים');
  const chosen = await chooseFromSheet(texts);
  const number = chosen && (await askForNumber(numbers));
  if (number && !(await writeTextMessage([number], chosen.text))) await alert('שגיאה', 'השליחה נכשלה');
}
