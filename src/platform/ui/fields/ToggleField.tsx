import { TickField } from './TickField';

/** A switch, 1 when it is on and 0 when it is off. */
export class ToggleField extends TickField<number> {
  static override readonly tag: string = 'toggle-field';
  protected override readonly empty: number = 0;
  // biome-ignore lint/a11y/useAriaPropsForRole: a native checkbox has it
  protected override readonly control = (<input type="checkbox" role="switch" />) as HTMLInputElement;

  protected override accept(value: number | boolean): number {
    return Number(value) ? 1 : 0;
  }
  protected override read(isOn: boolean): number {
    return Number(isOn);
  }
  protected override display(value: number): void {
    this.control.checked = value === 1;
  }
}
