import type { CalendarItem, IconDetailField } from '../../model/kinds/CalendarItem';
import { Component, create } from '../../platform/ui/Component';
import { IconDetailPanel } from '../../platform/ui/details/IconDetailPanel';
import { icon } from '../../platform/ui/icons';

export type DetailLevel = 'high' | 'low';

/** An entry inside a slot: all of its details side by side, or at the level "low" its icon over a word. */
export class SlotEntryDetails extends Component {
  static override readonly tag: string = 'calendar-slotentrydetails';

  model!: CalendarItem;
  detailLevel: DetailLevel = 'high';

  protected override build(): void {
    const { model, detailLevel } = this;
    this.classList.add(detailLevel);
    if (detailLevel === 'low') {
      const picture = model.getIconForCalendar?.();
      this.append(...(picture ? [icon(picture)] : []), <span>{model.getShortTextForCalendar?.()}</span>);
    } else {
      const fields = model.getFieldsForIconDetailPanel(detailLevel);
      this.append(create(IconDetailPanel<IconDetailField>, { fields, model }));
    }
  }
}
