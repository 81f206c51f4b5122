import { SLEEP_BEFORE_INIT } from './core/Constants';
import { eventCentral } from './core/events/EventCentral';
import { managerEvents } from './core/events/managerEvents';
import { logger } from './core/Log';
import { startTimes } from './core/startTimes';
import { database } from './database/Database';
import { settingsManager } from './managers/SettingsManager';
import { startOrder } from './managers/startOrder';
import { SqlError } from './platform/sqlite/Connection';
import { mask, unmask } from './platform/ui/Mask';
import { alert, prompt } from './platform/ui/messageBox';
import { showFailure } from './ui/showFailure';

const HELD =
  'קובצי הנתונים תפוסים כרגע, אולי בידי חלון אחר של התוכנה. הנתונים שמורים, והתוכנה תיפתח מעצמה כשהקבצים יתפנו.';
const FULL = 'אפשר לראות את הנתונים, אבל שינויים לא יישמרו עד שיתפנה מקום.';

/** Brings the application from a loaded page to its first screen. */
export class Application {
  /** The code that was tried last. */
  #code = '';
  readonly #showFirstScreen: () => void | Promise<void>;

  constructor(showFirstScreen: () => void | Promise<void>) {
    this.#showFirstScreen = showFirstScreen;
  }

  /** Answers false when the start went no further; the user has been told why. */
  async start(): Promise<boolean> {
    logger.measure('launch');
    startTimes.pageEnd = Date.now();
    await logger.sleep(SLEEP_BEFORE_INIT);
    try {
      startTimes.applicationStart = Date.now();
      await database.openConnection(() => mask(HELD));
      unmask();
      if (await database.isFirstRun()) await this.#openNewSchool();
      else await this.#openDatabase();
      await this.#startServices();
      await this.#show();
      unmask();
      if (database.isDeviceFull()) void alert('אין מקום פנוי במכשיר', FULL);
      return true;
    } catch (error) {
      unmask();
      await showFailure(error);
      return false;
    }
  }

  /** Whatever fails on the way to a new school can be tried again: nothing of it has been stored. */
  async #openNewSchool(): Promise<void> {
    for (let isChosen = false; ; ) {
      try {
        isChosen ||= await this.#offerImport();
        if (isChosen) return await this.#openDatabase();
      } catch (error) {
        unmask();
        await showFailure(error);
        // What only lacked room on the device need not be fetched again.
        if (error instanceof SqlError && error.failure === 'full') continue;
        if (isChosen) await database.connection.restart();
        isChosen = false;
      }
    }
  }

  /** Asks for the code of the school's data, and fetches it. False when the user gave that up half way. */
  async #offerImport(): Promise<boolean> {
    const code = await prompt('ייבוא נתונים', 'הקש קוד', { value: this.#code });
    if (code === undefined) return true;
    this.#code = code;
    const givingUp = new AbortController();
    const onCancel = () => givingUp.abort();
    mask('מייבא נתונים', { onCancel });
    try {
      await database.importDataFromServer(code, (percent) => mask(`${percent}%`, { onCancel }), givingUp.signal);
      return true;
    } catch (error) {
      if (givingUp.signal.aborted) return false;
      throw error;
    } finally {
      unmask();
    }
  }

  async #openDatabase(): Promise<void> {
    logger.measure('initDatabase');
    await database.initDatabase(mask).finally(() => logger.measure('initDatabase'));
  }

  /** Each service begins when the one before it has reported ready. */
  async #startServices(): Promise<void> {
    mask('אנא המתן...');
    logger.measure('initManagers');
    const failures: unknown[] = [];
    const starting: Promise<unknown>[] = [];
    await new Promise<void>((resolve) => {
      let loaded = 0;
      const next = () => {
        logger.measure(`manager.init.${loaded}`);
        starting.push(startOrder[loaded]!.init().catch((error) => failures.push(error)));
      };
      const stop = eventCentral.listen(managerEvents.ManagerReady, () => {
        logger.measure(`manager.init.${loaded}`);
        loaded++;
        if (loaded < startOrder.length) return next();
        stop();
        resolve();
      });
      next();
    });
    // A service reports ready before it tells what went wrong.
    await Promise.all(starting);
    logger.measure('initManagers');
    if (!failures.length) return;
    for (const failure of failures) logger.error('A service failed to start', failure);
    await alert('חלק מהנתונים לא נטענו', 'הם שמורים במכשיר. יש לסגור את התוכנה ולפתוח אותה שוב.');
  }

  async #show(): Promise<void> {
    // A document needs today's rate of value-added tax, and nobody thinks of asking for it.
    void settingsManager.restoringSystemSettings();
    settingsManager.refreshNewStudentLetters().catch((error) => console.warn('The letters were not refreshed', error));
    startTimes.applicationEnd = startTimes.viewportStart = Date.now();
    if (location.search) {
      const { runDeveloperOperations } = await import('./managers/developer/operations');
      await runDeveloperOperations(location.search, this.#showFirstScreen);
    } else {
      await this.#showFirstScreen();
    }
    startTimes.viewportEnd = Date.now();
    const { pageStart, pageEnd, applicationStart, applicationEnd, viewportStart, viewportEnd } = startTimes;
    console.info(
      `page: ${Math.round(pageEnd - pageStart)}, application: ${applicationEnd - applicationStart}, ` +
        `viewport: ${viewportEnd - viewportStart}`,
    );
    logger.measure('launch');
  }
}
