import { TickField } from './TickField';
import './CheckboxField.css';

/** A box that is ticked or not; records hold it as 1 or 0. */
export class CheckboxField extends TickField<boolean> {
  static override readonly tag: string = 'checkbox-field';
  protected override readonly empty = false;
  protected override readonly control = (<input type="checkbox" />) as HTMLInputElement;
  /** What the box stands for, such as a record's id. */
  option: unknown;

  get checked(): boolean {
    return this.value;
  }
  set checked(checked: boolean) {
    this.value = checked;
  }

  override get storedValue(): unknown {
    return Number(this.value);
  }
  override set storedValue(value: unknown) {
    this.value = Number(value) === 1;
  }

  protected override accept(value: boolean): boolean {
    return Boolean(value);
  }
  protected override read(isOn: boolean): boolean {
    return isOn;
  }
  protected override display(value: boolean): void {
    this.control.checked = value;
  }
}

/** One of several boxes of the same name, of which one at most is ticked within their field set or form. */
export class RadioField extends CheckboxField {
  static override readonly tag: string = 'radio-field';
  protected override readonly control = (<input type="radio" />) as HTMLInputElement;

  protected override build(children: Node[]): void {
    super.build(children);
    this.on('change', () => {
      if (!this.checked) return;
      const others = this.closest('.field-set, .form, .view, .overlay') ?? this.parentElement;
      for (const other of others?.querySelectorAll('.radio-field') ?? []) {
        if (other !== this && other instanceof RadioField && other.name === this.name) other.checked = false;
      }
    });
  }
}
