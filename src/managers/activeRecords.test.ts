/*
 * Checks that the managers' in-memory stores of students, vehicles, teachers and licences keep up
 * with what is saved, deleted or announced by events, and that some queries on students answer
 * correctly at their limits. The tests store records through helpers, load the managers with
 * `init` where they read a cache, act through a manager or an event, and then read the cache
 * again. Where a store catches up only after an event, the check is repeated with `vi.waitFor`
 * until it holds.
 */
import { beforeEach, describe, expect, test, vi } from 'vitest';
import { hear } from '../../test/heard';
import { aLesson, aStudent, aTeacher, aTest, aTheory, at, aVehicle, emptySchool } from '../../test/school';
import { controllerEvents } from '../core/events/controllerEvents';
import { dataEvents } from '../core/events/dataEvents';
import { eventCentral } from '../core/events/EventCentral';
import { managerEvents } from '../core/events/managerEvents';
import { Branch } from '../model/Branch';
import { License } from '../model/License';
import type { Student } from '../model/Student';
import { Test } from '../model/Test';
import { VehicleBranch } from '../model/VehicleBranch';
import { VehicleTeacher } from '../model/VehicleTeacher';
import { addMonths, toSeconds } from '../platform/DateUtils';
import { RecordStore } from '../platform/RecordStore';
import { press, seen } from '../platform/ui/testing';
import { branchesManager } from './BranchesManager';
import { licensesManager } from './LicensesManager';
import { settingsManager } from './SettingsManager';
import { studentsManager } from './StudentsManager';
import { teachersManager } from './TeachersManager';
import { testsManager } from './TestsManager';
import { vehiclesManager } from './VehiclesManager';

// The managers are shared by all tests here, so a test that reads a cache calls `init` after
// storing its own records.
beforeEach(async () => {
  vi.spyOn(console, 'info').mockImplementation(() => {});
  await emptySchool();
});

