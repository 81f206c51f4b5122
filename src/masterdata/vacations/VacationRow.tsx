/*
 * Shows one vacation period as a start, an end and a comment, and keeps its record in step with
 * them. The record fills the fields while the row is built; from then on data flows back from the
 * fields on every change. Storing and removing are left to the owner of the row, which hears of
 * the trash button through the remove event.
 */
import { setFormFieldsFromModel, setModelFieldsFromForm } from '../../core/formValues';
import type { TeacherVacation } from '../../model/TeacherVacation';
import type { VehicleVacation } from '../../model/VehicleVacation';
import { Button, type ComponentEvents, Field, FieldSet, TextField } from '../../platform/ui';
import { MomentField } from './MomentField';

export type Vacation = TeacherVacation | VehicleVacation;

/** One period; its record follows what is entered. */
export class VacationRow extends FieldSet {
  static override readonly tag: string = 'vacation-row';
  declare readonly events: ComponentEvents & { remove: [row: VacationRow] };

  /**
   * Has to be set before build runs, because build reads it to fill the fields.
   */
  vacation!: Vacation;

  protected override build(): void {
    const remove = <Button icon="trash" look="plain" ariaLabel="בטל חופשה" onTap={() => this.emit('remove', this)} />;
    super.build([
      <MomentField name="vacationFrom" label="החל מ" labelWidth="25%" />,
      <MomentField name="vacationTo" label="עד" labelWidth="25%" isEnd />,
      <TextField name="comment" placeholder="הערה" ariaLabel="הערה">
        {remove}
      </TextField>,
    ]);
    // Comes after super.build, as the fields must exist before they can be filled.
    setFormFieldsFromModel(this.vacation, this);
  }

  protected override initialize(): void {
    for (const field of this.all(Field)) field.on('change', () => setModelFieldsFromForm(this, this.vacation));
  }
}
