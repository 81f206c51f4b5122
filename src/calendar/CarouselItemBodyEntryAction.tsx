/*
 * Draws an item's status as an icon button and hands the item back when the button is clicked.
 * Setting `entry` redraws the icon and title at once, and the click handler added in `build` reads
 * whichever item is held at that moment.
 */
import type { CalendarItem } from '../model/kinds/CalendarItem';
import { Component, type ComponentEvents } from '../platform/ui/Component';
import { icon } from '../platform/ui/icons';

/** The status of an item at the side of its tile; a tap is for changing it. */
export class CarouselItemBodyEntryAction extends Component {
  static override readonly tag: string = 'calendar-carouselitembodyentryaction';
  declare readonly events: ComponentEvents & { entryActionTapped: [item: CalendarItem] };

  #entry: CalendarItem | null = null;
  readonly #button = (<button type="button" data-role="status" />) as HTMLButtonElement;

  get entry(): CalendarItem | null {
    return this.#entry;
  }
  set entry(item: CalendarItem | null) {
    this.#entry = item;
    // With no item the icon name and title fall back to empty strings.
    this.#button.replaceChildren(icon(item?.getEntry().getStatusIconCls() ?? ''));
    this.#button.title = item?.getEntry().getStatusAsString() ?? '';
  }

  protected override build(): void {
    this.append(this.#button);
    this.#button.addEventListener('click', (event) => {
      // Keeps the click from ancestors with click listeners of their own.
      event.stopPropagation();
      if (this.#entry) this.emit('entryActionTapped', this.#entry);
    });
  }
}
