/*
 * Shows one ride as a row of fields and writes each entry straight into the ride's record. Field
 * changes and the type button both end in a change event, on which the surrounding screen compares
 * its rides anew. Removal is only requested by an event; the row deletes nothing itself.
 */
import { setModelFieldsFromForm } from '../../core/formValues';
import type { VehicleMileageEntry } from '../../model/VehicleMileageEntry';
import {
  Button,
  type ComponentEvents,
  create,
  Field,
  FieldSet,
  NumberField,
  SegmentedButton,
  TextField,
} from '../../platform/ui';
import './MileageRow.css';

/**
 * These numbers are stored in a ride's type and picked out again by DaySummary, so changing them
 * would give stored rides another meaning.
 */
export const WORK = 0;
export const PRIVATE = 1;

/** How far a ride went; 0 while one of its readings is missing. */
export const lengthOf = ({ startKm, endKm }: VehicleMileageEntry): number =>
  startKm && endKm ? Math.max(endKm - startKm, 0) : 0;

/** One ride; its record follows what is entered. */
export class MileageRow extends FieldSet {
  static override readonly tag: string = 'mileage-row';
  declare readonly events: ComponentEvents & { change: []; remove: [] };

  ride!: VehicleMileageEntry;
  /** What the odometer showed at the end of the day before; 0 where nobody knows. */
  lastKm = 0;

  readonly #comment = create(TextField, { name: 'comment', label: 'הערה' });
  readonly #total = (<output />) as HTMLElement;

  /**
   * The record is written first, because the total and the listeners of the event read the ride,
   * not the fields.
   */
  #follow(): void {
    setModelFieldsFromForm(this, this.ride);
    this.#showTotal();
    this.emit('change');
  }

  #showTotal(): void {
    this.#total.textContent = `סה"כ ${lengthOf(this.ride)}`;
  }

  #setType(type: number): void {
    this.ride.type = type;
    // Hiding the comment doesn't clear it: a ride switched to work and back still has its text.
    this.#comment.hidden = type === WORK;
    this.emit('change');
  }

  protected override build(): void {
    // A reading of 0 means not entered, so it is passed to its field as null; the field is then
    // empty and the hint from lastKm can show.
    const { startKm, endKm, comment, type } = this.ride;
    this.title = 'מד אוץ בק"מ';
    this.#comment.value = comment;
    this.#comment.hidden = type === WORK;
    super.build([
      <div class="mileage-readings">
        <NumberField
          name="startKm"
          label="התחלה"
          placeholder={this.lastKm ? String(this.lastKm) : ''}
          value={startKm || null}
          minValue={0}
          required
        />
        <NumberField name="endKm" label="סיום" value={endKm || null} minValue={0} />
      </div>,
      this.#comment,
      <div class="mileage-row-end">
        <SegmentedButton
          pressed={type === WORK ? 'work' : 'private'}
          ariaLabel="סוג הנסיעה"
          options={[
            { name: 'private', text: 'פרטי' },
            { name: 'work', text: 'עבודה' },
          ]}
          onToggle={(_, { name }, pressed) => pressed && this.#setType(name === 'work' ? WORK : PRIVATE)}
        />
        {this.#total}
        <Button icon="trash" look="plain" ariaLabel="מחק נסיעה" onTap={() => this.emit('remove')} />
      </div>,
    ]);
    // Gives a stored ride its total at once, before any field changes.
    this.#showTotal();
  }

  protected override initialize(): void {
    // Relies on build having made the fields. The type button is wired separately through
    // onToggle.
    for (const field of this.all(Field)) field.on('change', () => this.#follow());
  }
}
