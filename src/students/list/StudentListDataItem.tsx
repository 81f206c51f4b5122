/*
 * Shows one student as a list row that is laid out once and refilled many times: `build` places
 * the elements, and `present` rewrites their contents for whichever student comes next. The
 * buttons are made once as well, and their handlers read the current student at the moment of the
 * tap, so a reused row needs no new handlers. A tap either fires an event through `eventCentral`
 * or directly opens a panel or starts a call. `present` has to run before a button is tapped or
 * `student` is read, because the student field starts without a value.
 */
import { controllerEvents } from '../../core/events/controllerEvents';
import { eventCentral } from '../../core/events/EventCentral';
import type { Colors } from '../../managers/colors';
import { userInterfaceManager } from '../../managers/UserInterfaceManager';
import type { Student } from '../../model/Student';
import type { StudentFile } from '../../model/StudentFile';
import { Button } from '../../platform/ui/Button';
import { Component, create } from '../../platform/ui/Component';
import { icon } from '../../platform/ui/icons';
import { run } from '../../ui/run';
import { IsStudentFileTestCandidate } from '../candidacy/IsStudentFileTestCandidate';
import { StudentInformationPanel } from './StudentInformationPanel';
import './StudentListDataItem.css';

const { ShowStudentCardRequested, StudentFileEditRequested } = controllerEvents;

const FEMALE = 1;

export type StudentDetail = 'vehicle' | 'teacher';

const details: Record<StudentDetail, { picture: string; valueOf: (student: Student) => string | undefined }> = {
  vehicle: { picture: 'Car', valueOf: (student) => student.getVehicle() },
  teacher: { picture: 'Classroom', valueOf: (student) => student.getDefaultTeacher() },
};

type FileTab = 'agreements' | 'dates' | 'studyTasks';

/** A student in the list. One row shows one student after another while the list scrolls. */
export class StudentListDataItem extends Component {
  static override readonly tag: string = 'student-list-data-item';

  showActions = true;

  #student!: Student;
  readonly #name = (<b class="student-name" />) as HTMLElement;
  readonly #details = (<div class="student-details" />) as HTMLElement;
  readonly #profile = this.#makeButton('user-male', 'פרטי תלמיד', () =>
    create(StudentInformationPanel, { studentId: this.#student.id }).show(),
  );
  /**
   * Exists even when the actions are not shown, because `present` sets its `hidden` without asking
   * whether it was ever appended.
   */
  readonly #phone = this.#makeButton('Phone', 'חייג', () =>
    userInterfaceManager.handleCallForPhoneNumbers(this.#student.person?.getPhoneNumbersAsArray() ?? []),
  );

  get student(): Student {
    return this.#student;
  }

  /**
   * The class is for styling and `ariaCurrent` for assistive technology; null removes the
   * attribute instead of leaving it as "false".
   */
  set selected(selected: boolean) {
    this.classList.toggle('selected', selected);
    this.ariaCurrent = selected ? 'true' : null;
  }

  /**
   * Writes each visible property anew, even when there is nothing to show, since the row may still
   * carry the colours, marks and details of the student before.
   */
  present(student: Student, shown: readonly StudentDetail[], colors: Colors | undefined): void {
    this.#student = student;
    // Colours come without the leading sign, so 'ff0000' becomes '#ff0000'; an empty string
    // removes the inline style left by the previous student.
    this.style.color = colors?.font ? `#${colors.font}` : '';
    this.style.background = colors?.background ? `#${colors.background}` : '';
    this.#profile.icon = student.person?.gender === FEMALE ? 'user-female' : 'user-male';
    this.#name.textContent = `${student.getFormattedName()}${student.registrationFees ? '' : ' !'}`;
    // Replaces the whole class name, so that marks of the previous student go. A sponsored first
    // file without other marks gives 'student-name sponsored'.
    this.#name.className = ['student-name', ...marksOf(student.files.first())].join(' ');
    this.#details.replaceChildren(
      ...shown.map((name) => (
        <span class="student-detail">
          {icon(details[name].picture)}
          {details[name].valueOf(student)}
        </span>
      )),
    );
    // A student without a person gives undefined here, which hides the button just as having no
    // numbers does.
    this.#phone.hidden = !student.person?.doesHavePhoneNumbers();
  }

  #makeButton(picture: string, ariaLabel: string, tap: () => unknown): Button {
    return create(Button, {
      icon: picture,
      ariaLabel,
      look: 'plain',
      onTap: () => void run(tap, { mask: false }),
    });
  }

  #makeActions(): Button[] {
    const fileButton = (picture: string, label: string, act: (studentFileId: number) => void) =>
      this.#makeButton(picture, label, () => {
        // Looked up at the tap and not when the button is made, as the row's student changes.
        // Without a file the tap does nothing.
        const file = this.#student.getActualStudentFile();
        if (file) act(file.id);
      });
    // Called twice: once while the buttons are made, to fix the tab, and again on a tap with the
    // file's id. Without a tab the spread adds nothing, so the request has no `jumpToCard` key at
    // all.
    const edit = (jumpToCard?: FileTab) => (studentFileId: number) =>
      eventCentral.fire(this, new StudentFileEditRequested({ studentFileId, ...(jumpToCard && { jumpToCard }) }));
    return [
      this.#makeButton('Bill', 'כרטסת', () =>
        eventCentral.fire(this, new ShowStudentCardRequested({ studentId: this.#student.id })),
      ),
      fileButton('Open-Folder', 'תיק תלמיד', edit()),
      fileButton('Handshake', 'הסכמים', edit('agreements')),
      fileButton('calendar', 'תאריכים', edit('dates')),
      fileButton('Graduation-Cap', 'מועמד לטסט?', (studentFileId) =>
        create(IsStudentFileTestCandidate, { studentFileId }).show(),
      ),
      fileButton('Checklist', 'מטלות לימוד', edit('studyTasks')),
      this.#phone,
    ];
  }

  protected override build(): void {
    this.append(
      <div class="student-title">
        {this.#profile}
        {this.#name}
      </div>,
      this.#details,
    );
    // Read only once, while building; changing `showActions` later neither adds nor removes the
    // buttons.
    if (!this.showActions) return;
    this.classList.add('with-actions');
    this.append(<div class="student-actions">{this.#makeActions()}</div>);
  }
}

/** Lines around the name tell of the student's first file. */
function marksOf(file: StudentFile | undefined): string[] {
  if (!file) return [];
  const marks = [];
  if (file.isControlConversionOrRenewal) marks.push('control-or-renewal');
  if (file.sponsorId > 0) marks.push('sponsored');
  if (file.hasPassedInternalTest()) marks.push('passed-internal-test');
  return marks;
}
