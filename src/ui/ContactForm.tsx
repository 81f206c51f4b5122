/*
 * Collects a subject and a text and sends them along with the data of the first active teacher.
 * The teacher is loaded when the screen initializes, fills the two disabled fields and is kept for
 * the request. The screen completes only after a delivery that succeeded. Fields are looked up by
 * class and name, so the names in `build` and in the lookups have to agree.
 */
import { controllerEvents } from '../core/events/controllerEvents';
import { reportsManager } from '../managers/ReportsManager';
import { teachersManager } from '../managers/TeachersManager';
import type { Teacher } from '../model/Teacher';
import { FieldSet } from '../platform/ui/fields/FieldSet';
import { Form } from '../platform/ui/fields/Form';
import { EmailField, TextAreaField, TextField } from '../platform/ui/fields/TextField';
import { alert } from '../platform/ui/messageBox';
import { deliver } from './deliver';
import { Screen } from './Screen';

/** Sends a question of the teacher's to the vendor's support. */
export class ContactForm extends Screen {
  static override readonly tag: string = 'contact-form';

  #teacher: Teacher | undefined;

  protected override build(): void {
    this.title = 'טופס פניה';
    this.confirmButtonVisible = true;
    this.append(
      <Form>
        <FieldSet>
          <TextField name="name" label="שם מלא" disabled />
          <EmailField name="email" label="אימייל" disabled />
          <TextField name="subject" label="נושא*" />
          <TextAreaField name="content" label="תוכן הפניה*" />
        </FieldSet>
      </Form>,
    );
  }

  protected override initialize(): void {
    super.initialize();
    void this.run(() => this.#loadTeacher(), { mask: false });
  }

  async #loadTeacher(): Promise<void> {
    const teachers = await teachersManager.loadActiveTeachers();
    this.#teacher = teachers.first();
    // Without an active teacher both fields are empty, and the request carries an empty object in
    // the teacher's place.
    this.get(TextField, 'name').value = this.#teacher?.getFormattedName() ?? '';
    this.get(EmailField, 'email').value = this.#teacher?.person?.email ?? '';
  }

  protected override async confirm(): Promise<void> {
    // Trimmed first, so that a subject of blanks alone counts as missing.
    const subject = this.get(TextField, 'subject').value.trim();
    const content = this.get(TextAreaField, 'content').value.trim();
    if (!subject) return alert('שגיאה', 'יש לכתוב נושא');
    if (!content) return alert('שגיאה', 'תוכן פניה אינו יכול להיות ריק');
    const request = { teacher: this.#teacher?.getData(true) ?? {}, subject, content };
    // A failed delivery ends here with the screen open and the fields untouched, so the user can
    // confirm again.
    if (!(await deliver(() => reportsManager.sendingContactForm(request)))) return;
    // Awaited, so that the form doesn't close before the message has been read.
    await alert('אישור', 'הפניה נשלחה בהצלחה');
    this.complete(new controllerEvents.ContactFormSent());
  }
}
