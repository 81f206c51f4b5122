/*
 * Opens and closes a range of screens many times and checks that listeners, document elements and
 * timers do not pile up. A first round opens each screen once, so that what is made only once
 * counts as the starting point. The counts taken then are compared with those after the long run,
 * while timers are given some time to run out.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { aLesson, aStudent, aTeacher, aVehicle, emptySchool } from '../../test/school';
import { openScreen, showScreens } from '../../test/screens';
import { watchTimers } from '../../test/timers';
import { controllerEvents } from '../core/events/controllerEvents';
import { eventCentral } from '../core/events/EventCentral';
import { chooseLanguage } from '../core/languages/languages';
import { licensesManager } from '../managers/LicensesManager';
import { settingsManager } from '../managers/SettingsManager';
import { studentsManager } from '../managers/StudentsManager';
import { teachersManager } from '../managers/TeachersManager';
import { vehiclesManager } from '../managers/VehiclesManager';

/**
 * With the 11 requests below, 100 openings make nine full rounds and one more, so each screen is
 * reopened at least nine times.
 */
const OPENINGS = 100;

beforeEach(async () => {
  await emptySchool();
  await chooseLanguage('Hebrew');
});

test(`${OPENINGS} openings leave no listener, timer or element behind`, async () => {
  const [teacher, vehicle] = [await aTeacher(), await aVehicle()];
  const file = { defaultTeacherId: teacher.id, defaultVehicleId: vehicle.id };
  const student = await aStudent({ file });
  const studentFileId = student.files.first()!.id;
  const lesson = await aLesson({ fileId: studentFileId, start: '2026-03-01 09:40' });
  const services = [settingsManager, licensesManager, teachersManager, vehiclesManager, studentsManager];
  // One after another, and only after the records above exist.
  for (const service of services) await service.init();
  const navigation = await showScreens();
  const events = controllerEvents;
  const requests = [
    new events.AboutRequested(),
    new events.ContactFormRequested(),
    new events.SignatureCreationRequested(),
    new events.StudentEditRequested(),
    new events.StudentEditRequested({ studentId: student.id }),
    new events.StudentFileEditRequested({ studentFileId }),
    new events.EntryEditRequested({ entryId: lesson.id, modelName: 'Lesson' }),
    new events.VehiclesListRequested(),
    new events.VehicleEditRequested({ vehicleId: vehicle.id }),
    new events.PickupPlacesListRequested(),
    new events.PickupPlaceCreationRequested(),
  ];
  // The remainder keeps the index in range: count 11 comes back to request 0. The same event
  // objects are used again in each round.
  const openAndClose = async (count: number) => {
    const screen = await openScreen(navigation, requests[count % requests.length]!);
    screen.destroy();
  };
  // What a screen makes once, when it is opened for the first time, stays.
  for (const count of requests.keys()) await openAndClose(count);
  const left = () => [eventCentral.size, document.querySelectorAll('*').length];
  // Must come after the first round, or things made once would look like leaks.
  const before = left();
  const timers = watchTimers();
  for (let count = 0; count < OPENINGS; count++) await openAndClose(count);
  expect(left()).toEqual(before);
  // Timers may still be pending when the last screen closes, so this check repeats until none is
  // left or three seconds have passed.
  await vi.waitFor(() => expect(timers()).toBe(0), { timeout: 3000 });
});
