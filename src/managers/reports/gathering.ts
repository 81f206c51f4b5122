import type { LoadConfig } from '../../data/loadConfig';
import type { Model } from '../../data/Model';
import { database } from '../../database/Database';
import { Teacher } from '../../model/Teacher';
import type { RecordStore } from '../../platform/RecordStore';
import { settingsManager } from '../SettingsManager';

/** Ids that the user ticked; one that is 0 stands for all. */
export type Ids = readonly number[];

export interface Selection {
  teacherIds: Ids;
  vehicleIds: Ids;
}

/** The business charges no VAT, and issues receipts alone. */
export const isExempt = () => settingsManager.getUserSetting('exemptBusiness') === 1;

export const isAll = (ids: Ids) => ids.includes(0);

/** The operators of a load configuration for chosen ids: none for all, which holds also what belongs to none of them. */
export const among = (ids: Ids) => (isAll(ids) ? {} : { containedIn: ids });

/** A record with all that is loaded with it, as plain data. */
export const dataOf = (record: Model) => ({ ...record.getData(), ...record.prepareAssociatedData() });
export const allDataOf = (records: Iterable<Model>) => Array.from(records, dataOf);

/** Those whom a report is about, also when they no longer teach; else all who do. */
export function loadTeachers(ids: Ids = [0]): Promise<RecordStore<Teacher>> {
  const conditions = isAll(ids) ? { isActive: { equals: 1 } } : { id: { containedIn: ids } };
  const config: LoadConfig<typeof Teacher> = { associations: { person: {} }, fields: { conditions } };
  return database.loadRecordsByConfig(Teacher, config);
}
