/*
 * Collects the bookings of the calendar's day and prints them as a journal. After a confirmation,
 * loadRows fetches five kinds of entries under the calendar's teacher and vehicle filters,
 * describe turns each entry into the texts of a row, and the rows go to the printer in order of
 * their start. A day without rows ends in a message instead.
 */
import { bluetoothPrinterManager } from '../managers/BluetoothPrinterManager';
import type { JournalRow } from '../managers/printing/journal';
import type { CalendarItem } from '../model/kinds/CalendarItem';
import { Lecture } from '../model/Lecture';
import { Lesson } from '../model/Lesson';
import { Test } from '../model/Test';
import { TestOtherStudents } from '../model/TestOtherStudents';
import { addDays, endOfDay } from '../platform/DateUtils';
import { alert, ask } from '../platform/ui/messageBox';
import { texts } from '../platform/ui/texts';
import { print } from '../ui/print';
import { run } from '../ui/run';
import type { CalendarState } from './CalendarState';
import { hidesCancelled } from './daily/DayBody';
import { type EntryKind, entryKinds } from './entryKinds';

/**
 * Leaves out the date, which loadRows adds from the entry. A missing student, client or place
 * becomes a text, so the columns do not have to deal with undefined.
 */
function describe(item: CalendarItem): Omit<JournalRow, 'date'> {
  if (item instanceof Lesson || item instanceof Test) {
    const type = item instanceof Lesson ? 'שיעור' : item.isInternal ? 'מ.פ' : 'טסט';
    const studentName = item.getStudent()?.getFormattedName() ?? 'ללא תלמיד';
    return { type, studentName, pickupPlace: item.getStudentEntry().place?.name ?? '' };
  }
  if (item instanceof TestOtherStudents) {
    const studentName = item.otherStudent?.getFormattedName() ?? '';
    return { type: 'מ.פ.ל.ש', studentName, pickupPlace: item.place?.name ?? '' };
  }
  if (item instanceof Lecture) {
    return { type: 'הרצאה', studentName: item.client?.getFormattedName() ?? '', pickupPlace: '' };
  }
  // Whatever matched no class above is taken for a meeting, with its comment in the student's
  // column. A further kind in loadRows needs a branch before this line, or it would print as a
  // meeting.
  return { type: 'פגישה', studentName: item.getEntry().comment, pickupPlace: '' };
}

/** The bookings of the day that is seen, as they are stored now; of the same time, in the order of these kinds. */
async function loadRows({ values: { day }, teacherFilter, vehicleFilter }: CalendarState): Promise<JournalRow[]> {
  const { lessons, tests, meetings, lectures, testsOtherStudents } = entryKinds;
  const filter = {
    start: addDays(day, 0),
    finish: endOfDay(day),
    selectedTeacherIds: teacherFilter,
    selectedVehicleIds: vehicleFilter,
  };
  const kinds = [lessons, tests, meetings, lectures, testsOtherStudents];
  const load = (kind: EntryKind) => kind.load({ ...filter, hideCancelledEntries: hidesCancelled(kind) });
  // Promise.all returns the lists in the order of kinds, whichever load ends first, and the sort
  // is stable. A lesson and a meeting that both start at 10:00 therefore print with the lesson
  // first.
  const loaded = await Promise.all(kinds.map(load));
  return loaded
    .flatMap((items) => [...items])
    .map((item) => ({ date: item.getEntry().start, ...describe(item) }))
    .sort((a, b) => a.date - b.date);
}

/** Prints the day's work on the receipt printer. */
export async function printJournal(calendar: CalendarState): Promise<void> {
  const choices = [
    { text: texts.ok, value: true, look: 'strong' as const },
    { text: texts.cancel, value: false },
  ];
  if (!(await ask({ message: 'הדפסת יום עבודה', choices }))) return;
  // Stays undefined unless the load succeeds, which sets it apart from an empty list: only a day
  // that was really loaded and has no rows gets the message below.
  let rows: JournalRow[] | undefined;
  await run(async () => {
    rows = await loadRows(calendar);
  });
  if (rows?.length) await print(() => bluetoothPrinterManager.printDailyJournal(rows!));
  else if (rows) await alert('', 'אין רשומות ביום זה');
}
