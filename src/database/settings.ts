import type { ModelClass } from '../data/Model';
import { SystemSetting } from '../model/SystemSetting';
import { UserSetting } from '../model/UserSetting';
import type { Database } from './Database';

export type SettingDefaults = Readonly<Record<string, string | number>>;

type SettingClass<S> = ModelClass & (new () => S);

/** All settings of a table by their keys; defaults that have no row yet get one first. */
async function loadSettings<S extends UserSetting | SystemSetting>(
  db: Database,
  settingClass: SettingClass<S>,
  defaults: SettingDefaults,
): Promise<Map<string, S>> {
  const { table } = settingClass;
  const rows = Object.entries(defaults).map(([key, value]) => ({
    key,
    value: String(value),
    type: typeof value === 'string' ? 'string' : 'int',
  }));
  await db.query(
    `INSERT INTO ${table} (key, value, type)
     SELECT value ->> 'key', value ->> 'value', value ->> 'type' FROM json_each(?)
     WHERE value ->> 'key' NOT IN (SELECT key FROM ${table} WHERE key IS NOT NULL)`,
    [JSON.stringify(rows)],
  );
  const settings = (await db.loadRecordsByConfig(settingClass)) as Iterable<S>;
  return new Map([...settings].map((setting) => [setting.key, setting]));
}

/** A rate of value-added tax, as a fraction, and its period in whole seconds. */
export interface VatRange {
  start: number;
  finish: number;
  vat: number;
}

export const settings = {
  loadUserSettings(this: Database, defaults: SettingDefaults): Promise<Map<string, UserSetting>> {
    return loadSettings(this, UserSetting, defaults);
  },

  loadSystemSettings(this: Database, defaults: SettingDefaults): Promise<Map<string, SystemSetting>> {
    return loadSettings(this, SystemSetting, defaults);
  },

  /** Puts these rates in the place of the stored ones. */
  replaceVats(this: Database, ranges: readonly VatRange[]): Promise<void> {
    return this.run([
      'DELETE FROM vats',
      {
        query: `INSERT INTO vats (start, finish, vat)
          SELECT value ->> 'start', value ->> 'finish', value ->> 'vat' FROM json_each(?)`,
        values: [JSON.stringify(ranges)],
      },
    ]);
  },
};
