/*
 * Edits a three-level sort order as three pairs of a select and a checkbox. The fields themselves
 * hold the state: reading and assigning levels both match the select and the checkbox of the same
 * position, so the two kinds must stay equal in number and order.
 */
import type { SelectOption } from '../../core/selectOptions';
import { CheckboxField, FieldSet, SelectField } from '../../platform/ui';

export interface SortLevel {
  /** The number of a sort key. */
  value: number;
  descOrder: 0 | 1;
}

/** What a list is sorted by: first, then among equals, and then again. */
export class SortLevels extends FieldSet {
  static override readonly tag: string = 'sort-levels';

  keys: readonly SelectOption[] = [];

  get levels(): SortLevel[] {
    const descending = this.all(CheckboxField);
    return this.all(SelectField<number>).map(({ value }, level) => ({
      value: value!,
      descOrder: descending[level]!.checked ? 1 : 0,
    }));
  }
  set levels(levels: readonly SortLevel[]) {
    const descending = this.all(CheckboxField);
    for (const [level, field] of this.all(SelectField<number>).entries()) {
      // With fewer than three levels the remaining selects are emptied and their boxes unticked;
      // levels beyond the third are ignored.
      field.value = levels[level]?.value ?? null;
      descending[level]!.checked = Boolean(levels[level]?.descOrder);
    }
  }

  protected override build(): void {
    super.build(
      ['מיין לפי', 'ואז מיין לפי', 'ואז מיין לפי'].flatMap((label) => [
        <SelectField label={label} labelWidth="32%" options={this.keys} />,
        <CheckboxField label="מיין בסדר יורד" />,
      ]),
    );
  }
}
