/*
 * Runs the vacation screens for a teacher and a vehicle against a real database, from opening to
 * the stored rows. Before each test the clock is set, the school is emptied and four teacher
 * periods are stored, three of them for teacher 1. The tests then press buttons by their labels
 * and compare the rows on screen with those in the tables.
 */
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { at, emptySchool } from '../../../test/school';
import { acknowledge, arrives, openScreen, startScreens } from '../../../test/screens';
import { controllerEvents } from '../../core/events/controllerEvents';
import { database } from '../../database/Database';
import { TeacherVacation } from '../../model/TeacherVacation';
import { type NavigationView, TextField } from '../../platform/ui';
import { fill, press, seen } from '../../platform/ui/testing';
import { MomentField } from './MomentField';
import { VacationRow } from './VacationRow';

const { TeachersVacationsRequested, VehicleVacationsRequested } = controllerEvents;

let navigation: NavigationView;

beforeEach(async () => {
  // Months count from 0, so this is noon on 2 March 2026. Only Date is faked: setTimeout and the
  // polling of waitFor keep running on real time.
  vi.useFakeTimers({ toFake: ['Date'], now: new Date(2026, 2, 2, 12) });
  onTestFinished(() => void vi.useRealTimers());
  await emptySchool();
  const stored = [
    ['2026-03-01 00:00', '2026-03-01 23:59', 'אתמול'],
    ['2026-03-05 00:01', '2026-03-06 00:00', 'שעות'],
    ['2026-02-20 00:00', '2026-03-02 08:00', 'עד היום'],
  ] as const;
  for (const [from, to, comment] of stored) {
    await new TeacherVacation({ teacherId: 1, vacationFrom: at(from), vacationTo: at(to), comment }).save();
  }
  // Belongs to another teacher and ends far ahead, so it would turn up in the lists below if the
  // owner were not part of the condition.
  await new TeacherVacation({ teacherId: 2, vacationTo: at('2027-01-01') }).save();
  navigation = await startScreens();
});

const open = () => openScreen(navigation, new TeachersVacationsRequested({ teacherId: 1 }));
const rows = () => navigation.activeView!.all(VacationRow);
const comments = () => rows().map((row) => row.get(TextField, 'comment').value);
const moments = (row: VacationRow) => row.all(MomentField).map((field) => field.getFormattedValue());
/**
 * Reads past the models, so rows marked as deleted are included, in the order in which they were
 * inserted.
 */
const inDatabase = async (table = 'teachersVacations') =>
  (await database.query(`SELECT vacationFrom, vacationTo, comment, isDeleted FROM ${table} ORDER BY rowid`)).rows;

test('periods of whole days and of hours are shown as they were entered', async () => {
  await open();
  // Only future periods are shown at first. The one that ended on 1 March is left out, the one
  // ending today at 08:00 is kept, and the earlier start comes first.
  expect(comments()).toEqual(['עד היום', 'שעות']);
  expect(rows().map(moments)).toEqual([
    ['20/2/26', '2/3/26 08:00'],
    ['5/3/26 00:01', '6/3/26 00:00'],
  ]);
  const end = rows()[0]!.get(MomentField, 'vacationTo');
  press('תאריך', end);
  // As a whole day the end moves from 08:00 to 23:59:59, which is midnight plus 86,399 seconds.
  expect([end.getFormattedValue(), end.storedValue]).toEqual(['2/3/26', at('2026-03-02') + 86_399]);
  press('תאריך ושעה', end);
  // Going back to a time does not bring 08:00 back; the field starts again at midnight of that
  // day.
  expect(end.getFormattedValue()).toBe('2/3/26 00:00');
});

test('a vehicle’s new period ends with its last day, and needs both dates', async () => {
  await openScreen(navigation, new VehicleVacationsRequested({ vehicleId: 1 }));
  press('הוסף');
  await new Promise((resolve) => setTimeout(resolve));
  fill('החל מ', new Date(2026, 2, 10));
  press('אישור');
  await acknowledge('חסרים תאריכים');
  press('עד');
  // The field opens on today's last second, and the day that is picked keeps it.
  await vi.waitFor(() => expect(seen('dialog [data-date][aria-pressed=true]')).toBeDefined());
  seen('dialog [data-date][aria-pressed=true]')!.click();
  if (seen('dialog')) press('אישור');
  await vi.waitFor(() => expect(moments(rows()[0]!)).toEqual(['10/3/26', '2/3/26']));
  press('אישור');
  await arrives(navigation, 'יומן');
  expect(await inDatabase('vehiclesVacations')).toEqual([[at('2026-03-10'), at('2026-03-02') + 86_399, '', 0]]);
});

test('removed periods go when all is stored; other periods are shown only once the changes may go', async () => {
  await open();
  press('בטל חופשה');
  await acknowledge('האם לבטל את החופשה?', 'כן');
  // Both rows have such a button; what remains shows that the last row's was pressed.
  expect(comments()).toEqual(['עד היום']);
  press('חופשות עתידיות בלבד');
  await acknowledge('הצגת הרשומות תבטל את השינויים שביצעת.', 'לא');
  // After a no, the toggle returns to its former state, which is why the next press asks the same
  // question again.
  expect(comments()).toEqual(['עד היום']);
  press('חופשות עתידיות בלבד');
  await acknowledge('הצגת הרשומות תבטל את השינויים שביצעת.', 'כן');
  // The list is read anew from the database, where the removal was never stored, so that period is
  // back.
  await vi.waitFor(() => expect(comments()).toEqual(['עד היום', 'אתמול', 'שעות']));
  press('בטל חופשה');
  await acknowledge('האם לבטל את החופשה?', 'כן');
  // Fails the first save only. The screen must stay open with its rows and the pending removal, so
  // that a second confirmation can store them.
  const save = vi.spyOn(database, 'saveTeacherVacation').mockRejectedValueOnce(new Error('disk full'));
  press('אישור');
  await acknowledge('שגיאה');
  expect(comments()).toEqual(['עד היום', 'אתמול']);
  save.mockRestore();
  press('אישור');
  await arrives(navigation, 'יומן');
  // The removed period keeps its row and is only marked. The last entry is the other teacher's,
  // untouched.
  expect((await inDatabase()).map(([, , comment, isDeleted]) => [comment, isDeleted])).toEqual([
    ['אתמול', 0],
    ['שעות', 1],
    ['עד היום', 0],
    ['', 0],
  ]);
});
