/*
 * Creates or edits a teacher together with the person that holds the names, numbers and addresses.
 * The base class calls load, validate, save, completion and conclude in the course of editing.
 * Saving can also touch the user settings, and a newly created teacher leads on to the assignment
 * of vehicles, because vehicles have to be divided once there are several teachers.
 */
import { controllerEvents } from '../../core/events/controllerEvents';
import { database } from '../../database/Database';
import { settingsManager } from '../../managers/SettingsManager';
import { teachersManager } from '../../managers/TeachersManager';
import { Teacher } from '../../model/Teacher';
import { DigitsField, EmailField, FieldSet, Form, NumberField, TextAreaField, TextField } from '../../platform/ui';
import { PersonEditor } from '../../ui/PersonEditor';
import { assignMissingVehicles } from './assignMissingVehicles';

const { TeacherCreated, TeacherEdited } = controllerEvents;

export class TeacherEditor extends PersonEditor<Teacher> {
  static override readonly tag: string = 'teacher-editor';

  /**
   * Number fields that may be without a value. An unset teacherLicense then shows as an empty
   * field, and the teachers' test expects null there. Being named here doesn't spare idNum from
   * validate, which insists on it.
   */
  protected override readonly optionalNumbers = ['idNum', 'zipCode', 'teacherLicense', 'professionalManagerLicense'];

  protected override build(): void {
    this.title = this.recordId ? 'ערוך מורה' : 'צור מורה';
    this.append(
      <Form>
        <FieldSet title="פרטי מורה">
          <TextField name="firstName" label="שם פרטי" required />
          <TextField name="lastName" label="שם משפחה" required />
          <TextField name="nickName" label="כינוי" />
          <DigitsField name="idNum" label="ת.ז." required />
        </FieldSet>
        <FieldSet title="התקשרות">
          <DigitsField name="cellPhone" label="טלפון נייד" />
          <DigitsField name="homePhone" label="טלפון בבית" />
          <DigitsField name="workPhone" label="טלפון בעבודה" />
          <EmailField name="email" label="אי-מייל" />
          <TextField name="address" label="כתובת" />
          <TextField name="city" label="עיר" />
          <NumberField name="zipCode" label="מיקוד" />
        </FieldSet>
        <FieldSet title="הוראה">
          <TextField name="schoolName" label="שם בית הספר" />
          <NumberField name="teacherLicense" label="מס. רשיון הוראה" />
          <NumberField name="professionalManagerLicense" label="מס. רשיון מנהל מקצועי" />
          <TextAreaField name="comments" label="הערות" />
        </FieldSet>
      </Form>,
    );
  }

  protected override load() {
    return this.recordId
      ? teachersManager.loadTeacherByIdAndConfig(this.recordId, { associations: { person: {} } })
      : new Teacher();
  }

  /**
   * The first refusal wins, as ?? goes on only after undefined. An ID number is compulsory here,
   * so a missing one is refused with the same words as a wrong one. The search for a duplicate
   * comes last: it is the one check that has to be awaited, and it makes sense only for a number
   * already found valid.
   */
  protected override async validate() {
    return (
      (this.idNum ? this.hasBadIdNum('מספר תעודת זהות אינו תקין') : this.about('idNum', 'מספר תעודת זהות אינו תקין')) ??
      this.lacks('firstName', 'יש להזין שם פרטי') ??
      this.lacks('lastName', 'יש להזין שם משפחה') ??
      this.hasBadPhone('מספרי טלפון צריכים להכיל רק ספרות') ??
      (await this.isTaken({ title: 'ת.ז. קיימת במערכת' }))
    );
  }

  protected override save(teacher: Teacher) {
    const { email: myEmail } = teacher.person!;
    // Worked out before the save, while the person still knows that its email was changed. It
    // concerns the owner's record alone; other teachers' addresses leave the settings as they are.
    const hasMoved = teacher.id === Teacher.OWNER_ID && teacher.person!.isChanged('email');
    // Both writes get the same db, so they stand or fall together. Without it the teacher could be
    // stored with a new address while reports kept going to the old one.
    return database.transaction(async (db) => {
      await teachersManager.saveTeacher(teacher, { db });
      // Reports go to the address in the settings.
      if (hasMoved) await settingsManager.setUserSettings({ myEmail }, { db });
    });
  }

  protected override completion(teacher: Teacher, isNew: boolean) {
    // A creation hands over the whole teacher, an edit just the id, so listeners to the two events
    // can't read them alike.
    return isNew ? new TeacherCreated({ teacher }) : new TeacherEdited({ teacherId: teacher.id });
  }

  /**
   * The base class finishes first, so the teacher is stored and announced before vehicles are
   * asked for. Edits skip this step, as they don't add a teacher.
   */
  protected override async conclude(teacher: Teacher, isNew: boolean) {
    await super.conclude(teacher, isNew);
    if (isNew) await assignMissingVehicles();
  }
}
