/*
 * Opens a panel about one slot of the week and resolves to what the user wants to do with it. The
 * items around the slot are loaded again first, so the panel shows their stored state and leaves
 * out those that are gone. Each item becomes a line of icons and texts chosen by its class, and
 * sections without items are dropped. Where nothing can be created, the neighbours, the question
 * and its two buttons are missing, and the entries of the slot and the way to the daily view
 * remain.
 */
import type { CalendarItem } from '../../model/kinds/CalendarItem';
import { Lecture } from '../../model/Lecture';
import { Meeting } from '../../model/Meeting';
import { Test } from '../../model/Test';
import { formatDate } from '../../platform/formatDate';
import { isPhone } from '../../platform/phone/device';
import { askInPanel } from '../../platform/ui/askInPanel';
import { Button } from '../../platform/ui/Button';
import { type Child, create } from '../../platform/ui/Component';
import { icon } from '../../platform/ui/icons';
import { Panel } from '../../platform/ui/Panel';
import { kindOf } from '../entryKinds';
import type { Neighbours } from './weekGrid';
import './askAboutSlot.css';

/**
 * The neighbours are the items that the caller has on screen, which may be older than what is
 * stored.
 */
export interface Slot extends Neighbours<CalendarItem> {
  start: Date;
  finish: Date;
  /** For whom it would be. */
  title: string;
  /** Whether there is anything to create in it. */
  canCreate: boolean;
}

/** The item as it is stored now; nothing when it is gone. */
async function reload(item: CalendarItem | undefined): Promise<CalendarItem | undefined> {
  // Taking the first element of an empty result gives undefined, so a deleted item and an absent
  // one look the same to the caller.
  const [stored] = item ? await kindOf(item).load({ id: item.id }) : [];
  return stored;
}

function describe(item: CalendarItem): [icon: string, text: string | undefined][] {
  const when: [string, string | undefined] = [
    item.getIconForCalendar?.() ?? 'calendar',
    item.getTimeTextForCalendar?.(),
  ];
  if (item instanceof Meeting) return [when, ['Administrator', item.getMeetingTextForCalendar()]];
  if (item instanceof Lecture) return [when, ['Overtime', item.getLectureTextForCalendar()]];
  // An empty test has no student to describe. Its blank icon name makes the line show the text
  // alone.
  if (item instanceof Test && item.isEmptyTest()) return [when, ['', '(טסט ריק)']];
  // Kinds that lack one of these methods yield undefined, and the line leaves out details without
  // text.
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

/**
 * The previous and the next item come as lists of one that may hold undefined; when nothing is
 * left the result is false, which draws no heading.
 */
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
  const { title, start, finish, canCreate } = slot;
  // The first two places must be filled even when nothing can be created, since the results are
  // taken apart by position. Two items in such a slot arrive as undefined, undefined, first,
  // second.
  const [previous, next, ...intersecting] = await Promise.all(
    [canCreate ? slot.previous : undefined, canCreate ? slot.next : undefined, ...slot.intersecting].map(reload),
  );
  // Answering without an argument, as the button for no does, resolves to undefined.
  return askInPanel((answer: (wanted?: 'create' | 'daily') => void) =>
    create(Panel, {
      class: 'calendar-slot',
      title,
      ariaLabel: formatDate(start, 'j/n H:i'),
      width: isPhone() ? '18em' : '20em',
      children: [
        section('רשומה קודמת:', [previous]),
        section(`רשומות המתחילות בין ${formatDate(start, 'H:i')} ל- ${formatDate(finish, 'H:i')}:`, intersecting),
        section('רשומה הבאה:', [next]),
        canCreate && <p class="calendar-slot-question">האם לקבוע רשומה ב-{formatDate(start, 'j/n H:i')}?</p>,
      ],
      bottom: [
        canCreate && <Button text="כן" look="strong" onTap={() => answer('create')} />,
        canCreate && <Button text="לא" onTap={() => answer()} />,
        <Button text="עבור ליומן יומי" look={canCreate ? 'plain' : 'soft'} onTap={() => answer('daily')} />,
      ],
    }),
  );
}
