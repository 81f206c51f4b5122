import { askForNumber } from '../core/Message';
import type { Person } from '../model/Person';
import { dial } from '../platform/phone/handOff';

/** Lets the user call a client; nothing is dialled before he has seen the number. */
export async function callPartner(person: Person | undefined): Promise<void> {
  const numbers = person?.getPhoneNumbersAsArray() ?? [];
  const number = numbers.length ? await askForNumber(numbers) : undefined;
  if (number) dial(number);
}
