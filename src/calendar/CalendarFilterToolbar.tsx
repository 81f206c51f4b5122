import { settingsManager } from '../managers/SettingsManager';
import { userInterfaceManager } from '../managers/UserInterfaceManager';
import type { Teacher } from '../model/Teacher';
import type { Vehicle } from '../model/Vehicle';
import { isPhone } from '../platform/phone/device';
import { Button } from '../platform/ui/Button';
import { Component, create } from '../platform/ui/Component';
import { SegmentedButton } from '../platform/ui/SegmentedButton';
import { run } from '../ui/run';
import type { CalendarState } from './CalendarState';
import './CalendarFilterToolbar.css';

interface Subject<R extends { id: number }> {
  icon: string;
  /** What the toggle does. */
  toggle: string;
  title: string;
  all: string;
  active: 'activeTeachers' | 'activeVehicles';
  selected: 'selectedTeachersIds' | 'selectedVehiclesIds';
  overridden: 'overriddenTeacherIdForScheduling' | 'overriddenVehicleIdForScheduling';
  setting: 'calendarSelectedTeachers' | 'calendarSelectedVehicles';
  nameOf: (record: R) => string;
}

const teachers: Subject<Teacher> = {
  icon: 'Classroom',
  toggle: 'קביעת רשומות למורה שנבחר',
  title: 'בחר מורים',
  all: 'כל המורים',
  active: 'activeTeachers',
  selected: 'selectedTeachersIds',
  overridden: 'overriddenTeacherIdForScheduling',
  setting: 'calendarSelectedTeachers',
  nameOf: (teacher) => teacher.getFormattedName(),
};

const vehicles: Subject<Vehicle> = {
  icon: 'Car',
  toggle: 'קביעת רשומות לרכב שנבחר',
  title: 'בחר רכבים',
  all: 'כל הרכבים',
  active: 'activeVehicles',
  selected: 'selectedVehiclesIds',
  overridden: 'overriddenVehicleIdForScheduling',
  setting: 'calendarSelectedVehicles',
  nameOf: (vehicle) => vehicle.toStringDescriptionOrLicensePlate(),
};

/** Chooses whose entries the calendar shows. A school with one teacher and one vehicle has nothing to choose. */
export class CalendarFilterToolbar extends Component {
  static override readonly tag: string = 'calendar-filtertoolbar';

  calendar!: CalendarState;

  #refresh(): void {
    const { activeTeachers, activeVehicles } = this.calendar.values;
    this.hidden = activeTeachers.length <= 1 && activeVehicles.length <= 1;
    for (const child of this.all(Component)) child.destroy();
    if (this.hidden) return;
    this.append(
      ...this.#makeControls(teachers, activeTeachers),
      ...this.#makeControls(vehicles, activeVehicles),
      create(SegmentedButton, {
        isEmphasized: true,
        allowDepress: true,
        options: [{ name: 'filter', icon: 'Driver', ariaLabel: 'רק תלמידי המורים והרכבים שנבחרו' }],
        pressed: settingsManager.getUserSetting('calendarFilterStudentList') ? 'filter' : '',
        onToggle: (_group, _button, pressed) => this.#filterStudents(pressed),
      }),
    );
  }

  #makeControls<R extends { id: number }>(subject: Subject<R>, active: readonly R[]): Component[] {
    if (active.length <= 1) return [];
    const { values } = this.calendar;
    const selected = values[subject.selected];
    return [
      create(SegmentedButton, {
        isEmphasized: true,
        allowDepress: true,
        options: [{ name: 'use', icon: subject.icon, ariaLabel: subject.toggle }],
        pressed: values[subject.overridden] === null ? '' : 'use',
        disabled: selected.length > 1,
        onToggle: (_group, _button, pressed) =>
          this.calendar.set({ [subject.overridden]: pressed ? selected[0] : null }),
      }),
      create(Button, {
        class: 'calendar-filter',
        text: this.#describe(subject, active),
        onTap: () => void run(() => this.#choose(subject, active), { mask: false }),
      }),
    ];
  }

  #describe<R extends { id: number }>({ all, selected, nameOf }: Subject<R>, active: readonly R[]): string {
    const ids = this.calendar.values[selected];
    if (ids.length === active.length) return `(${all})`;
    const named = ids.slice(0, isPhone() ? 1 : 2).map((id) => active.find((record) => record.id === id));
    const names = named.map((record) => record && nameOf(record)).join(', ');
    return named.length < ids.length ? `${names}...` : names;
  }

  /** A toggle that is pressed comes up with every new choice, and what it stood for ends. */
  async #choose<R extends { id: number }>(subject: Subject<R>, active: readonly R[]): Promise<void> {
    const chosen = await userInterfaceManager.promptUserToSelect(active, {
      title: subject.title,
      labelFn: subject.nameOf,
      labelForAll: subject.all,
      selectedIndices: this.calendar.values[subject.selected],
      allowNoneSelected: false,
      hideOnMaskTap: true,
    });
    const ids = chosen?.filter((id) => id !== 0);
    if (!ids?.length) return;
    this.calendar.set({
      [subject.selected]: ids,
      [subject.overridden]: null,
      ...(isPhone() && { isStudentListOpen: false }),
    });
    await settingsManager.setUserSetting(subject.setting, JSON.stringify(ids));
  }

  #filterStudents(pressed: boolean): void {
    void run(() => settingsManager.setUserSetting('calendarFilterStudentList', pressed ? 1 : 0), { mask: false });
    this.calendar.set({ schedulingParameters: null });
  }

  protected override initialize(): void {
    this.role = 'toolbar';
    this.#refresh();
    this.whenDestroyed(
      this.calendar.watch(['activeTeachers', 'activeVehicles', 'selectedTeachersIds', 'selectedVehiclesIds'], () =>
        this.#refresh(),
      ),
    );
  }
}
