import { SelectFieldSet } from '../platform/ui/fields/SelectFieldSet';
import type { Records } from '../platform/ui/lists/RecordList';
import { idsOfAll, type Selection } from './selections';

/** Records to tick in a form. Where there is but one, there is nothing to choose and nothing to see. */
export class SelectionFieldSet<R extends { id: number } = { id: number }> extends SelectFieldSet<R> {
  static override readonly tag: string = 'selection-field-set';

  /** Shows a single record too. */
  showsSingle = false;

  set selection({ title, labelFn, labelClsFn, labelForAll }: Selection<R>) {
    Object.assign(this, { title, labelFn, labelClsFn, labelForAll });
  }

  override get store(): Records<R> {
    return super.store;
  }
  override set store(records: Records<R>) {
    super.store = records;
    this.#showOrHide();
  }

  /** What is ticked, with 0 first where that is all. */
  get ids(): number[] {
    return this.hidden ? idsOfAll(this.offered) : this.getSelected().map(Number);
  }

  #showOrHide(): void {
    this.hidden = this.offered.length < (this.showsSingle ? 1 : 2);
  }

  protected override build(children: Node[]): void {
    super.build(children);
    this.#showOrHide();
  }
}
