import { SLEEP_BEFORE_INIT } from './core/Constants';
import { eventCentral } from './core/events/EventCentral';
import { managerEvents } from './core/events/managerEvents';
import { failureText } from './core/failureText';
import { logger } from './core/Log';
import { startTimes } from './core/startTimes';
import { database } from './database/Database';
import { ImportError } from './database/importing';
import { settingsManager } from './managers/SettingsManager';
import { startOrder } from './managers/startOrder';
import { mask, unmask } from './platform/ui/Mask';
import { alert, prompt } from './platform/ui/messageBox';
import { showFailure } from './ui/showFailure';

/** Brings the application from a loaded page to its first screen. */
export class Application {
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
      if ((await database.isFirstRun()) && !(await this.#offerImport())) return false;
      await this.#openDatabase();
      await this.#startServices();
      await this.#show();
      return true;
    } catch (error) {
      unmask();
      await showFailure(error);
      return false;
    }
  }

  /** Asks a new school for the code of its data; false when an import was tried and failed. */
  async #offerImport(): Promise<boolean> {
    const code = await prompt('ייבוא נתונים', 'הקש קוד');
    if (code === undefined) return true;
    mask('מייבא נתונים');
    try {
      await database.importDataFromServer(code, (percent) => mask(`${percent}%`));
      return true;
    } catch (error) {
      const message = error instanceof Error ? error.message : String(error);
      if (!(error instanceof ImportError)) console.error('The import failed', error);
      unmask();
      const unknown = message === `no such code ${code}`;
      await alert(
        'שגיאה',
        unknown ? `לא נמצאו נתונים לקוד שהוקש.\nהקוד שהוקש:\n${code}` : message || 'החיבור לשרת כשל',
      );
      return false;
    } finally {
      unmask();
    }
  }

  async #openDatabase(): Promise<void> {
    logger.measure('initDatabase');
    await database.initDatabase(mask);
    logger.measure('initDatabase');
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
    unmask();
    if (!failures.length) return;
    for (const failure of failures) console.error('A service failed to start', failure);
    await alert('שגיאה', `חלק מהנתונים לא נטענו:\n${failures.map(failureText).join('\n')}`);
  }

  async #show(): Promise<void> {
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
