/*
 * Opens one licence category as a form in which the waiting days between two tests are the one
 * value that can be edited. The record is looked up by recordId, takes over the spinner's value,
 * goes to licensesManager for storing, and is then announced by an event. The other fields are
 * disabled and show the law's figures only.
 */
import { controllerEvents } from '../../core/events/controllerEvents';
import { licensesManager } from '../../managers/LicensesManager';
import type { License } from '../../model/License';
import { FieldSet, Form, NumberField, SpinnerField, TextAreaField, TextField } from '../../platform/ui';
import { EditorScreen } from '../../ui/EditorScreen';

/** Shows what the law asks for a category of licence. The days between two tests are the school's to change. */
export class LicenseEditor extends EditorScreen<License> {
  static override readonly tag: string = 'license-editor';

  protected override build(): void {
    const width = '45%';
    this.title = 'ערוך דרגת רשיון';
    this.append(
      <Form>
        <FieldSet instructions="הערכים הניתנים לשינוי הם: מרווח ימים בין טסט לטסט">
          <TextField name="name" label="רשיון" labelWidth={width} disabled />
          <TextAreaField name="description" label="תיאור" labelWidth={width} disabled />
          <NumberField name="minAgePracticalTest" label="גיל מינימלי למבחן מעשי" labelWidth={width} disabled />
          <NumberField name="minAgeTheoreticalTest" label="גיל מינימלי למבחן עיוני" labelWidth={width} disabled />
          <NumberField name="minAgeLearning" label="גיל מינימלי ללימוד" labelWidth={width} disabled />
          <NumberField name="minAgeForLicense" label="גיל מינימלי לקבלת רשיון" labelWidth={width} disabled />
          <NumberField name="minAmountLessons" label="מספר שיעורים מינימלי" labelWidth={width} disabled />
          <SpinnerField
            name="waitingDaysBetweenTests"
            label="מרווח ימים בין טסט לטסט"
            labelWidth={width}
            minValue={0}
            maxValue={100}
          />
          <TextAreaField name="remarks" label="הערות" labelWidth={width} disabled />
        </FieldSet>
      </Form>,
    );
  }

  /**
   * The record comes from the manager by id; there is no branch for a new one, as categories are
   * edited here but not created.
   */
  protected override load() {
    return licensesManager.getLicenseById(this.recordId);
  }

  /**
   * Finds the field by its class, which works while the form holds a single SpinnerField. The
   * disabled fields aren't read back, so their values in the record stay as loaded.
   */
  protected override read(license: License): void {
    license.waitingDaysBetweenTests = this.get(SpinnerField).value;
  }

  protected override save(license: License) {
    return licensesManager.saveLicense(license);
  }

  /**
   * The event carries the id alone, so whoever needs the new values has to get the record.
   */
  protected override completion({ id: licenseId }: License) {
    return new controllerEvents.LicenseEdited({ licenseId });
  }
}
