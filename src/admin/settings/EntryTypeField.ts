/*
 * A select field for entry types whose value differs from its stored form: the storedValue
 * accessors translate through writeEntryType and readEntryType, so SettingsPage can treat it like
 * its other fields.
 */
import { ENTRY_TYPES_OPTIONS, type NewEntryType, readEntryType, writeEntryType } from '../../calendar/newEntryTypes';
import { SelectField } from '../../platform/ui';

const order: readonly NewEntryType[] = [
  'lesson1',
  'lesson1.5',
  'lesson2',
  'internalTest',
  'testOtherStudents',
  'test1',
  'test2',
  'meeting',
  'lecture',
];
/**
 * Each type in order needs an entry in ENTRY_TYPES_OPTIONS; without one, reading name throws while
 * the field is built.
 */
const nameOf = (type: NewEntryType) => ENTRY_TYPES_OPTIONS.find(({ entryType }) => entryType === type)!.name;

/** What a tap on a free time creates. */
export class EntryTypeField extends SelectField<NewEntryType> {
  static override readonly tag: string = 'entry-type-field';

  override get storedValue(): string {
    return writeEntryType(this.value!);
  }
  override set storedValue(stored: unknown) {
    this.value = readEntryType(String(stored));
  }

  protected override build(children: Node[]): void {
    this.options = order.map((value) => ({ value, text: nameOf(value) }));
    super.build(children);
  }
}
