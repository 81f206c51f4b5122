/*
 * Holds a person's name, address and phone numbers, and turns them into text for display. The list
 * of callable numbers is the common source for the test whether there is a number at all and for
 * the choice of the one to use.
 */
import { getFormattedPhoneNumber } from '../core/text';
import { int, text } from '../data/fields';
import { record } from '../data/Model';
import { presence } from '../data/validation';

export class Person extends record('Person', 'people', {
  firstName: text(),
  lastName: text(),
  idNum: int(),
  gender: int(),
  nickName: text(),
  address: text(),
  city: text(),
  zipCode: int(),
  cellPhone: text(),
  homePhone: text(),
  workPhone: text(),
  faxPhone: text(),
  comments: text(),
  email: text(),
  profession: text(),
}) {
  static readonly validations = [presence('firstName', 'יש להכניס שם')];

  getFormattedName(): string {
    const nickName = this.nickName && `(${this.nickName}) `;
    // The nickname brings its own trailing space, so A, B and C give "A (B) C", and an empty
    // nickname leaves one space between the names.
    return `${this.firstName} ${nickName}${this.lastName}`;
  }

  getFormattedPhone(number: string | undefined): string | undefined {
    return number ? getFormattedPhoneNumber(number) : undefined;
  }

  getFormattedCellPhone(): string | undefined {
    return this.getFormattedPhone(this.cellPhone);
  }

  getFormattedHomePhone(): string | undefined {
    return this.getFormattedPhone(this.homePhone);
  }

  getFormattedWorkPhone(): string | undefined {
    return this.getFormattedPhone(this.workPhone);
  }

  getFormattedFaxPhone(): string | undefined {
    return this.getFormattedPhone(this.faxPhone);
  }

  /** Where to call or to send a message; a fax takes neither. */
  getPhoneNumbersAsArray(): string[] {
    // The order sets the preference, cell before home before work, as `getFormattedActualPhone`
    // takes the first one left. `map` also hands over the index, so a second parameter on the
    // formatter would receive it.
    return [this.cellPhone, this.homePhone, this.workPhone].filter(Boolean).map(getFormattedPhoneNumber);
  }

  doesHavePhoneNumbers(): boolean {
    return this.getPhoneNumbersAsArray().length > 0;
  }

  getFormattedActualPhone(): string | undefined {
    return this.getPhoneNumbersAsArray()[0];
  }

  getFormattedAddress(): string | undefined {
    return [this.address, this.city].filter(Boolean).join(', ') || undefined;
  }
}
