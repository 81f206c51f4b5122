import { controllerEvents } from '../../core/events/controllerEvents';
import { setFormFieldsFromModel, setModelFieldsFromForm } from '../../core/formValues';
import { texts } from '../../core/languages/languages';
import { isNumber } from '../../core/text';
import { validateIdNum } from '../../core/Validation';
import { peopleManager } from '../../managers/PeopleManager';
import { settingsManager } from '../../managers/SettingsManager';
import { studentsManager } from '../../managers/StudentsManager';
import { Person } from '../../model/Person';
import { Student } from '../../model/Student';
import { addMonths, toSeconds } from '../../platform/DateUtils';
import {
  alert,
  confirm,
  DateTimePickerField,
  Field,
  getFieldValue,
  NumberField,
  RadioField,
  SegmentedButton,
  Tab,
  TabPanel,
} from '../../platform/ui';
import { EditorScreen, type Refusal } from '../../ui/EditorScreen';
import { insists } from '../../ui/insists';
import { PickupPlaceField } from '../../ui/PickupPlaceField';
import { StudentCard } from '../card/StudentCard';
import { createDefaultFile } from './createDefaultFile';
import { OtherDetails, PersonalDetails } from './details';
import { HeldLicenses } from './HeldLicenses';
import { StudentFiles } from './StudentFiles';
import './StudentEditor.css';

const { StudentCreated, StudentDeleted, StudentEdited, StudentFileEdited, StudentFileEditRequested } = controllerEvents;

const LEAST_AGE_IN_MONTHS = 15 * 12;
const IDENTITY = ['firstName', 'lastName', 'idNum', 'gender'];
const PHONES = ['cellPhone', 'homePhone', 'workPhone', 'faxPhone'];
const COPIED_DATES = ['eyeDate', 'theoryDate', 'dmvDate', 'dmvInputDate', 'physicalDate'] as const;

/** A student's details, licences, study files and card. */
export class StudentEditor extends EditorScreen<Student> {
  static override readonly tag: string = 'student-editor';

  /** A new student where there is none. */
  existingStudentId: number | undefined;
  /** Opens on the card; the rest is loaded when it is looked at. */
  jumpToCard = false;

  /** Who has entries has licences and files too, whatever the identity fields say. */
  #hasEntries = false;
  #latestCheck = 0;

  protected override build(): void {
    const t = texts().editStudent;
    this.title = this.existingStudentId ? '' : 'צור תלמיד חדש';
    this.titleScale = 0.85;
    this.trashButtonVisible = true;
    this.append(
      <TabPanel active={this.jumpToCard ? 'card' : 'basic'} onActiveitemchange={(_panel, tab) => this.#turnTo(tab)}>
        <Tab name="basic" title={t.basicPanel_title} icon="About">
          <PersonalDetails />
        </Tab>
        <Tab name="others" title={t.others_title} icon="Ask-Question">
          <OtherDetails />
        </Tab>
        <Tab name="licenses" title={t.studentLicense_title} icon="Identity-Theft" disabled>
          <HeldLicenses />
        </Tab>
        <Tab name="files" title={t.studentFile_title} icon="Open-Folder" disabled>
          <StudentFiles />
        </Tab>
        {this.existingStudentId && (
          <Tab
            name="card"
            title={t.studentCardPanel_title}
            icon="Bill"
            onActivate={(tab) => void tab.get(StudentCard).load()}
          >
            <StudentCard studentId={this.existingStudentId} />
          </Tab>
        )}
      </TabPanel>,
    );
  }

  protected override initialize(): void {
    super.initialize();
    for (const name of IDENTITY) {
      for (const field of this.all(Field)) if (field.name === name) field.on('change', () => this.#checkIdentity());
    }
    this.listen(StudentFileEdited, ({ studentFileId }) =>
      this.run(() => this.get(StudentFiles).reload(studentFileId), { mask: false }),
    );
  }

  #turnTo(tab: Tab): void {
    this.addButtonVisible = tab.name === 'licenses' || tab.name === 'files';
    if (tab.name !== 'card' && !this.confirmButtonVisible) void this.#openDetails();
  }

  protected override async open(): Promise<void> {
    if (!this.jumpToCard) return this.#openDetails();
    this.confirmButtonVisible = false;
    await this.run(async () => {
      const name = await studentsManager.getStudentNameById(this.existingStudentId ?? 0);
      this.title = new Person(name ?? {}).getFormattedName();
    });
  }

  async #openDetails(): Promise<void> {
    this.confirmButtonVisible = true;
    await super.open();
    await this.#checkIdentity();
  }

  protected override load() {
    if (!this.existingStudentId) {
      const student = new Student();
      student.person = new Person();
      return student;
    }
    return studentsManager.loadStudentByIdAndConfig(this.existingStudentId, {
      associations: {
        person: {},
        place: { optional: true },
        studentLicense: {},
        studentFile: {
          associations: {
            vehicle: { optional: true, associations: { license: { optional: true } } },
            teacher: { optional: true, associations: { person: {} } },
          },
        },
      },
    });
  }

  protected override async fill(student: Student): Promise<void> {
    if (student.phantom) return;
    if (!student.files.getCount()) throw new Error('No student files');
    this.title = student.getFormattedName();
    setFormFieldsFromModel(student.person!, this);
    setFormFieldsFromModel(student, this);
    this.get(NumberField, 'existingBalance').value = Math.abs(student.existingBalance);
    this.get(SegmentedButton, 'existingBalanceCredit').pressed = student.existingBalance > 0 ? 'credit' : 'debit';
    this.get(PickupPlaceField).place = student.place;
    this.get(HeldLicenses).licenses = student.studentLicenses;
    this.get(StudentFiles).student = student;
    this.#hasEntries = await studentsManager.hasEntries(student.id);
  }

