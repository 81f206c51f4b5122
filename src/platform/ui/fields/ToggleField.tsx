import { Field } from './Field';

/** A switch, 1 when it is on and 0 when it is off. */
export class ToggleField extends Field<number> {
  static override readonly tag: string = 'toggle-field';
  protected override readonly empty: number = 0;
  // biome-ignore lint/a11y/useAriaPropsForRole: a native checkbox has it
  protected override readonly control = (<input type="checkbox" role="switch" />) as HTMLInputElement;
  readOnly = false;

  protected override accept(value: number | boolean): number {
    return Number(value) ? 1 : 0;
  }
  protected override display(value: number): void {
    this.control.checked = value === 1;
  }
  protected override reach(): void {
    this.control.click();
  }

  protected override build(children: Node[]): void {
    super.build(children);
    this.control.addEventListener('click', (event) => {
      if (this.readOnly) event.preventDefault();
    });
    this.control.addEventListener('change', () => this.enter(this.control.checked ? 1 : 0));
  }
}
