/*
 * Builds the controls that narrow the calendar to certain teachers and vehicles, from the active
 * and selected records in the shared state. Nothing is patched in place: whenever one of the
 * watched values changes, the controls are destroyed and built again. Teachers and vehicles go
 * through the same generic methods, with a `Subject` naming the state keys and the prompt texts to
 * use.
 */
import { settingsManager } from '../managers/SettingsManager';
import { userInterfaceManager } from '../managers/UserInterfaceManager';
import { isPhone } from '../platform/phone/device';
import { Button } from '../platform/ui/Button';
import { Component, create } from '../platform/ui/Component';
import { SegmentedButton } from '../platform/ui/SegmentedButton';
import { run } from '../ui/run';
import type { CalendarState } from './CalendarState';
import { byTeacher, byVehicle, getActive, type Subject, select } from './selection';
import './CalendarFilterToolbar.css';

/**
 * Chooses whose entries the calendar shows. A school with one teacher and one vehicle has nothing to choose, and a time
 * that waits for its student leaves the room to the students.
 */
export class CalendarFilterToolbar extends Component {
  static override readonly tag: string = 'calendar-filtertoolbar';

  calendar!: CalendarState;

  #refresh(): void {
    const { activeTeachers, activeVehicles, preselectedDateTime } = this.calendar.values;
    const hasChoice = activeTeachers.length > 1 || activeVehicles.length > 1;
    this.hidden = !hasChoice || preselectedDateTime !== null;
    // The old controls go even when the toolbar is about to hide, so a hidden toolbar is empty and
    // the next refresh starts from nothing.
    for (const child of this.all(Component)) child.destroy();
    if (this.hidden) return;
    this.append(
      ...this.#makeControls(byTeacher, 'Classroom', 'קביעת רשומות למורה שנבחר'),
      ...this.#makeControls(byVehicle, 'Car', 'קביעת רשומות לרכב שנבחר'),
      create(SegmentedButton, {
        isEmphasized: true,
        allowDepress: true,
        options: [{ name: 'filter', icon: 'Driver', ariaLabel: 'רק תלמידי המורים והרכבים שנבחרו' }],
        pressed: settingsManager.getUserSetting('calendarFilterStudentList') ? 'filter' : '',
        onToggle: (_group, _button, pressed) => this.#filterStudents(pressed),
      }),
    );
  }

  #makeControls<R extends { id: number }>(subject: Subject<R>, icon: string, toggle: string): Component[] {
    const active = getActive(this.calendar, subject);
    // A single record leaves nothing to choose. With three teachers and one vehicle, only the
    // teacher controls and the student filter appear.
    if (active.length <= 1) return [];
    const { values } = this.calendar;
    const selected = values[subject.selected];
    return [
      create(SegmentedButton, {
        isEmphasized: true,
        allowDepress: true,
        options: [{ name: 'use', icon, ariaLabel: toggle }],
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

  #describe<R extends { id: number }>({ selection, selected }: Subject<R>, active: readonly R[]): string {
    const ids = this.calendar.values[selected];
    // Comparing the counts is enough to recognise that all are selected, as long as the selection
    // holds distinct active ids.
    if (ids.length === active.length) return `(${selection.labelForAll})`;
    const named = ids.slice(0, isPhone() ? 1 : 2).map((id) => active.find((record) => record.id === id));
    const names = named.map((record) => record && selection.labelFn(record)).join(', ');
    // The dots mean that more are selected than named. With three of five chosen, a phone shows
    // the first name and other devices the first two, each followed by dots.
    return named.length < ids.length ? `${names}...` : names;
  }

  async #choose<R extends { id: number }>(subject: Subject<R>, active: readonly R[]): Promise<void> {
    const { prompt: title, labelFn, labelForAll } = subject.selection;
    const chosen = await userInterfaceManager.promptUserToSelect(active, {
      title,
      labelFn,
      labelForAll,
      selectedIndices: this.calendar.values[subject.selected],
      allowNoneSelected: false,
      hideOnMaskTap: true,
    });
    const ids = chosen?.filter((id) => id !== 0);
    // A dismissed prompt, or an answer with nothing left after the zeros are dropped, keeps the
    // present selection, which must not become empty.
    if (!ids?.length) return;
    // On phones the open list covers the calendar, so it closes to let the newly selected entries
    // be seen.
    if (isPhone()) this.calendar.set({ isStudentListOpen: false });
    await select(this.calendar, subject, ids);
  }

  #filterStudents(pressed: boolean): void {
    void run(() => settingsManager.setUserSetting('calendarFilterStudentList', pressed ? 1 : 0), { mask: false });
    // Does not wait for the setting to be saved: whoever is being scheduled is dropped at once,
    // whichever way the filter was switched.
    this.calendar.set({ schedulingParameters: null });
  }

  protected override initialize(): void {
    this.role = 'toolbar';
    // The watcher reports only later changes, so the first set of controls is built here.
    this.#refresh();
    this.whenDestroyed(
      this.calendar.watch(
        ['activeTeachers', 'activeVehicles', 'selectedTeachersIds', 'selectedVehiclesIds', 'preselectedDateTime'],
        () => this.#refresh(),
      ),
    );
  }
}
