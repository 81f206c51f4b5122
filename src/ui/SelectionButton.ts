/*
 * A button whose caption names the chosen records and whose tap opens a picker for them. Building
 * restores the stored choice, or takes all records where no setting is given; a tap replaces it
 * with what the picker returns. Both ways go through `#take`, which keeps the ids, the caption and
 * the setting in step, but only the picker's way emits `select`. `selection`, `records` and
 * `setting` have to be assigned before the button is built, since building reads them.
 */
import { settingsManager } from '../managers/SettingsManager';
import { userInterfaceManager } from '../managers/UserInterfaceManager';
import { Button } from '../platform/ui/Button';
import type { ComponentEvents } from '../platform/ui/Component';
import { run } from './run';
import { idsOfAll, isAll, restoreIds, type Selection, type TextSetting } from './selections';
import './SelectionButton.css';

/**
 * Says which records a screen shows, and lets the user tick others. The ids begin with 0 where that is all; there may
 * be none.
 */
export class SelectionButton<R extends { id: number } = { id: number }> extends Button {
  static override readonly tag: string = 'selection-button';
  declare readonly events: ComponentEvents & {
    tap: [button: Button];
    hold: [button: Button];
    /** Comes for the user's choices alone. */
    select: [ids: readonly number[]];
  };

  selection!: Selection<R>;
  records: readonly R[] = [];
  /** The user's setting that keeps the choice for the next time. */
  setting: TextSetting | undefined;
  #ids: readonly number[] = [];

  get ids(): readonly number[] {
    return this.#ids;
  }

  #take(ids: readonly number[]): void {
    const { selection, records, setting } = this;
    this.#ids = ids;
    const names = records.filter(({ id }) => ids.includes(id)).map(selection.labelFn);
    // The names follow the order of `records`, not that of the ids. Where no record matches, the
    // joined text is empty and the prompt shows.
    this.text = isAll(ids) ? selection.labelForAll : names.join(', ') || selection.prompt;
    const value = JSON.stringify(ids);
    // Spares a write where the setting holds this very text already, as after restoring an
    // unchanged choice.
    if (!setting || settingsManager.getUserSetting(setting) === value) return;
    void run(() => settingsManager.setUserSetting(setting, value), { mask: false });
  }

  async #choose(): Promise<void> {
    const { prompt: title, labelFn, labelClsFn, labelForAll } = this.selection;
    const labels = { title, labelFn, labelClsFn, labelForAll };
    const ids = await userInterfaceManager.promptUserToSelect(this.records, { ...labels, selectedIndices: this.#ids });
    // An empty array is truthy, so ticking nothing counts as a choice; an answer without ids
    // leaves the old one.
    if (!ids || this.isDestroyed) return;
    this.#take(ids);
    this.emit('select', ids);
  }

  protected override build(children: Node[]): void {
    const { records, setting } = this;
    this.icon ||= 'down';
    super.build(children);
    this.#take(setting ? restoreIds(settingsManager.getUserSetting(setting), records) : idsOfAll(records));
    this.on('tap', () => void run(() => this.#choose(), { mask: false }));
  }
}
