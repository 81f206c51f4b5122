/*
 * Builds the general tab, which mixes ordinary settings with the personal details of the owner's
 * teacher record. The settings go the way of SettingsPage, while the owner's fields are filled
 * from the person after the settings and checked by refusal. They are written back by save within
 * the transaction of the settings screen. makeFields loads the owner first, because the later
 * steps depend on it. The tax percentage is only displayed, and it follows an event when it is
 * edited elsewhere.
 */
import { controllerEvents } from '../../core/events/controllerEvents';
import { eventCentral } from '../../core/events/EventCentral';
import { getDataForSelectFromStore } from '../../core/selectOptions';
import { isNumber } from '../../core/text';
import { validateIdNum } from '../../core/Validation';
import type { Database } from '../../database/Database';
import { teachersManager } from '../../managers/TeachersManager';
import { vehiclesManager } from '../../managers/VehiclesManager';
import { Message } from '../../model/Message';
import { Teacher } from '../../model/Teacher';
import {
  Button,
  create,
  EmailField,
  FieldSet,
  getFieldValue,
  NumberField,
  SelectField,
  setFieldValue,
  TextField,
  ToggleField,
} from '../../platform/ui';
import type { Refusal } from '../../ui/refuse';
import { getCurrentTaxPercent } from '../taxAdvances/ranges';
import { DevelopmentTools } from './DevelopmentTools';
import { SettingsPage } from './SettingsPage';
import { TimeOfDayField } from './TimeOfDayField';

/** Which field holds what of the owner. */
const ownerFields = {
  myEmail: 'email',
  teacherFirstName: 'firstName',
  teacherLastName: 'lastName',
  teacherIdNum: 'idNum',
  teacherPhoneNumber: 'cellPhone',
  teacherAddress: 'address',
} as const;

const isGiven = (text: string) => text !== '';
/**
 * The order matters, as the first rule that fails is the one reported. An empty id number becomes
 * 0 and fails the test for being above 0 before validateIdNum is asked. Email and address have no
 * rule here.
 */
const ownerRules: readonly [keyof typeof ownerFields, string, (text: string) => boolean][] = [
  ['teacherFirstName', 'יש להזין שם פרטי', isGiven],
  ['teacherLastName', 'יש להזין שם משפחה', isGiven],
  ['teacherIdNum', 'מספר תעודת זהות אינו תקין', (text) => Number(text) > 0 && validateIdNum(text)],
  ['teacherPhoneNumber', 'מספר טלפון צריך להכיל רק ספרות', isNumber],
];

/** The owner's details, the documents, and what new students begin with. */
export class GeneralPage extends SettingsPage {
  static override readonly tag: string = 'general-page';

  /**
   * Undefined until makeFields has run, and afterwards too if no owner was found. In that case the
   * name, id, phone and address fields aren't made, and save does nothing.
   */
  #owner: Teacher | undefined;
  /**
   * Created with the page and not in makeFields, so the event listener has a field to write to
   * even if the tab was never opened. It has no name and so is never stored as a setting.
   */
  readonly #taxPercent = create(TextField, { label: 'אחוז מקדמה נוכחי', disabled: true });
  readonly #tools = create(DevelopmentTools);

