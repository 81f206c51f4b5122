/*
 * Lists the pickup places by name and address, sorted by name in the query itself, and leads to
 * their editor. A row offers deletion or editing and the add button asks for a new place; editing
 * and adding go out as controller events, while loading and deleting go to placesManager.
 */
import { controllerEvents } from '../../core/events/controllerEvents';
import { placesManager } from '../../managers/PlacesManager';
import type { Place } from '../../model/Place';
import { ListScreen } from '../../ui/ListScreen';

const { PickupPlaceCreationRequested, PickupPlaceEdited, PickupPlaceEditionRequested } = controllerEvents;

export class PickupPlacesList extends ListScreen<Place> {
  static override readonly tag: string = 'pickup-places-list';

  protected override readonly columns = [
    { title: 'שם', width: '50%', field: 'name' },
    { title: 'כתובת', width: '50%', field: 'address' },
  ] as const;

  protected override build(): void {
    this.title = 'נקודות איסוף';
    this.addButtonVisible = true;
    super.build();
  }

  protected override load() {
    return placesManager.loadPlacesByConfig({ fields: { order: { name: 'asc' } } });
  }

  protected override actions(place: Place) {
    const { id: pickupPlaceId } = place;
    return [
      { text: 'מחק', icon: 'Delete', tap: () => this.delete(place) },
      { text: 'ערוך', icon: 'Pencil', tap: () => this.edit(new PickupPlaceEditionRequested({ pickupPlaceId })) },
    ];
  }

  /**
   * The base class gets one description for whichever place is deleted. As the place isn't known
   * here, the event carries 0 instead of its id.
   */
  protected override deletion() {
    return {
      delete: (id: number) => placesManager.deletingPickupPlace(id),
      event: new PickupPlaceEdited({ pickupPlaceId: 0 }),
    };
  }

  protected override addItem() {
    return this.edit(new PickupPlaceCreationRequested());
  }
}
