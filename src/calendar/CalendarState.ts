import { developerFlags } from '../core/developerFlags';
import { settingsManager } from '../managers/SettingsManager';
import type { Teacher } from '../model/Teacher';
import type { Vehicle } from '../model/Vehicle';
import { isSameDay, today } from '../platform/DateUtils';
import type { PendingDocument } from './documentTypes';
import { type NewEntryType, readEntryType } from './newEntryTypes';
import type { SchedulingParameters } from './SchedulingParameters';
import { startOfWeek } from './week';

export type CalendarView = 'daily' | 'weekly';

export interface CalendarValues {
  currentView: CalendarView;
  /** The day of the daily view; a time other than midnight is where the list scrolls to. */
  day: Date;
  /** Any day of the week that the weekly view shows. */
  week: Date;
  activeTeachers: readonly Teacher[];
  activeVehicles: readonly Vehicle[];
  /** Whose entries are shown; never empty once there are any. */
  selectedTeachersIds: readonly number[];
  selectedVehiclesIds: readonly number[];
  /** What a tap on a free time creates. */
  entryTypeForNewEntries: NewEntryType;
  /** Set while one student is being scheduled. */
  schedulingParameters: SchedulingParameters | null;
  /** A free time of the daily view that waits for its student. Clearing it gives the time up. */
  preselectedDateTime: Date | null;
  /** A financial document that waits for its student. */
  pendingDocument: PendingDocument | null;
  /** Beside the calendar, or on phones in its place. */
  isStudentListOpen: boolean;
  /** In place of the student file's own, while the filter's toggles are pressed. */
  overriddenTeacherIdForScheduling: number | null;
  overriddenVehicleIdForScheduling: number | null;
}

type Key = keyof CalendarValues;

/**
 * Everything that the parts of the calendar share, in one place. They read `values`, change them with `set`, and
 * `watch` those that they depend on:
 *
 *     calendar.set({ currentView: 'daily', day: date });
 *     this.whenDestroyed(calendar.watch(['day'], () => this.showDay()));
 */
export class CalendarState {
  #values: Readonly<CalendarValues>;
  #today = today();
  readonly #watchers = new Map<(old: Readonly<CalendarValues>) => void, readonly Key[]>();

  constructor(values: Partial<CalendarValues> = {}) {
    this.#values = {
      currentView: developerFlags.startWithWeeklyCalendar ? 'weekly' : 'daily',
      day: today(),
      week: new Date(),
      activeTeachers: [],
      activeVehicles: [],
      selectedTeachersIds: [],
      selectedVehiclesIds: [],
      entryTypeForNewEntries: defaultEntryType(),
      schedulingParameters: null,
      preselectedDateTime: null,
      pendingDocument: null,
      isStudentListOpen: false,
      overriddenTeacherIdForScheduling: null,
      overriddenVehicleIdForScheduling: null,
      ...values,
    };
  }

  get values(): Readonly<CalendarValues> {
    return this.#values;
  }

  /** Changes values all at once; each watcher hears of it once. */
  set(changes: Partial<CalendarValues>): void {
    const old = this.#values;
    this.#values = { ...old, ...changes };
    const changed = (Object.keys(changes) as Key[]).filter((key) => old[key] !== this.#values[key]);
    for (const [watcher, keys] of [...this.#watchers]) if (keys.some((key) => changed.includes(key))) watcher(old);
  }

  /** Whoever left today's entries in sight finds today's again, also on the next morning. */
  followToday(): void {
    const [left, now] = [this.#today, today()];
    if (isSameDay(left, now)) return;
    this.#today = now;
    const { day, week } = this.#values;
    const isThisWeek = isSameDay(startOfWeek(week), startOfWeek(left));
    this.set({ day: isSameDay(day, left) ? now : day, week: isThisWeek ? now : week });
  }

  /** Calls `watcher` with the old values after any of these has changed; the answer ends that. */
  watch(keys: readonly Key[], watcher: (old: Readonly<CalendarValues>) => void): () => void {
    this.#watchers.set(watcher, keys);
    return () => this.#watchers.delete(watcher);
  }

  /** The teachers to show, or nothing while all are: then those who have left are shown too. */
  get teacherFilter(): readonly number[] | undefined {
    const { activeTeachers, selectedTeachersIds } = this.#values;
    return selectedTeachersIds.length < activeTeachers.length ? selectedTeachersIds : undefined;
  }

  get vehicleFilter(): readonly number[] | undefined {
    const { activeVehicles, selectedVehiclesIds } = this.#values;
    return selectedVehiclesIds.length < activeVehicles.length ? selectedVehiclesIds : undefined;
  }

  /** A type chosen for one entry has served. */
  resetEntryType(): void {
    this.set({ entryTypeForNewEntries: defaultEntryType() });
  }
}

const defaultEntryType = () => readEntryType(settingsManager.getUserSetting('defaultCreateEntry'));
