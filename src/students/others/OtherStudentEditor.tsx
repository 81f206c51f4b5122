/*
 * Creates or edits a student of another school by filling in the steps of `PersonEditor`. `load`
 * supplies a new or a stored record, `fill` brings it into the form together with the teachers to
 * choose from, and `validate` returns the first complaint, if there is one. `save` hands the
 * record to the manager, and `completion` supplies the event that tells whether a student was
 * created or edited.
 */
import { controllerEvents } from '../../core/events/controllerEvents';
import { licensesManager } from '../../managers/LicensesManager';
import { otherStudentsManager } from '../../managers/OtherStudentsManager';
import { professionalManager } from '../../managers/ProfessionalManager';
import { OtherStudent } from '../../model/OtherStudent';
import { DigitsField, EmailField, FieldSet, Form, RadioField, SelectField, TextField } from '../../platform/ui';
import { PersonEditor } from '../../ui/PersonEditor';

const { OtherStudentCreated, OtherStudentEdited } = controllerEvents;

/** The category of licences that has no internal test. */
const MOTORCYCLES = 2;

export class OtherStudentEditor extends PersonEditor<OtherStudent> {
  static override readonly tag: string = 'other-student-editor';

  protected override build(): void {
    // Stays empty for an existing student until `fill` knows the name.
    this.title = this.recordId ? '' : 'צור תלמיד לא שלי';
    this.append(
      <Form>
        <FieldSet title="פרטים קבועים" instructions="לא יהיה ניתן לשנות מידע זה לאחר קביעת רשומה לתלמיד">
          <TextField name="firstName" label="שם פרטי" required />
          <TextField name="lastName" label="שם משפחה" required />
          <DigitsField name="idNum" label="ת.ז" required />
        </FieldSet>
        <FieldSet title="מין">
          <RadioField name="gender" label="זכר" checked />
          <RadioField name="gender" label="נקבה" />
        </FieldSet>
        <FieldSet>
          <DigitsField name="cellPhone" label="טלפון" />
          <EmailField name="email" label="אי-מייל" />
        </FieldSet>
        <FieldSet instructions="מתוך רשימת מנהליים מקצועיים ומורים לתלמידים לא שלי">
          <SelectField name="teacherOtherStudentId" label="מורה לתלמיד לא שלי" required />
        </FieldSet>
        <FieldSet>
          <SelectField
            name="licenseId"
            label="רשיון"
            options={licensesManager.getLicensesWithFilteredCategoriesForSelectField(MOTORCYCLES)}
            required
          />
        </FieldSet>
      </Form>,
    );
  }

  protected override load() {
    // Without an id there is nothing to load; the fresh record is a phantom, which `fill` checks
    // for.
    if (!this.recordId) return new OtherStudent();
    return otherStudentsManager.loadOtherStudentByIdAndConfig(this.recordId, {
      associations: { person: {}, professional: { optional: true, associations: { person: {} } } },
    });
  }

  protected override async fill(student: OtherStudent): Promise<void> {
    const teacher = this.get(SelectField<number>, 'teacherOtherStudentId');
    // The teachers are loaded and set before `super.fill`, so that the form is not filled while
    // the selection has no options.
    teacher.options = await professionalManager.loadTeachersOtherStudentForSelectField();
    await super.fill(student);
    // A new student has neither a name for the title nor a teacher to choose, so the title from
    // `build` remains.
    if (student.phantom) return;
    this.title = student.getFormattedName();
    const { professional } = student;
    // Text and id come from the student's own professional, not from the options just loaded.
    if (professional) teacher.choose({ text: professional.getFormattedName(), value: professional.id });
  }

  /**
   * Empty text becomes 0 and text that is no number becomes NaN, so both count as no choice, while
   * '3' passes.
   */
  #lacksChoice(name: string, words: string) {
    return Number(this.text(name)) ? undefined : this.about(name, words);
  }

  /**
   * The first check that returns something ends the chain, so the user gets one complaint at a
   * time: with a good number but neither first name nor teacher, only the first name is named.
   * `isTaken` comes last because it has to be awaited, and it runs only once the other checks have
   * passed.
   */
  protected override async validate() {
    return (
      this.hasBadIdNum('מספר תעודת זהות אינו תקין') ??
      this.lacks('firstName', 'יש להזין שם פרטי') ??
      this.lacks('lastName', 'יש להזין שם משפחה') ??
      this.#lacksChoice('teacherOtherStudentId', 'יש לבחור מורה') ??
      this.#lacksChoice('licenseId', 'יש לבחור רשיון') ??
      this.hasBadPhone('מספרי טלפון צריכים להכיל רק ספרות') ??
      (await this.isTaken('ת.ז. קיימת במערכת'))
    );
  }

  protected override save(student: OtherStudent) {
    return otherStudentsManager.saveOtherStudent(student);
  }

  protected override completion({ id: otherStudentId }: OtherStudent, isNew: boolean) {
    return isNew ? new OtherStudentCreated({ otherStudentId }) : new OtherStudentEdited({ otherStudentId });
  }
}
