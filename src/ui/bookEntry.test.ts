/*
 * Runs bookEntry against a database that beforeEach fills anew with an agreement, two teachers,
 * two vehicles and one student. A booking waits for its dialogs, so a test starts it without
 * awaiting, answers the dialogs in the order they come, and only then awaits it; awaiting first
 * would hang. `file` names the student's own teacher and vehicle, `other` a pair that the file
 * doesn't name. Results are read back from the tables through stored().
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { hear } from '../../test/heard';
import { aLesson, anAgreement, aStudent, aTeacher, at, aVehicle, emptySchool } from '../../test/school';
import { acknowledge } from '../../test/screens';
import { calendarEvents } from '../core/events/calendarEvents';
import type { Database } from '../database/Database';
import { settingsManager } from '../managers/SettingsManager';
import { Agreement } from '../model/Agreement';
import { AgreementDateRange } from '../model/AgreementDateRange';
import type { StudentFile } from '../model/StudentFile';
import { TeacherVacation } from '../model/TeacherVacation';
import { VehicleVacation } from '../model/VehicleVacation';
import { seen } from '../platform/ui/testing';
import { bookEntry } from './bookEntry';

/**
 * Counted as past by the credit-limit test, where 2031 is the future: confirmLimits lets through
 * whatever lies before now.
 */
const NINE = new Date('2026-03-02 09:00');

let db: Database;
let file: StudentFile;
let other: { teacherId: number; vehicleId: number };

beforeEach(async () => {
  vi.spyOn(console, 'warn').mockImplementation(() => {});
  db = await emptySchool();
  await settingsManager.init();
  await db.executeQuery('UPDATE licenses SET warningOverlap = 1');
  const { id: agreementId } = await anAgreement({ agreementType: Agreement.AGREEMENT_TYPE_SIMPLE }, [
    { clauseType: AgreementDateRange.TYPE_LESSON, price: 150 },
  ]);
  const [own, others] = [await aTeacher(), await aTeacher()];
  const [car, otherCar] = [await aVehicle(), await aVehicle()];
  const student = await aStudent({
    agreementId,
    student: { birthDate: at('2005-01-01') },
    file: { defaultTeacherId: own.id, defaultVehicleId: car.id },
  });
  file = student.files.first()!;
  other = { teacherId: others.id, vehicleId: otherCar.id };
});

const book = (booking: Partial<Parameters<typeof bookEntry>[0]> = {}) =>
  bookEntry({ type: 'lesson', start: NINE, studentId: file.studentId, ...booking });

/**
 * Gives [time, price, teacherId, vehicleId] for each lesson not deleted, in order of start. Times
 * are turned into local time because the bookings are given in it; a deletion mark of NULL counts
 * as not deleted.
 */
const stored = async () =>
  (
    await db.query(
      `SELECT time(entries.start, 'unixepoch', 'localtime'), price, teacherId, vehicleId
       FROM lessons JOIN studentEntries ON studentEntries.rowid = studentEntryId
       JOIN entries ON entries.rowid = entryId AND entries.isDeleted IS NOT 1 ORDER BY entries.start`,
    )
  ).rows;

test('a lesson has the teacher and the vehicle asked for, else the file’s own', async () => {
  const booked = book();
  await acknowledge('פגי תוקף');
  await booked;
  // A day later, so that neither an overlap nor the question about another lesson on the same day
  // comes up.
  const second = book({ start: new Date('2026-03-03 09:00'), ...other });
  await acknowledge('פגי תוקף');
  await second;
  expect(await stored()).toEqual([
    ['09:00:00', 150, file.defaultTeacherId, file.defaultVehicleId],
    ['09:00:00', 150, other.teacherId, other.vehicleId],
  ]);
});

test('a chain that the teacher breaks off leaves nothing', async () => {
  const busy = await aStudent();
  const { defaultVehicleId: vehicleId } = file;
  await aLesson({ fileId: busy.files.first()!.id, start: '2026-03-02 09:40', vehicleId, status: 1 });
  const booked = book({ teacherId: other.teacherId, options: { length: 2 } });
  // The question comes between the two lessons: by now the first is stored at 09:00, and the
  // second has met the busy vehicle at 09:40.
  await vi.waitFor(() => expect(seen('dialog')).toBeDefined());
  expect((await stored())[0]![2]).toBe(other.teacherId);
  await acknowledge('יש חפיפה בזמני שיעור עם אותו רכב', 'בטל');
  await booked;
  expect((await stored()).map(([time]) => time)).toEqual(['09:40:00']);
});

