/*
 * Lets the user pick a student and passes the choice on through the shared `CalendarState`. A pick
 * completes a pending document if there is one; otherwise it loads the student's files and puts
 * `SchedulingParameters` into the state. Where a time already waits, those parameters are set and
 * taken back at once and the list closes. The component reacts to the same state it writes, so
 * watchers registered at the start show, hide, filter and deselect. The id of the last choice
 * decides whether a load that comes back late still counts.
 */
import { controllerEvents } from '../core/events/controllerEvents';
import { eventCentral } from '../core/events/EventCentral';
import { managerEvents } from '../core/events/managerEvents';
import { settingsManager } from '../managers/SettingsManager';
import { studentsManager } from '../managers/StudentsManager';
import type { StudentFile } from '../model/StudentFile';
import { formatDate } from '../platform/formatDate';
import { isPhone } from '../platform/phone/device';
import { Component, create } from '../platform/ui/Component';
import { StudentList } from '../students/list/StudentList';
import { run } from '../ui/run';
import type { CalendarState } from './CalendarState';
import { createStudentDocument } from './entryCreation';
import { SchedulingParameters } from './SchedulingParameters';
import './CalendarStudentList.css';

const { StudentDeleted, StudentEdited, StudentFileEdited, TransferStudentsCompleted, UserSettingsEdited } =
  controllerEvents;

/** Chooses the student to schedule; shown while `isStudentListOpen`. */
export class CalendarStudentList extends Component {
  static override readonly tag: string = 'calendar-calendarstudentlist';

  /**
   * Has to be set before `initialize` runs, which reads its values and watches it at once.
   */
  calendar!: CalendarState;
  /** Made when it is first needed. */
  #list: StudentList | undefined;
  /** Who is highlighted in the list. */
  #chosenId = 0;

  /** Which time waits for its student. */
  readonly #waiting = (<p class="calendar-waiting" role="status" hidden />) as HTMLElement;

  /**
   * Does nothing as long as no list has been made.
   */
  clearSearch(): void {
    this.#list?.clearSearch();
  }