  #value(name: string): string {
    return String(getFieldValue(this, name) ?? '');
  }

  /** Not a number where there is none, or more than a number. */
  get #idNum(): number {
    return Number(this.#value('idNum').trim() || Number.NaN);
  }

  get #hasGender(): boolean {
    return this.all(RadioField).some(({ checked }) => checked);
  }

  /** Whether someone else has this identity number. */
  async #isTaken(): Promise<boolean> {
    const personId = await peopleManager.doesPersonExist(this.#idNum);
    return personId > 0 && personId !== this.record?.person?.id;
  }

  /** Licences and files belong to somebody: the tabs open once it is clear who that is. */
  async #checkIdentity(): Promise<void> {
    const check = ++this.#latestCheck;
    const isKnown =
      this.#hasEntries ||
      (this.record !== undefined &&
        validateIdNum(this.#idNum) &&
        this.#value('firstName') !== '' &&
        this.#value('lastName') !== '' &&
        this.#hasGender &&
        !(await this.#isTaken()));
    // Answers may overtake each other; the last one counts.
    if (check !== this.#latestCheck) return;
    for (const tab of this.all(Tab)) if (tab.name === 'licenses' || tab.name === 'files') tab.disabled = !isKnown;
  }

  protected override async validate(): Promise<Refusal | undefined> {
    const birthDate = this.get(DateTimePickerField, 'birthDate').value;
    if (!this.#hasGender) return { title: 'יש לבחור מין' };
    if (!PHONES.every((name) => isNumber(this.#value(name)))) return 'מספרי טלפון צריכים להכיל רק ספרות';
    if (birthDate && birthDate > addMonths(new Date(), -LEAST_AGE_IN_MONTHS)) return { title: 'תאריך לידה שגוי' };
    if (!validateIdNum(this.#idNum)) return { title: 'מספר תעודת זהות אינו תקין' };
    if (!this.#value('firstName')) return { title: 'יש להזין שם פרטי' };
    if (!this.#value('lastName')) return { title: 'יש להזין שם משפחה' };
    if (await this.#isTaken()) return { title: 'ת.ז. קיימת במערכת' };
    return undefined;
  }

  /** A student never is without a study file. */
  protected override async prepare(student: Student): Promise<boolean> {
    if (student.files.getCount()) return true;
    const file = await createDefaultFile(this);
    if (file) student.files.add(file);
    return file !== undefined;
  }

  protected override read(student: Student): void {
    const person = student.person!;
    setModelFieldsFromForm(this, person, ['id']);
    person.nickName = person.nickName.trim();
    setModelFieldsFromForm(this, student, ['id', 'personId']);
    const isCredit = this.get(SegmentedButton, 'existingBalanceCredit').pressed === 'credit';
    if (!isCredit && student.existingBalance) student.existingBalance *= -1;
    student.studentLicenses.setRecords(this.get(HeldLicenses).read());
  }

  protected override async save(student: Student): Promise<void> {
    student.place = await this.get(PickupPlaceField).resolve();
    if (!student.phantom) {
      await studentsManager.saveStudentWithoutStudentFiles(student);
      return;
    }
    student.creationDate = toSeconds(new Date());
    await studentsManager.saveStudent(student);
    this.get(StudentFiles).student = student;
  }

  protected override completion(student: Student) {
    const { id: studentId } = student;
    return this.existingStudentId
      ? new StudentEdited({ student, studentId })
      : new StudentCreated({ student, studentId });
  }

  protected override async conclude(student: Student, isNew: boolean): Promise<void> {
    const mayAsk = isNew && !this.inert && settingsManager.getUserSetting('insertDatesForNewStudent') === 1;
    if (mayAsk && (await confirm('', 'האם ברצונך להזין תאריכים לתיק הלימוד?'))) {
      this.fire(new StudentFileEditRequested({ studentFileId: student.files.first()!.id, jumpToCard: 'dates' }));
    } else super.conclude(student, isNew);
  }

  protected override async addItem(): Promise<void> {
    const { record: student } = this;
    if (this.get(TabPanel).activeTab?.name === 'licenses') return this.get(HeldLicenses).add();
    if (!student) return;
    const isStored = student.phantom ? await this.store(student) : await this.#addFile(student);
    if (isStored) this.fire(new StudentFileEditRequested({ studentFileId: student.files.allRecords.at(-1)!.id }));
  }

  /** Stores a further study file at once; what the form holds waits for its own confirmation. */
  async #addFile(student: Student): Promise<boolean> {
    const file = await createDefaultFile(this);
    if (!file) return false;
    const last = student.files.allRecords.at(-1);
    const copies =
      this.existingStudentId &&
      last &&
      (await confirm('תאריכי תיק לימוד', 'האם ברצונך להעתיק תאריכים מתיק לימוד קודם?'));
    if (copies) for (const name of COPIED_DATES) file[name] = last[name];
    return this.run(async () => {
      file.studentId = student.id;
      student.files.add(await studentsManager.saveStudentFile(file));
    });
  }

  protected override async trash(): Promise<void> {
    const { record: student } = this;
    if (!student || student.phantom || (await studentsManager.isInUse(student.id))) {
      return alert('לא ניתן למחוק תלמיד זה');
    }
    if (!(await insists(`הינך עומד למחוק תלמיד  ${student.getFormattedName()}`, ['חזור', 'אישור']))) return;
    (await this.run(() => studentsManager.deletingStudent(student.id))) &&
      this.complete(new StudentDeleted({ studentId: student.id }));
  }
}
