/*
 * Edits one study file on four tabs: basic data, official dates, agreements and study tasks.
 * Loading brings the file with its student, teacher, vehicle and sponsor; filling then sets the
 * options, the stored values and the stored choices, and narrows the vehicles to those of the
 * chosen teacher. A change of teacher repeats the narrowing, and a change of vehicle updates the
 * licence shown. Agreements and tasks are loaded when their tab is active and stored together with
 * the file. When the user returns from another screen, the options are renewed while the entries
 * stay.
 */
import { controllerEvents } from '../../core/events/controllerEvents';
import { texts } from '../../core/languages/languages';
import { getDataForSelectFromStore } from '../../core/selectOptions';
import { StudyTasks } from '../../curriculum/StudyTasks';
import { sponsorsManager } from '../../managers/SponsorsManager';
import { studentsManager } from '../../managers/StudentsManager';
import { teachersManager } from '../../managers/TeachersManager';
import { vehiclesManager } from '../../managers/VehiclesManager';
import type { PersonRole } from '../../model/kinds/PersonRole';
import type { StudentFile } from '../../model/StudentFile';
import type { Vehicle } from '../../model/Vehicle';
import { today } from '../../platform/DateUtils';
import {
  alert,
  Button,
  CheckboxField,
  create,
  DateTimePickerField,
  Field,
  FieldSet,
  Form,
  NumberField,
  SelectField,
  Tab,
  TabPanel,
  TextField,
  ToggleField,
} from '../../platform/ui';
import { EditorScreen } from '../../ui/EditorScreen';
import { IsStudentFileTestCandidate } from '../candidacy/IsStudentFileTestCandidate';
import { FileAgreements } from './FileAgreements';
import './StudentFileEditor.css';

const { StudentFileEdited } = controllerEvents;

const nameOf = (one: PersonRole) => one.getFormattedName();
const textOf = (vehicle: Vehicle) => vehicle.toStringDescriptionOrLicensePlate();

/** A date that can be taken back. */
function DocumentDate({ name, label }: { name: string; label: string }) {
  // The button refers to the field that is still being created. That works because the handler
  // runs on a tap, when the constant has its value.
  const field: DateTimePickerField = create(DateTimePickerField, {
    name,
    label,
    dateFormat: 'j/n/y',
    initialDisplayedValue: today(),
    children: <Clear onTap={() => field.reset()} />,
  });
  return field;
}

/**
 * The only entry among the dates that is a number; it can be taken back in the same way.
 */
function CourseNumber({ label }: { label: string }) {
  const field: NumberField = create(NumberField, {
    name: 'courseNumber',
    label,
    value: 0,
    children: <Clear onTap={() => field.reset()} />,
  });
  return field;
}

function Clear({ onTap }: { onTap: () => void }) {
  return <Button text={texts().editStudentFile.non_text} look="plain" onTap={onTap} />;
}

/** One licence course of a student: who teaches it on what, and its official dates. */
export class StudentFileEditor extends EditorScreen<StudentFile> {
  static override readonly tag: string = 'student-file-editor';

  /** The position of the tab that is open at first. */
  activeItem = 0;