describe('the active students', () => {
  let student: Student;
  const ids = () => [...studentsManager.getActiveStudents()].map(({ id }) => id);

  // The vehicle and the teacher come first because the study file refers to their ids, and `init`
  // comes last so that the cache finds all three.
  beforeEach(async () => {
    const vehicle = await aVehicle({ description: 'סקודה' });
    const teacher = await aTeacher();
    student = await aStudent({ file: { defaultVehicleId: vehicle.id, defaultTeacherId: teacher.id } });
    await studentsManager.init();
  });

  test('are one store, in which a save changes the record that screens hold', async () => {
    const store = studentsManager.getActiveStudents();
    // This stands for a record that a screen got before the save. The `toBe` checks below compare
    // identity, so replacing the record or the store by an equal one would fail.
    const shown = store.getById(student.id)!;
    expect(shown.getVehicle()).toBe('סקודה');
    // A filter that rejects every student must not make the save miss the record: afterwards the
    // count is 1 and the student is still found by id.
    store.filterBy(() => false);
    // One change is in the person and one in the study file, so the single save has to bring both
    // to the record shown.
    student.person!.firstName = 'דנה';
    student.files.first()!.eyeDate = 77;
    await studentsManager.saveStudent(student);
    expect(studentsManager.getActiveStudents()).toBe(store);
    expect(store.getCount()).toBe(1);
    expect(store.getById(student.id)).toBe(shown);
    expect(shown.person?.firstName).toBe('דנה');
    expect(shown.getEyeDate()).toBe(77);
  });

  test('come and go with their active files', async () => {
    const file = student.files.first()!;
    // This is the student's only file, so without it the student has no active file left and
    // leaves the store.
    file.active = 0;
    await studentsManager.saveStudentFile(file);
    expect(ids()).toEqual([]);
    file.active = 1;
    await studentsManager.saveStudentFile(file);
    const second = await aStudent();
    // The second student was stored by a helper, behind the manager's back, so this event is what
    // brings it into the store.
    eventCentral.fire(null, new dataEvents.StudentChangedActiveState({ studentId: second.id }));
    // Id 0 belongs to no student. The event must neither add a record nor disturb the two that are
    // expected.
    eventCentral.fire(null, new dataEvents.StudentChangedActiveState({ studentId: 0 }));
    await vi.waitFor(() => expect(ids()).toEqual([student.id, second.id]));
    // Both students have to be gone by the last check: the second through this event, the first
    // because its file is deleted.
    eventCentral.fire(null, new controllerEvents.StudentDeleted({ studentId: second.id }));
    await studentsManager.deletingStudentFile(file.id);
    expect(ids()).toEqual([]);
  });

  test('show whether an internal test was passed', async () => {
    const hasPassed = () => studentsManager.getActiveStudents().first()?.files.first()?.hasPassedInternalTest();
    const { id } = await aTest({ fileId: student.files.first()!.id, start: '2026-01-01', isInternal: 1 });
    // The test is loaded with its entry and study file, through which its change can be traced to
    // the student.
    const test = (await testsManager.loadEntryById(id, {
      associations: { studentEntry: { associations: { entry: {}, studentFile: {} } } },
    }))!;
    test.passed = Test.PASSED;
    await testsManager.changeStatus(test, 2);
    // The student's record is brought up to date in its own time, possibly after changeStatus has
    // finished, hence the wait. Deleting the test must then take the pass back.
    await vi.waitFor(() => expect(hasPassed()).toBe(true));
    await testsManager.deleteEntry(test);
    await vi.waitFor(() => expect(hasPassed()).toBe(false));
  });

  test('show what became of their vehicles', async () => {
    const store = studentsManager.getActiveStudents();
    const [bought] = [await aVehicle({ description: 'מאזדה' })];
    await studentsManager.transferStudents([student.files.first()!.id], bought.id);
    expect(store.first()?.getVehicle()).toBe('מאזדה');
    bought.description = 'מאזדה לבנה';
    await vehiclesManager.saveVehicle(bought);
    // The test announces the edit itself, after the save. The students' store then takes over the
    // new description, and the wait allows for that.
    eventCentral.fire(null, new controllerEvents.VehicleEdited({ vehicleId: bought.id }));
    await vi.waitFor(() => expect(store.first()?.getVehicle()).toBe('מאזדה לבנה'));
    expect(studentsManager.getActiveStudents()).toBe(store);
  });
});

// Each kind of item is stored once in each of the statuses 1 to 4, so each count is out of four.
// With the setting at 0, theories go from 3 to 2 and the two test counts from 2 to 1 and from 3 to
// 2, while lessons stay at 2.
test('the counts of a student heed what was cancelled and charged, but for lessons', async () => {
  await settingsManager.init();
  const student = await aStudent();
  const fileId = student.files.first()!.id;
  for (const status of [1, 2, 3, 4]) {
    const options = { fileId, start: '2026-01-05 10:00', status };
    await aLesson(options);
    await aTheory(options);
    await aTest(options);
    await aTest({ ...options, isInternal: 1 });
  }
  const counts = async () => [
    await studentsManager.loadNumberOfLessonsForStudent(student.id, true),
    await studentsManager.loadNumberOfTheoriesForStudent(student.id, true),
    await studentsManager.loadNumberOfTestsForStudent(student.id, false, false),
    await studentsManager.loadNumberOfTestsForStudent(student.id, true, true),
  ];
  expect(await counts()).toEqual([2, 3, 2, 3]);
  await settingsManager.setUserSetting('studentCardHideCancelledAndChargedEntries', 0);
  expect(await counts()).toEqual([2, 2, 1, 2]);
});

