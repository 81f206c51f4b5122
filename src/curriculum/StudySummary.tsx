/*
 * Shows the closing form of a student's course and mails its reports. `build` fills in what `file`
 * and `summary` hold, so the owner must set both beforehand; `#load` fetches the test, the
 * teacher's signature and the managers, and enables the buttons that depend on them. Date, manager
 * and signatures end up in the shared `summary` object, which this class doesn't save itself. The
 * comment on the internal test is different: it has its own button and is saved at once.
 */
import { controllerEvents } from '../core/events/controllerEvents';
import { UserError } from '../core/UserError';
import { validateEmailFormat } from '../core/Validation';
import { professionalManager } from '../managers/ProfessionalManager';
import { reportsManager } from '../managers/ReportsManager';
import { FAILED } from '../managers/reports/send';
import { settingsManager } from '../managers/SettingsManager';
import { teachersManager } from '../managers/TeachersManager';
import { testsManager } from '../managers/TestsManager';
import { LEGAL_MINIMUM_OF_LESSONS, type StudentFile } from '../model/StudentFile';
import type { StudyTasksSummarySignature } from '../model/StudyTasksSummarySignature';
import type { Test } from '../model/Test';
import { fromSeconds, toSeconds } from '../platform/DateUtils';
import { formatDate } from '../platform/formatDate';
import {
  alert,
  Button,
  Component,
  confirm,
  create,
  DateTimePickerField,
  FieldSet,
  SelectField,
  TextAreaField,
  TextField,
} from '../platform/ui';
import { ask } from '../ui/ask';
import { deliver } from '../ui/deliver';
import { run } from '../ui/run';
import { SignatureBox } from '../ui/SignatureBox';
import './StudySummary.css';

const { SignatureCreated, SignatureCreationRequested } = controllerEvents;

const COMPLETE = 2;

/**
 * Finds the id first and then loads that test with the student's person data; the nested entry is
 * asked for in status `COMPLETE`. Without an id the result is undefined, which leaves the comment
 * buttons disabled.
 */
async function loadInternalTest(studentFileId: number): Promise<Test | undefined> {
  const id = await testsManager.loadLastInternalTestIdByStudentFileId(studentFileId);
  if (!id) return undefined;
  return testsManager.loadEntryById(id, {
    associations: {
      studentEntry: {
        associations: {
          studentFile: { associations: { student: { associations: { person: {} } } } },
          entry: { fields: { conditions: { status: { equals: COMPLETE } } } },
        },
      },
    },
  });
}

const loadProfessional = (id: number) =>
  professionalManager.loadProfessionalByIdAndConfig(id, { associations: { person: {} } });

/** Whether the school is to have a report too. */
async function asksSchool(title: string): Promise<boolean> {
  // Without a valid address the question isn't asked, and the answer counts as no.
  const isReachable = validateEmailFormat(settingsManager.getUserSetting('schoolEmail'));
  return isReachable && (await confirm(title, 'האם לשלוח גם לבית ספר? '));
}

/** Whether reports reach the teacher himself; he has been told if they don't. */
async function canReachTeacher(): Promise<boolean> {
  if (validateEmailFormat(settingsManager.getUserSetting('myEmail'))) return true;
  await alert('שגיאה', 'כתובת אי-מייל לא תקינה. נא לעדכן בהגדרות.');
  return false;
}

/**
 * The end of the course: the teacher confirms that the student may take the internal test, the professional manager that
 * he has passed it, and all three sign.
 */
export class StudySummary extends Component {
  static override readonly tag: string = 'study-summary';

  file!: StudentFile;
  summary!: StudyTasksSummarySignature;
  /** Nobody signs before all tasks are done. */
  isComplete = false;
  /** Whether tasks or signatures were changed that aren't stored yet. */
  isChanged: (() => boolean) | undefined;

  /**
   * Undefined until `#load` has found a test; `#saveComments` relies on it.
   */
  #test: Test | undefined;
  /** Whom the stored summary names. */
  #storedProfessionalId = 0;

