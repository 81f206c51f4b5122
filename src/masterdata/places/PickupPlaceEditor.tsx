import { controllerEvents } from '../../core/events/controllerEvents';
import { placesManager } from '../../managers/PlacesManager';
import { Place } from '../../model/Place';
import { FieldSet, Form, TextField } from '../../platform/ui';
import { EditorScreen } from '../../ui/EditorScreen';

const { PickupPlaceCreated, PickupPlaceEdited } = controllerEvents;

export class PickupPlaceEditor extends EditorScreen<Place> {
  static override readonly tag: string = 'pickup-place-editor';

  existingPickupPlaceId = 0;

  protected override build(): void {
    this.trashButtonVisible = true;
    this.append(
      <Form>
        <FieldSet>
          <TextField name="name" label="שם" placeholder="שם" required />
          <TextField name="address" label="כתובת" placeholder="כתובת" />
        </FieldSet>
      </Form>,
    );
  }

  protected override load() {
    return this.existingPickupPlaceId ? placesManager.getPlaceById(this.existingPickupPlaceId) : new Place();
  }

  protected override save(place: Place) {
    return placesManager.savePlace(place);
  }

  protected override completion({ id: pickupPlaceId }: Place, isNew: boolean) {
    return isNew ? new PickupPlaceCreated({ pickupPlaceId }) : new PickupPlaceEdited({ pickupPlaceId });
  }

  protected override async trash(): Promise<void> {
    if (!this.record?.id) return;
    await placesManager.deletingPickupPlace(this.record.id);
    this.complete(new PickupPlaceEdited({ pickupPlaceId: 0 }));
  }
}
