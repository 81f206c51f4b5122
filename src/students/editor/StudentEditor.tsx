/*
 * Edits one student in a tabbed form, or shows just the card until another tab is turned to. A new
 * student begins as a phantom record in memory; a stored one is loaded with its associations and
 * spread over the fields by `fill`. `validate` refuses bad input, `prepare` makes sure of a study
 * file, `read` takes the fields back into the record and `save` writes it. Further study files are
 * stored at once, apart from the form, so an existing student is saved without them. The licences
 * and files tabs stay disabled until `#checkIdentity` finds a full, unused identity or existing
 * entries.
 */
import { controllerEvents } from '../../core/events/controllerEvents';
import { texts } from '../../core/languages/languages';
import { validateIdNum } from '../../core/Validation';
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
  NumberField,
  RadioField,
  SegmentedButton,
  Tab,
  TabPanel,
} from '../../platform/ui';
import { insists } from '../../ui/insists';
import { PersonEditor } from '../../ui/PersonEditor';
import { PickupPlaceField } from '../../ui/PickupPlaceField';
import type { Refusal } from '../../ui/refuse';
import { StudentCard } from '../card/StudentCard';
import { type Addressee, offerWelcome } from '../letters/StudentLetters';
import { createDefaultFile } from './createDefaultFile';
import { OtherDetails, PersonalDetails } from './details';
import { HeldLicenses } from './HeldLicenses';
import { StudentFiles } from './StudentFiles';
import './StudentEditor.css';

const { StudentCreated, StudentDeleted, StudentEdited, StudentFileEdited, StudentFileEditRequested } = controllerEvents;

/**
 * 180 months. `validate` refuses a birth date later than this long before now.
 */
const LEAST_AGE_IN_MONTHS = 15 * 12;
/**
 * A change in one of these fields can open or close the licences and files tabs.
 */
const IDENTITY = ['firstName', 'lastName', 'idNum', 'gender'];
/**
 * `as const` keeps the literal names, so that `file[name] = last[name]` in `#addFile` is checked
 * against the fields of a study file.
 */
const COPIED_DATES = ['eyeDate', 'theoryDate', 'dmvDate', 'dmvInputDate', 'physicalDate'] as const;

/** A student's details, licences, study files and card. */
export class StudentEditor extends PersonEditor<Student> {
  static override readonly tag: string = 'student-editor';

  /** Opens on the card; the rest is loaded when it is looked at. */
  jumpToCard = false;

  /** Who has entries has licences and files too, whatever the identity fields say. */
  #hasEntries = false;
  /** Whether the student was entered here. */
  #isNewcomer = false;
  /**
   * Number of the newest identity check; an older one that ends late sees that it was overtaken.
   */
  #latestCheck = 0;
  protected override readonly ownFields = ['pickupPlace', 'licenseSelectfield'];

