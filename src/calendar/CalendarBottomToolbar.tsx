/*
 * Offers the controls below the calendar and keeps their labels in step with the shared state.
 * Handlers write to the state, and watchers turn its changes back into button text and visibility,
 * so a change made elsewhere shows here too. A financial document is created at once if a student
 * is being scheduled; otherwise it is parked in the state and the student list opens to find one.
 */
import { eventCentral } from '../core/events/EventCentral';
import type { EventClass } from '../core/events/event';
import { managerEvents } from '../core/events/managerEvents';
import { studentsManager } from '../managers/StudentsManager';
import { Button } from '../platform/ui/Button';
import { Component, create } from '../platform/ui/Component';
import { run } from '../ui/run';
import { BackupButton } from './BackupButton';
import type { CalendarState } from './CalendarState';
import type { CalendarStudentList } from './CalendarStudentList';
import { chooseEntryType } from './chooseEntryType';
import { chooseDocument, getUsualDocument, type PendingDocument } from './documentTypes';
import { createStudentDocument } from './entryCreation';
import { ENTRY_TYPES_OPTIONS } from './newEntryTypes';
import './CalendarBottomToolbar.css';

const { MeetingCreated, LectureCreated, TestOtherStudentsCreated } = managerEvents;

/** Whom to schedule, what a tap on a free time creates, and the till. */
export class CalendarBottomToolbar extends Component {
  static override readonly tag: string = 'calendar-bottomtoolbar';

  calendar!: CalendarState;
  studentList!: CalendarStudentList;

  readonly #students = create(Button, {
    id: 'calendarStudentsIcon',
    icon: 'Driver',
    // A tap opens or closes the list, while holding drops the student being scheduled and the
    // search.
    onTap: () => this.#toggleStudentList(),
    onHold: () => this.#forgetStudent(),
  });
  readonly #backup = create(BackupButton);
  readonly #entryType = create(Button, { look: 'strong', onTap: () => void this.#chooseEntryType() });
  readonly #cash = create(Button, {
    icon: 'Shekel',
    look: 'plain',
    ariaLabel: 'תקבול',
    // A tap takes the usual document without asking, while holding lets the user choose one beside
    // this button. Both hand `#write` a promise that is already under way.
    onTap: () => void this.#write(getUsualDocument()),
    onHold: () => void this.#write(chooseDocument(this.#cash)),
  });

  /** Out of the way while a time waits for its student. */
  readonly #others = (
    <div class="calendar-otherbuttons">{[this.#backup, this.#entryType, this.#cash]}</div>
  ) as HTMLElement;

  /** Whatever waited for a student waits no more. */
  #toggleStudentList(): void {
    const { isStudentListOpen } = this.calendar.values;
    // All three change together. Clearing `preselectedDateTime` also brings back the other buttons
    // through the watcher below, and the filter toolbar through its own.
    this.calendar.set({ isStudentListOpen: !isStudentListOpen, preselectedDateTime: null, pendingDocument: null });
  }

  #forgetStudent(): void {
    this.studentList.clearSearch();
    this.calendar.set({ schedulingParameters: null });
  }

  /** The name of the student being scheduled, in two lines. */
  async #showStudent(): Promise<void> {
    const { schedulingParameters: scheduled } = this.calendar.values;
    const student =
      scheduled?.studentId && !scheduled.willBeNullSoon
        ? await studentsManager.loadStudentByIdAndConfig(scheduled.studentId, { associations: { person: {} } })
        : undefined;
    // The load takes time, and the scheduling may change meanwhile. If student 5 is replaced by 8
    // before 5 has loaded, the answer for 5 is dropped here, and the call that the change started
    // shows 8.
    if (scheduled !== this.calendar.values.schedulingParameters) return;
    const { firstName = '', lastName = '' } = student?.person ?? {};
    this.#students.text = student ? `${firstName}\n${lastName}` : 'תלמידים';
    this.#students.classList.toggle('calendar-scheduled', student !== undefined);
  }

  #showEntryType(): void {
    const { entryTypeForNewEntries } = this.calendar.values;
    // Every entry type that the state can hold needs an option in this list; without one, the
    // destructuring throws.
    const { iconCls, name } = ENTRY_TYPES_OPTIONS.find(({ entryType }) => entryType === entryTypeForNewEntries)!;
    this.#entryType.icon = iconCls;
    this.#entryType.text = name;
  }

  async #chooseEntryType(): Promise<void> {
    const chosen = await chooseEntryType(this.#entryType);
    if (chosen) this.calendar.set({ entryTypeForNewEntries: chosen });
  }

  /** For the student being scheduled, or the one who is chosen next. */
  async #write(choice: Promise<PendingDocument | undefined>): Promise<void> {
    await run(
      async () => {
        const document = await choice;
        // Read after the choice is made, so whoever is being scheduled at that moment gets the
        // document, not whoever was when the button was pressed.
        const studentId = this.calendar.values.schedulingParameters?.studentId;
        if (document && studentId) {
          await createStudentDocument({ ...document, studentId });
        } else if (document) {
          this.studentList.clearSearch();
          // Set directly and not through `#toggleStudentList`, which would clear the pending
          // document and close a list that is already open.
          this.calendar.set({ pendingDocument: document, isStudentListOpen: true });
        }
      },
      { mask: false },
    );
  }

  protected override build(): void {
    this.role = 'toolbar';
    this.append(this.#students, this.#others);
    // Watchers hear only of changes, so the initial type and student have to be shown here.
    this.#showEntryType();
    void this.#showStudent();
  }

  protected override initialize(): void {
    const { calendar } = this;
    this.whenDestroyed(calendar.watch(['entryTypeForNewEntries'], () => this.#showEntryType()));
    this.whenDestroyed(
      calendar.watch(['preselectedDateTime'], () => {
        // The students button stays visible, so a tap on it can still give up the waiting time.
        this.#others.hidden = calendar.values.preselectedDateTime !== null;
      }),
    );
    this.whenDestroyed(
      calendar.watch(['schedulingParameters'], () => void run(() => this.#showStudent(), { mask: false })),
    );
    const kinds: EventClass[] = [MeetingCreated, LectureCreated, TestOtherStudentsCreated];
    // Once one of these entries exists, the next one starts from the default type again. If that
    // is already the current type, `set` finds no change and no watcher runs.
    for (const event of kinds) this.whenDestroyed(eventCentral.listen(event, () => calendar.resetEntryType()));
  }
}
