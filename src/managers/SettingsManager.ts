/*
 * Keeps user and system settings in two maps by key, filled from the database by prepare, and
 * answers reads from them without waiting. Values are held as text and turned into numbers on
 * reading, by the setting's type. A write changes memory first and then the database, and is taken
 * back if the transaction fails. What the server sends is checked in full before it is stored, and
 * a failed refresh is logged and answered with false.
 */
import { eventCentral } from '../core/events/EventCentral';
import { managerEvents } from '../core/events/managerEvents';
import { getJson, request } from '../core/http';
import { isNumeric } from '../core/isNumeric';
import { isReadable } from '../core/readableSetting';
import { provide } from '../core/services';
import {
  systemSettingDefaults,
  type UserSettingKey,
  type UserSettings,
  userSettingDefaults,
} from '../core/userSettings';
import type { SettingDefaults, VatRange } from '../database/settings';
import { SystemSetting } from '../model/SystemSetting';
import type { UserSetting } from '../model/UserSetting';
import { type Joining, Manager } from './Manager';
import { networkManager } from './NetworkManager';
import { type Letter, newStudentLetters, parseLetter } from './newStudentLetters';
import { vatManager } from './VatManager';

type SettingValue = string | number;

/** New values of some settings; a number may be left empty. */
export type SettingValues = { readonly [K in UserSettingKey]?: UserSettings[K] | '' };

/**
 * A setting as the server sends it: for the type 'int' the value may be a number or numeric text,
 * for others it must be text.
 */
export interface ReceivedSetting {
  key: string;
  value: SettingValue;
  type: string;
}

/**
 * Stored text becomes a number for 'int': '540' reads as 540, and '' as 0.
 */
const readValue = ({ type, value }: UserSetting | SystemSetting): SettingValue =>
  type === 'int' ? Number(value) : value;

/** Puts the default in the place of what can't be read, as an imported school may hold it. */
function mend<S extends UserSetting | SystemSetting>(settings: Map<string, S>, defaults: SettingDefaults) {
  // Goes by the defaults, so a setting that has none, such as one added by the server, stays as it
  // is.
  for (const [key, standard] of Object.entries(defaults)) {
    const setting = settings.get(key);
    if (!setting) continue;
    // Repairs memory alone: a start hour of 'abc' reads as its default, while the row keeps the
    // old text until the setting is next saved.
    if (!isReadable(key, setting.value, standard)) setting.value = String(standard);
    setting.type = typeof standard === 'number' ? 'int' : 'string';
  }
  return settings;
}

const isSetting = ({ key, value, type }: ReceivedSetting) =>
  typeof key === 'string' && key !== '' && (type === 'int' ? isNumeric(value) : typeof value === 'string');

/**
 * The rate is a fraction below 1: 0.18 passes, 18 does not. A range may start and finish at the
 * same second.
 */
const isVatRange = ({ start, finish, vat }: VatRange) =>
  [start, finish, vat].every(isNumeric) && Number(start) <= Number(finish) && Number(vat) >= 0 && Number(vat) < 1;

/**
 * The lists come as JSON text inside the JSON reply, hence this second parse. One bad item rejects
 * the whole list, but an empty list passes.
 */
function parseList<T>(text: string, isItem: (item: T) => boolean): T[] {
  const list: unknown = JSON.parse(text);
  if (!Array.isArray(list) || !list.every(isItem)) throw new Error('The server sent something else than a list');
  return list;
}

/** Holds what the user and the vendor have set: reads answer at once, writes go through at once. */
export class SettingsManager extends Manager {
  #userSettings = new Map<string, UserSetting>();
  #systemSettings = new Map<string, SystemSetting>();

  protected override async prepare(): Promise<void> {
    this.#userSettings = mend(await this.db.loadUserSettings(userSettingDefaults), userSettingDefaults);
    await this.#loadSystemSettings();
  }

