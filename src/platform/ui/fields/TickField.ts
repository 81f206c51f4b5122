import { Field } from './Field';

/** The base of fields that are on or off; a tap anywhere on them turns them. */
export abstract class TickField<V> extends Field<V> {
  static override readonly tag: string = 'tick-field';
  protected abstract override readonly control: HTMLInputElement;
  readOnly = false;

  protected abstract read(isOn: boolean): V;

  protected override reach(): void {
    this.control.click();
  }

  protected override build(children: Node[]): void {
    super.build(children);
    this.control.addEventListener('click', (event) => {
      if (this.readOnly) event.preventDefault();
    });
    this.control.addEventListener('change', () => this.enter(this.read(this.control.checked)));
  }
}
