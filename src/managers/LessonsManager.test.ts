/*
 * Runs lesson booking against a test school in a database, so that age limits, agreement prices,
 * overlap warnings, stored rows and events are checked together. The booking tests add a licence,
 * a vehicle, an agreement and a student file, then call `createNextApplicableEntryForStudent` for
 * 08:00. It answers `created`, `warned` or `refused`; a warned result carries `proceed`, which
 * takes up the chain where it stopped.
 */
import { beforeEach, describe, expect, test, vi } from 'vitest';
import { hear } from '../../test/heard';
import { aLesson, anAgreement, aStudent, at, aVehicle, emptySchool } from '../../test/school';
import { managerEvents } from '../core/events/managerEvents';
import type { Database } from '../database/Database';
import type { Lesson } from '../model/Lesson';
import { License } from '../model/License';
import { Student } from '../model/Student';
import type { StudentFile } from '../model/StudentFile';
import type { Creation } from './Creation';
import { lessonsManager } from './LessonsManager';
import { settingsManager } from './SettingsManager';
import { testsManager } from './TestsManager';

let db: Database;

beforeEach(async () => {
  db = await emptySchool();
  vi.spyOn(console, 'warn').mockImplementation(() => {});
});

describe('the minimum age', () => {
  // 16.6 is read as 16 years and 6 months, not as a decimal fraction; the refusal texts below show
  // it.
  const license = new License({ minAgeLearning: 16.6, minAgePracticalTest: 17 });
  const born = (birthDate: string) => new Student({ birthDate: at(birthDate) });

  // A limit is tried on its first day and on the day before. Born on 2008-08-31, sixteen and a
  // half years would lead to 31 February 2025, so the limit falls back to the 28th: that day
  // passes, the 27th doesn't.
  test.each([
    ['2009-03-10', '2025-09-10', true],
    ['2009-03-10', '2025-09-09', false],
    ['2008-08-31', '2025-02-28', true],
    ['2008-08-31', '2025-02-27', false],
    ['2008-02-29', '2025-09-01', true],
    ['2008-02-29', '2024-08-28', false],
    // Half a year after the sixteenth birthday, which falls on 1 March.
    ['2008-02-29', '2024-08-29', true],
  ])('born on %s, a lesson on %s is allowed: %s', (birthDate, date, isAllowed) => {
    // With a time given, the text is read as local midnight; a bare date would be taken as UTC and
    // could fall on another day.
    expect(lessonsManager.isStudentOldEnough(license, born(birthDate), new Date(`${date} 00:00`))).toBe(isAllowed);
  });

  test('each refusal names its own age', () => {
    const student = born('2012-01-01');
    // In seconds, so the one call that takes a `Date` multiplies it by 1000. The student is 14
    // then, and on 2029-01-01 exactly 17, which is enough.
    const time = at('2026-01-01');
    expect([
      lessonsManager.testAgeStudentForLesson(license, student, time),
      testsManager.testAgeStudentForInternalTest(license, student, new Date(time * 1000)),
      testsManager.testAgeStudentForTest(license, student, time),
      testsManager.testAgeStudentForTest(license, student, at('2029-01-01')),
    ]).toEqual([
      'לתלמיד טרם מלאו 16 שנים ו6 חודשים  אינך רשאי לשבץ שיעורים.',
      'לתלמיד טרם מלאו 16 שנים ו6 חודשים  אינך רשאי לשבצו למ.פ.',
      'לתלמיד טרם מלאו 17 שנים  אינך רשאי לשבצו לטסט.',
      undefined,
    ]);
  });
});

