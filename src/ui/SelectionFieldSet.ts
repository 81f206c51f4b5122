import { settingsManager } from '../managers/SettingsManager';
import { SelectFieldSet } from '../platform/ui/fields/SelectFieldSet';
import type { Records } from '../platform/ui/lists/RecordList';
import type { Refusal } from './refuse';
import { idsOfAll, restoreIds, type Selection, type TextSetting } from './selections';

/** Records to tick in a form. Where there is but one, there is nothing to choose and nothing to see. */
export class SelectionFieldSet<R extends { id: number } = { id: number }> extends SelectFieldSet<R> {
  static override readonly tag: string = 'selection-field-set';

  /** Shows a single record too. */
  showsSingle = false;
  /** The user's setting that holds what was ticked the last time. */
  setting: TextSetting | undefined;
  /** Nothing ticked the last time stays so; else it means all. */
  keepsNone = false;
  /** What the user reads who has ticked nothing, where that is no choice. */
  refusal: string | undefined;
  #selection: Selection<R> | undefined;

  set selection(selection: Selection<R>) {
    this.#selection = selection;
    const { title, labelFn, labelClsFn, labelForAll } = selection;
    Object.assign(this, { title, labelFn, labelClsFn, labelForAll });
  }

  override get store(): Records<R> {
    return super.store;
  }
  override set store(records: Records<R>) {
    super.store = records;
    this.#showOrHide();
  }

  /** Offers all records there are, ticked as the last time. */
  async load(): Promise<void> {
    const { records = [] } = (await this.#selection?.load()) ?? {};
    if (this.setting) {
      const stored = settingsManager.getUserSetting(this.setting);
      this.selectedIndices = this.keepsNone && stored === '[]' ? [] : restoreIds(stored, records);
    }
    this.store = records;
  }

  /** What is ticked, with 0 first where that is all. */
  get ids(): number[] {
    return this.hidden ? idsOfAll(this.offered) : this.getSelected().map(Number);
  }

  /** What is wrong with the choice, if anything. */
  check(): Refusal | undefined {
    return this.ids.length ? undefined : this.refusal;
  }

  #showOrHide(): void {
    this.hidden = this.offered.length < (this.showsSingle ? 1 : 2);
  }

  protected override build(children: Node[]): void {
    super.build(children);
    this.#showOrHide();
  }
}
