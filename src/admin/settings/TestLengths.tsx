/*
 * Edits a list of numbers, one spinner for each, with buttons that add a 30 or take the last one
 * away. The spinners hold the state, so duplicates and disorder may stand on the screen and go
 * when the list is read.
 */
import { alert, Button, FieldSet, SpinnerField } from '../../platform/ui';

/** How long a test may be, in minutes. */
export class TestLengths extends FieldSet {
  static override readonly tag: string = 'test-lengths';

  readonly #buttons = (
    <div class="field-set-buttons">
      <Button text="הוסף" icon="add" onTap={() => this.#add(30)} />
      <Button text="הסר" icon="trash" onTap={() => void this.#removeLast()} />
    </div>
  ) as HTMLElement;

  /** Each once, the shortest first. */
  get lengths(): readonly number[] {
    const lengths = this.all(SpinnerField).map(({ value }) => value);
    // Fields of 45, 30 and 45 give 30, 45. The comparison is numeric because the default sort
    // compares as text and would put 100 before 45.
    return [...new Set(lengths)].sort((a, b) => a - b);
  }
  set lengths(lengths: readonly number[]) {
    for (const field of this.all(SpinnerField)) field.destroy();
    for (const length of lengths) this.#add(length);
  }

  #add(length: number): void {
    this.add(<SpinnerField ariaLabel="משך בדקות" minValue={0} stepValue={5} value={length} />, this.#buttons);
  }

  async #removeLast(): Promise<void> {
    const fields = this.all(SpinnerField);
    if (fields.length < 2) return alert('שגיאה', 'אי אפשר למחוק את הערך היחיד');
    fields.at(-1)!.destroy();
  }

  protected override build(): void {
    super.build([this.#buttons]);
  }
}
