import { settingsManager } from '../managers/SettingsManager';
import { teachersManager } from '../managers/TeachersManager';
import { vehiclesManager } from '../managers/VehiclesManager';
import type { CalendarState } from './CalendarState';

type SelectionSetting = 'calendarSelectedTeachers' | 'calendarSelectedVehicles';

/** Those of the stored ids that still count; the first active record where none does, which is stored then. */
async function readSelection(setting: SelectionSetting, active: readonly { id: number }[]): Promise<readonly number[]> {
  const stored = JSON.parse(settingsManager.getUserSetting(setting)) as number[];
  const ids = active.map(({ id }) => id);
  const selected = ids.filter((id) => stored.includes(id));
  if (selected.length || !ids.length) return selected;
  await settingsManager.setUserSetting(setting, JSON.stringify(ids.slice(0, 1)));
  return ids.slice(0, 1);
}

/** Whether the filter would look the same with them. */
function isSame<R extends { id: number }>(a: readonly R[], b: readonly R[], nameOf: (record: R) => string): boolean {
  const describe = (records: readonly R[]) => JSON.stringify(records.map((record) => [record.id, nameOf(record)]));
  return describe(a) === describe(b);
}

/** Tells the calendar who teaches and what drives by now, and whose entries the teacher wants to see. */
export async function loadSelection(calendar: CalendarState): Promise<void> {
  const [{ records: activeVehicles }, { records: activeTeachers }] = await Promise.all([
    vehiclesManager.loadVehiclesByConfig({ fields: { conditions: { active: { equals: 1 } } } }),
    teachersManager.loadActiveTeachers(),
  ]);
  const { values } = calendar;
  if (!isSame(activeTeachers, values.activeTeachers, (teacher) => teacher.getFormattedName())) {
    const selectedTeachersIds = await readSelection('calendarSelectedTeachers', activeTeachers);
    calendar.set({ activeTeachers, selectedTeachersIds, overriddenTeacherIdForScheduling: null });
  }
  if (!isSame(activeVehicles, values.activeVehicles, (vehicle) => vehicle.toStringDescriptionOrLicensePlate())) {
    const selectedVehiclesIds = await readSelection('calendarSelectedVehicles', activeVehicles);
    calendar.set({ activeVehicles, selectedVehiclesIds, overriddenVehicleIdForScheduling: null });
  }
}