  readonly #texts = texts().editStudentFile;
  /** The vehicles offered. */
  #vehicles: readonly Vehicle[] = [];
  /** The vehicle that is stored or was chosen. Where another teacher can't use it, one stands in. */
  #meant: number | null = null;
  /**
   * Has no name because it is no property of the file: #showLicense derives it from the chosen
   * vehicle.
   */
  readonly #license = create(TextField, { label: this.#texts.license_label, readOnly: true });
  readonly #vehicle = create(SelectField<number>, {
    name: 'defaultVehicleId',
    label: this.#texts.defaultVehicleId_label,
    onChange: (_field, vehicleId) => {
      this.#meant = vehicleId;
      this.#showLicense();
    },
  });
  readonly #teacher = create(SelectField<number>, {
    name: 'defaultTeacherId',
    label: this.#texts.defaultTeacherId_label,
  });
  readonly #sponsor = create(SelectField<number>, { name: 'sponsorId', label: this.#texts.sponsorId_label });

  readonly #agreements = create(FileAgreements);
  readonly #studyTasks = create(StudyTasks);

  protected override build(): void {
    const t = this.#texts;
    this.titleScale = 0.85;
    this.append(
      <TabPanel onActiveitemchange={(_panel, tab) => this.#turnTo(tab)}>
        <Tab name="basic" title={t.basicPanel_title} icon="About">
          <Form>
            <FieldSet instructions={t.basicPanel_instructions}>
              {this.#teacher}
              {this.#vehicle}
              {this.#license}
              <NumberField name="lessonBalance" label={t.lessonBalance_label} value={0} />
              <NumberField name="testBalance" label={t.testBalance_label} value={0} />
              <NumberField name="internalTestBalance" label={t.internalTestBalance_label} value={0} />
              <CheckboxField name="didPassInternalTestInThePast" label={t.didPassInternalTestInThePast_label} />
              <SelectField
                name="locationOfForm"
                label={t.locationOfForm_label}
                options={[
                  { text: t.locationOfForm_option1_text, value: 0 },
                  { text: t.locationOfForm_option2_text, value: 1 },
                  { text: t.locationOfForm_option3_text, value: 2 },
                ]}
              />
              {this.#sponsor}
              <ToggleField name="isControlConversionOrRenewal" label={t.isControlConversionOrRenewal_label} />
              <ToggleField name="active" label={t.active_label} value={1} />
              <NumberField name="minimumNumberOfLessons" label={t.minimumNumberOfLessons_label} value={0} />
            </FieldSet>
            <Button class="test-candidate" text={t.isCandidateTest_text} onTap={() => this.#showCandidacy()} />
          </Form>
        </Tab>
        <Tab name="dates" title={t.dates_title} icon="calendar">
          <Form>
            <FieldSet title={t.dates_title} instructions={t.basicPanel_instructions}>
              <DocumentDate name="eyeDate" label={t.eyeDate_label} />
              <DocumentDate name="physicalDate" label={t.physicalDate_label} />
              <DocumentDate name="theoryDate" label={t.theoryDate_label} />
              <DocumentDate name="dmvDate" label={t.dmvDate_label} />
              <DocumentDate name="courseDate" label={t.courseDate_label} />
              <CourseNumber label={t.courseNumber_label} />
            </FieldSet>
          </Form>
        </Tab>
        <Tab name="agreements" title={t.agreements_title} icon="Handshake">
          {this.#agreements}
        </Tab>
        <Tab name="studyTasks" title={t.studyTasks_title} icon="Checklist">
          {this.#studyTasks}
        </Tab>
      </TabPanel>,
    );
    // The panel can be looked up only after it was appended. A position without a tab leaves the
    // panel as it is.
    const panel = this.get(TabPanel);
    const wanted = panel.tabs[this.activeItem];
    if (wanted) panel.activate(wanted, { animated: false });
  }

  protected override initialize(): void {
    super.initialize();
    // What was lacking here may have been entered meanwhile.
    const offerAnew = async () => {
      // This offers all active vehicles again, so the restriction to the teacher has to be applied
      // anew afterwards.
      await this.#offer();
      if (this.record) await this.#followTeacher(this.record);
    };
    // Runs without a mask, as the form is already in use when the user comes back.
    this.whenBack(() => void this.run(offerAnew, { mask: false }));
  }

  #turnTo({ name }: Tab): void {
    // Only agreements can be added from this screen, so addItem needs no check of the tab.
    this.addButtonVisible = name === 'agreements';
    void this.run(() => this.#fillTab(name));
  }

  /** Agreements and tasks are loaded when they are looked at. */
  async #fillTab(name: string | undefined): Promise<void> {
    // There is no record while the file is still loading. A tab opened that early stays empty
    // until fill calls this method again for the active tab.
    const { record: file } = this;
    if (file && name === 'agreements') await this.#agreements.open(file);
    // The course is that of the vehicle chosen now.
    if (file && name === 'studyTasks') await this.#studyTasks.open(file, this.#chosenVehicle?.licenseId);
  }

  protected override addItem(): void {
    this.#agreements.add();
  }

  /**
   * Asked for while already open, the editor only changes its tab and keeps what was entered.
   * Without a position it turns to the first tab.
   */
  override askedAgain({ activeItem = 0 }: { activeItem?: number }): void {
    const panel = this.get(TabPanel);
    const wanted = panel.tabs[activeItem];
    if (wanted) panel.activate(wanted);
  }

  /**
   * Teacher, vehicle, licence and sponsor are optional, so that a file lacking one of them, for
   * instance with a defaultTeacherId of 0, can still be opened. The student is required.
   */
  protected override load() {
    return studentsManager.loadStudentFileByIdAndConfig(this.recordId, {
      associations: {
        student: { associations: { person: {} } },
        teacher: { optional: true, associations: { person: {} } },
        vehicle: { optional: true, associations: { license: { optional: true } } },
        sponsor: { optional: true, associations: { person: {} } },
      },
    });
  }

  /**
   * The order matters: options first, then the values, then the stored choices, which may be
   * missing from the options. Only after that can the vehicles be narrowed, since this starts from
   * the chosen teacher and vehicle.
   */
  protected override async fill(file: StudentFile): Promise<void> {
    const { teacher, vehicle, sponsor } = file;
    this.title = file.student?.getFormattedName() ?? '';
    await this.#offer();
    await super.fill(file);
    // What is stored stays chosen, in use or not.
    if (teacher) this.#teacher.choose({ text: nameOf(teacher), value: teacher.id });
    // The text is passed along with the value because a vehicle out of use has no option to take
    // it from.
    if (vehicle) this.#vehicle.choose({ text: textOf(vehicle), value: vehicle.id });
    if (sponsor) this.#sponsor.choose({ text: nameOf(sponsor), value: sponsor.id });
    // These two are shown only if the licence of the stored vehicle asks for them; without a
    // vehicle or a licence they are hidden. A hidden field keeps its value and is saved with it.
    for (const name of ['courseDate', 'courseNumber']) {
      this.get(Field, name).hidden = !vehicle?.license?.doesNeedMoreDatesForTest;
    }
    await this.#followTeacher(file);
    // Listens only from here on, so that the choices made above don't start a narrowing of their
    // own.
    this.#teacher.on('change', () => void this.run(() => this.#followTeacher(file)));
    // Covers the tab that was activated before the record was there, such as one the screen was
    // opened on.
    await this.#fillTab(this.get(TabPanel).activeTab?.name);
  }

  async #offer(): Promise<void> {
    this.#teacher.options = getDataForSelectFromStore(await teachersManager.loadActiveTeachers(), nameOf);
    this.#sponsor.options = sponsorsManager.getAllSponsorsForSelectField();
    this.#offerVehicles(vehiclesManager.getActiveVehicles());
  }

  /**
   * The options hold just text and id. The vehicles themselves are kept beside them because
   * #chosenVehicle needs their licences.
   */
  #offerVehicles(vehicles: Iterable<Vehicle>): void {
    this.#vehicles = [...vehicles];
    this.#vehicle.options = getDataForSelectFromStore(this.#vehicles, textOf);
  }

  /** Offers the vehicles that the chosen teacher may use. A teacher on their own uses every vehicle. */
  async #followTeacher({ defaultTeacherId, defaultVehicleId, vehicle }: StudentFile): Promise<void> {
    // With a single teacher, or none chosen, the list stays as #offer left it, with all active
    // vehicles.
    if (this.#teacher.options.length < 2 || !this.#teacher.selected) return;
    const teacherId = Number(this.#teacher.value);
    const vehicles = await vehiclesManager.loadActiveVehiclesOfTeacher(teacherId);
    // Returning here keeps the vehicles offered so far, along with the selection, instead of
    // emptying the field.
    if (!vehicles.getCount()) {
      // Whoever came for the dates sees neither teacher nor vehicle.
      const isSeen = this.get(TabPanel).activeTab?.name === 'basic';
      if (isSeen) void alert('אזהרה', 'אין למורה רכבים שמורשה ללמד עליהם');
      return;
    }
    this.#offerVehicles(vehicles);
    const offered = (id: number | null) => vehicles.records.find((one) => one.id === id);
    // Compares with the teacher in the file as it was passed in, to tell a return to the stored
    // teacher from a switch to another.
    const isStored = teacherId === defaultTeacherId;
    // The vehicle that is meant wins if this teacher may use it. Otherwise the stored teacher gets
    // the stored vehicle, even one out of use, and another teacher keeps the vehicle shown or gets
    // the first of his own. Say vehicle 2 was chosen: a teacher with only vehicle 3 gets 3, and
    // going back to a teacher with 2 and 3 brings 2 back.
    const next = offered(this.#meant) ?? (isStored ? vehicle : (offered(this.#vehicle.value) ?? vehicles.first()));
    // Silent, so that #meant still holds the user's choice. If the stored teacher's file has no
    // vehicle, next is undefined and the stored id, such as 0, is set instead of a vehicle nobody
    // chose.
    if (next) this.#vehicle.choose({ text: textOf(next), value: next.id }, { silent: true });
    else this.#vehicle.setValue(defaultVehicleId, { silent: true });
    // Needed because a silent change doesn't reach the handler that updates the licence.
    this.#showLicense();
  }

  get #chosenVehicle(): Vehicle | undefined {
    const { value: id } = this.#vehicle;
    // The stored vehicle is added since it may be out of use or closed to the chosen teacher, and
    // so missing from the offered ones. Without it, its licence would be blank.
    return [...this.#vehicles, this.record?.vehicle].find((one) => one?.id === id);
  }

  #showLicense(): void {
    this.#license.value = this.#chosenVehicle?.license?.name ?? '';
  }

  #showCandidacy(): void {
    const { record: file } = this;
    if (!file) return;
    // Gets only the id and the gender, not the entries of this form.
    create(IsStudentFileTestCandidate, { studentFileId: file.id, gender: file.student?.person?.gender }).show();
  }

  protected override async save(file: StudentFile): Promise<void> {
    // The agreements are read before the save begins; what was entered there is written in the
    // callback below.
    await this.#agreements.read(file);
    // Agreements and tasks are written through the db handed to the callback, which makes them
    // part of saving the file.
    await studentsManager.saveStudentFile(file, async (db) => {
      await this.#agreements.store(db);
      await this.#studyTasks.store(db);
    });
  }

  /**
   * Carries only the id, so whoever handles the event has to load the edited file itself.
   */
  protected override completion({ id: studentFileId }: StudentFile) {
    return new StudentFileEdited({ studentFileId });
  }
}