describe('a new lesson', () => {
  const MORNING = new Date('2026-03-01 08:00');
  let file: StudentFile;

  beforeEach(async () => {
    const license = await new License({ name: 'B', minAgeLearning: 16, warningOverlap: 1 }).save();
    const vehicle = await aVehicle({ licenseId: license.id });
    const agreement = await anAgreement({ agreementType: 1 }, [{ clauseType: 1, price: 150 }]);
    const student = await aStudent({
      student: { birthDate: at('2000-01-01'), pickupPlaceId: 3 },
      file: { defaultVehicleId: vehicle.id, defaultTeacherId: 7 },
      agreementId: agreement.id,
    });
    file = student.files.first()!;
  });

  const timesOf = ({ entries }: Creation<Lesson>) =>
    entries.map((lesson) => `${lesson.getEntry().getTimeTextForCalendar()} ${lesson.getPrice()}`);

  // A usual lesson is 40 minutes for 150. Length 1.5 makes a whole one, then the remaining 0.5
  // from 08:40: 20 minutes for 75. A `duration` of 60 changes the time alone, since the price is
  // asked for the usual 40 minutes.
  test.each([
    [{}, ['08:00-08:40 150']],
    [{ length: 0.5 }, ['08:00-08:20 75']],
    [{ duration: 60 }, ['08:00-09:00 150']],
    [{ length: 2 }, ['08:00-08:40 150', '08:40-09:20 150']],
    [{ length: 1.5 }, ['08:00-08:40 150', '08:40-09:00 75']],
  ])('with %o takes its length and price from the agreement', async (options, lessons) => {
    // Listening has to begin before the booking, or the empty check below would prove nothing.
    const heard = hear(managerEvents.LessonCreated, managerEvents.LessonEdited);
    const creation = await lessonsManager.createNextApplicableEntryForStudent(file, MORNING, options);
    expect(creation.status).toBe('created');
    expect(timesOf(creation)).toEqual(lessons);
    // The caller knows first; of a chain, only the last lesson is announced.
    expect(heard).toEqual([]);
    await vi.waitFor(() => expect(heard).toHaveLength(1));
    expect(heard[0]).toMatchObject({ name: 'LessonCreated', event: { lessonId: creation.entries.at(-1)!.id } });
  });

  test('of double length is one lesson where the user wants it so', async () => {
    // With 1, a length of exactly 2 becomes one lesson of size 2: 40 × 2 = 80 minutes, and the
    // price is asked for those 80 minutes, giving 300.
    vi.spyOn(settingsManager, 'getUserSetting').mockReturnValueOnce(1);
    const creation = await lessonsManager.createNextApplicableEntryForStudent(file, MORNING, { length: 2 });
    expect(timesOf(creation)).toEqual(['08:00-09:20 300']);
  });

  test('is a reservation of the file, its vehicle and the first teacher', async () => {
    // No `teacherId` is given, so the default 1 is stored and not the file's own teacher 7.
    const { entries } = await lessonsManager.createNextApplicableEntryForStudent(file, MORNING);
    const stored = await lessonsManager.loadEntryById(entries[0]!.id, {
      associations: { studentEntry: { associations: { entry: {} } } },
    });
    expect(stored?.studentEntry).toMatchObject({
      studentFileId: file.id,
      vehicleId: file.defaultVehicleId,
      teacherId: 1,
      pickupPlaceId: 3,
      entry: { start: at('2026-03-01 08:00'), status: 1 },
    });
  });

  test('warns of the same day, then of the busy vehicle, and goes on when told to', async () => {
    await aLesson({ fileId: file.id, start: '2026-03-01 18:05' });
    const other = (await aStudent()).files.first()!;
    const busy = { vehicleId: file.defaultVehicleId, teacherId: 8 };
    // From 08:30 it overlaps the new 08:00-08:40. Its teacher is 8 and the file's is 7, so the
    // message speaks of the vehicle alone.
    await aLesson({ fileId: other.id, start: '2026-03-01 08:30', ...busy });

    const first = await lessonsManager.createNextApplicableEntryForStudent(file, MORNING);
    if (first.status !== 'warned') throw new Error(first.status);
    expect(first.message).toBe('שים לב לתלמיד יש כבר שיעור היום בשעה 18:05');
    // Accepting the day raises `confirmed` to 1, which skips that question but still asks about
    // the vehicle; the next `proceed` makes it 2 and skips both. Until then nothing new is stored.
    const second = await first.proceed();
    if (second.status !== 'warned') throw new Error(second.status);
    expect(second.message).toBe('יש חפיפה בזמני שיעור עם אותו רכב ב  08:00 - 08:40');
    expect(await db.number('SELECT count(*) FROM lessons')).toBe(2);
    expect(await second.proceed()).toMatchObject({ status: 'created' });
    expect(await db.number('SELECT count(*) FROM lessons')).toBe(3);
  });

  test('of a chain that the teacher gives up keeps what is stored', async () => {
    const other = (await aStudent()).files.first()!;
    const busy = { vehicleId: file.defaultVehicleId, teacherId: file.defaultTeacherId };
    // The first lesson ends at 08:40 and is free; the second, 08:40-09:20, meets this one at
    // 09:00. The warning is returned and not thrown, so the transaction keeps the first lesson.
    await aLesson({ fileId: other.id, start: '2026-03-01 09:00', ...busy });
    const creation = await lessonsManager.createNextApplicableEntryForStudent(file, MORNING, { length: 2 });
    expect(creation).toMatchObject({
      status: 'warned',
      message: 'כבר קיים שיעור לאותו מורה ואותו רכב בין השעות   08:40 - 09:20',
    });
    expect(timesOf(creation)).toEqual(['08:00-08:40 150']);
  });

  test('is refused without an agreement, which alone says how long it is', async () => {
    await db.executeQuery('DELETE FROM studentFileAgreements');
    expect(await lessonsManager.createNextApplicableEntryForStudent(file, MORNING)).toMatchObject({
      status: 'refused',
      message: expect.stringContaining('אין לתלמיד הסכם'),
    });
    expect(await db.number('SELECT count(*) FROM lessons')).toBe(0);
  });

  test('is refused below the minimum age, and goes anywhere where overlaps are of no interest', async () => {
    const vehicle = (await file.fetch('vehicle'))!;
    const license = (await vehicle.fetch('license'))!;
    const student = (await file.fetch('student'))!;
    // This is never saved: the booking sees it because it fetches the student through the same
    // file.
    student.birthDate = at('2015-01-01');
    expect(await lessonsManager.createNextApplicableEntryForStudent(file, MORNING)).toMatchObject({
      status: 'refused',
      entries: [],
    });
    student.birthDate = at('2010-03-01 08:00');
    // With 0 the vehicle question is skipped, though the lesson below takes the same vehicle at
    // the same hour.
    license.warningOverlap = 0;
    const other = (await aStudent()).files.first()!;
    await aLesson({ fileId: other.id, start: '2026-03-01 08:00', vehicleId: vehicle.id, teacherId: 7 });
    expect(await lessonsManager.createNextApplicableEntryForStudent(file, MORNING)).toMatchObject({
      status: 'created',
    });
  });
});
