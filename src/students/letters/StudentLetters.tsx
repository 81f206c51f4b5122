import { texts } from '../../core/languages/languages';
import { sendAsAsked } from '../../core/Message';
import { validateEmailFormat } from '../../core/Validation';
import { reportsManager } from '../../managers/ReportsManager';
import { settingsManager } from '../../managers/SettingsManager';
import { Person } from '../../model/Person';
import { Student } from '../../model/Student';
import { alert, Button, Component, confirm, create, Panel } from '../../platform/ui';
import { askInPanel } from '../../platform/ui/askInPanel';
import type { Child } from '../../platform/ui/Component';
import { richText } from '../../platform/ui/richText';
import { requireNetwork } from '../../ui/requireNetwork';
import { run } from '../../ui/run';
import { writeLeavingLetter } from './leavingLetter';
import { linkLines } from './links';
import { hasTeacherAddress, isStudentAddress, mail } from './mail';
import './StudentLetters.css';

/** Whom a letter is for, as the form has it now, and the stored student with the files, where there is one. */
export interface Addressee {
  firstName: string;
  lastName: string;
  email: string;
  gender: number;
  student: Student | undefined;
}

const MALE = 0;
const LINE_BREAK = '\n\r';

/** Shows a letter, and answers whether it is to be sent. */
async function preview(title: string, letter: Child): Promise<boolean> {
  const makePanel = (answer: (isWanted: boolean) => void) =>
    create(Panel, {
      title,
      width: '21.5em',
      height: '30em',
      bottom: <Button text="שלח לתלמיד" look="strong" onTap={() => answer(true)} />,
      children: <div class="student-letter">{letter}</div>,
    });
  return (await askInPanel(makePanel)) ?? false;
}

const welcome = (student: Student) =>
  mail(
    () => reportsManager.sendingMessageForNewStudent(student),
    'שליחת ההודעה לתלמיד החדש נכשלה ',
    'הודעה לתלמיד החדש נשלחה בהצלחה ',
  );

/** Offers the letter for new students to one who has just been stored, or begins another course. */
export async function offerWelcome(student: Student): Promise<void> {
  if (!validateEmailFormat(student.person?.email ?? '')) return;
  if (!(await confirm('תלמיד חדש', 'האם ברצונך לשלוח מכתב לתלמיד החדש?'))) return;
  if (await requireNetwork()) await welcome(student);
}

/** What is written to a student from the editor: when he begins, when he leaves, and where the authorities are. */
export class StudentLetters extends Component {
  static override readonly tag: string = 'student-letters';

  addressee: (() => Addressee) | undefined;

  protected override build(): void {
    const t = texts().editStudent;
    const does = (work: () => Promise<void>) => () => void run(work, { mask: false });
    this.append(
      <Button text={t.studentLeavingLetterButton_text} onTap={does(() => this.#sayGoodbye())} />,
      <Button text={t.newStudentsLetterButton_text} onTap={does(() => this.#welcome())} />,
      <Button text={t.linksButton} onTap={does(() => this.#sendLinks())} />,
    );
  }

  async #welcome(): Promise<void> {
    const { firstName, lastName, email, gender } = this.addressee!();
    const [greeting, ...paragraphs] = settingsManager.getNewStudentLetter(gender === MALE ? 'male' : 'female');
    const letter = [
      <p dir="rtl">
        <b>
          <u>{`${greeting}${firstName} ${lastName}`}</u>
        </b>
      </p>,
      ...richText(paragraphs.join('')),
    ];
    if (!(await preview('מכתב לחדש/ה', letter)) || !(await requireNetwork())) return;
    if (!(await hasTeacherAddress()) || !(await isStudentAddress(email))) return;
    const student = new Student();
    student.person = new Person({ firstName, lastName, email, gender });
    await welcome(student);
  }

  /** The stored student with the first study file and its teacher; the user is told where there is none yet. */
  async #stored() {
    const { student } = this.addressee!();
    const file = student?.files.first();
    if (!student || !file) {
      await alert('שגיאה', 'יש לשמור תחילה את התלמיד עם תיק לימוד');
      return undefined;
    }
    // A file that was made or edited meanwhile doesn't bring the teacher along.
    await (await file.fetch('teacher'))?.fetch('person');
    return { student, file };
  }

  async #sayGoodbye(): Promise<void> {
    const stored = await this.#stored();
    if (!stored) return;
    let letter: HTMLElement[] = [];
    const isWritten = await run(async () => {
      letter = await writeLeavingLetter(stored.student, stored.file);
    });
    if (!isWritten || !(await preview('מכתב עזיבה', letter)) || !(await requireNetwork())) return;
    const { email } = this.addressee!();
    if (!(await isStudentAddress(email))) return;
    const paragraphs = letter.map(({ outerHTML }) => outerHTML);
    await mail(
      () => reportsManager.sendingMessageForStudentLeaving(paragraphs, email),
      'שליחת מכתב עזיבה נכשלה ',
      'מכתב עזיבה נשלח בהצלחה ',
    );
  }

  async #sendLinks(): Promise<void> {
    const stored = await this.#stored();
    if (!stored) return;
    const { firstName, lastName } = this.addressee!();
    const { teacher } = stored.file;
    const signed = `${teacher?.getFormattedName() ?? ''} ${teacher?.person?.getFormattedCellPhone() ?? ''} מורה לנהיגה`;
    const lines = [`שלום לך ${firstName} ${lastName}`, ...linkLines, signed];
    if (
      !(await preview(
        'קישורים',
        lines.map((line) => <p dir="rtl">{line}</p>),
      ))
    )
      return;
    const { person, messageType } = stored.student;
    await sendAsAsked(person!.getPhoneNumbersAsArray(), lines.join(LINE_BREAK), messageType);
  }
}
