/*
 * Checks the vehicle, occupancy and mileage operations against a database that each test gets anew
 * from emptySchool. Records are built with the school helpers or saved directly, and then the
 * operations are asked about moments chosen just inside, at and outside the boundaries. The tests
 * share no records, but within a test the order of creation matters, because several expected
 * lists follow it.
 */
import { expect, test } from 'vitest';
import { aCharge, aLesson, aStudent, aTeacher, aTest, aTheory, at, aVehicle, emptySchool } from '../../../test/school';
import { TimeSpan } from '../../core/TimeSpan';
import { Entry } from '../../model/Entry';
import { Meeting } from '../../model/Meeting';
import { VehicleMileageEntry } from '../../model/VehicleMileageEntry';
import { VehicleTeacher } from '../../model/VehicleTeacher';
import { VehicleVacation } from '../../model/VehicleVacation';
import { fromSeconds } from '../../platform/DateUtils';
import { VEHICLE_NAME } from '../fragments';

/**
 * Turns a text into a Date for the operations that take one; at alone gives the seconds that
 * records store.
 */
const time = (text: string) => fromSeconds(at(text));

test('vehicles: who may use them, who learns in them', async () => {
  const db = await emptySchool();
  const [teacher, colleague] = [await aTeacher(), await aTeacher()];
  const [car, bus, old] = [await aVehicle(), await aVehicle(), await aVehicle({ active: 0 })];
  await new VehicleTeacher({ teacherId: teacher.id, vehicleId: car.id }).save();
  await new VehicleTeacher({ teacherId: teacher.id, vehicleId: old.id }).save();
  // A withdrawn permission: the row exists but is marked deleted, so the bus must not appear
  // below.
  await new VehicleTeacher({ teacherId: teacher.id, vehicleId: bus.id, isDeleted: 1 }).save();

  const active = { fields: { conditions: { active: { equals: 1 } } } };
  const ids = (vehicles: Iterable<{ id: number }>) => [...vehicles].map(({ id }) => id);
  // Without a condition on active, the inactive vehicle is still among those permitted.
  expect(ids(await db.loadVehiclesByTeacherIdAndConfig(teacher.id))).toEqual([car.id, old.id]);
  // Here the caller's condition and the permission must both hold, which removes the inactive
  // vehicle.
  expect(ids(await db.loadVehiclesByConfigWithPermittedTeacher(teacher, active))).toEqual([car.id]);
  // The colleague has no permissions, so the list of ids is empty. That has to mean no vehicles,
  // not all of them.
  expect(ids(await db.loadVehiclesByConfigWithPermittedTeacher(colleague, active))).toEqual([]);
  expect(await db.isTeacherPermittedOnVehicle(teacher.id, bus.id)).toBe(false);

  // Files are assigned to a vehicle by their default vehicle, so both students share this one.
  const file = { defaultVehicleId: car.id };
  const passed = (await aStudent({ file, person: { firstName: 'אורי' } })).files.first()!;
  const failed = (await aStudent({ file, person: { firstName: 'בת' } })).files.first()!;
  await aTest({ fileId: passed.id, start: '2026-01-01', passed: 1 });
  await aTest({ fileId: failed.id, start: '2026-01-01', passed: 0 });
  // A passed internal test must not count as success, so this file is still expected to be
  // reported as false.
  await aTest({ fileId: failed.id, start: '2026-01-01', passed: 1, isInternal: 1 });
  const files = await db.loadStudentFilesAssignedToVehicle(car.id);
  // The rows come sorted by first name, and that puts the student who passed first.
  expect(files.map(({ studentFileId, successfulTest }) => [studentFileId, successfulTest])).toEqual([
    [passed.id, true],
    [failed.id, false],
  ]);
});

test('teachers and vehicles are busy while something is booked or took place', async () => {
  const db = await emptySchool();
  const fileId = (await aStudent()).files.first()!.id;
  const booked = { fileId, teacherId: 1, vehicleId: 1 };
  await aLesson({ ...booked, start: '2026-01-05 09:00', status: 1 });
  // A lesson with status 3 does not occupy anyone: the span from 09:40 to 13:00 contains it and is
  // expected to be free.
  await aLesson({ ...booked, start: '2026-01-05 11:00', status: 3 });
  await aCharge({ ...booked, start: '2026-01-05 12:10' });
  const meeting = new Meeting({ teacherId: 1 });
  // The meeting has a teacher but no vehicle, which lets the last span below tell the two checks
  // apart.
  meeting.entry = new Entry({ start: at('2026-01-05 13:00'), finish: at('2026-01-05 14:00'), status: 1 });
  await meeting.saveIncludingHasOneAssociations();

  const busy = async (from: string, to: string) => {
    // The const assertion makes this a tuple of two, which TypeScript needs in order to spread it
    // into two parameters.
    const span = [time(`2026-01-05 ${from}`), time(`2026-01-05 ${to}`)] as const;
    return [await db.isTeacherOccupied(1, ...span), await db.isVehicleOccupied(1, ...span)];
  };
  // A span that lies wholly within the lesson counts as an overlap.
  expect(await busy('09:10', '09:20')).toEqual([true, true]);
  // Touching is not overlapping: this span ends at the second in which the lesson begins.
  expect(await busy('08:20', '09:00')).toEqual([false, false]);
  // Free although a charge starts at 12:10, so a charge keeps neither teacher nor vehicle busy.
  // The span also ends exactly where the meeting begins.
  expect(await busy('09:40', '13:00')).toEqual([false, false]);
  // The meeting from 13:00 to 14:00 occupies the teacher alone.
  expect(await busy('12:40', '15:00')).toEqual([true, false]);
  // A file may have neither, as theory lessons do.
  await aTheory({ fileId, start: '2026-01-05 09:00', status: 1 });
  const theory = [time('2026-01-05 09:00'), time('2026-01-05 10:00')] as const;
  // The id 0 stands for no teacher or no vehicle, so entries without one must not make it look
  // busy.
  expect([await db.isTeacherOccupied(0, ...theory), await db.isVehicleOccupied(0, ...theory)]).toEqual([false, false]);

  // The vacation's end is its last second, hence the midnight that follows less 1.
  const [vacationFrom, vacationTo] = [at('2026-01-05'), at('2026-01-06') - 1];
  await new VehicleVacation({ vehicleId: 1, vacationFrom, vacationTo, comment: 'טיפול' }).save();
  // The answer is the list of comments of the vacations that overlap, so an empty list means that
  // the vehicle is available.
  expect(await db.isVehicleOnVacation(1, time('2026-01-05 23:00'), time('2026-01-07'))).toEqual(['טיפול']);
  expect(await db.isVehicleOnVacation(1, time('2026-01-04 23:00'), time('2026-01-05'))).toEqual([]);
  // The span begins one second after the vacation's end, while the one before it stops at the
  // vacation's first second.
  expect(await db.isVehicleOnVacation(1, time('2026-01-06'), time('2026-01-07'))).toEqual([]);
});

