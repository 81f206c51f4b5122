import { Field } from './Field';

/** The base of all fields that are typed into. `change` comes with every key. */
export abstract class InputField<V> extends Field<V> {
  static override readonly tag: string = 'input-field';
  protected override readonly control: HTMLInputElement | HTMLTextAreaElement = (
    <input autocomplete="off" dir="auto" />
  ) as HTMLInputElement;

  get placeholder(): string {
    return this.control.placeholder;
  }
  set placeholder(text: string) {
    this.control.placeholder = text;
  }
  get readOnly(): boolean {
    return this.control.readOnly;
  }
  set readOnly(readOnly: boolean) {
    this.control.readOnly = readOnly;
  }
  set maxLength(length: number) {
    this.control.maxLength = length;
  }

  /** What the text in the input means. */
  protected abstract read(text: string): V;

  protected override build(children: Node[]): void {
    super.build(children);
    this.control.addEventListener('input', () => this.enter(this.read(this.control.value)));
  }
}
