/*
 * Shows a student's contact details and balance above a set of action buttons, and turns most taps
 * into events for whoever opened the panel. Actions about a file go through `#chooseFile`, which
 * finds the file first and emits its id. The debt button is the exception: it calls `remindOfDebt`
 * directly and leaves the panel open. Student, balance, entry and the candidacy listener are
 * looked at while building, so they have to be in place before that.
 */
import type { CalendarItem } from '../model/kinds/CalendarItem';
import { Lesson } from '../model/Lesson';
import type { Student } from '../model/Student';
import { Test } from '../model/Test';
import { TestOtherStudents } from '../model/TestOtherStudents';
import { isPhone } from '../platform/phone/device';
import { Button } from '../platform/ui/Button';
import type { ComponentEvents } from '../platform/ui/Component';
import { alert } from '../platform/ui/messageBox';
import { Panel } from '../platform/ui/Panel';
import { remindOfDebt } from '../ui/remindOfDebt';
import { run } from '../ui/run';
import './StudentDetailsPanel.css';

/** Who a student is and owes, with the ways on. It opens nothing itself, but says what was chosen and closes. */
export class StudentDetailsPanel extends Panel {
  static override readonly tag: string = 'calendar-studentdetailspanel';
  declare readonly events: ComponentEvents & {
    editStudentTapped: [];
    editStudentFileTapped: [studentFileId: number];
    editStudentFileAgreementTapped: [studentFileId: number];
    editStudentFileDatesTapped: [studentFileId: number];
    coronaSignatureTapped: [entry: CalendarItem];
    /** Offered only to who listens. */
    candidacyTapped: [studentFileId: number];
  };

  /** With its person. */
  student!: Student;
  /** What the student owes is below zero. */
  balance = 0;
  /** The item that the student was tapped on. */
  entry: CalendarItem | undefined;

  async #chooseFile(
    event:
      | 'editStudentFileTapped'
      | 'editStudentFileAgreementTapped'
      | 'editStudentFileDatesTapped'
      | 'candidacyTapped',
  ): Promise<void> {
    const files = await this.student.fetch('files');
    // An active file wins; a student with none, such as one who has left, still gets the first
    // file.
    const file = files.records.find(({ active }) => active) ?? files.first();
    // Without any file nothing is emitted and the panel stays open, so another action can be
    // chosen.
    if (!file) return alert('שגיאה', 'לתלמיד אין תיק לימוד');
    this.emit(event, file.id);
    void this.hide();
  }

  protected override build(): void {
    const { student, entry } = this;
    // Each action goes through `run` without a mask, whether it is synchronous or returns a
    // promise.
    const action = (text: string, picture: string, act: () => unknown) => (
      <Button look="plain" icon={picture} text={text} onTap={() => void run(act, { mask: false })} />
    );
    this.title = 'פרטי תלמיד';
    this.width = isPhone() ? '18em' : '20em';
    // Address or phone lines without a value are dropped, but the balance line is an array and so
    // shows even at 0.00. The `bdi` keeps the minus sign in its place within the right-to-left
    // text. The reminder takes the debt as a positive sum, so a balance of -150 is passed as 150.
    super.build([
      <div class="calendar-studentdetails">
        {[
          student.getFormattedName(),
          student.getFormattedAddress(),
          student.person?.getFormattedCellPhone(),
          ['יתרה: ', <bdi dir="ltr">{this.balance.toFixed(2)}</bdi>],
        ].map((line) => line && <p>{line}</p>)}
      </div>,
      <div class="calendar-studentactions">
        {action('תלמיד', 'Driver', () => {
          this.emit('editStudentTapped');
          void this.hide();
        })}
        {action('תיק לימוד', 'Open-Folder', () => this.#chooseFile('editStudentFileTapped'))}
        {action('הסכמים', 'Handshake', () => this.#chooseFile('editStudentFileAgreementTapped'))}
        {action('תאריכים  ', 'calendar', () => this.#chooseFile('editStudentFileDatesTapped'))}
        {this.hears('candidacyTapped') &&
          action('מועמד לטסט?', 'Graduation-Cap', () => this.#chooseFile('candidacyTapped'))}
        {action('חוב', 'Chat', () => remindOfDebt(student, -this.balance))}
        {(entry instanceof Lesson || entry instanceof Test || entry instanceof TestOtherStudents) &&
          action('קורונה', 'Stethoscope', () => {
            // The health declaration needs the item itself, so its button exists only for the
            // three kinds of entry tested above.
            this.emit('coronaSignatureTapped', entry);
            void this.hide();
          })}
      </div>,
    ]);
  }
}
