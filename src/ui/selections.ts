import { controllerEvents } from '../core/events/controllerEvents';
import type { EventClass } from '../core/events/event';
import type { UserSettingKey, UserSettings } from '../core/userSettings';
import { agreementsManager } from '../managers/AgreementsManager';
import { licensesManager } from '../managers/LicensesManager';
import { professionalManager } from '../managers/ProfessionalManager';
import { teachersManager } from '../managers/TeachersManager';
import { vehiclesManager } from '../managers/VehiclesManager';
import type { Agreement } from '../model/Agreement';
import type { License } from '../model/License';
import type { Professional } from '../model/Professional';
import type { Teacher } from '../model/Teacher';
import type { Vehicle } from '../model/Vehicle';
import type { RecordStore } from '../platform/RecordStore';

/** The user's settings that can hold a choice. */
export type TextSetting = { [K in UserSettingKey]: UserSettings[K] extends string ? K : never }[UserSettingKey];

/** Records of which a screen shows some or all, and what they are called. */
export interface Selection<R extends { id: number }> {
  title: string;
  /** What asks for them. */
  prompt: string;
  labelForAll: string;
  labelFn: (record: R) => string;
  labelClsFn: (record: R) => string;
  /** Those no longer in use too. */
  load: () => Promise<RecordStore<R>>;
}

/** The style of the names of records that are no longer in use. */
const inactiveLabel = (isActive: number) => (isActive === 1 ? '' : 'inactive-label');

export const teachers: Selection<Teacher> = {
  title: 'מורים',
  prompt: 'בחר מורים',
  labelForAll: 'כל המורים',
  labelFn: (teacher) => teacher.getFormattedName(),
  labelClsFn: ({ isActive }) => inactiveLabel(isActive),
  load: () => teachersManager.loadTeachersByConfig({ associations: { person: {} } }),
};

export const vehicles: Selection<Vehicle> = {
  title: 'רכבים',
  prompt: 'בחר רכבים',
  labelForAll: 'כל הרכבים',
  labelFn: (vehicle) => vehicle.toStringDescriptionOrLicensePlate(),
  labelClsFn: ({ active }) => inactiveLabel(active),
  load: () => vehiclesManager.loadVehiclesByConfig(),
};

export const agreements: Selection<Agreement> = {
  title: 'הסכמים',
  prompt: 'בחר הסכמים',
  labelForAll: 'כל ההסכמים',
  labelFn: ({ description }) => description,
  labelClsFn: ({ isActive }) => inactiveLabel(isActive),
  load: () => agreementsManager.loadAgreementsByConfig(),
};

export const professionals: Selection<Professional> = {
  title: 'מורים לתלמידים לא שלי',
  prompt: 'בחר מורים',
  labelForAll: 'כל המורים',
  labelFn: (professional) => professional.getFormattedName(),
  labelClsFn: ({ isActive }) => inactiveLabel(isActive),
  load: () => professionalManager.loadProfessionalsByConfig({ associations: { person: {} } }),
};

export const licenses: Selection<License> = {
  title: 'רשיונות',
  prompt: 'בחר רשיונות',
  labelForAll: 'כל הרשיונות',
  labelFn: ({ name }) => name,
  labelClsFn: () => '',
  load: async () => licensesManager.getLicenses(),
};

const { TeacherCreated, TeacherEdited, VehicleCreated, VehicleEdited } = controllerEvents;

/** After any of these there may be others to choose from, or they may have other names. */
export const selectionEvents: readonly EventClass[] = [TeacherCreated, TeacherEdited, VehicleCreated, VehicleEdited];

const ALL = 0;

export const isAll = (ids: readonly number[]) => ids.includes(ALL);

/** What stands for all records: 0, and then the id of each. */
export const idsOfAll = (records: Iterable<{ id: number }>) => [ALL, ...Array.from(records, ({ id }) => id)];

/**
 * A choice as it was stored, of records that there still are. None or all means also those that have come since; so does
 * a choice of which nothing is left, or nothing else.
 */
export function restoreIds(stored: string, records: Iterable<{ id: number }>): number[] {
  const all = idsOfAll(records);
  const ids: number[] = JSON.parse(stored || '[]');
  const kept = isAll(ids) ? [] : ids.filter((id) => all.includes(id));
  return kept.length && kept.length < all.length - 1 ? kept : all;
}
