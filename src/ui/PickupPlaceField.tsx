import { controllerEvents } from '../core/events/controllerEvents';
import { texts } from '../core/languages/languages';
import { placesManager } from '../managers/PlacesManager';
import { Place } from '../model/Place';
import { Button } from '../platform/ui/Button';
import { Component, create } from '../platform/ui/Component';
import { TextField } from '../platform/ui/fields/TextField';
import { chooseFromList } from '../platform/ui/pickers/chooseOption';
import { ask } from './ask';
import { run } from './run';

const { PickupPlaceCreated, PickupPlaceCreationRequested, PickupPlaceEdited, PickupPlaceEditionRequested } =
  controllerEvents;

const NONE = 'ללא';

/** Where a student is picked up: typed, chosen from the list, or entered in the place's own editor. */
export class PickupPlaceField extends Component {
  static override readonly tag: string = 'pickup-place-field';

  #place: Place | undefined;
  /** What the place was called when it came here. */
  #text = '';
  /** Whether the user has chosen it. What is stored stays, though the place may be gone by now. */
  #isChosen = false;
  readonly #name = create(TextField, {
    name: 'pickupPlace',
    label: texts().editStudent.pickupPlace_html,
    placeholder: NONE,
    children: <Button icon="Pencil" look="plain" ariaLabel="ערוך נקודת איסוף" onTap={() => this.#edit()} />,
  });

  /** The place that is stored, if any; once `resolve` has ended, the one that the text names. */
  get place(): Place | undefined {
    return this.#place;
  }
  set place(place: Place | undefined) {
    this.#place = place;
    this.#text = place?.name.trim() ?? '';
    this.#name.value = this.#text;
    this.#isChosen = false;
  }

  #take(place: Place | undefined): void {
    this.place = place;
    this.#isChosen = place !== undefined;
  }

  /** The place that the text names, if any. One that nobody has entered yet is stored first. */
  async resolve(): Promise<Place | undefined> {
    const name = this.#name.value.trim();
    if (!name || name === NONE) this.place = undefined;
    else if (this.#text !== name || (this.#isChosen && !placesManager.getPlaceById(this.#place!.id))) {
      this.place = placesManager.getPlaceByName(name) ?? (await placesManager.createPlace(new Place({ name })));
    }
    return this.#place;
  }

  /** Other places may have the same name. */
  #edit(): void {
    const name = this.#name.value.trim();
    const shown = name === this.#text ? placesManager.getPlaceById(this.#place?.id ?? 0) : undefined;
    const place = shown ?? placesManager.getPlaceByName(name);
    if (place) this.#open(new PickupPlaceEditionRequested({ pickupPlaceId: place.id }));
  }

  #open(request: InstanceType<typeof PickupPlaceCreationRequested>): void {
    void run(
      async () => {
        const event = await ask(this, request, PickupPlaceCreated, PickupPlaceEdited);
        if (event) this.#take(placesManager.getPlaceById(event.pickupPlaceId));
      },
      { mask: false },
    );
  }

  async #choose(button: Button): Promise<void> {
    const { pickupPlace_html: title } = texts().editStudent;
    const chosen = await chooseFromList(placesManager.getPlacesForPicker(), { title, beside: button });
    if (chosen !== undefined) this.#take(chosen || undefined);
  }

  protected override build(): void {
    const { newPickupPlace_text, pickupPlaceList_text } = texts().editStudent;
    this.append(
      this.#name,
      <div class="field-set-buttons">
        <Button text={newPickupPlace_text} onTap={() => this.#open(new PickupPlaceCreationRequested())} />
        <Button text={pickupPlaceList_text} onTap={(button: Button) => void this.#choose(button)} />
      </div>,
    );
  }
}
