import type { AgreementDateRange } from '../../model/AgreementDateRange';
import { fromSeconds, today } from '../../platform/DateUtils';
import { create, DateTimePickerField, type Field, FieldSet, NumberField, SpinnerField } from '../../platform/ui';
import type { Term } from './clauses';

function fieldOf({ name, label, value, whole, least }: Term, range: AgreementDateRange): NumberField {
  const stored = range[name];
  const settings = { name, label, value: range.phantom ? value : stored < 0 ? null : stored, minValue: least ?? 0 };
  if (least !== undefined) return create(SpinnerField, { ...settings, value: settings.value ?? value });
  const field = create(NumberField, settings);
  if (whole) {
    field.on('change', (_, typed) => {
      if (typed !== null) field.value = Math.trunc(typed);
    });
  }
  return field;
}

/** What a clause says from a day on, until the next of its ranges begins. */
export class PriceRangeFields extends FieldSet {
  static override readonly tag: string = 'price-range-fields';

  terms: readonly Term[] = [];
  /** The stored range, or a new one. */
  range!: AgreementDateRange;
  isFirst = false;

  readonly #numbers = new Map<Term, NumberField>();
  readonly from = create(DateTimePickerField, {
    label: 'מתאריך',
    dateFormat: 'j/n/y',
    initialDisplayedValue: today(),
  });
  /** The day on which the next range begins; the last one has none. */
  readonly until = create(DateTimePickerField, { label: 'עד תאריך', dateFormat: 'j/n/y', disabled: true });

  /** The first field that still needs a value. */
  get lacking(): Field | undefined {
    const empty = [...this.#numbers].find(([{ counts }, { value }]) => value === null || (counts && value === 0));
    return empty?.[1] ?? (this.isFirst || this.from.value ? undefined : this.from);
  }

  /** Whether it was added here and left as it came. */
  get isUntouched(): boolean {
    const isAsMade = [...this.#numbers].every(([term, { value }]) => value === term.value);
    return this.range.phantom && isAsMade && !this.from.value;
  }

  /** What is entered, by the names of the record's fields. */
  get values(): Partial<Record<Term['name'], number>> {
    return Object.fromEntries([...this.#numbers].map(([{ name }, { value }]) => [name, value ?? 0]));
  }

  protected override build(): void {
    for (const term of this.terms) this.#numbers.set(term, fieldOf(term, this.range));
    if (this.range.start) this.from.value = fromSeconds(this.range.start);
    super.build([...this.#numbers.values(), this.from, this.until]);
  }
}
