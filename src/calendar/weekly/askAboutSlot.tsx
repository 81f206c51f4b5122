import { formatDate } from '../../core/formatDate';
import type { CalendarItem } from '../../model/CalendarItem';
import { Lecture } from '../../model/Lecture';
import { Meeting } from '../../model/Meeting';
import { Test } from '../../model/Test';
import { isPhone } from '../../platform/phone/device';
import { Button } from '../../platform/ui/Button';
import { type Child, create } from '../../platform/ui/Component';
import { icon } from '../../platform/ui/icons';
import { Panel } from '../../platform/ui/Panel';
import { type EntryKind, entryKinds } from '../entryKinds';
import type { Neighbours } from './weekGrid';
import './askAboutSlot.css';

export interface Slot extends Neighbours<CalendarItem> {
  start: Date;
  finish: Date;
  /** Whether there is anything to create in it. */
  canCreate: boolean;
}

/** The item as it is stored now; nothing when it is gone. */
async function reload(item: CalendarItem | undefined): Promise<CalendarItem | undefined> {
  const kind = item && Object.values<EntryKind>(entryKinds).find(({ model }) => item instanceof model);
  const [stored] = kind ? await kind.load({ id: item.id }) : [];
  return stored;
}

function describe(item: CalendarItem): [icon: string, text: string | undefined][] {
  const when: [string, string | undefined] = [
    item.getIconForCalendar?.() ?? 'calendar',
    item.getTimeTextForCalendar?.(),
  ];
  if (item instanceof Meeting) return [when, ['Administrator', item.getMeetingTextForCalendar()]];
  if (item instanceof Lecture) return [when, ['Overtime', item.getLectureTextForCalendar()]];
  if (item instanceof Test && item.isEmptyTest()) return [when, ['', '(טסט ריק)']];
  return [
    when,
    ['Driver', item.getStudentTextForCalendar?.()],
    ['home', item.getStudentAddress?.()],
    ['Location', item.doesHavePickupPlace?.() ? item.getPickupPlaceTextForCalendar?.() : ''],
  ];
}

const Line = ({ item }: { item: CalendarItem }) => (
  <li>
    {describe(item).map(
      ([name, text]) =>
        text && (
          <span class="calendar-slot-detail">
            {name && icon(name)}
            <span>{text}</span>
          </span>
        ),
    )}
  </li>
);

const section = (title: string, items: readonly (CalendarItem | undefined)[]): Child => {
  const found = items.filter((item) => item !== undefined);
  return (
    found.length > 0 && (
      <section>
        <h3>{title}</h3>
        <ul>
          {found.map((item) => (
            <Line item={item} />
          ))}
        </ul>
      </section>
    )
  );
};

/**
 * Shows what lies around a time of the week, as it is stored by now, and asks whether to create an entry there or to
 * look at the day; undefined for neither.
 */
export async function askAboutSlot(slot: Slot): Promise<'create' | 'daily' | undefined> {
  const { start, finish, canCreate } = slot;
  const [previous, next, ...intersecting] = await Promise.all(
    [canCreate ? slot.previous : undefined, canCreate ? slot.next : undefined, ...slot.intersecting].map(reload),
  );
  return new Promise((resolve) => {
    let answer: 'create' | 'daily' | undefined;
    const choose = (text: string, look: 'strong' | 'soft' | 'plain', value?: typeof answer) => (
      <Button
        text={text}
        look={look}
        onTap={() => {
          answer = value;
          void panel.hide();
        }}
      />
    );
    const panel = create(Panel, {
      class: 'calendar-slot',
      ariaLabel: formatDate(start, 'j/n H:i'),
      width: isPhone() ? '18em' : '20em',
      onHide: () => resolve(answer),
      children: [
        section('רשומה קודמת:', [previous]),
        section(`רשומות המתחילות בין ${formatDate(start, 'H:i')} ל- ${formatDate(finish, 'H:i')}:`, intersecting),
        section('רשומה הבאה:', [next]),
        canCreate && <p class="calendar-slot-question">האם לקבוע רשומה ב-{formatDate(start, 'j/n H:i')}?</p>,
      ],
      bottom: [
        canCreate && choose('כן', 'strong', 'create'),
        canCreate && choose('לא', 'soft'),
        choose('עבור ליומן יומי', canCreate ? 'plain' : 'soft', 'daily'),
      ],
    });
    panel.show();
  });
}