test('the mileage log knows the last ride, and the days that lack one', async () => {
  const db = await emptySchool();
  const ride = (day: string, startKm: number, endKm: number, type = 0) =>
    new VehicleMileageEntry({ vehicleId: 1, date: at(day), startKm, endKm, type }).save();
  await ride('2026-01-04', 1000, 1100);
  // A second ride on the same date, so only the higher reading, 1150 against 1100, shows that it
  // was the last.
  const last = await ride('2026-01-04', 1100, 1150);
  await ride('2026-01-05', 1150, 1170, 1);

  // Rides of the date itself do not count as before it, and there are none earlier.
  expect(await db.loadLastKmBeforeDateByVehicleId(1, time('2026-01-04'))).toBeUndefined();
  expect((await db.loadLastKmBeforeDateByVehicleId(1, time('2026-01-05')))?.id).toBe(last.id);
  expect((await db.loadLastMileageByVehicleId(time('2026-01-05'), 1)).getCount()).toBe(1);
  expect((await db.loadLastMileageByVehicleId(time('2026-01-05'), 2)).getCount()).toBe(0);

  const fileId = (await aStudent()).files.first()!.id;
  for (const day of ['2026-01-04', '2026-01-05']) await aLesson({ fileId, vehicleId: 1, start: `${day} 09:00` });
  const lesson = await aLesson({ fileId, vehicleId: 2, start: '2026-01-05 10:00' });
  // With status 3 the lesson was not held, so vehicle 3 must be missing from the results below.
  await aLesson({ fileId, vehicleId: 3, start: '2026-01-05 11:00', status: 3 });
  // A private ride is no work.
  expect(await db.getUnreportedWorkMileageVehicleIdsInDoneLessonsForDay(time('2026-01-05 18:00'))).toEqual([1, 2]);
  // On this day vehicle 1 has rides of type 0, and no other vehicle had a lesson.
  expect(await db.getUnreportedWorkMileageVehicleIdsInDoneLessonsForDay(time('2026-01-04'))).toEqual([]);
  const ofEntry = db.getUnreportedWorkMileageVehicleIdForDayByStudentEntryId(time('2026-01-05'), lesson.studentEntryId);
  expect(await ofEntry).toEqual([2]);

  // The 20th merely picks the month; the result still starts with day 1.
  const month = await db.loadMonthlyMileageEntries(time('2026-01-20'), 1);
  expect(month).toHaveLength(31);
  // Indexes 2 to 4 are the days 3 to 5: one without rides, one with two rides that add up to 100 +
  // 50, and one with a private ride, which counts here.
  expect(month.slice(2, 5)).toEqual([
    { day: 3, startKm: 0, endKm: 0, kilometres: 0 },
    { day: 4, startKm: 1000, endKm: 1150, kilometres: 150 },
    { day: 5, startKm: 1150, endKm: 1170, kilometres: 20 },
  ]);
  const days = new TimeSpan(time('2026-01-03'), time('2026-01-05 23:59'));
  // The 3rd is missing because no lesson was held on it, while vehicle 2 is listed with 0 because
  // it was used without a ride being entered.
  expect(await db.loadMileageByTimeSpanAndVehiclesIfVehicleInUsedAtDate(days)).toEqual([
    { date: at('2026-01-04'), vehicleId: 1, kilometres: 150 },
    { date: at('2026-01-05'), vehicleId: 1, kilometres: 20 },
    { date: at('2026-01-05'), vehicleId: 2, kilometres: 0 },
  ]);
  // The sum is 100 + 50 + 20; the 0 among the vehicle ids adds nothing.
  expect(await db.sumMileageByTimeSpanAndVehicles(days, [0, 1])).toBe(170);
});

test('statements name a vehicle as its record does', async () => {
  const db = await emptySchool();
  // License plates of different lengths, and 0, take the two implementations of the name through
  // their different cases.
  for (const licensePlate of [0, 123456, 1200305, 12345678]) await aVehicle({ licensePlate });
  await aVehicle({ description: 'מאזדה' });
  const names = (await db.loadVehiclesByConfig()).records.map((vehicle) => vehicle.toStringDescriptionOrLicensePlate());
  // The lists are compared position by position, so the SQL fragment has to agree with the method
  // of the record for each vehicle.
  expect(await db.values(`SELECT ${VEHICLE_NAME} FROM vehicles`)).toEqual(names);
  // Index 2 is the plate 1200305: seven digits are split into groups of two, three and two.
  expect(names[2]).toBe('12-003-05');
});