  async #loadSystemSettings(): Promise<void> {
    this.#systemSettings = mend(await this.db.loadSystemSettings(systemSettingDefaults), systemSettingDefaults);
  }

  getIsReady(): boolean {
    return this.isReady;
  }

  /** For services that may start earlier than this one, and read settings. */
  whenReady(): Promise<void> {
    if (this.isReady) return Promise.resolve();
    return new Promise((resolve) => {
      const unlisten = eventCentral.listen(managerEvents.ManagerReady, () => {
        // The event may come from another manager, so keep listening until this one is ready.
        if (!this.isReady) return;
        unlisten();
        resolve();
      });
    });
  }

  getUserSetting<K extends UserSettingKey>(key: K): UserSettings[K] {
    const setting = this.#userSettings.get(key);
    // Before prepare has run, or for a key that wasn't loaded, the default answers.
    return (setting ? readValue(setting) : userSettingDefaults[key]) as UserSettings[K];
  }

  /** What is stored: '' where a number was left empty, which otherwise reads as 0. */
  getUserSettingText(key: UserSettingKey): string {
    return this.#userSettings.get(key)?.value ?? String(userSettingDefaults[key]);
  }

  /** Stores a value; whether it was a change is announced after the caller has gone on. */
  setUserSetting<K extends UserSettingKey>(key: K, value: UserSettings[K]): Promise<void> {
    return this.setUserSettings({ [key]: value });
  }

  /** Stores all of these values or none. */
  async setUserSettings(values: SettingValues, { db = this.db }: Joining = {}): Promise<void> {
    // Notes the old text of each setting for a way back. A key that was not loaded is passed over,
    // so nothing is stored before prepare has run.
    const changes = Object.entries(values).flatMap(([key, value]) => {
      const setting = this.#userSettings.get(key);
      const name = key as UserSettingKey;
      return setting ? [{ key: name, value, setting, text: String(value), before: setting.value }] : [];
    });
    const restore = () => {
      // Puts back only what still holds this call's text. If 480 became 540 here and a later call
      // made it 600, a failure of this one leaves 600.
      for (const { setting, text, before } of changes) if (setting.value === text) setting.value = before;
    };
    // Must come before the transaction: setting.save writes what the object holds, and readers see
    // the new value without waiting.
    for (const { setting, text } of changes) setting.value = text;
    try {
      await db.transaction(async (inside) => {
        // With a caller's db the outer transaction may be undone after this method has returned,
        // when the catch below can no longer help.
        inside.onUndo(restore);
        for (const { key, value, setting, text, before } of changes) {
          // Saves an unchanged value too, because mend may have repaired it in memory while the
          // row still has the unreadable text.
          await setting.save(inside);
          if (text !== before) inside.onCommit(() => this.postManagerEvent('UserSettingChanged', { key, value }));
        }
      });
    } catch (error) {
      restore();
      throw error;
    }
  }

  getUserSettingsAsDictionary(): UserSettings {
    const settings = [...this.#userSettings].map(([key, setting]) => [key, readValue(setting)]);
    return Object.fromEntries(settings) as UserSettings;
  }

  getUserSettingKeys(): UserSettingKey[] {
    return [...this.#userSettings.keys()] as UserSettingKey[];
  }

  getSystemSetting(key: keyof typeof systemSettingDefaults): number;
  getSystemSetting(key: string): SettingValue | undefined;
  getSystemSetting(key: string): SettingValue | undefined {
    const setting = this.#systemSettings.get(key);
    return setting && readValue(setting);
  }

  /** Stores received settings: known ones take their new value, others are added. */
  async updateSystemSettings(received: readonly ReceivedSetting[]): Promise<void> {
    // Of several entries with the same key, the last one counts.
    const byKey = new Map(received.map((setting) => [setting.key, setting]));
    await this.db.transaction(async (db) => {
      for (const { key, value, type } of byKey.values()) {
        const known = this.#systemSettings.get(key);
        // A known setting keeps its id and its type, so the server can't turn a number into text;
        // the id 0 makes a new row.
        await new SystemSetting({ id: known?.id ?? 0, key, value: String(value), type: known?.type ?? type }).save(db);
      }
    });
    // Read again after the commit, so that memory holds the new rows with their ids, and mended
    // where needed.
    await this.#loadSystemSettings();
  }

  /** Fetches the system settings and the rates of value-added tax; answers whether that went well. */
  async restoringSystemSettings(): Promise<boolean> {
    if (!networkManager.isOnline()) return false;
    try {
      const reply = await getJson<{ vatRanges: string; systemSettings: string }>('data/clients/getSystemSettings.php');
      // Both lists are checked before the first write, so a bad rate also keeps the settings from
      // changing.
      const settings = parseList(reply.systemSettings, isSetting);
      const vatRanges = parseList(reply.vatRanges, isVatRange);
      // An empty list gets through parseList, but would replace the present rates with none.
      if (!vatRanges.length) throw new Error('The server sent no rates');
      await this.updateSystemSettings(settings);
      await vatManager.createTableVats(vatRanges);
      return true;
    } catch (error) {
      this.logger.error('The system settings were not refreshed', error, 'SettingsManager');
      return false;
    }
  }

  getDefaultNewStudentMessageMale(): string {
    // The setting is stored as text, so the letter is turned into JSON, the form that parseLetter
    // reads.
    return JSON.stringify(newStudentLetters.male);
  }

  getDefaultNewStudentMessageFemale(): string {
    return JSON.stringify(newStudentLetters.female);
  }

  /** The letter to a new student: the school's own, or the built-in one. */
  getNewStudentLetter(gender: 'male' | 'female'): Letter {
    const text = this.getUserSetting(gender === 'male' ? 'newStudentMessageMale' : 'newStudentMessageFemale');
    return parseLetter(text) ?? newStudentLetters[gender];
  }

  /** Fetches the school's own letters; answers whether that went well. */
  async refreshNewStudentLetters(): Promise<boolean> {
    if (!networkManager.isOnline()) return false;
    try {
      const idNum = (await this.db.loadFirstTeacherIdNum()) ?? '';
      const reply = await request('reports/getNewStudentMessage.php', { query: { idNum } });
      // An empty reply means that the school has no letters of its own; both settings then get the
      // built-in ones.
      const { male, female }: { male?: string; female?: string } = reply ? JSON.parse(reply) : {};
      // Both letters are checked before either is stored. A missing one is no error.
      if ((male && !parseLetter(male)) || (female && !parseLetter(female)))
        throw new Error('The server sent no letter');
      // A letter that the server doesn't send replaces an earlier own one with the built-in text.
      await this.setUserSetting('newStudentMessageMale', male || this.getDefaultNewStudentMessageMale());
      await this.setUserSetting('newStudentMessageFemale', female || this.getDefaultNewStudentMessageFemale());
      return true;
    } catch (error) {
      this.logger.error('The letters to new students were not refreshed', error, 'SettingsManager');
      return false;
    }
  }
}

export const settingsManager = provide('SettingsManager', new SettingsManager());
