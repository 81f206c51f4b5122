import type { CalendarItem, IconDetailField } from '../model/kinds/CalendarItem';
import { ActionSheet } from '../platform/ui/ActionSheet';
import { callMember, showValue } from '../platform/ui/details/details';
import { run } from '../ui/run';
import './EntryShortcuts.css';

const COUNTED: Readonly<Record<string, string>> = { Lesson: 'שיעורים', Theory: 'תאוריה' };

/** What the student or the client owes or has, and how many such entries there were: worked out as the sheet opens. */
function Figure({ item, field: { name, tapFunc } }: { item: CalendarItem; field: IconDetailField }): Node {
  const value = (<b>...</b>) as HTMLElement;
  const workOut = async () => {
    const found = await callMember(item, tapFunc!);
    value.replaceChildren(String(showValue(typeof found === 'number' ? Math.round(found * 100) / 100 : found)));
  };
  void run(workOut, { mask: false });
  return (
    <span>
      {name === 'balance' ? 'יתרה' : (COUNTED[item.getModelName()] ?? 'מבחנים')} {value}
    </span>
  );
}

/** All that can be done with an entry and for its person, within a thumb's reach. */
export class EntryShortcuts extends ActionSheet {
  static override readonly tag: string = 'calendar-entryshortcuts';

  item!: CalendarItem;

  protected override build(children: Node[]): void {
    const { item } = this;
    const title = item.getStudentTextForCalendar?.() || item.getEntryTypeString?.() || '';
    this.ariaLabel = title;
    super.build(children);
    this.box.prepend(
      <div class="calendar-entryshortcuts-header">
        <h2>{title}</h2>
        <p>
          <span>{item.getTimeTextForCalendar?.()}</span>
          {item
            .getFieldsForNewIconDetailPanel()
            .filter(({ tapFunc }) => tapFunc)
            .map((field) => (
              <Figure item={item} field={field} />
            ))}
        </p>
      </div>,
    );
  }
}
