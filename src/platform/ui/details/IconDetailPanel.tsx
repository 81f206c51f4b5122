/*
 * Shows one button for each field of a record and tells by `itemtap` which detail was tapped.
 * Setting `model` redraws the whole line once the panel is built; before that the record is only
 * kept, and `build` draws it.
 */
import { Component, type ComponentEvents } from '../Component';
import { drawDetail, type IconDetail, readDetail } from './details';
import './IconDetailPanel.css';

/** A record as a line of icons with values; a tap tells which. */
export class IconDetailPanel<Detail extends IconDetail = IconDetail> extends Component {
  static override readonly tag: string = 'icon-detail-panel';
  declare readonly events: ComponentEvents & { itemtap: [detail: Detail] };

  /**
   * Setting this redraws nothing, so give the fields before the model, or set the model again
   * afterwards.
   */
  fields: readonly Detail[] = [];
  #model: object | undefined;
  #isBuilt = false;

  get model(): object | undefined {
    return this.#model;
  }
  set model(record: object | undefined) {
    this.#model = record;
    if (this.#isBuilt) this.#draw();
  }
  /** The size of the values in percent. */
  set fontSize(percent: number) {
    this.style.fontSize = `${percent}%`;
  }

  #draw(): void {
    const { model, fields } = this;
    this.replaceChildren(...(model ? fields.map((detail) => this.#makeItem(detail, model)) : []));
  }

  #makeItem(detail: Detail, model: object): Node {
    const value = readDetail(model, detail);
    // A missing member is only logged: the button is still made, with its icon and an empty text.
    // A null value isn't reported.
    if (value === undefined) {
      console.error(
        `modelField '${detail.modelField}' was defined on a field, but the model doesn't have such field available`,
      );
    }
    return (
      <button type="button" class="icon-detail" onclick={() => this.emit('itemtap', detail)}>
        {drawDetail(detail, value)}
      </button>
    );
  }

  protected override build(): void {
    this.#isBuilt = true;
    this.#draw();
  }
}