  protected override build(): void {
    const t = texts().editStudent;
    this.title = this.recordId ? '' : 'צור תלמיד חדש';
    // Fixed here and not changed by saving: `addItem` may store a new student long before the form
    // is confirmed, and `completion` must still report a creation then.
    this.#isNewcomer = !this.recordId;
    this.titleScale = 0.85;
    this.trashButtonVisible = true;
    this.append(
      <TabPanel active={this.jumpToCard ? 'card' : 'basic'} onActiveitemchange={(_panel, tab) => this.#turnTo(tab)}>
        <Tab name="basic" title={t.basicPanel_title} icon="About">
          <PersonalDetails />
        </Tab>
        <Tab name="others" title={t.others_title} icon="Ask-Question">
          <OtherDetails addressee={() => this.#addressee} />
        </Tab>
        <Tab name="licenses" title={t.studentLicense_title} icon="Identity-Theft" disabled>
          <HeldLicenses />
        </Tab>
        <Tab name="files" title={t.studentFile_title} icon="Open-Folder" disabled>
          <StudentFiles email={() => this.text('email')} />
        </Tab>
        {this.recordId > 0 && this.#makeCard()}
      </TabPanel>,
    );
  }

  #makeCard() {
    return (
      <Tab
        name="card"
        title={texts().editStudent.studentCardPanel_title}
        icon="Bill"
        onActivate={(tab) => void tab.get(StudentCard).load()}
      >
        <StudentCard studentId={this.recordId} />
      </Tab>
    ) as Tab;
  }

  override askedAgain({ jumpToCard }: { jumpToCard?: boolean }): void {
    this.get(TabPanel).activate(jumpToCard ? 'card' : 'basic');
  }

  protected override initialize(): void {
    super.initialize();
    for (const name of IDENTITY) {
      // There is no stop at the first match, because the two gender buttons share one name and
      // both must be listened to.
      for (const field of this.all(Field)) if (field.name === name) field.on('change', () => this.#checkIdentity());
    }
    this.listen(StudentFileEdited, ({ studentFileId }) =>
      this.run(() => this.get(StudentFiles).reload(studentFileId), { mask: false }),
    );
    // What was done above it may have moved the balance.
    this.whenBack(() => {
      const { activeTab } = this.get(TabPanel);
      if (activeTab?.name === 'card') void activeTab.get(StudentCard).load({ mask: false, fromTop: false });
    });
  }

  #turnTo(tab: Tab): void {
    this.addButtonVisible = tab.name === 'licenses' || tab.name === 'files';
    // The confirm button doubles as the mark that the details were opened. `open` hides it when
    // starting on the card, so the first turn to another tab loads the details and later turns
    // don't.
    if (tab.name !== 'card' && !this.confirmButtonVisible) void this.#openDetails();
  }

  protected override async open(): Promise<void> {
    // Starting on the card fetches only the name for the title; record and fields stay unloaded
    // until `#turnTo` asks for them.
    if (!this.jumpToCard) return this.#openDetails();
    this.confirmButtonVisible = false;
    await this.run(async () => {
      const name = await studentsManager.getStudentNameById(this.recordId);
      this.title = new Person(name ?? {}).getFormattedName();
    });
  }

  async #openDetails(): Promise<void> {
    // Set before the first await, so that turning to yet another tab during the load doesn't start
    // a second one.
    this.confirmButtonVisible = true;
    await super.open();
    // Has to follow the load: the check reads the record, the filled fields and `#hasEntries`.
    await this.#checkIdentity();
  }

  protected override load() {
    if (!this.recordId) return new Student();
    return studentsManager.loadStudentByIdAndConfig(this.recordId, {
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
    // A new student has nothing to show, and leaving here keeps the preset values of the fields.
    if (student.phantom) return;
    if (!student.files.getCount()) throw new Error('No student files');
    this.title = student.getFormattedName();
    await super.fill(student);
    // The signed balance is split into an amount and a button: -250 becomes 250 with debit, 250
    // becomes 250 with credit, and 0 counts as debit. `read` joins the two again.
    this.get(NumberField, 'existingBalance').value = Math.abs(student.existingBalance);
    this.get(SegmentedButton, 'existingBalanceCredit').pressed = student.existingBalance > 0 ? 'credit' : 'debit';
    this.get(PickupPlaceField).place = student.place;
    this.get(HeldLicenses).licenses = student.studentLicenses;
    this.get(StudentFiles).student = student;
    this.#hasEntries = await studentsManager.hasEntries(student.id);
  }

  get #hasGender(): boolean {
    return this.all(RadioField).some(({ checked }) => checked);
  }

  /**
   * Read from the fields at each call, so letters use what is typed now, even if it isn't stored.
   * The student itself is given only once it has been stored.
   */
  get #addressee(): Addressee {
    const { record } = this;
    return {
      firstName: this.text('firstName'),
      lastName: this.text('lastName'),
      email: this.text('email'),
      gender: Number(this.text('gender')),
      student: record && !record.phantom ? record : undefined,
    };
  }

  /** Licences and files belong to somebody: the tabs open once it is clear who that is. */
  async #checkIdentity(): Promise<void> {
    const check = ++this.#latestCheck;
    // Existing entries settle it at once. Otherwise the checks on the form come first, and the
    // lookup of the number runs only when all of them pass.
    const isKnown =
      this.#hasEntries ||
      (this.record !== undefined &&
        validateIdNum(this.idNum) &&
        this.text('firstName') !== '' &&
        this.text('lastName') !== '' &&
        this.#hasGender &&
        !(await this.isIdNumTaken()));
    // Answers may overtake each other; the last one counts.
    if (check !== this.#latestCheck) return;
    for (const tab of this.all(Tab)) if (tab.name === 'licenses' || tab.name === 'files') tab.disabled = !isKnown;
  }

  protected override async validate(): Promise<Refusal | undefined> {
    const { value: birthDate } = this.get(DateTimePickerField, 'birthDate');
    // On 10 March 2026 the limit is 10 March 2011: someone born in June 2011 is refused, someone
    // born in 2010 is not. An empty date is let through.
    const isTooYoung = birthDate && birthDate > addMonths(new Date(), -LEAST_AGE_IN_MONTHS);
    // The first refusal in this order is the one returned. `??` stops there, so the lookup for a
    // taken number is made only when nothing else is wrong.
    return (
      (this.#hasGender ? undefined : this.about('gender', { title: 'יש לבחור מין' })) ??
      this.hasBadPhone('מספרי טלפון צריכים להכיל רק ספרות') ??
      (isTooYoung ? this.about('birthDate', { title: 'תאריך לידה שגוי' }) : undefined) ??
      this.hasBadIdNum({ title: 'מספר תעודת זהות אינו תקין' }) ??
      this.lacks('firstName', { title: 'יש להזין שם פרטי' }) ??
      this.lacks('lastName', { title: 'יש להזין שם משפחה' }) ??
      (await this.isTaken({ title: 'ת.ז. קיימת במערכת' }))
    );
  }

  /** A student never is without a study file. */
  protected override async prepare(student: Student): Promise<boolean> {
    // False means that no file came about, for instance because a choice was cancelled; the
    // student then has none to be stored with.
    if (student.files.getCount()) return true;
    const file = await createDefaultFile(this);
    if (file) student.files.add(file);
    return file !== undefined;
  }

  protected override read(student: Student): void {
    super.read(student);
    const person = student.person!;
    person.nickName = person.nickName.trim();
    // The button gives the sign, whatever was typed.
    const balance = Math.abs(student.existingBalance);
    const isCredit = this.get(SegmentedButton, 'existingBalanceCredit').pressed === 'credit';
    // Typed as 250 or -250, debit gives -250 and credit gives 250. Subtracting from 0 avoids the
    // negative zero that `-balance` would give for an empty balance.
    student.existingBalance = isCredit ? balance : 0 - balance;
    student.studentLicenses.setRecords(this.get(HeldLicenses).read());
  }

  protected override async store(student: Student): Promise<boolean> {
    // Noted before storing, since a stored student is no longer a phantom and the welcome is meant
    // for new ones.
    const isNew = student.phantom;
    const isStored = await super.store(student);
    if (isStored && isNew) await offerWelcome(student);
    return isStored;
  }

  protected override async save(student: Student): Promise<void> {
    // Resolved ahead of the branch, because both ways of saving need the place.
    student.place = await this.get(PickupPlaceField).resolve();
    if (!student.phantom) {
      await studentsManager.saveStudentWithoutStudentFiles(student);
      return;
    }
    // Only a first save gets here. The file list, the title and the card tab were left out while
    // there was no stored student, so they are made up for after saving.
    student.creationDate = toSeconds(new Date());
    await studentsManager.saveStudent(student);
    this.get(StudentFiles).student = student;
    this.title = student.getFormattedName();
    this.get(TabPanel).add(this.#makeCard());
  }

  protected override completion(student: Student) {
    const { id: studentId } = student;
    // Asks `#isNewcomer` and not `phantom`, which no longer tells a newcomer once the student was
    // stored through `addItem`.
    return this.#isNewcomer ? new StudentCreated({ student, studentId }) : new StudentEdited({ student, studentId });
  }

  protected override async conclude(student: Student, isNew: boolean): Promise<void> {
    // The question is put only for a new student, while this screen is still in use and the
    // setting is 1. A yes opens the dates of the first study file; in every other case the base
    // class concludes.
    const mayAsk = isNew && !this.inert && settingsManager.getUserSetting('insertDatesForNewStudent') === 1;
    if (mayAsk && (await confirm('', 'האם ברצונך להזין תאריכים לתיק הלימוד?'))) {
      this.fire(new StudentFileEditRequested({ studentFileId: student.files.first()!.id, jumpToCard: 'dates' }));
    } else super.conclude(student, isNew);
  }

  protected override async addItem(): Promise<void> {
    const { record: student } = this;
    if (this.get(TabPanel).activeTab?.name === 'licenses') return this.get(HeldLicenses).add();
    if (!student) return;
    // A new student has to be stored before a file can be edited, and brings the first file along.
    // A stored one gets a further file. Either way the last file in the collection is opened.
    const isStored = student.phantom ? await this.store(student) : await this.#addFile(student);
    if (isStored) this.fire(new StudentFileEditRequested({ studentFileId: student.files.allRecords.at(-1)!.id }));
  }

  /** Stores a further study file at once; what the form holds waits for its own confirmation. */
  async #addFile(student: Student): Promise<boolean> {
    const file = await createDefaultFile(this);
    if (!file) return false;
    // Taken before the new file is added, or it would be the new file itself.
    const last = student.files.allRecords.at(-1);
    const copies =
      !this.#isNewcomer && last && (await confirm('תאריכי תיק לימוד', 'האם ברצונך להעתיק תאריכים מתיק לימוד קודם?'));
    if (copies) for (const name of COPIED_DATES) file[name] = last[name];
    const isStored = await this.run(async () => {
      // The file needs its owner before it is saved. What the manager hands back, not the local
      // draft, joins the collection, so that `addItem` finds an id on it.
      file.studentId = student.id;
      student.files.add(await studentsManager.saveStudentFile(file));
    });
    if (isStored) await offerWelcome(student);
    return isStored;
  }

  protected override async trash(): Promise<void> {
    const { record: student } = this;
    // `||` keeps this order: without a record or a stored student there is no id to ask about.
    if (!student || student.phantom || (await studentsManager.isInUse(student.id))) {
      return alert('לא ניתן למחוק תלמיד זה');
    }
    if (!(await insists(`הינך עומד למחוק תלמיד  ${student.getFormattedName()}`, ['חזור', 'אישור']))) return;
    // Completion is reported only if the deletion went through; otherwise the editor stays as it
    // is.
    (await this.run(() => studentsManager.deletingStudent(student.id))) &&
      this.complete(new StudentDeleted({ studentId: student.id }));
  }
}
