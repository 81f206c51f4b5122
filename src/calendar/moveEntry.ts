import { controllerEvents } from '../core/events/controllerEvents';
import { eventCentral } from '../core/events/EventCentral';
import type { CalendarItem } from '../model/kinds/CalendarItem';
import { ActionSheet } from '../platform/ui/ActionSheet';
import { askInPanel } from '../platform/ui/askInPanel';
import { create } from '../platform/ui/Component';
import { chooseDateTime } from '../platform/ui/pickers/chooseDateTime';
import { getDayRows, getGrid } from './daily/dayRows';
import { formatMinutes } from './Hour';
import './moveEntry.css';

export const canMove = (item: CalendarItem): boolean => item.doesHaveDuration() && item.getEntry().isReservation();

/** When the day has room for the item, in minutes since midnight. */
function getFreeTimes(item: CalendarItem, entries: readonly CalendarItem[]): number[] {
  const entry = item.getEntry();
  const inTheWay = entries.filter((other) => {
    const { id } = other.getEntry();
    return id !== entry.id && other.doesHaveDuration() && !other.getEntry().isCancelledOrCancelledCharged();
  });
  const rows = getDayRows(inTheWay, { ...getGrid(), shortestSlot: (entry.finish - entry.start) / 60 });
  const free = rows.filter((row) => !row.item).map(({ minutes }) => minutes);
  return free.filter((minutes) => minutes !== entry.getStartInMinutesSinceMidnight());
}

async function chooseTime(item: CalendarItem, entries: readonly CalendarItem[]): Promise<Date | undefined> {
  const start = item.getStartDate();
  const at = (minutes: number) => new Date(start.getFullYear(), start.getMonth(), start.getDate(), 0, minutes);
  const free = getFreeTimes(item, entries).map((minutes) => ({ text: formatMinutes(minutes), value: at(minutes) }));
  const pick = () => chooseDateTime({ isDatePicker: false, selectedDateTime: start });
  if (!free.length) return pick();
  const chosen = await askInPanel((answer: (time: Date | 'other') => void) =>
    create(ActionSheet, {
      class: 'calendar-freetimes',
      ariaLabel: 'שנה שעה',
      actions: [...free, { text: 'שעה אחרת', icon: 'Clock', value: 'other' as const }].map(({ value, ...action }) => ({
        ...action,
        tap: () => answer(value),
      })),
    }),
  );
  return chosen === 'other' ? pick() : chosen;
}

/** Moves an item within its day. A tap on a free time is all it takes; its editor only shows what is in the way. */
export async function moveEntry(item: CalendarItem, entries: readonly CalendarItem[]): Promise<void> {
  const moveTo = await chooseTime(item, entries);
  if (!moveTo) return;
  const request = { entryId: item.id, modelName: item.getModelName(), moveTo };
  eventCentral.fire(item, new controllerEvents.EntryEditRequested(request));
}
