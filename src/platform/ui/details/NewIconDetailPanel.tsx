import { Component, type ComponentEvents } from '../Component';
import { texts } from '../texts';
import { callMember, drawDetail, type IconDetail, readDetail } from './details';
import './IconDetailPanel.css';

/** A record as a line of icons with values, some of which are worked out when they are tapped. */
export class NewIconDetailPanel<Detail extends IconDetail = IconDetail> extends Component {
  static override readonly tag: string = 'new-icon-detail-panel';
  declare readonly events: ComponentEvents & { labelTapped: [detail: Detail] };

  fields: readonly Detail[] = [];
  record: object | undefined;
  /** Six hexadecimal digits, or none. */
  fontColor: string | null | undefined;

  /** Draws the labels anew, after other fields, another record or another colour. */
  refresh(): void {
    const { record } = this;
    this.replaceChildren(...(record ? this.fields.map((detail) => this.#makeLabel(detail, record)) : []));
  }

  /** A label belongs to one detail for good, so an answer that comes late can't reach another. */
  #makeLabel(detail: Detail, record: object): HTMLElement {
    const { tapFunc, hideOnRetap } = detail;
    const color = this.fontColor ? `#${this.fontColor}` : '';
    const label = (<button type="button" class="icon-detail" />) as HTMLButtonElement;
    let state: 'hidden' | 'awaited' | 'shown' = tapFunc ? 'hidden' : 'shown';
    const show = (value: unknown) => {
      label.replaceChildren(...drawDetail(detail, value, color));
      label.classList.toggle('unasked', value === texts.showValue);
    };

    const workOut = async (method: string) => {
      state = 'awaited';
      show('...');
      try {
        const value = await callMember(record, method);
        show(typeof value === 'number' ? Math.round(value * 100) / 100 : value);
        state = 'shown';
      } catch (error) {
        show(texts.showValue);
        state = 'hidden';
        throw error;
      }
    };

    show(tapFunc ? texts.showValue : readDetail(record, detail));
    label.addEventListener('click', (event) => {
      event.stopPropagation();
      if (state === 'hidden' && tapFunc) void workOut(tapFunc);
      else if (state === 'shown' && tapFunc && hideOnRetap) {
        state = 'hidden';
        show(texts.showValue);
      } else if (state === 'shown') this.emit('labelTapped', detail);
    });
    return label;
  }

  protected override build(): void {
    this.refresh();
  }
}
