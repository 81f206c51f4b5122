/*
 * Creates a new instant text or edits a stored one, and the record id alone decides which. With an
 * id the stored record is loaded; without one a blank record takes its place, and the title
 * follows the same test. The form's field names match the record's properties, and the outcome is
 * announced as an event.
 */
import { controllerEvents } from '../../core/events/controllerEvents';
import { instantTextsManager } from '../../managers/InstantTextsManager';
import { InstantText } from '../../model/InstantText';
import { FieldSet, Form, TextAreaField, ToggleField } from '../../platform/ui';
import { EditorScreen } from '../../ui/EditorScreen';

const { InstantTextCreated, InstantTextEdited } = controllerEvents;

export class QuickTextEditor extends EditorScreen<InstantText> {
  static override readonly tag: string = 'quick-text-editor';

  protected override build(): void {
    this.title = this.recordId ? 'ערוך הודעה מיידית' : 'צור הודעה מיידית';
    this.append(
      <Form>
        <FieldSet>
          <TextAreaField name="text" label="תוכן" placeholder="תוכן" required />
          <ToggleField name="isActive" label="פעיל" value={1} />
        </FieldSet>
      </Form>,
    );
  }

  protected override load() {
    return this.recordId ? instantTextsManager.loadInstantTextByIdAndConfig(this.recordId) : new InstantText();
  }

  /** Any text may be stored, also none. */
  protected override validate(): undefined {}

  protected override save(text: InstantText) {
    return instantTextsManager.saveInstantText(text);
  }

  /**
   * The id comes from the record passed in, because a new text has no recordId to announce.
   */
  protected override completion({ id: instantTextId }: InstantText, isNew: boolean) {
    return isNew ? new InstantTextCreated({ instantTextId }) : new InstantTextEdited({ instantTextId });
  }
}
