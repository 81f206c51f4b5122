import { controllerEvents } from '../core/events/controllerEvents';
import { eventCentral } from '../core/events/EventCentral';
import type { CalendarItem } from '../model/kinds/CalendarItem';
import { addDays, atMinutes, endOfDay } from '../platform/DateUtils';
import { formatDate } from '../platform/formatDate';
import { ActionSheet } from '../platform/ui/ActionSheet';
import { askInPanel } from '../platform/ui/askInPanel';
import { create } from '../platform/ui/Component';
import { chooseDateTime } from '../platform/ui/pickers/chooseDateTime';
import { doShare, getDayRows, getGrid } from './daily/dayRows';
import { entryKinds, LASTING } from './entryKinds';
import './moveEntry.css';

export const canMove = (item: CalendarItem): boolean => item.doesHaveDuration() && item.getEntry().isReservation();

/** Also the teacher of a theory lesson, by whom the day marks no conflicts. */
const teacherOf = (item: CalendarItem) => item.getTeacherId?.() || item.getStudentEntry?.().teacherId;

/** What has no teacher of its own concerns all of them. */
function doConcernOneTeacher(...items: [CalendarItem, CalendarItem]): boolean {
  const [one, other] = items.map(teacherOf);
  return !one || !other || one === other;
}

/** When the item's student, teacher and vehicle are free for it on its day, whoever is seen in the calendar. */
async function loadFreeTimes(item: CalendarItem): Promise<Date[]> {
  const day = addDays(item.getStartDate(), 0);
  const filter = { start: day, finish: endOfDay(day), hideCancelledEntries: true };
  const loaded = await Promise.all(LASTING.map((name) => entryKinds[name].load(filter)));
  const entry = item.getEntry();
  const isInTheWay = (other: CalendarItem) => doConcernOneTeacher(item, other) || doShare(item, other);
  const inTheWay = loaded
    .flatMap((items): CalendarItem[] => [...items])
    .filter((other) => other.getEntry().id !== entry.id && isInTheWay(other))
    .sort((a, b) => a.getEntry().start - b.getEntry().start);
  const rows = getDayRows(inTheWay, { ...getGrid(), shortestSlot: (entry.finish - entry.start) / 60 });
  return rows.filter((row) => !row.item).map(({ minutes }) => atMinutes(day, minutes));
}

async function chooseTime(item: CalendarItem): Promise<Date | undefined> {
  const start = atMinutes(item.getStartDate(), item.getEntry().getStartInMinutesSinceMidnight());
  const free = (await loadFreeTimes(item)).filter((time) => +time !== +start);
  const pick = async () => {
    const picked = await chooseDateTime({ isDatePicker: false, selectedDateTime: start });
    return picked && +picked !== +start ? picked : undefined;
  };
  if (!free.length) return pick();
  const actions = [
    ...free.map((time) => ({ text: formatDate(time, 'G:i'), value: time })),
    { text: 'שעה אחרת', icon: 'Clock', value: 'other' as const },
  ];
  const chosen = await askInPanel((answer: (time: Date | 'other') => void) =>
    create(ActionSheet, {
      class: 'calendar-freetimes',
      ariaLabel: 'שנה שעה',
      actions: actions.map(({ value, ...action }) => ({ ...action, tap: () => answer(value) })),
    }),
  );
  return chosen === 'other' ? pick() : chosen;
}

/** Moves an item within its day. A tap on a free time is all it takes: its editor opens only to check and store that. */
export async function moveEntry(item: CalendarItem): Promise<void> {
  const moveTo = await chooseTime(item);
  if (!moveTo) return;
  const request = { entryId: item.id, modelName: item.getModelName(), moveTo };
  eventCentral.fire(item, new controllerEvents.EntryEditRequested(request));
}
