/*
 * Runs the developer operations by query string against an empty test database and checks what
 * they stored, announced and logged. A mock stands for the first screen and tells whether, and
 * when, it was shown. Flags and views outlive a test, so the tests that set them also put them
 * back.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { hear } from '../../../test/heard';
import { emptySchool } from '../../../test/school';
import { developerFlags } from '../../core/developerFlags';
import { controllerEvents } from '../../core/events/controllerEvents';
import type { Database } from '../../database/Database';
import { settingsManager } from '../SettingsManager';
import { studentsManager } from '../StudentsManager';
import { startOrder } from '../startOrder';
import { runDeveloperOperations } from './operations';

let db: Database;
const show = vi.fn();
beforeEach(async () => {
  show.mockReset();
  for (const method of ['info', 'warn'] as const) vi.spyOn(console, method).mockImplementation(() => {});
  db = await emptySchool();
  // The services are started one after the other in their given order, on the database just made.
  for (const service of startOrder) await service.init();
});

const count = (from: string) => db.number(`SELECT count(*) FROM ${from}`);

test('the demo school fills an empty system, and no other', async () => {
  // The order of the keys matters: the lessons need the teacher and the active students that the
  // first key creates.
  await runDeveloperOperations('?createDebugSingleTeacherSystem&createRandomEntriesForToday', show);
  expect(show).toHaveBeenCalledOnce();
  expect(await Promise.all(['teachers', 'vehicles', 'branches', 'students', 'lessons'].map(count))).toEqual([
    1, 2, 1, 40, 10,
  ]);
  expect(await count('studentFiles WHERE active = 1')).toBe(20);
  expect(
    await count(
      "agreements JOIN agreementDateRanges ON agreementId = agreements.rowid WHERE price = 100 AND description = 'הסכם דיבאג'",
    ),
  ).toBe(4);
  // Forty students and one teacher make 41 people, so more than 40 distinct numbers means that no
  // two students share one.
  expect(await count('(SELECT DISTINCT idNum FROM people)')).toBeGreaterThan(40);
  const student = studentsManager.getActiveStudents().first()!;
  expect(student.getVehicle()).toBe('מזדה ידני');
  // The price is that of the agreement's clauses, reached through the student's file.
  expect(await db.getNextPriceForLesson(student.files.first()!.id, new Date(), 40)).toBe(100);

  const error = vi.spyOn(console, 'error').mockImplementation(() => {});
  await runDeveloperOperations('?createDebugSingleTeacherSystem', show);
  expect(error).toHaveBeenCalledWith(
    'createDebugSingleTeacherSystem flag requires a new system. Please delete all data.',
  );
  // A refused operation still leads to the first screen, and the students remain forty.
  expect(show).toHaveBeenCalledTimes(2);
  expect(await count('students')).toBe(40);
});

test('keys that are no operation do nothing, others their work before the first screen', async () => {
  const heard = hear(controllerEvents.TeachersVacationsRequested);
  // Checked at the moment the screen is shown: the vacations may be asked for only after it.
  show.mockImplementation(() => expect(heard).toHaveLength(0));
  const error = vi.spyOn(console, 'error').mockImplementation(() => {});
  // The first key is also the name of a property that plain objects inherit; it must not be found
  // as an operation.
  const keys = ['constructor', 'disableAutoDone', 'fakeLastSuccessfulBackupPerformed', 'OlvenaDebug'];
  await runDeveloperOperations(`?${keys.join('&')}`, show);
  expect(error).toHaveBeenLastCalledWith('Unknown debug key: constructor');
  expect(show).toHaveBeenCalledOnce();
  expect(heard).toHaveLength(1);
  expect(developerFlags.disableAutoDone).toBe(true);
  // The flags object is shared by the whole module, so the next test would still see the change.
  developerFlags.disableAutoDone = false;
  const twoDaysAgo = Date.now() / 1000 - 2 * 86_400;
  // Leaves a minute for the time that passes between the operation and this check.
  expect(Math.abs(settingsManager.getUserSetting('lastSuccessfulBackupPerformed') - twoDaysAgo)).toBeLessThan(60);
});

test('an operation with a screen of its own takes the place of the first one', async () => {
  // Two of these keys bring their own screen and one only sets a flag; one such screen is enough
  // to keep the first one away.
  await runDeveloperOperations('?zelDebug&displayEntryIdsInCalendar&OlvenaDebugQuery', show);
  expect(show).not.toHaveBeenCalled();
  developerFlags.displayEntryIdsInCalendar = false;
  document.querySelector('.view')?.remove();
});
