import { sendMessage } from '../core/Message';
import { messageKey, messagesManager } from '../managers/MessagesManager';
import { studentsManager } from '../managers/StudentsManager';
import type { CalendarItem } from '../model/CalendarItem';
import { Lesson } from '../model/Lesson';
import type { Student } from '../model/Student';
import { Test } from '../model/Test';
import { TestOtherStudents } from '../model/TestOtherStudents';
import { isPhone } from '../platform/phone/device';
import { Button } from '../platform/ui/Button';
import type { ComponentEvents } from '../platform/ui/Component';
import { alert, ask } from '../platform/ui/messageBox';
import { Panel } from '../platform/ui/Panel';
import { run } from '../ui/run';
import './StudentDetailsPanel.css';

/** Reminds a student of a debt, in the student's language and by the way that the student prefers. */
async function remindOfDebt(student: Student, debt: number): Promise<void> {
  const [file] = await studentsManager.loadStudentFilesByConfig({
    associations: { teacher: { optional: true, associations: { person: {} } } },
    fields: { conditions: { studentId: { equals: student.id }, active: { equals: 1 } } },
  });
  const template = messagesManager.getMessage(messageKey(student.messageLanguage, 'Debt')) ?? '{}';
  const { part1, part2, part3, part4 } = JSON.parse(template) as Record<string, string>;
  const date = student.writeDate(new Date());
  const teacher = file?.teacher?.getFormattedName();
  const text = [part1, student.getFormattedName(), part2, date, part3, debt, part4, teacher].filter(Boolean).join(' ');
  await sendMessage(student.person?.getPhoneNumbersAsArray() ?? [], text, student.messageType);
}

/** Who a student is and owes, with the ways on. It opens nothing itself, but says what was chosen and closes. */
export class StudentDetailsPanel extends Panel {
  static override readonly tag: string = 'calendar-studentdetailspanel';
  declare readonly events: ComponentEvents & {
    editStudentTapped: [];
    editStudentFileTapped: [studentFileId: number];
    editStudentFileAgreementTapped: [studentFileId: number];
    editStudentFileDatesTapped: [studentFileId: number];
    coronaSignatureTapped: [entry: CalendarItem];
  };

  /** With its person. */
  student!: Student;
  /** What the student owes is below zero. */
  balance = 0;
  /** The item that the student was tapped on. */
  entry: CalendarItem | undefined;

  async #chooseFile(
    event: 'editStudentFileTapped' | 'editStudentFileAgreementTapped' | 'editStudentFileDatesTapped',
  ): Promise<void> {
    const files = await this.student.fetch('files');
    const file = files.records.find(({ active }) => active) ?? files.first();
    if (!file) return alert('שגיאה', 'לתלמיד אין תיק לימוד');
    this.emit(event, file.id);
    void this.hide();
  }

  async #remind(): Promise<void> {
    if (this.balance >= 0) return;
    const isSure = await ask({
      message: 'שליחת מסרון על החוב לתלמיד',
      choices: [
        { text: 'ביטול', value: false },
        { text: 'אישור', value: true, look: 'strong' },
      ],
    });
    if (isSure) await remindOfDebt(this.student, -this.balance);
  }

  protected override build(): void {
    const { student, entry } = this;
    const action = (text: string, picture: string, act: () => unknown) => (
      <Button look="plain" icon={picture} text={text} onTap={() => void run(act, { mask: false })} />
    );
    this.title = 'פרטי תלמיד';
    this.width = isPhone() ? '18em' : '20em';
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
        {action('חוב', 'Chat', () => this.#remind())}
        {(entry instanceof Lesson || entry instanceof Test || entry instanceof TestOtherStudents) &&
          action('קורונה', 'Stethoscope', () => {
            this.emit('coronaSignatureTapped', entry);
            void this.hide();
          })}
      </div>,
    ]);
  }
}