  /**
   * Both keys are present even when the setting is off; `undefined` then stands for no filter, so
   * assigning the result also removes an earlier one.
   */
  #getFilter(): Pick<StudentList, 'teacherIdsToFilterBy' | 'vehicleIdsToFilterBy'> {
    const { teacherFilter, vehicleFilter } = this.calendar;
    const isFiltered = settingsManager.getUserSetting('calendarFilterStudentList') === 1;
    return {
      teacherIdsToFilterBy: isFiltered ? teacherFilter : undefined,
      vehicleIdsToFilterBy: isFiltered ? vehicleFilter : undefined,
    };
  }

  #makeList(): StudentList {
    const list = create(StudentList, {
      fields: this.calendar.values.activeTeachers.length > 1 ? ['vehicle', 'teacher'] : ['vehicle'],
      showActions: false,
      twoRowsToolbar: true,
      focusOnSearchField: false,
      enableChooseTeacher: false,
      enableChooseVehicle: false,
      ...this.#getFilter(),
      onStudentSelected: (studentId) => void run(() => this.#choose(studentId), { mask: false }),
      // Setting the id to 0 makes `#schedule` drop a load that is still under way, so it can't
      // bring back a student who was just deselected.
      onStudentDeselected: () => {
        // Where a time waits, a tap too many still means this student.
        if (!this.calendar.values.preselectedDateTime) this.#chosenId = 0;
        this.calendar.set({ schedulingParameters: null });
      },
    });
    this.append(list);
    return list;
  }

  /**
   * Closing hides the component but keeps the list, so opening again reuses it.
   */
  #show(): void {
    const { isStudentListOpen } = this.calendar.values;
    this.hidden = !isStudentListOpen;
    this.classList.toggle('covering', isPhone());
    if (!isStudentListOpen) return;
    this.#list ??= this.#makeList();
    this.#list.focusSearchField();
    // Comes after the list is made, because `#showTime` skips `offerStudents` while there is none.
    this.#showTime();
  }

  #showTime(): void {
    const { preselectedDateTime: time } = this.calendar.values;
    this.#waiting.hidden = !time;
    if (!time) return;
    this.#waiting.textContent = `תלמיד לרשומה ב-${formatDate(time, 'H:i')}`;
    this.#list?.offerStudents();
  }

  /** A choice for one document or one time ends with that. */
  #finish(): void {
    this.#list?.clearSelection();
    this.clearSearch();
    this.calendar.set({ isStudentListOpen: false });
  }

  /**
   * A pending document takes precedence over scheduling. It was read into a local before the state
   * is cleared, so its values are still there for `createStudentDocument`.
   */
  async #choose(studentId: number): Promise<void> {
    const { calendar } = this;
    const { pendingDocument } = calendar.values;
    // Noted before the load begins, since `#schedule` compares against it once the files have
    // arrived.
    this.#chosenId = studentId;
    if (pendingDocument) {
      calendar.set({ pendingDocument: null });
      this.#finish();
      await createStudentDocument({ ...pendingDocument, studentId });
    } else await this.#schedule(studentId);
  }

  /** Of several courses the one that is being scheduled, or else one that the calendar shows. */
  #chooseFile(files: readonly StudentFile[]): StudentFile | undefined {
    const { values, teacherFilter, vehicleFilter } = this.calendar;
    // A filter that is undefined lets every file pass; where both are set, teacher and vehicle
    // must both match.
    const isShown = ({ defaultTeacherId, defaultVehicleId }: StudentFile) =>
      (teacherFilter?.includes(defaultTeacherId) ?? true) && (vehicleFilter?.includes(defaultVehicleId) ?? true);
    // With files 7 and 9 and 9 being scheduled, 9 stays chosen after a reload, even if the filter
    // fits only 7. Without files the result is undefined.
    return files.find(({ id }) => id === values.schedulingParameters?.studentFileId) ?? files.find(isShown) ?? files[0];
  }

  async #schedule(studentId: number): Promise<void> {
    const { calendar } = this;
    const { records: files } = await studentsManager.loadStudentFilesByConfig({
      fields: { conditions: { studentId: { equals: studentId }, active: { equals: 1 } } },
    });
    // Another student may have been picked, or this one deselected, during the load; the late
    // answer is then dropped.
    if (studentId !== this.#chosenId) return;
    if (files.length > 1) console.warn('Defaulting to first student file for a student that has more than one');
    const studentFile = this.#chooseFile(files) ?? null;
    // Read after the load, so a time or an override set in the meantime counts.
    const { preselectedDateTime, overriddenTeacherIdForScheduling, overriddenVehicleIdForScheduling } = calendar.values;
    // An override wins over the file's default: with default teacher 3 and override 5 it is 5,
    // without an override 3, and with neither an override nor a file null.
    const schedulingParameters = new SchedulingParameters({
      studentId,
      studentFileId: studentFile?.id ?? null,
      teacherId: overriddenTeacherIdForScheduling ?? studentFile?.defaultTeacherId ?? null,
      vehicleId: overriddenVehicleIdForScheduling ?? studentFile?.defaultVehicleId ?? null,
      willBeNullSoon: preselectedDateTime !== null,
      studentFile,
    });
    // Clearing the selection comes before the new parameters are set, because a deselection
    // reported by the list sets them to null.
    if (preselectedDateTime) this.#finish();
    calendar.set({ schedulingParameters });
    // The parameters serve this one time, as `willBeNullSoon` announces; removing the time as well
    // hides the waiting line.
    if (preselectedDateTime) calendar.set({ schedulingParameters: null, preselectedDateTime: null });
  }

  /** The student stays, with the teacher or the vehicle that the filter's toggles say by now. */
  #override(): void {
    const { schedulingParameters, overriddenTeacherIdForScheduling, overriddenVehicleIdForScheduling } =
      this.calendar.values;
    if (!schedulingParameters) return;
    // The defaults come from the file and not from the present `teacherId` and `vehicleId`, which
    // may hold an earlier override. So taking an override back restores the default without a new
    // load.
    const { studentFile } = schedulingParameters;
    this.calendar.set({
      schedulingParameters: new SchedulingParameters({
        ...schedulingParameters,
        teacherId: overriddenTeacherIdForScheduling ?? studentFile?.defaultTeacherId ?? null,
        vehicleId: overriddenVehicleIdForScheduling ?? studentFile?.defaultVehicleId ?? null,
      }),
    });
  }

  #filter(): void {
    // Before there is a list nothing needs updating, as `#makeList` reads the filter itself.
    if (this.#list) Object.assign(this.#list, this.#getFilter());
  }

  protected override build(): void {
    // Appended before any list exists, so the list comes below it.
    this.append(this.#waiting);
  }

  protected override initialize(): void {
    const { calendar } = this;
    const watch = (...[keys, watcher]: Parameters<CalendarState['watch']>) =>
      this.whenDestroyed(calendar.watch(keys, watcher));
    // Watchers report changes, so a list that is open from the start has to be shown here.
    this.#show();
    watch(['isStudentListOpen'], () => this.#show());
    watch(['preselectedDateTime'], () => {
      // The student is for the time now, no longer for a document.
      if (calendar.values.preselectedDateTime) calendar.set({ isStudentListOpen: true, pendingDocument: null });
      this.#showTime();
    });
    // The time that waits for its student is free among the entries that are seen.
    watch(['day', 'currentView', 'selectedTeachersIds', 'selectedVehiclesIds'], () =>
      calendar.set({ preselectedDateTime: null }),
    );
    watch(['schedulingParameters'], () => {
      if (!calendar.values.schedulingParameters) this.#list?.clearSelection();
    });
    const scheduleAnew = () => {
      // The events don't say here whom they concern: whichever student is being scheduled is
      // loaded again, and without one nothing happens.
      const studentId = calendar.values.schedulingParameters?.studentId;
      if (studentId) void run(() => this.#schedule(studentId), { mask: false });
    };
    // The student may have another name, teacher or vehicle by now.
    for (const event of [StudentEdited, StudentFileEdited, TransferStudentsCompleted]) {
      this.whenDestroyed(eventCentral.listen<object>(event, scheduleAnew));
    }
    this.whenDestroyed(
      eventCentral.listen(StudentDeleted, (_, { studentId }) => {
        if (studentId === calendar.values.schedulingParameters?.studentId) calendar.set({ schedulingParameters: null });
      }),
    );
    watch(['overriddenTeacherIdForScheduling', 'overriddenVehicleIdForScheduling'], () => this.#override());
    // The columns are fixed when a list is made, so it is replaced as a whole. While closed, the
    // new one waits for the next opening.
    const renew = () => {
      this.#list?.destroy();
      this.#list = undefined;
      this.#show();
    };
    // Its rows name the teachers once there are several.
    watch(['activeTeachers'], renew);
    this.whenDestroyed(eventCentral.listen(UserSettingsEdited, renew));
    watch(['selectedTeachersIds', 'selectedVehiclesIds'], () => this.#filter());
    this.whenDestroyed(
      eventCentral.listen(managerEvents.UserSettingChanged, (_, { key }) => {
        if (key === 'calendarFilterStudentList') this.#filter();
      }),
    );
  }
}