test('documents are due when they end within the days of notice', async () => {
  await settingsManager.init();
  // Goes back 24 months from today's midnight and then forward by `daysLeft` days. The Date
  // constructor carries surplus days into later months, so 600 works too, and counting calendar
  // days keeps the time at midnight when the clocks change.
  const eyeDate = (daysLeft: number) => {
    const date = addMonths(new Date(new Date().setHours(0, 0, 0, 0)), -24);
    return toSeconds(new Date(date.getFullYear(), date.getMonth(), date.getDate() + daysLeft));
  };
  // The other documents lie far from their end, so only the eye date can make a student due. 15
  // days left is found and 16 is not, which pins the limit from both sides.
  const held = {
    theoryDate: eyeDate(600),
    dmvDate: eyeDate(600),
    physicalDate: eyeDate(600),
    courseDate: eyeDate(600),
  };
  const student = { honestyDate: eyeDate(600), medicalDate: eyeDate(600) };
  const due = await aStudent({ student, file: { ...held, eyeDate: eyeDate(15) } });
  await aStudent({ student, file: { ...held, eyeDate: eyeDate(16) } });
  const found = await studentsManager.loadStudentsExpiredDate(2, 'lastName');
  expect(found.map(({ studentId }) => studentId)).toEqual([due.id]);
});

test('a candidate for the driving test fulfils all six conditions', async () => {
  await settingsManager.init();
  // The minimum age comes from the licence of the file's default vehicle, so the student needs
  // that vehicle for the age to count.
  const vehicle = await aVehicle({ licenseId: (await new License({ minAgePracticalTest: 17 }).save()).id });
  const now = at('2026-01-05');
  const dates = { eyeDate: now, theoryDate: now, dmvDate: now, physicalDate: now };
  const student = await aStudent({
    student: { birthDate: at('2009-01-06') },
    file: { defaultVehicleId: vehicle.id, ...dates },
  });
  const fileId = student.files.first()!.id;
  // True means that the condition is met. `hasTest` is therefore true while the student has no
  // driving test ahead, and turns false once one is stored below.
  const all = { isActive: true, waitingDays: true, hasTest: true, internalTest: true, expiredDate: true };
  // Born on 6 January 2009, the student turns 17 on 6 January 2026. On the 5th the age is one day
  // short; 86,400 seconds later it suffices.
  expect(await studentsManager.isStudentFileIdCandidateTest(fileId, now)).toEqual({ ...all, age: false });
  expect(await studentsManager.isStudentFileIdCandidateTest(fileId, now + 86_400)).toEqual({ ...all, age: true });
  await aTest({ fileId, start: '2026-02-01 10:00', status: 1 });
  expect((await studentsManager.isStudentFileIdCandidateTest(fileId, now + 86_400)).hasTest).toBe(false);
});

test('vehicles in use follow every save and deletion', async () => {
  const first = await aVehicle({ description: 'ב' });
  // Stored before `init` but not in use, so it must not appear among the texts.
  await aVehicle({ active: 0 });
  await vehiclesManager.init();
  const texts = () => vehiclesManager.getFormattedVehiclesIdPickerData().map(({ text }) => text);
  expect(texts()).toEqual(['ב']);

  // Without a description the licence plate is shown, 1234567 as 12-345-67, and it is listed ahead
  // of the older vehicle.
  const second = await vehiclesManager.saveVehicle(await aVehicle({ description: '', licensePlate: 1234567 }));
  expect(texts()).toEqual(['12-345-67', 'ב']);
  expect(vehiclesManager.getLicenseByVehicleId(second.id)?.id).toBe(1);
  first.description = 'א';
  await vehiclesManager.saveVehicle(first);
  expect(texts()).toEqual(['12-345-67', 'א']);
  second.active = 0;
  await vehiclesManager.saveVehicle(second);
  // The licence still exists, but it is looked up through the vehicles in use, which this one has
  // just left.
  expect(vehiclesManager.getLicenseByVehicleId(second.id)).toBeUndefined();
  await vehiclesManager.deletingVehicle(first.id);
  expect(vehiclesManager.countActiveVehicles()).toBe(0);

  const heard = hear(managerEvents.VehicleDeleted);
  eventCentral.fire(null, new dataEvents.VehicleDeleted({ vehicleId: first.id }));
  // Exactly one event is expected, so a second set of listeners from a repeated `init` would fail
  // here.
  expect(heard.map(({ event }) => event.vehicleId)).toEqual([first.id]);
});

