/*
 * Maps keys of the page's query to operations and runs them before the first screen. Each
 * operation resolves to an outcome, which decides whether that screen is still needed or leaves
 * work to be done after it. Operations that write records are on offer only in a development
 * build, the others in every build.
 */
import { developerFlags } from '../../core/developerFlags';
import { controllerEvents } from '../../core/events/controllerEvents';
import { eventCentral } from '../../core/events/EventCentral';
import { database } from '../../database/Database';
import { toSeconds } from '../../platform/DateUtils';
import { lessonsManager } from '../LessonsManager';
import { settingsManager } from '../SettingsManager';
import { testsManager } from '../TestsManager';
import { showDateToSeconds } from './dateToSeconds';
import { createDebugSingleTeacherSystem, createRandomTeacher } from './demoSchool';
import { createFixedLessons, createRandomEntriesForToday } from './sampleLessons';

/**
 * In seconds, 172,800, to match the result of toSeconds.
 */
const TWO_DAYS = 2 * 24 * 60 * 60;

/** `true`: there is a screen already; a function waits for the first screen. */
type Outcome = true | (() => void) | undefined;
type Operation = () => Promise<Outcome>;

/**
 * Wraps plain work as an operation: waits for it, drops its result and gives the fixed outcome
 * instead. Without an outcome the first screen is shown as usual.
 */
const then =
  (work: () => unknown, outcome?: Outcome): Operation =>
  async () => {
    await work();
    return outcome;
  };

/**
 * Sets the flag only when the operation runs, not when the table is built.
 */
const flag = (name: keyof typeof developerFlags, value = true) =>
  then(() => {
    developerFlags[name] = value;
  });

/** Those that write records; a school's own data is safe from them. */
const writing: Record<string, Operation> = {
  createDebugSingleTeacherSystem: then(createDebugSingleTeacherSystem),
  createRandomEntriesForToday: then(createRandomEntriesForToday),
  debugCreateForAmountRecordsSelect: then(createFixedLessons),
  debugDovrelCreateTeachers: then(async () => {
    for (let i = 0; i < 3; i++) await createRandomTeacher();
  }),
  fakeLastSuccessfulBackupPerformed: then(() =>
    settingsManager.setUserSetting('lastSuccessfulBackupPerformed', toSeconds(new Date()) - TWO_DAYS),
  ),
};

const harmless: Record<string, Operation> = {
  // The teacher's id is loaded before the first screen, but the event is held back in the returned
  // function, so that it is fired once that screen has been shown.
  OlvenaDebug: async () => {
    const teacherId = await database.loadDefaultTeacherId();
    return () => eventCentral.fire(undefined, new controllerEvents.TeachersVacationsRequested({ teacherId }));
  },
  OlvenaDebugQuery: then(() => database.executeQuery('SELECT NULL'), true),
  zelDebug: then(showDateToSeconds, true),
  disableAutoDone: then(() => {
    developerFlags.disableAutoDone = true;
    lessonsManager.autoDoneTimer.cancel();
    testsManager.autoDoneTimer.cancel();
  }),
  disableForcedBackups: flag('forcedBackup', false),
  displayEntryIdsInCalendar: flag('displayEntryIdsInCalendar'),
  ruskDebug: flag('ruskDebug'),
  startWithWeeklyCalendar: flag('startWithWeeklyCalendar'),
};

/**
 * A Map finds only the keys put into it, whereas a lookup in the plain object would also find
 * inherited names such as "constructor".
 */
const operations = new Map(Object.entries(import.meta.env.DEV ? { ...writing, ...harmless } : harmless));

/**
 * Does what the keys of the page's query ask for, one after the other, and then shows the first screen, unless one of
 * them has put up its own.
 */
export async function runDeveloperOperations(query: string, showFirstScreen: () => unknown): Promise<void> {
  const outcomes: Outcome[] = [];
  // Each operation is awaited before the next begins, so a later key can build on the records of
  // an earlier one. A key given twice runs twice.
  for (const key of new URLSearchParams(query).keys()) {
    const operation = operations.get(key);
    if (!operation) console.error(`Unknown debug key: ${key}`);
    // An unknown key adds undefined, which counts as no outcome, and the run goes on.
    outcomes.push(await operation?.());
  }
  if (!outcomes.includes(true)) await showFirstScreen();
  // Comes after the wait for the first screen, and also runs if another operation's own screen
  // took its place.
  for (const outcome of outcomes) if (typeof outcome === 'function') outcome();
}
