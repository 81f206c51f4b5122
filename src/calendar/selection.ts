import { settingsManager } from '../managers/SettingsManager';
import { teachersManager } from '../managers/TeachersManager';
import { vehiclesManager } from '../managers/VehiclesManager';
import type { CalendarItem } from '../model/kinds/CalendarItem';
import type { Teacher } from '../model/Teacher';
import type { Vehicle } from '../model/Vehicle';
import { toast } from '../platform/ui/toast';
import { type Selection, teachers, vehicles } from '../ui/selections';
import type { CalendarState } from './CalendarState';

/** By what the calendar narrows its entries: where its state keeps that, and the user's settings. */
export interface Subject<R extends { id: number }> {
  selection: Selection<R>;
  active: 'activeTeachers' | 'activeVehicles';
  selected: 'selectedTeachersIds' | 'selectedVehiclesIds';
  overridden: 'overriddenTeacherIdForScheduling' | 'overriddenVehicleIdForScheduling';
  setting: 'calendarSelectedTeachers' | 'calendarSelectedVehicles';
  /** What an entry, or its part for a student, names it by. */
  field: 'teacherId' | 'vehicleId';
}

export const byTeacher: Subject<Teacher> = {
  selection: teachers,
  active: 'activeTeachers',
  selected: 'selectedTeachersIds',
  overridden: 'overriddenTeacherIdForScheduling',
  setting: 'calendarSelectedTeachers',
  field: 'teacherId',
};

export const byVehicle: Subject<Vehicle> = {
  selection: vehicles,
  active: 'activeVehicles',
  selected: 'selectedVehiclesIds',
  overridden: 'overriddenVehicleIdForScheduling',
  setting: 'calendarSelectedVehicles',
  field: 'vehicleId',
};

const TIME_TO_READ = 4000;

/** Those in use, of whom the filter offers a choice. */
export const getActive = <R extends { id: number }>({ values }: CalendarState, { active }: Subject<R>) =>
  values[active] as readonly { id: number }[] as readonly R[];

/** Whether the filter would look the same with them. */
function isSame<R extends { id: number }>(a: readonly R[], b: readonly R[], nameOf: (record: R) => string): boolean {
  const describe = (records: readonly R[]) => JSON.stringify(records.map((record) => [record.id, nameOf(record)]));
  return describe(a) === describe(b);
}

/**
 * Of those that are active now, the ones whose entries were shown before, or the first where that is none. While all
 * are shown, those who come later are shown too.
 */
async function follow<R extends { id: number }>(
  calendar: CalendarState,
  subject: Subject<R>,
  active: readonly R[],
): Promise<void> {
  const known = getActive(calendar, subject);
  const shown = calendar.values[subject.selected];
  const hadAll = known.length > 0 && shown.length === known.length;
  const stored: number[] = JSON.parse(settingsManager.getUserSetting(subject.setting));
  const ids = active.map(({ id }) => id);
  const kept = hadAll ? ids : ids.filter((id) => stored.includes(id));
  const selected = kept.length ? kept : ids.slice(0, 1);
  // The other calendar may have come to show more meanwhile.
  if (isSame(active, known, subject.selection.labelFn) && selected.every((id) => shown.includes(id))) return;
  calendar.set({ [subject.active]: active, [subject.selected]: selected, [subject.overridden]: null });
  if (selected.some((id) => !stored.includes(id))) await store(subject, selected);
}

const store = <R extends { id: number }>({ setting }: Subject<R>, ids: readonly number[]) =>
  settingsManager.setUserSetting(setting, JSON.stringify(ids));

/** Tells the calendar who teaches and what drives by now, and whose entries the teacher wants to see. */
export async function loadSelection(calendar: CalendarState): Promise<void> {
  const [activeVehicles, activeTeachers] = await Promise.all([
    vehiclesManager.loadVehiclesByConfig({ fields: { conditions: { active: { equals: 1 } } } }),
    teachersManager.loadActiveTeachers(),
  ]);
  await follow(calendar, byTeacher, activeTeachers.records);
  await follow(calendar, byVehicle, activeVehicles.records);
}

/** Shows the entries of these from now on, and at the next start. New entries take the study file's own again. */
export async function select<R extends { id: number }>(
  calendar: CalendarState,
  subject: Subject<R>,
  ids: readonly number[],
): Promise<void> {
  calendar.set({ [subject.selected]: ids, [subject.overridden]: null });
  await store(subject, ids);
}

/**
 * What was just booked stays to be seen: a filter that would hide it opens for its teacher and its vehicle. Those that
 * are out of use can't be chosen, so the user is told.
 */
export async function keepInSight(calendar: CalendarState, item: CalendarItem): Promise<void> {
  if (!item.doesHaveDuration()) return;
  const booked = (item.getStudentEntry?.() ?? item) as { teacherId?: number; vehicleId?: number };
  const shown: string[] = [];
  let isHidden = false;
  const open = async <R extends { id: number }>(subject: Subject<R>) => {
    const id = booked[subject.field];
    const selected = calendar.values[subject.selected];
    const active = getActive(calendar, subject);
    if (!id || selected.length === active.length || selected.includes(id)) return;
    const record = active.find((one) => one.id === id);
    if (!record) {
      isHidden = true;
      return;
    }
    shown.push(subject.selection.labelFn(record));
    await select(calendar, subject, [...selected, id]);
  };
  await open(byTeacher);
  await open(byVehicle);
  if (isHidden) toast('הרשומה נשמרה, אך היומן המסונן אינו מציג מורה או רכב שאינם פעילים', TIME_TO_READ);
  else if (shown.length) toast(`היומן מציג מעתה גם את ${shown.join(' ואת ')}`, TIME_TO_READ);
}
