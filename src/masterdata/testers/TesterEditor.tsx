/*
 * Lets the user create or edit one tester in a form with a first and a last name. The recordId
 * decides the mode: with one, the title says edit and load asks testersManager for that tester;
 * without one, load supplies a fresh Tester. The manager also does the saving, the in-use check
 * and the deleting, while completion picks the event that reports the result.
 */
import { controllerEvents } from '../../core/events/controllerEvents';
import { testersManager } from '../../managers/TestersManager';
import { Tester } from '../../model/Tester';
import { FieldSet, Form, TextField } from '../../platform/ui';
import { PersonEditor } from '../../ui/PersonEditor';

const { TesterCreated, TesterEdited } = controllerEvents;

export class TesterEditor extends PersonEditor<Tester> {
  static override readonly tag: string = 'tester-editor';

  protected override build(): void {
    this.title = this.recordId ? 'ערוך בוחן' : 'צור בוחן';
    this.append(
      <Form>
        <FieldSet title="פרטי בוחן">
          <TextField name="firstName" label="שם פרטי" placeholder="First Name" required />
          <TextField name="lastName" label="שם משפחה" placeholder="Last Name" required />
        </FieldSet>
      </Form>,
    );
  }

  protected override load() {
    return this.recordId ? testersManager.getTesterById(this.recordId) : new Tester();
  }

  protected override async validate() {
    // The inherited check goes first, and its message wins; the last name is looked at only when
    // that check returns null or undefined.
    return (await super.validate()) ?? this.lacks('lastName', 'יש להכניס שם משפחה');
  }

  protected override save(tester: Tester) {
    return testersManager.saveTester(tester);
  }

  protected override completion({ id: testerId }: Tester, isNew: boolean) {
    return isNew ? new TesterCreated({ testerId }) : new TesterEdited({ testerId });
  }

  /**
   * The event here carries testerId 0, not the id of the tester that was deleted.
   */
  protected override deletion() {
    return {
      refusal: 'לא ניתן למחוק בוחן זה',
      isInUse: (id: number) => testersManager.isInUse(id),
      delete: (id: number) => testersManager.deletingTester(id),
      event: new TesterEdited({ testerId: 0 }),
    };
  }
}
