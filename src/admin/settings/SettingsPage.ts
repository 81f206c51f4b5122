import { type UserSettingKey, userSettingDefaults } from '../../core/userSettings';
import type { Database } from '../../database/Database';
import { type SettingValues, settingsManager } from '../../managers/SettingsManager';
import { type Child, Field, Form, NumberField } from '../../platform/ui';
import { toNodes } from '../../platform/ui/Component';
import type { Refusal } from '../../ui/refuse';

const isSetting = (name: string): name is UserSettingKey => name in userSettingDefaults;

/**
 * What a tab of the settings holds. Its fields come once all that they show has been loaded: a field that is here may be
 * stored. One that is named as a setting is filled and stored by itself.
 */
export abstract class SettingsPage extends Form {
  static override readonly tag: string = 'settings-page';

  #opening: Promise<void> | undefined;
  #isOpen = false;
  /** The settings as they were when the fields were filled. */
  #stored: SettingValues = {};

  get isOpen(): boolean {
    return this.#isOpen;
  }

  /** Loads what the fields need, and makes them. */
  protected abstract makeFields(): Child | Promise<Child>;

  /** The tab is shown. What went wrong the last time is tried again. */
  async open(): Promise<void> {
    this.#opening ??= this.#load();
    try {
      await this.#opening;
    } catch (error) {
      this.#opening = undefined;
      throw error;
    }
  }

  async #load(): Promise<void> {
    this.append(...toNodes(await this.makeFields()));
    this.fill();
    this.#isOpen = true;
  }

  /** Shows in the fields what is stored. */
  protected fill(): void {
    for (const [key, field] of this.#settings()) {
      field.storedValue =
        field instanceof NumberField ? settingsManager.getUserSettingText(key) : settingsManager.getUserSetting(key);
    }
    this.#stored = this.read();
  }

  #settings(): [UserSettingKey, Field][] {
    return this.all(Field).flatMap((field) => (isSetting(field.name) ? [[field.name, field]] : []));
  }

  /** Why the fields can't be stored as they are. */
  refusal(): Refusal | undefined {
    return undefined;
  }

  /** The settings as the fields now say. */
  read(): SettingValues {
    return Object.fromEntries(this.#settings().map(([key, field]) => [key, field.storedValue ?? '']));
  }

  /** The settings that the fields say otherwise. Of the others another screen may have stored something newer. */
  changes(): SettingValues {
    const stored = new Map(Object.entries(this.#stored));
    return Object.fromEntries(Object.entries(this.read()).filter(([key, value]) => value !== stored.get(key)));
  }

  /** Stores what the page holds besides settings. */
  async save(_db: Database): Promise<void> {}
}