test('vehicles in use know their branches as they are now', async () => {
  const vehicle = await aVehicle();
  // The vehicle is cached before it has a branch. The link is then saved through another manager,
  // and the cached vehicle must know it all the same.
  await vehiclesManager.init();
  const branch = await branchesManager.saveBranch(new Branch({ name: 'חולון' }));
  const link = new VehicleBranch({ vehicleId: vehicle.id, branchId: branch.id });
  await branchesManager.saveVehiclesBranches(new RecordStore([link]));
  const branches = vehiclesManager.getVehicleById(vehicle.id)!.vehicleBranches;
  expect(branches.records.map((held) => held.branch?.name)).toEqual(['חולון']);
});

test('only the vehicles that the teacher may drive are offered', async () => {
  const [vehicle, teacher] = [await aVehicle({ description: 'סקודה' }), await aTeacher()];
  // Not awaited yet: the promise settles only after the message is dismissed, which the test does
  // itself two steps below.
  const refused = vehiclesManager.promptUserToSelectActiveVehicle(0, teacher);
  await vi.waitFor(() => expect(seen('dialog')?.textContent).toContain('אין רכבים המשוייכים למורה זה'));
  press('אישור');
  expect(await refused).toBeUndefined();

  await new VehicleTeacher({ teacherId: teacher.id, vehicleId: vehicle.id }).save();
  const chosen = vehiclesManager.promptUserToSelectActiveVehicle(0, teacher);
  // The list opens after a query, so the press is tried again until the option is there.
  await vi.waitFor(() => press('סקודה'));
  expect(await chosen).toBe(vehicle.id);
});

test('active teachers follow every save and deletion', async () => {
  const [first, second] = [await aTeacher(), await aTeacher()];
  await teachersManager.init();
  expect(teachersManager.getNumberOfActiveTeachers()).toBe(2);
  second.person!.firstName = 'אבי';
  await teachersManager.saveTeacher(second);
  // Only the select field has the empty choice, with '' as its value. The renamed teacher comes
  // first although stored second.
  expect(await teachersManager.loadTeachersForSelectField()).toEqual([
    { text: '(ללא)', value: '' },
    { text: 'אבי לוי', value: second.id },
    { text: 'מורה לוי', value: first.id },
  ]);
  // One teacher is made inactive and the other deleted; either way has to empty the list.
  first.isActive = 0;
  await teachersManager.saveTeacher(first);
  await teachersManager.deleteTeacher(second.id);
  expect(await teachersManager.loadTeachersForPicker()).toEqual([]);
});

test('licence categories are those of the vehicles in use', async () => {
  const license = (name: string, licenseCategory: number) => new License({ name, licenseCategory }).save();
  // X and Y share category 71, but only X gets a vehicle. Y is still named in the text of 71,
  // because the category is in use, while Z in category 72 has no vehicle and is not offered.
  const [bus, car, truck] = [await license('D', 73), await license('X', 71), await license('Y', 71)];
  await license('Z', 72);
  await aVehicle({ licenseId: bus.id });
  await aVehicle({ licenseId: car.id });
  await vehiclesManager.init();
  await licensesManager.init();
  const offered = [
    { text: 'Y ,X', value: 71 },
    { text: 'D', value: 73 },
  ];
  expect(licensesManager.getLicenseCategoriesForPicker()).toEqual(offered);
  expect(await licensesManager.loadLicenseCategoriesForPicker()).toEqual(offered);

  // The name looked up by id follows the save at once, whereas the joined text of category 71
  // still reads as before.
  truck.name = 'Y1';
  await licensesManager.saveLicense(truck);
  expect(licensesManager.getLicenseNameStringById(truck.id)).toBe('Y1');
  expect(licensesManager.getLicenseCategoryStringById(71)).toBe('Y ,X');
  expect(licensesManager.getLicenseCategoryStringById(74)).toBeUndefined();
  // Category 71 is the one left out here, so Z from 72 is offered and X is not.
  const others = licensesManager.getLicensesWithFilteredCategoriesForSelectField(71).map(({ text }) => text);
  expect(others).toContain('Z');
  expect(others).not.toContain('X');
});