test('a double lesson is stored as a whole or not at all, unless a question parts it', async () => {
  const busy = (await aStudent()).files.first()!;
  await aLesson({ fileId: busy.id, start: '2026-03-03 09:40', vehicleId: file.defaultVehicleId, status: 1 });
  // Refuses a lesson once the table holds two. With the busy one there, the first half goes in (1
  // row before it) and the second fails (2 rows before it), which undoes the first as well: 1 row
  // is left.
  await db.query(`CREATE TEMP TRIGGER refuse BEFORE INSERT ON main.lessons WHEN (SELECT count(*) FROM lessons) > 1
    BEGIN SELECT RAISE(ABORT, 'refused'); END`);
  const options = { length: 2 };
  await expect(book({ options })).rejects.toThrow('refused');
  expect(await stored()).toHaveLength(1);

  const heard = hear(calendarEvents.EntryStored);
  // The expectation is attached before the dialog is answered, so the rejection finds a handler
  // when it comes.
  const refused = expect(book({ options, start: new Date('2026-03-03 09:00') })).rejects.toThrow('refused');
  await acknowledge('יש חפיפה', 'אשר');
  await refused;
  // The question about 09:40 parted the halves, so the first, at 09:00, stays although the second
  // failed.
  expect((await stored()).map(([time]) => time)).toEqual(['09:00:00', '09:40:00']);
  expect(heard).toHaveLength(1);
});

test('every warning is asked about, and a refusal is told', async () => {
  const { id: fileId, defaultVehicleId: vehicleId } = file;
  await aLesson({ fileId, start: '2026-03-02 09:00', vehicleId, status: 1 });
  const booked = book();
  await acknowledge('שים לב לתלמיד יש כבר שיעור היום בשעה 09:00', 'אשר');
  await acknowledge('יש חפיפה', 'אשר');
  await acknowledge('פגי תוקף');
  await booked;
  expect(await stored()).toHaveLength(2);

  // Makes the student 11 at the time of the lesson; the refusal then comes without the earlier
  // questions.
  await db.query('UPDATE students SET birthDate = ? WHERE rowid = ?', [at('2015-01-01'), file.studentId]);
  const refused = book();
  await acknowledge('לתלמיד טרם מלאו');
  await refused;
  expect(await stored()).toHaveLength(2);
});

test('a credit limit warns or forbids, and a vacation warns, but not of what has taken place', async () => {
  const start = new Date('2031-03-02 09:00');
  // Mode 2 forbids and mode 1 warns. A lesson of 150 against a limit of 100 is 50 too much, the
  // sum in the message.
  const limit = (mode: number) =>
    db.query('UPDATE students SET obligo = ?, obligoSum = 100 WHERE rowid = ?', [mode, file.studentId]);
  await limit(2);
  const forbidden = book({ start });
  await acknowledge('לא ניתן לקבוע: התלמיד יחרוג ב-\u206650₪\u2069 מסכום האובליגו');
  await forbidden;
  expect(await stored()).toEqual([]);
  const entered = book();
  await acknowledge('פגי תוקף');
  await entered;
  expect(await stored()).toHaveLength(1);
  const internal = book({ start, type: 'test', options: { isInternal: true } });
  await acknowledge('לא ניתן לקבוע: התלמיד יחרוג');
  await internal;

  await limit(1);
  const { defaultTeacherId: teacherId, defaultVehicleId: vehicleId } = file;
  const vacation = { vacationFrom: at('2031-03-02'), vacationTo: at('2031-03-03') };
  await new TeacherVacation({ ...vacation, teacherId, comment: 'מילואים' }).save();
  await new VehicleVacation({ ...vacation, vehicleId }).save();
  const warned = book({ start });
  // One question holds all three warnings, a line each. The vehicle's vacation has no comment, so
  // its line gives no reason.
  await acknowledge('אובליגו\nהמורה בחופשה: מילואים\nהרכב מושבת', 'אשר');
  await acknowledge('פגי תוקף');
  await warned;
  expect(await stored()).toHaveLength(2);
});

test('a changed agreement is settled first, or nothing is booked', async () => {
  // Priced at 100 where the agreement says 150, so the repricing shows: after consent both lessons
  // cost 150.
  await aLesson({ fileId: file.id, start: '2026-03-01 09:00', price: 100 });
  await db.query('UPDATE studentFiles SET didAgreementChange = 1 WHERE rowid = ?', [file.id]);
  const given = book();
  await acknowledge('עודכן הסכם לתלמיד', 'לא');
  await given;
  expect(await stored()).toHaveLength(1);

  const booked = book();
  await acknowledge('עודכן הסכם לתלמיד', 'כן');
  await acknowledge('פגי תוקף');
  await booked;
  expect((await stored()).map(([, price]) => price)).toEqual([150, 150]);
  expect(await db.number('SELECT didAgreementChange FROM studentFiles WHERE rowid = ?', [file.id])).toBe(0);
});
