import type { SelectOption } from '../../core/selectOptions';
import { OPEN_END } from '../../model/periods';
import { StudentFileAgreement } from '../../model/StudentFileAgreement';
import { addDays, fromSeconds, toSeconds } from '../../platform/DateUtils';
import { Button, type ComponentEvents, create, DateTimePickerField, FieldSet, SelectField } from '../../platform/ui';

/** An agreement of a study file, and the day until which it holds; the last one holds for good. */
export class AgreementLine extends FieldSet {
  static override readonly tag: string = 'agreement-line';
  declare readonly events: ComponentEvents & {
    edit: [agreementId: number];
    remove: [line: AgreementLine];
    move: [line: AgreementLine];
  };

  /** The stored link, or a new one. It stays as it is; see `read`. */
  link!: StudentFileAgreement;

  readonly #edit = create(Button, {
    icon: 'Pencil',
    look: 'plain',
    ariaLabel: 'ערוך הסכם',
    onTap: () => this.emit('edit', this.agreementId),
  });
  readonly #agreement = create(SelectField<number>, {
    label: 'הסכם',
    placeholder: 'בחר הסכם',
    onChange: () => this.#allowEditing(),
    children: [
      this.#edit,
      <Button icon="trash" look="plain" ariaLabel="הסר הסכם" onTap={() => this.emit('remove', this)} />,
    ],
  });
  readonly #until = create(DateTimePickerField, {
    label: 'עד תאריך',
    dateFormat: 'd/m/y',
    initialDisplayedValue: new Date(),
    onChange: (_, day) => {
      // The whole of the chosen day belongs to the next agreement: no hour is shown.
      if (day) this.end = toSeconds(addDays(day, 0));
      this.emit('move', this);
    },
  });

  /** 0 while none was chosen. */
  get agreementId(): number {
    return this.#agreement.value ?? 0;
  }

  /** The end in seconds. */
  get end(): number {
    const { value } = this.#until;
    return value ? toSeconds(value) : OPEN_END;
  }
  set end(seconds: number) {
    this.#until.setValue(seconds === OPEN_END ? null : fromSeconds(seconds), { silent: true });
    this.#until.hidden = seconds === OPEN_END;
  }

  set isCurrent(isCurrent: boolean) {
    this.#agreement.label = isCurrent ? 'הסכם נוכחי' : 'הסכם';
  }

  /** An agreement that is offered no longer stays chosen. */
  offer(options: readonly SelectOption[]): void {
    const { agreementId } = this;
    this.#agreement.setOptions(options, { silent: true });
    if (!agreementId || options.some(({ value }) => value === agreementId)) return;
    const name = this.link.agreement?.description ?? 'הסכם';
    this.#agreement.choose({ text: `${name} - לא פעיל`, value: agreementId });
  }

  /** The link as the line has it now; without a choice it takes the default agreement. */
  read(defaultAgreementId: number): StudentFileAgreement {
    return new StudentFileAgreement({
      ...this.link.getData(),
      agreementId: this.agreementId || defaultAgreementId,
      expirationDate: this.end,
    });
  }

  #allowEditing(): void {
    this.#edit.disabled = !this.agreementId;
  }

  protected override build(): void {
    super.build([this.#agreement, this.#until]);
    if (this.link.agreementId) this.#agreement.value = this.link.agreementId;
    this.end = this.link.expirationDate;
    this.#allowEditing();
  }
}
