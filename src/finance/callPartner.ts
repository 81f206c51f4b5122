import { askForNumber } from '../core/Message';
import type { Person } from '../model/Person';
import { dial } from '../platform/phone/handOff';

/** Calls a client or a supplier. Who has several numbers is called on the one that the user picks. */
export async function callPartner(person: Person | undefined, { asksAlways = false } = {}): Promise<void> {
  const numbers = person?.getPhoneNumbersAsArray() ?? [];
  const number = numbers.length > 1 || (asksAlways && numbers.length) ? await askForNumber(numbers) : numbers[0];
  if (number) dial(number);
}
