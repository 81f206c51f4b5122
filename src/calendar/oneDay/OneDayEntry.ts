import type { CalendarItem, IconDetailField, TapMember } from '../../model/kinds/CalendarItem';
import type { ComponentEvents } from '../../platform/ui/Component';
import { onPress } from '../../platform/ui/press';
import { CarouselItemBodyEntry } from '../CarouselItemBodyEntry';

/** A tile whose details lead where they stand for, and that can be held. */
export class OneDayEntry extends CarouselItemBodyEntry {
  static override readonly tag: string = 'calendar-oneday-entry';
  declare readonly events: CarouselItemBodyEntry['events'] &
    ComponentEvents & {
      /** A tap on a detail; the member of the item tells what it asks for. */
      entryLinkTapped: [link: TapMember, item: CalendarItem];
      entryHeld: [item: CalendarItem];
      /** A hold on the status. */
      entryActionHeld: [item: CalendarItem];
    };

  protected override getFields(item: CalendarItem): readonly IconDetailField[] {
    return item.getFieldsForIconDetailPanel('high');
  }

  protected override onTap(target: Element, item: CalendarItem): void {
    const link = target.closest<HTMLElement>('[data-link]')?.dataset.link;
    if (link) this.emit('entryLinkTapped', link as TapMember, item);
    else this.emit('entryTapped', item);
  }

  protected override initialize(): void {
    const hold = ({ target }: Event) => {
      const isStatus = (target as Element).closest('[data-role="status"]');
      return this.emit(isStatus ? 'entryActionHeld' : 'entryHeld', this.entry!);
    };
    onPress(this, { hold });
  }
}
