/*
 * Creates or edits a professional, whose names and numbers live in an associated person. The base
 * class drives the steps: build lays out the form, load supplies the record, validate looks for a
 * reason to refuse, save stores it and completion picks the event to announce. A missing recordId
 * means a new professional throughout.
 */
import { controllerEvents } from '../../core/events/controllerEvents';
import { professionalManager } from '../../managers/ProfessionalManager';
import { Person } from '../../model/Person';
import { Professional } from '../../model/Professional';
import { DigitsField, EmailField, FieldSet, Form, RadioField, TextField } from '../../platform/ui';
import { PersonEditor } from '../../ui/PersonEditor';

const { ProfessionalCreated, ProfessionalEdited } = controllerEvents;

export class ProfessionalEditor extends PersonEditor<Professional> {
  static override readonly tag: string = 'professional-editor';

  protected override build(): void {
    this.title = this.recordId ? 'מ. מקצועי/מורה' : 'צור מ. מקצועי/מורה';
    this.append(
      <Form>
        <FieldSet>
          <TextField name="firstName" label="שם פרטי" required />
          <TextField name="lastName" label="שם משפחה" required />
          <DigitsField name="idNum" label="ת.ז." />
          <DigitsField name="cellPhone" label="טלפון" />
          <EmailField name="email" label="אי-מייל" />
        </FieldSet>
        <FieldSet title="סוג">
          <RadioField name="type" label="מנהל מקצועי" checked />
          <RadioField name="type" label="מורה לתלמיד לא שלי" />
        </FieldSet>
      </Form>,
    );
  }

  protected override async load() {
    if (!this.recordId) return new Professional();
    const professional = await professionalManager.loadProfessionalByIdAndConfig(this.recordId, {
      associations: { person: {} },
    });
    if (!professional) return undefined;
    // Taken before the person is replaced below, so the title still shows the name the
    // professional was known by, while the form's name fields start empty.
    this.title = professional.getFormattedName();
    if (professional.teacherId) {
      // The teacher keeps the person that both have shared.
      professional.teacherId = 0;
      professional.person = new Person();
    }
    // With a fresh person the names are blank, so validate insists on a first and last name before
    // the professional can be stored apart from the teacher.
    return professional;
  }

  /**
   * The first refusal ends the chain, since ?? goes on only after undefined. An empty ID number is
   * accepted here and skips its check; a filled one has to pass before the names are looked at.
   */
  protected override validate() {
    return (
      (this.text('idNum') ? this.hasBadIdNum({ title: 'מספר ת.ז. אינו תקין' }) : undefined) ??
      this.lacks('firstName', { title: 'יש להזין שם פרטי' }) ??
      this.lacks('lastName', { title: 'יש להזין שם משפחה' }) ??
      this.hasBadPhone('מספרי טלפון צריכים להכיל רק ספרות')
    );
  }

  protected override save(professional: Professional) {
    return professionalManager.saveProfessional(professional);
  }

  protected override completion({ id: professionalId }: Professional, isNew: boolean) {
    return isNew ? new ProfessionalCreated({ professionalId }) : new ProfessionalEdited({ professionalId });
  }
}
