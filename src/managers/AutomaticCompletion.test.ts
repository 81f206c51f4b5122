/*
 * Checks how past reservations turn into completed ones, against a school in a real database.
 * Every test writes its settings and entries first and then calls the service's init, because the
 * first pass runs within it and reads both. Results are read back from the entries table with SQL,
 * so what counts is what was stored and not what an object in memory says.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { hear } from '../../test/heard';
import { aLesson, aStudent, aTest, aTheory, emptySchool } from '../../test/school';
import { controllerEvents } from '../core/events/controllerEvents';
import { eventCentral } from '../core/events/EventCentral';
import { managerEvents } from '../core/events/managerEvents';
import type { UserSettings } from '../core/userSettings';
import type { Database } from '../database/Database';
import { lessonsManager } from './LessonsManager';
import { settingsManager } from './SettingsManager';
import { testsManager } from './TestsManager';
import { theorysManager } from './TheorysManager';

let db: Database;
let fileId: number;

const HOUR = 3600;
const hoursAgo = (hours: number) => Math.floor(Date.now() / 1000) - hours * HOUR;
/**
 * A start is in whole seconds since 1970. With status 1 the entry is still a reservation, which is
 * what a pass looks for.
 */
const reserved = (hours: number) => ({ fileId, start: hoursAgo(hours), status: 1, price: 150 });
const statusOf = (item: { getEntry(): { id: number } }) =>
  db.number('SELECT status FROM entries WHERE rowid = ?', [item.getEntry().id]);

/**
 * The cast to one key and a number only quiets the compiler, which can't pair each key with its
 * own type of value here.
 */
async function set(settings: Partial<UserSettings>): Promise<void> {
  for (const [key, value] of Object.entries(settings))
    await settingsManager.setUserSetting(key as 'startHour', value as number);
}

beforeEach(async () => {
  vi.spyOn(console, 'info').mockImplementation(() => {});
  vi.spyOn(console, 'warn').mockImplementation(() => {});
  db = await emptySchool();
  await settingsManager.init();
  fileId = (await aStudent()).files.first()!.id;
});

// The services live as long as the module, so a timer left running would start a pass in the
// middle of a later test.
afterEach(() => {
  for (const { autoDoneTimer } of [lessonsManager, testsManager, theorysManager]) autoDoneTimer.cancel();
  vi.useRealTimers();
});

// With 60 minutes set, the lesson of two hours ago is due and that of half an hour ago is not. The
// one of 31 days ago lies before the days that a pass looks back, and statuses 3 and 4 are no
// longer reservations.
test('reservations complete some time after their start, and are announced before the edit is', async () => {
  await set({ numOfMinutesForAutoDoneLessons: 60 });
  const due = await aLesson(reserved(2));
  const others = [
    await aLesson(reserved(0.5)),
    await aLesson(reserved(31 * 24)),
    await aLesson({ ...reserved(2), status: 3 }),
    await aLesson({ ...reserved(2), status: 4 }),
  ];
  const heard = hear(managerEvents.EntryAutoDone, managerEvents.LessonEdited);
  await lessonsManager.init();
  expect(await statusOf(due)).toBe(2);
  expect(await Promise.all(others.map(statusOf))).toEqual([1, 1, 3, 4]);
  await vi.waitFor(() => expect(heard).toHaveLength(2));
  expect(heard.map(({ name }) => name)).toEqual(['EntryAutoDone', 'LessonEdited']);
  expect(heard[0]!.event).toMatchObject({ id: due.id, model: due.modelClass });
});

// The listener runs when the first completion is announced, while the other three lessons still
// wait for theirs. The cancelled one keeps status 3, the moved one now starts 21 hours ahead and
// stays reserved, and the priced one is completed with its new price of 99.
test('what the teacher changes meanwhile stands', async () => {
  await set({ numOfMinutesForAutoDoneLessons: 60 });
  const first = await aLesson(reserved(5));
  const [cancelled, moved, priced] = [
    await aLesson(reserved(4)),
    await aLesson(reserved(3)),
    await aLesson(reserved(2)),
  ];
  const edits: Promise<unknown>[] = [];
  const unlisten = eventCentral.listen(managerEvents.EntryAutoDone, () => {
    // Further completions fire the same event; without this the lessons would be moved and saved
    // again.
    unlisten();
    moved.getEntry().start += 24 * HOUR;
    moved.getEntry().finish += 24 * HOUR;
    priced.getStudentEntry().price = 99;
    edits.push(lessonsManager.changeStatus(cancelled, 3), lessonsManager.save(moved), lessonsManager.save(priced));
  });
  await lessonsManager.init();
  await Promise.all(edits);
  expect(await Promise.all([first, cancelled, moved, priced].map(statusOf))).toEqual([2, 3, 1, 2]);
  expect(await db.number('SELECT price FROM studentEntries WHERE rowid = ?', [priced.studentEntryId])).toBe(99);
});

// Both kinds have their own setting, each at 10 minutes. Of the four tests, all an hour old, just
// the one that is not internal and has no student's file stays reserved.
test('a driving test waits for its student, an internal one does not', async () => {
  await set({ numOfMinutesForAutoDoneTests: 10, numOfMinutesForAutoDoneInternalTests: 10 });
  const tests = [
    await aTest(reserved(1)),
    await aTest({ ...reserved(1), fileId: 0 }),
    await aTest({ ...reserved(1), isInternal: 1 }),
    await aTest({ ...reserved(1), fileId: 0, isInternal: 1 }),
  ];
  await testsManager.init();
  expect(await Promise.all(tests.map(statusOf))).toEqual([2, 1, 2, 2]);
});

test('one that can not be stored holds up neither the others nor the start', async () => {
  await set({ numOfMinutesForAutoDoneLessons: 60 });
  const broken = await aLesson(reserved(3));
  const sound = await aLesson(reserved(2));
  // The trigger makes the database itself refuse each update of this one row, so the failure comes
  // from the store and not from a mock.
  await db.query(`CREATE TRIGGER refuse BEFORE UPDATE ON entries WHEN OLD.rowid = ${broken.getEntry().id}
    BEGIN SELECT RAISE(ABORT, 'refused'); END`);
  await lessonsManager.init();
  expect(lessonsManager.isReady).toBe(true);
  expect([await statusOf(broken), await statusOf(sound)]).toEqual([1, 2]);
});

test('passes follow the settings while the application runs', async () => {
  const theory = await aTheory(reserved(2));
  // Date stays real, so the theory lesson remains two hours old while the ten seconds before a
  // pass are skipped.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  const edit = async (minutes: number) => {
    await set({ numOfMinutesForAutoDoneTheories: minutes });
    const keys = ['numOfMinutesForAutoDoneTheories'] as const;
    // The timer starts and stops on this event, so the test fires it after storing the setting.
    eventCentral.fire(null, new controllerEvents.UserSettingsEdited({ keys }));
  };
  await theorysManager.init();
  expect(theorysManager.autoDoneTimer.isRunning).toBe(false);
  await edit(15);
  // The pass comes ten seconds after the edit: nothing has happened after nine, and the tenth sets
  // it off.
  await vi.advanceTimersByTimeAsync(9_000);
  expect(await statusOf(theory)).toBe(1);
  await vi.advanceTimersByTimeAsync(1_000);
  await vi.waitFor(async () => expect(await statusOf(theory)).toBe(2));
  await edit(0);
  expect(theorysManager.autoDoneTimer.isRunning).toBe(false);
});
