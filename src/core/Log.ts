import { toSeconds } from '../platform/DateUtils';
import { postJson } from './http';
import { service, serviceIfAny } from './services';

export const LOG_LEVEL_DEBUG = 0;
export const LOG_LEVEL_VERBOSE = 1;
export const LOG_LEVEL_INFO = 2;
export const LOG_LEVEL_WARNING = 3;
export const LOG_LEVEL_ERROR = 4;

export interface Measurement {
  id: string;
  /** In milliseconds. */
  delta: number;
}

/** Writes to the console and, when the user has turned the collection of errors on, to the database. */
export class Log {
  /** The start of every measurement that is running. */
  readonly measurements = new Map<string, number>();
  readonly finishedMeasurements: Measurement[] = [];

  log(level: number, message: string, component = ''): void {
    console.info(message);
    const database = serviceIfAny('Database');
    if (!database?.isOpen || !Number(serviceIfAny('SettingsManager')?.getUserSetting('collectErrors'))) return;
    database
      .query('INSERT INTO log (level, dateTime, component, message) VALUES (?, ?, ?, ?)', [
        level,
        toSeconds(new Date()),
        component,
        message,
      ])
      .catch((error) => console.error('A log line was not stored', error));
  }

  debug(message: string, component?: string, data?: unknown): void {
    this.log(LOG_LEVEL_DEBUG, `${message} data: ${typeof data === 'object' ? JSON.stringify(data) : data}`, component);
  }

  info(message: string, component?: string): void {
    this.log(LOG_LEVEL_INFO, message, component);
  }

  /** For what went wrong where nobody waits for the result. */
  error(message: string, cause: unknown, component?: string): void {
    const causes: unknown[] = [];
    for (let one = cause; one; one = one instanceof Error && one.cause)
      causes.push(one instanceof Error ? one.message : one);
    this.log(LOG_LEVEL_ERROR, [message, ...causes].join(': '), component);
  }

  /** Starts the measurement of this name, or ends it when it is running. */
  measure(name: string): void {
    const now = performance.now();
    const start = this.measurements.get(name);
    if (start === undefined) {
      this.measurements.set(name, now);
      return;
    }
    this.measurements.delete(name);
    const delta = Math.round(now - start);
    this.finishedMeasurements.push({ id: name, delta });
    this.log(LOG_LEVEL_DEBUG, `Measurement: ${name} -> ${delta}`);
  }

  sleep(milliseconds: number): Promise<void> {
    return new Promise((resolve) => setTimeout(resolve, milliseconds));
  }

  /** Uploads the stored lines; those that the server has taken are removed. */
  async sendLogsToServer(): Promise<boolean> {
    const database = service('Database');
    const teacherIdNum = await database.loadFirstTeacherIdNum();
    const { rows } = await database.executeQuery(
      'SELECT rowid AS id, level, dateTime, component, message FROM log ORDER BY rowid',
    );
    const lines = rows.map(({ id: _, ...line }) => line);
    try {
      const { status } = await postJson<{ status?: string }>('log/sendLogs.php', { teacherIdNum, lines });
      if (status !== 'ok') return false;
    } catch (error) {
      console.error('The log lines were not sent', error);
      return false;
    }
    await database.query('DELETE FROM log WHERE rowid <= ?', [rows.at(-1)?.id ?? 0]);
    return true;
  }
}

export const logger = new Log();
