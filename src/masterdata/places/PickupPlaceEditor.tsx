/*
 * Creates or edits a pickup place with a name and an address. recordId decides which: without one
 * the form starts from a blank Place, otherwise from the stored record. Saving goes through
 * placesManager, and the event that follows tells a new place from a changed one.
 */
import { controllerEvents } from '../../core/events/controllerEvents';
import { placesManager } from '../../managers/PlacesManager';
import { Place } from '../../model/Place';
import { FieldSet, Form, TextField } from '../../platform/ui';
import { EditorScreen } from '../../ui/EditorScreen';

const { PickupPlaceCreated, PickupPlaceEdited } = controllerEvents;

export class PickupPlaceEditor extends EditorScreen<Place> {
  static override readonly tag: string = 'pickup-place-editor';

  protected override build(): void {
    this.title = this.recordId ? 'ערוך נקודת איסוף' : 'צור נקודת איסוף';
    this.append(
      <Form>
        <FieldSet>
          <TextField name="name" label="שם" placeholder="שם" required />
          <TextField name="address" label="כתובת" placeholder="כתובת" />
        </FieldSet>
      </Form>,
    );
  }

  /**
   * An id of 0 counts as none and leads to a new place.
   */
  protected override load() {
    return this.recordId ? placesManager.getPlaceById(this.recordId) : new Place();
  }

  protected override save(place: Place) {
    return placesManager.savePlace(place);
  }

  /**
   * Takes the id from the saved place, as a new one had no recordId to go by.
   */
  protected override completion({ id: pickupPlaceId }: Place, isNew: boolean) {
    return isNew ? new PickupPlaceCreated({ pickupPlaceId }) : new PickupPlaceEdited({ pickupPlaceId });
  }

  /**
   * A deletion is announced as an edit with 0 for the id, so listeners must not expect a record
   * behind it.
   */
  protected override deletion() {
    return {
      delete: (id: number) => placesManager.deletingPickupPlace(id),
      event: new PickupPlaceEdited({ pickupPlaceId: 0 }),
    };
  }
}
