/*
 * Shows one student's details as a list of icon rows. The rows are built first, empty, and kept in
 * a map by key; then six loads start side by side and write into their own rows as they finish.
 * The load of the student goes on to the actual study file, which adds the agreement, the expiry
 * dates and, last, the verdict on the driving test. The student's id has to be set before the
 * panel is initialized, since later changes are not followed.
 */
import { roundToCents } from '../../core/money';
import { describeExpiry } from '../../managers/ExpiredDatesManager';
import { studentsManager } from '../../managers/StudentsManager';
import { teachersManager } from '../../managers/TeachersManager';
import { vehiclesManager } from '../../managers/VehiclesManager';
import type { Student } from '../../model/Student';
import type { StudentFile } from '../../model/StudentFile';
import { toSeconds } from '../../platform/DateUtils';
import { isPhone } from '../../platform/phone/device';
import { icon } from '../../platform/ui/icons';
import { Panel } from '../../platform/ui/Panel';
import { run } from '../../ui/run';
import { drawVerdict } from '../candidacy/verdict';
import './StudentInformationPanel.css';

/**
 * The order here is the order of the rows on screen.
 */
const lines = {
  name: { picture: 'Driver', label: 'שם' },
  address: { picture: 'home', label: 'כתובת' },
  phone: { picture: 'Phone', label: 'טלפון' },
  balance: { picture: 'scales', label: 'יתרה' },
  license: { picture: 'Identity-Theft', label: 'רישיון' },
  vehicle: { picture: 'Car', label: 'רכב' },
  agreement: { picture: 'Handshake', label: 'הסכם' },
  teacher: { picture: 'Classroom', label: 'מורה' },
  lessons: { picture: 'Steering-Wheel', label: 'מספר שיעורים' },
  tests: { picture: 'Graduation-Cap', label: 'מספר טסטים' },
  internalTests: { picture: 'Road', label: 'מספר מבחנים פנימיים' },
  theories: { picture: 'Report-Card', label: 'מספר תאוריות' },
};

type Line = keyof typeof lines;

/** These stand there before their values come. */
const ALWAYS: readonly Line[] = ['name', 'balance', 'agreement'];

/** A student at a glance: whose, how to reach, what is owed, and whether the driving test may come. */
export class StudentInformationPanel extends Panel {
  static override readonly tag: string = 'student-information-panel';

  studentId = 0;

  readonly #values = new Map<Line, HTMLElement>();
  readonly #list = (<ul class="student-information" />) as HTMLElement;

  /**
   * Writes a value and hides its row when there is none. Zero counts as none, so 0 lessons leaves
   * no row, whereas the balance arrives as text and a zero one still reads 0.00.
   */
  #set(line: Line, value: string | number | undefined): void {
    const place = this.#values.get(line)!;
    place.textContent = String(value || '');
    place.parentElement!.hidden = !value && !ALWAYS.includes(line);
  }

  async #showStudent(): Promise<void> {
    const { studentId } = this;
    // Teacher, vehicle and license are marked optional, as the panel has enough to show without
    // them.
    const students = await studentsManager.loadStudentsByConfig({
      associations: {
        person: {},
        studentFile: {
          associations: {
            studentFileAgreement: { associations: { agreement: {} } },
            teacher: { optional: true, associations: { person: {} } },
            vehicle: { optional: true, associations: { license: { optional: true } } },
          },
        },
      },
      fields: { conditions: { id: { equals: studentId } } },
    });
    const student = students.first();
    // The message takes the place of the name, and the rows that depend on the student stay as
    // they are.
    if (!student) return this.#set('name', 'התלמיד לא נמצא');
    this.#set('name', student.getFormattedName());
    this.#set('address', student.person?.getFormattedAddress());
    this.#set('phone', student.person?.getFormattedCellPhone());
    const file = student.getActualStudentFile();
    if (file) await this.#showFile(student, file);
  }

  async #showFile(student: Student, file: StudentFile): Promise<void> {
    this.#set('agreement', file.getCurrentAgreement()?.description);
    // With a single active teacher the name would tell nothing, so the row stays hidden; the same
    // goes for vehicle and license below.
    if (teachersManager.getNumberOfActiveTeachers() > 1) this.#set('teacher', student.getDefaultTeacher());
    if (vehiclesManager.getNumberOfActiveVehicles() > 1) {
      this.#set('vehicle', student.getVehicle());
      this.#set('license', student.getLicense());
    }
    // Set before the expiry dates are asked for, so that the file can reach its student while they
    // are worked out.
    file.student = student;
    this.#list.append(
      ...file.getExpiredDates().map((expired) => (
        <li>
          {icon('calendar')}
          <span>{describeExpiry(expired)}</span>
        </li>
      )),
    );
    // Judged as of now. The expiry rows are already in place while this loads, so the verdict
    // comes below them.
    const candidacy = await studentsManager.isStudentFileIdCandidateTest(file.id, toSeconds(new Date()));
    // The file's own state is written after the spread and so wins over the `isActive` of the
    // answer.
    this.#list.append(<li>{drawVerdict({ ...candidacy, isActive: file.active !== 0 }, student.person?.gender)}</li>);
  }

  protected override build(children: Node[]): void {
    this.title = 'פרטי תלמיד';
    this.width = isPhone() ? '16em' : '20em';
    this.height = '22.5em';
    for (const [line, { picture, label }] of Object.entries(lines)) {
      // A balance runs left to right so that its minus sign stays in front of the digits within
      // Hebrew text.
      const value = (<bdi dir={line === 'balance' ? 'ltr' : 'auto'} />) as HTMLElement;
      // `#set` relies on this entry, so rows must exist before the first load reports.
      this.#values.set(line as Line, value);
      this.#list.append(
        <li hidden={!ALWAYS.includes(line as Line)}>
          {icon(picture)}
          <span>{`${label}:\u00a0`}</span>
          {value}
        </li>,
      );
    }
    super.build([this.#list, ...children]);
  }

  protected override initialize(): void {
    const { studentId } = this;
    // Each load has a run of its own, without a mask, so a slow one does not hold back the other
    // rows.
    const fill = (work: () => Promise<void>) => void run(work, { mask: false });
    fill(() => this.#showStudent());
    fill(async () => this.#set('balance', roundToCents(await studentsManager.loadBalance(studentId)).toFixed(2)));
    fill(async () => this.#set('lessons', await studentsManager.loadNumberOfLessonsForStudent(studentId)));
    fill(async () => this.#set('tests', await studentsManager.loadNumberOfTestsForStudent(studentId, false, false)));
    // The last argument tells internal tests from the others, which are counted just above.
    fill(async () =>
      this.#set('internalTests', await studentsManager.loadNumberOfTestsForStudent(studentId, false, true)),
    );
    fill(async () => this.#set('theories', await studentsManager.loadNumberOfTheoriesForStudent(studentId, true)));
  }
}