  #showTaxPercent(): void {
    this.#taxPercent.value = getCurrentTaxPercent().toFixed(2);
  }

  protected override initialize(): void {
    super.initialize();
    // The percentages are edited on another screen while this page may live on, so the figure is
    // refreshed on the event. Handing the result of listen to whenDestroyed ties the listener to
    // the life of the page.
    this.whenDestroyed(eventCentral.listen(controllerEvents.TaxPercentagesEdited, () => this.#showTaxPercent()));
  }

  protected override async makeFields() {
    const teachers = getDataForSelectFromStore(await teachersManager.loadActiveTeachers(), (teacher) =>
      teacher.getFormattedName(),
    );
    // Must be set before the fields are made, since it decides whether the owner's fields appear,
    // and before fill, which reads the person from it.
    this.#owner = await teachersManager.loadTeacherByIdAndConfig(Teacher.OWNER_ID, { associations: { person: {} } });
    this.#showTaxPercent();
    return [
      <FieldSet>
        <EmailField name="myEmail" label="אי-מייל שלי" />
        <EmailField name="accountantEmail" label={'אי-מייל רו"ח'} />
        <EmailField name="schoolEmail" label="אי-מייל בית ספר" />
        {this.#owner && [
          <TextField name="teacherFirstName" label="שם פרטי" />,
          <TextField name="teacherLastName" label="שם משפחה" />,
          <NumberField name="teacherIdNum" label="ת.ז." />,
          <TextField name="teacherPhoneNumber" label="מספר טלפון" />,
          <TextField name="teacherAddress" label="כתובת" />,
        ]}
        <ToggleField name="businessLocationEilat" label="עסק באילת?" />
        <NumberField name="socialSecurityMonthlyPayment" label="תשלום חודשי לביטוח לאומי" />
        <TextField name="customSignatureLong" label="הודעה במסמך כספי הנשלח באי-מייל" />
        <TextField name="customSignatureShort" label="הודעה במסמך כספי הנשלח למדפסת הקטנה" />
        <SelectField
          name="defaultVehicleIdForSpeedometerView"
          label="רכב ברירת מחדל בהזנת מד אוץ"
          options={vehiclesManager.getFormattedVehiclesIdPickerData()}
        />
        <NumberField name="studentFinancialDocumentMaxValue" label="סכום מקסימלי למסמך כספי" />
        <ToggleField name="stopOnFinancialDocumentIsMaxValue" label="עצירה/התראה" />
        <SelectField name="defaultTeacherForEditMeetingView" label="מורה ברירת מחדל לפגישה" options={teachers} />
        <SelectField name="professionalForTestOtherStudents" label="מנהל מקצועי" options={teachers} />
        <TimeOfDayField name="defaultHourForExpenses" label="שעת ברירת מחדל להוצאות" />
        <TextField name="invoiceDescription" label="תיאור לחשבונית" />
        <SelectField
          name="language"
          label="שפה"
          options={[
            { text: 'עברית', value: 'Hebrew' },
            { text: 'العربية', value: 'Arabic' },
          ]}
        />
        <ToggleField name="exemptBusiness" label="עוסק זעיר" />
      </FieldSet>,
      <FieldSet title="הגדרות ברירת מחדל לתלמיד חדש">
        <TextField name="defaultCityForNewStudentView" label="עיר" />
        <NumberField name="defaultZipCodeForNewStudentView" label="מיקוד" />
        <ToggleField name="insertDatesForNewStudent" label="הזנת תאריכים" />
        <ToggleField name="defaultSendSmsOnNewLesson" label="שליחת מסרון לשיעור ומ.פ ?" />
        <ToggleField name="defaultSendSmsOnNewTest" label="שליחת מסרון לטסט ?" />
        <SelectField
          name="defaultMessageType"
          label="סוג מסרונים"
          options={[
            { text: 'sms', value: 1 },
            { text: 'whatsApp', value: 2 },
          ]}
        />
        <SelectField
          name="defaultMessageLanguage"
          label="שפת מסרונים"
          options={[
            { text: 'עברית', value: Message.LANGUAGE_HEBREW },
            { text: 'ערבית', value: Message.LANGUAGE_ARABIC },
            { text: 'רוסית', value: Message.LANGUAGE_RUSSIAN },
          ]}
        />
        <ToggleField name="defaultShowHebrewDate" label="הצגת תאריך עברי" />
      </FieldSet>,
      <FieldSet>
        <div class="field-set-buttons">
          <Button
            text="מקדמות מס הכנסה"
            icon="action"
            onTap={() => eventCentral.fire(this, new controllerEvents.TaxPercentagesEditRequested())}
          />
        </div>
        {this.#taxPercent}
      </FieldSet>,
      this.#tools,
    ];
  }

  /**
   * showMore comes after super.open, so a failed load skips it. It is called at every opening
   * because development mode may have been switched on since the last one; DevelopmentTools itself
   * sees to it that the extra tools are added once.
   */
  override async open(): Promise<void> {
    await super.open();
    this.#tools.showMore();
  }

  /**
   * The base fills the settings and takes its snapshot first, and the owner's values are then laid
   * over them. An email of the person that differs from the myEmail setting therefore shows up in
   * changes and is stored in the settings too.
   */
  protected override fill(): void {
    super.fill();
    const person = this.#owner?.person;
    if (!person) return;
    // An empty name, number or address is written into its field as it is; only an empty email
    // leaves standing what super.fill put there.
    for (const [name, field] of Object.entries(ownerFields)) {
      // The address may so far stand in the settings alone.
      if (person[field] || field !== 'email') setFieldValue(this, name, person[field]);
    }
  }

  /** What is wrong with the owner's details. What was stored so before doesn't keep the other settings from being stored. */
  override refusal(): Refusal | undefined {
    for (const [field, message, isRight] of ownerRules) {
      // Missing values become an empty text on both sides, so a first name that was never stored
      // and is still empty passes. Clearing a stored one makes the texts differ, and isGiven then
      // refuses it. Only the field's text is trimmed, so a stored value with outer spaces is put
      // to its rule even when untouched.
      const text = String(getFieldValue(this, field) || '').trim();
      const stored = String(this.#owner?.person?.[ownerFields[field]] || '');
      if (text !== stored && !isRight(text)) return { message, field };
    }
    return undefined;
  }

  /**
   * Runs inside the transaction that SettingsScreen opens, after the settings have been written.
   * It changes the person held in memory, so it must also provide for the case that the
   * transaction fails.
   */
  override async save(db: Database): Promise<void> {
    const owner = this.#owner;
    const person = owner?.person;
    if (!person) return;
    const before = person.getData();
    // Registered before the first set, so that a failure here or in a later page gives the person
    // its former data back. Otherwise refusal would go on comparing with values that were never
    // stored.
    db.onUndo(() => person.setData(before));
    for (const [name, field] of Object.entries(ownerFields)) person.set(field, getFieldValue(this, name));
    // When nothing differs from before, the teacher is not saved and no TeacherEdited is fired.
    if (Object.values(ownerFields).every((field) => person[field] === before[field])) return;
    await teachersManager.saveTeacher(owner, { db });
    // Waits for the commit, so listeners don't hear of an edit that is then undone.
    db.onCommit(() => eventCentral.fire(this, new controllerEvents.TeacherEdited({ teacherId: owner.id })));
  }
}
