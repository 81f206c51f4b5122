import { isNumber } from '../core/text';
import { validateIdNum } from '../core/Validation';
import { peopleManager } from '../managers/PeopleManager';
import type { PersonRole } from '../model/kinds/PersonRole';
import { Person } from '../model/Person';
import { getFieldValue, setFieldValue } from '../platform/ui/fields/Form';
import { EditorScreen } from './EditorScreen';
import type { Refusal } from './refuse';

type Words = string | { title: string };

const PHONES = ['cellPhone', 'homePhone', 'workPhone', 'faxPhone'];

/**
 * The editor of someone in one role: fields may be named as the role's or as the person's. It offers the checks that
 * these editors have in common; each editor's `validate` makes those it needs, in its own order and words:
 * `return this.lacks('firstName', 'יש להזין שם') ?? this.hasBadPhone('…') ?? (await this.isTaken('…'))`
 */
export abstract class PersonEditor<R extends PersonRole> extends EditorScreen<R> {
  static override readonly tag: string = 'person-editor';

  protected override shown(record: R) {
    record.person ??= new Person();
    return [record.person, record];
  }

  /** Numbers that are 0 where nobody has given any; their fields are empty then. */
  protected readonly optionalNumbers: readonly string[] = ['idNum', 'zipCode'];

  protected override async fill(record: R): Promise<void> {
    if (!record.phantom) await record.fetch('person');
    await super.fill(record);
    for (const name of this.optionalNumbers) if (!Number(getFieldValue(this, name))) setFieldValue(this, name, null);
  }

  protected text(name: string): string {
    return String(getFieldValue(this, name) ?? '').trim();
  }

  /** Not a number where there is none, or more than a number. Who was stored without one, as older schools did, has 0. */
  protected get idNum(): number {
    const stored = this.record?.phantom ? undefined : this.record?.person?.idNum;
    return Number(this.text('idNum') || (stored === 0 ? 0 : Number.NaN));
  }

  /** Phone numbers hold digits alone. */
  protected hasBadPhone(words: Words): Refusal | undefined {
    const bad = PHONES.find((name) => !isNumber(this.text(name)));
    return bad && this.about(bad, words);
  }

  protected hasBadIdNum(words: Words): Refusal | undefined {
    return validateIdNum(this.idNum) ? undefined : this.about('idNum', words);
  }

  /** Whether the identity number is someone else's. Who was stored with it keeps it, though others may have it too. */
  protected async isIdNumTaken(): Promise<boolean> {
    const person = this.record?.person;
    if (person && !person.phantom && person.idNum === this.idNum) return false;
    return (await peopleManager.doesPersonExist(this.idNum)) > 0;
  }

  protected async isTaken(words: Words): Promise<Refusal | undefined> {
    return (await this.isIdNumTaken()) ? this.about('idNum', words) : undefined;
  }
}