  readonly #student = create(SignatureBox, { onSign: () => void this.#sign(false) });
  /**
   * Has no `onSign`, unlike its neighbours: the teacher's signature is loaded from his own data
   * and not given here.
   */
  readonly #teacher = create(SignatureBox);
  readonly #professional = create(SignatureBox, { onSign: () => void this.#sign(true) });
  readonly #testDate = (<u />) as HTMLElement;
  readonly #comments = create(TextAreaField, { label: 'הערות', readOnly: true });
  readonly #save = create(Button, {
    icon: 'checkmark',
    text: 'שמור הערה',
    disabled: true,
    onTap: () => void this.#saveComments(),
  });
  readonly #edit = create(Button, {
    icon: 'Pencil',
    text: 'ערוך הערה',
    disabled: true,
    onTap: () => {
      this.#comments.readOnly = false;
      this.#comments.focus();
    },
  });
  readonly #mail = create(Button, {
    icon: 'Email',
    text: 'שליחה למייל (סיכום מ.פ)',
    disabled: true,
    onTap: () => void this.#mailSummary(),
  });
  readonly #professionals = create(SelectField<number>, { label: 'שם המנהל המקצועי' });

  protected override build(): void {
    const { file, summary } = this;
    // A minimum of 0 or less counts as not set: 0 gives the legal minimum, 30 stays 30.
    const lessons = file.minimumNumberOfLessons > 0 ? file.minimumNumberOfLessons : LEGAL_MINIMUM_OF_LESSONS;
    // The current time goes into the summary itself, so the picker and the sentence above it start
    // from the same value. This must come before `#showDate`, which reads it.
    summary.date ||= toSeconds(new Date());
    // Remembered before the select field can change the summary, for the comparison in
    // `#mailSummary`.
    this.#storedProfessionalId = summary.professionalId;
    this.#showDate();
    this.#student.signature = summary.studentSignature;
    this.#professional.signature = summary.professionalSignature;
    this.#student.disabled = !this.isComplete;
    this.#professional.disabled = !this.isComplete;
    this.append(
      <FieldSet
        title={'סיכום הלימוד ע"י מורה הנהיגה:'}
        instructions="שים לב: השמירה עבור נתוני סיכום הלימוד תתבצע רק אם כל המשימות בוצעו"
      >
        <div class="study-summary-text">
          {`ב. הנני לאשר כי התלמיד/ה למד/ה אצלי לפחות ${lessons} שיעורים (זמן לימוד לשיעור 40 דקות), ולאחר שוידאתי כי למד לפחות ${lessons} שיעורי נהיגה, ונמצא מתאים למבדק פנימי של המנהל המקצועי שאושר ונרשם ברישומי המפקח המחוזי`}
          <b>{`ג. הנני לאשר כי קיבלתי ${lessons} שיעורי נהיגה לפחות לפי כרטיס התלמיד כמצוין לעיל`}</b>
        </div>
        <TextField label="שם התלמיד/ה" readOnly value={file.student?.getFormattedName() ?? ''} />
        <TextField label="מספר ת.ז" readOnly value={String(file.student?.person?.idNum || '')} />
      </FieldSet>,
      <FieldSet title="חתימת התלמיד">{this.#student}</FieldSet>,
      <FieldSet title="חתימת המורה">{this.#teacher}</FieldSet>,
      <FieldSet>
        <div class="study-summary-text">
          <b>
            {'ד. התלמיד/ה נבדק/ה על ידי בתאריך '}
            {this.#testDate}
            {' ונמצא מתאים למבחן נהיגה מעשי ע"י רשות הרישוי'}
          </b>
        </div>
        <DateTimePickerField
          label="תאריך ושעת המבחן"
          isTimePicker
          dateFormat="d/m/y H:i"
          value={fromSeconds(summary.date)}
          onChange={(_, date) => {
            // A value that isn't a date leaves the summary as it was, and the sentence then shows
            // the old day again.
            if (date instanceof Date) summary.date = toSeconds(date);
            this.#showDate();
          }}
        />
        {this.#professionals}
      </FieldSet>,
      <FieldSet title="חתימת מנהל מקצועי">{this.#professional}</FieldSet>,
      <FieldSet title="הערת מבחן פנימי">
        {this.#comments}
        <div class="field-set-buttons">
          {this.#save}
          {this.#edit}
        </div>
      </FieldSet>,
      <FieldSet>
        <div class="field-set-buttons">
          <Button icon="print" text="הדפסת מטלות לימוד" onTap={() => void this.#mailTasks()} />
          {this.#mail}
        </div>
      </FieldSet>,
    );
  }

  protected override initialize(): void {
    void run(() => this.#load());
  }

  async #load(): Promise<void> {
    const { file, summary } = this;
    const { professionalId } = summary;
    // The four loads run side by side, and if one fails, nothing below is filled in. The named
    // manager is loaded apart from the options, since they may not contain him.
    const [test, teacherSignature, options, professional] = await Promise.all([
      loadInternalTest(file.id),
      teachersManager.loadTeacherSignatureByStudentFileId(file.defaultTeacherId),
      professionalManager.loadProfessionalsForSelectField(),
      professionalId ? loadProfessional(professionalId) : undefined,
    ]);
    // The box stays empty until the tasks are complete, though the mail button below judges by the
    // loaded signature either way.
    if (this.isComplete) this.#teacher.signature = teacherSignature;
    this.#test = test;
    if (test) {
      this.#comments.label = `${formatDate(test.getEntry().start, 'j/n/y H:i')}: `;
      this.#comments.value = test.testerComments;
    }
    this.#edit.disabled = !test;
    this.#save.disabled = !test;
    this.#professionals.options = options;
    // Who has left stays chosen.
    if (professional) this.#professionals.choose({ text: professional.getFormattedName(), value: professionalId });
    // Added after the options and the choice, so there is no listener yet while the field is being
    // filled. A cleared field gives 0, which `#mailSummary` treats as no manager.
    this.#professionals.on('change', (_, id) => {
      summary.professionalId = id ?? 0;
    });
    // Judged once, on loading. `#sign` doesn't touch the button, so a signature given now counts
    // for it at the next load.
    this.#mail.disabled = !(summary.studentSignature && summary.professionalSignature && teacherSignature);
  }

  #showDate(): void {
    this.#testDate.textContent = formatDate(this.summary.date, 'j/n/y');
  }

  /**
   * Serves the student and the professional manager alike; the flag tells the receiver of the
   * request which of the summary's two signatures is meant. If no signature comes back, the boxes
   * stay as they are.
   */
  async #sign(isProfessionalSignature: boolean): Promise<void> {
    const { summary } = this;
    const request = new SignatureCreationRequested({
      title: isProfessionalSignature ? 'חתימת מנהל מקצועי' : 'חתימת תלמיד',
      studyTasksSummarySignature: summary,
      isProfessionalSignature,
    });
    if (!(await ask(this, request, SignatureCreated))) return;
    // Both boxes are read anew from the summary, where the signatures are kept; the one that
    // wasn't signed simply gets its old value.
    this.#student.signature = summary.studentSignature;
    this.#professional.signature = summary.professionalSignature;
  }

  async #saveComments(): Promise<void> {
    // Present for certain, because the save button is enabled only when a test was loaded.
    const test = this.#test!;
    const before = test.testerComments;
    const isSaved = await run(async () => {
      test.testerComments = this.#comments.value;
      await testsManager.saveTest(test).catch((cause) => {
        // The test was changed before the attempt to save it, so its old text is put back on
        // failure. The field keeps what the user typed, ready for another try.
        test.testerComments = before;
        throw new UserError('ההערה לא נשמרה', { cause });
      });
    });
    if (!isSaved) return;
    this.#comments.readOnly = true;
    await alert('הערת מבחן פנימי', 'ההערה נשמרה');
  }

  /** The tasks go out as they are stored. */
  async #mailTasks(): Promise<void> {
    // Without an `isChanged` function the tasks count as unchanged.
    if (this.isChanged?.()) return alert('שגיאה', 'יש לשמור תחילה את השינויים במטלות');
    if (!(await canReachTeacher())) return;
    const sendToSchool = await asksSchool('טופס טסט');
    const { professionalId } = this.summary;
    // Turns true only when the chosen manager was loaded and his address is valid; otherwise the
    // question about him is skipped and the report goes out without him.
    let isReachable = false;
    await run(async () => {
      const professional = professionalId ? await loadProfessional(professionalId) : undefined;
      isReachable = validateEmailFormat(professional?.person?.email ?? '');
    });
    const isWanted = isReachable && (await confirm('טופס טסט', 'האם לשלוח גם למנהל מקצועי? '));
    // Left out altogether, not set to 0, when the manager is not to have a copy.
    const recipients = isWanted ? { sendToSchool, professionalId } : { sendToSchool };
    // An empty or false result of sending is turned into `FAILED` for `deliver`.
    await deliver(async () => (await reportsManager.sendStudyTasks(this.file.id, recipients)) || FAILED);
  }

  /** The summary goes out as it is stored, so a manager who was only just chosen isn't in it. */
  async #mailSummary(): Promise<void> {
    const { professionalId } = this.summary;
    // Has to come before the comparison: with nobody chosen and nobody stored both ids are 0 and
    // would pass as equal.
    if (!professionalId) return alert('שגיאה', 'לא נבחר מנהל מקצועי(בחר ושמור)');
    // With 4 stored, choosing 7 is refused here, and going back to 4 passes. The stored id is
    // taken in `build` alone, so a manager saved later counts once the form is built again.
    if (professionalId !== this.#storedProfessionalId) return alert('שגיאה', 'מנהל מקצועי לא נשמר');
    if (!(await canReachTeacher())) return;
    const sendToSchool = await asksSchool('מבחן פנימי');
    await deliver(async () => (await reportsManager.sendStudyTasksSummary(this.file.id, { sendToSchool })) || FAILED);
  }
}
