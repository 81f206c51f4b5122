/*
 * Turns the user's choice of key and direction into a comparison that the owner hands to a sort. A
 * change in either control goes through one method, which starts saving the choice, if there are
 * settings, and then emits `change`; the owner answers by sorting its rows again with `compare`.
 * On building, the saved choice is put back with `silent`.
 */
import type { UserSettingKey, UserSettings } from '../core/userSettings';
import { settingsManager } from '../managers/SettingsManager';
import { Component, type ComponentEvents, create, SegmentedButton, SelectField } from '../platform/ui';
import { run } from '../ui/run';
import './bars.css';

/**
 * The names of the settings that hold a number: the others map to `never`, which drops out of the
 * union.
 */
type NumberSetting = { [K in UserSettingKey]: UserSettings[K] extends number ? K : never }[UserSettingKey];

export interface SortKey<Row> {
  text: string;
  of: (row: Row) => string | number;
}

/** By what the rows of an answer are ordered, and in which direction. With settings, the user finds both again. */
export class SortBar<Row = unknown> extends Component {
  static override readonly tag: string = 'sort-bar';
  declare readonly events: ComponentEvents & { change: [] };

  keys: readonly SortKey<Row>[] = [];
  /** The settings that hold the direction (0 for the larger ones first) and the place of the key. */
  settings: { order: NumberSetting; key: NumberSetting } | undefined;

  readonly #direction = create(SegmentedButton, {
    options: [
      { name: 'ascending', text: 'סדר עולה' },
      { name: 'descending', text: 'סדר יורד' },
    ],
    pressed: 'ascending',
    onToggle: (_group, _button, pressed) => pressed && this.#follow(),
  });
  readonly #key = create(SelectField<number>, { label: 'מיין לפי', onChange: () => this.#follow() });

  /**
   * Needs at least one key. Descending swaps the values instead of negating the result: 3 and 5
   * give -1 ascending and 1 descending. Equal values give 0 either way, so a stable sort leaves
   * them in their order.
   */
  readonly compare = (a: Row, b: Row): number => {
    const { of } = this.keys[this.#key.value ?? 0]!;
    const [first, second] = this.#direction.pressed === 'descending' ? [of(b), of(a)] : [of(a), of(b)];
    return first < second ? -1 : Number(first > second);
  };

  #follow(): void {
    const { settings } = this;
    if (settings) {
      const values = {
        [settings.order]: Number(this.#direction.pressed === 'ascending'),
        [settings.key]: this.#key.value ?? 0,
      };
      // Not awaited, so the owner sorts again without waiting for the settings to be saved.
      void run(() => settingsManager.setUserSettings(values), { mask: false });
    }
    this.emit('change');
  }

  protected override build(): void {
    const { settings, keys } = this;
    this.#key.setOptions(
      keys.map(({ text }, value) => ({ text, value })),
      { silent: true },
    );
    if (settings) {
      // `in` looks for an index: with three keys a saved 2 stays, while 3 or -1 becomes 2.
      const key = settingsManager.getUserSetting(settings.key);
      // What is no place means the last one.
      this.#key.setValue(key in keys ? key : keys.length - 1, { silent: true });
      const isDescending = settingsManager.getUserSetting(settings.order) === 0;
      this.#direction.setPressed(isDescending ? 'descending' : 'ascending', { silent: true });
    }
    this.append(this.#direction, this.#key);
  }
}
