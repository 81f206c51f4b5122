import { getDataForSelectFromStore, type SelectOption } from '../core/selectOptions';
import type { Place } from '../model/Place';
import { RecordStore } from '../platform/RecordStore';
import { forwarding } from './forwarding';
import { Manager } from './Manager';

/** Where students are picked up. */
export class PlacesManager extends forwarding(Manager, 'loadPlacesByConfig') {
  #places = new RecordStore<Place>();

  protected override async prepare(): Promise<void> {
    this.#places = await this.db.loadPlaces();
  }

  getPlaces(): RecordStore<Place> {
    return this.#places;
  }

  getPlacesForPicker(): readonly SelectOption<Place | 0>[] {
    return [{ text: 'ללא', value: 0 }, ...getDataForSelectFromStore(this.#places, ({ name }) => name, true)];
  }

  getPlaceById(id: number): Place | undefined {
    return this.#places.getById(id);
  }

  /** Phones put a blank behind a word that they complete: it makes no other name. */
  getPlaceByName(name: string): Place | undefined {
    return this.#places.records.find((place) => place.name.trim() === name.trim());
  }

  /** For a place that was typed while a student or an entry was edited. */
  createPlace(place: Place): Promise<Place> {
    return this.savePlace(place);
  }

  async savePlace(place: Place): Promise<Place> {
    await place.save();
    this.#places.add(place);
    return place;
  }

  /** Answers the place that is gone. */
  async deletingPickupPlace(placeId: number): Promise<Place | undefined> {
    await this.db.deletingPickupPlace(placeId);
    const place = this.#places.getById(placeId);
    if (place) this.#places.remove(place);
    return place;
  }
}

export const placesManager = new PlacesManager();
