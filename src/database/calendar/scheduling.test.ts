/*
 * Checks bookings made straight into a student file, and the check that can go before them, on a
 * new school for each test. The tests that book lessons put a settings service in place first,
 * because the split of a double lesson is read from it. Expected times and sums follow from
 * lessons of 40 minutes at a price of 100.
 */
import { expect, test } from 'vitest';
import { aLesson, aStudent, at, aVehicle, emptySchool } from '../../../test/school';
import { provide } from '../../core/services';
import { type UserSettings, userSettingDefaults } from '../../core/userSettings';
import { TeacherVacation } from '../../model/TeacherVacation';
import { VehicleVacation } from '../../model/VehicleVacation';

/**
 * Each call starts from the defaults again, so a setting changed by an earlier call does not
 * linger.
 */
function settings(changed: Partial<UserSettings> = {}) {
  provide('SettingsManager', { getUserSetting: (key) => ({ ...userSettingDefaults, ...changed })[key] });
}

const MORNING = new Date(2026, 2, 1, 10);

test('a double lesson is two in a row, or one where lessons go by time', async () => {
  const db = await emptySchool();
  settings();
  const student = await aStudent({ file: { defaultTeacherId: 3, defaultVehicleId: 4 }, student: { pickupPlaceId: 2 } });
  const fileId = student.files.first()!.id;
  // Teacher 7 is given and wins over the file's 3; the vehicle is not, so the file's 4 is used.
  const ids = await db.scheduleLessonInStudentFile(fileId, 7, undefined, MORNING, 2);
  settings({ doubleLessonByTime: 1 });
  ids.push(...(await db.scheduleLessonInStudentFile(fileId, undefined, undefined, new Date(2026, 2, 2, 10), 2)));

  const { rows } = await db.query(`
    SELECT (finish - start) / 60, start - ${at('2026-03-01 10:00')}, price, status, teacherId, vehicleId, pickupPlaceId
    FROM lessons JOIN studentEntries ON studentEntries.rowid = studentEntryId JOIN entries ON entries.rowid = entryId`);
  expect(ids).toHaveLength(3);
  // Two lessons of 40 minutes, the second 2400 seconds after the first, then a day later one of 80
  // minutes for 200.
  expect(rows).toEqual([
    [40, 0, 100, 1, 7, 4, 2],
    [40, 2400, 100, 1, 7, 4, 2],
    [80, 86_400, 200, 1, 3, 4, 2],
  ]);
});

test('without an agreement nothing is booked', async () => {
  const db = await emptySchool();
  settings();
  const fileId = (await aStudent({ agreementId: 0 })).files.first()!.id;
  await expect(db.scheduleLessonInStudentFile(fileId, 1, 1, MORNING, 1)).rejects.toThrow('אין לתלמיד הסכם בתוקף');
  await expect(db.scheduleInternalTestInStudentFile(fileId, 1, 1, MORNING)).rejects.toThrow('אין לתלמיד הסכם בתוקף');
  expect(await db.number('SELECT count(*) FROM entries')).toBe(0);
});

test('an internal test takes the time that its vehicle says', async () => {
  const db = await emptySchool();
  const vehicle = await aVehicle({ internalTestDuration: 50 });
  const fileId = (await aStudent()).files.first()!.id;
  const id = await db.scheduleInternalTestInStudentFile(fileId, 1, vehicle.id, MORNING);
  const booked = await db.loadTestByIdAndConfig(id, {
    associations: { studentEntry: { associations: { entry: {} } } },
  });
  const { price, entry } = booked!.studentEntry!;
  // The result is still open, and the vehicle's 50 minutes replace the usual 30.
  expect([booked!.isInternal, booked!.passed, price, (entry!.finish - entry!.start) / 60]).toEqual([1, 2, 150, 50]);
});

test('an internal test meets the vacation that begins with it, though its vehicle says no time', async () => {
  const db = await emptySchool();
  const vehicle = await aVehicle({ internalTestDuration: 0 });
  const fileId = (await aStudent()).files.first()!.id;
  const period = { vacationFrom: at('2026-03-01 10:00'), vacationTo: at('2026-03-01 12:00') };
  await new VehicleVacation({ vehicleId: vehicle.id, comment: 'מוסך', ...period }).save();
  // The vehicle's 0 becomes 30 minutes, so the slot runs from 10:00 to 10:30 and reaches into the
  // vacation instead of being a mere point at its edge.
  const { vehicleAvailable } = await db.internalTestPrescheduleCheck(fileId, 1, vehicle.id, MORNING);
  expect(vehicleAvailable).toEqual({ ok: false, text: 'מוסך' });
});

test('everything that speaks against a booking is told at once', async () => {
  const db = await emptySchool();
  const vehicle = await aVehicle({ licenseId: 1 });
  const obligo = { obligo: 2, obligoSum: 1000 };
  // Born on 1 March 2008, the student reaches 16 years and 6 months on 1 September 2024, one day
  // after the date of the last check below.
  const student = await aStudent({
    student: { birthDate: at('2008-03-01'), existingBalance: -700, ...obligo },
    file: { defaultTeacherId: 1, defaultVehicleId: vehicle.id },
  });
  const fileId = student.files.first()!.id;
  const fine = {
    file: { ok: true },
    age: { ok: true },
    sameDay: { ok: true },
    debt: { mode: 0, amount: 0 },
    teacherFree: { ok: true },
    teacherAvailable: { ok: true, text: '' },
    vehicleFree: { ok: true },
    vehicleAvailable: { ok: true, text: '' },
  };
  // The 0s stand for no teacher and no vehicle given. The lesson costs 100, which leaves -800 and
  // stays within the limit of 1000.
  expect(await db.lessonPrescheduleCheck(fileId, 0, 0, MORNING, 1)).toEqual(fine);

  await aLesson({ fileId, start: '2026-03-01 11:00', status: 1, teacherId: 1, vehicleId: vehicle.id, price: 200 });
  for (const comment of ['מילואים', 'חופש']) {
    const period = { vacationFrom: at('2026-03-01'), vacationTo: at('2026-03-02') };
    await new TeacherVacation({ teacherId: 1, comment, ...period }).save();
  }
  // The double lesson lasts until 11:20 and so meets the one at 11:00. The balance would be -700 -
  // 200 - 200 = -1100, which passes the limit of 1000 by 100.
  expect(await db.lessonPrescheduleCheck(fileId, 0, 0, MORNING, 2)).toEqual({
    ...fine,
    sameDay: { ok: false },
    debt: { mode: 2, amount: 100 },
    teacherFree: { ok: false },
    teacherAvailable: { ok: false, text: 'מילואים, חופש' },
    vehicleFree: { ok: false },
  });
  // The licence of this vehicle asks for 16 years and 6 months.
  expect((await db.internalTestPrescheduleCheck(fileId, 0, 0, new Date(2024, 7, 31))).age).toEqual({
    ok: false,
    date: new Date(2024, 8, 1),
  });
});
