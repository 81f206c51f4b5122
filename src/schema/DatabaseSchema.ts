import { UserError } from '../core/UserError';
import type { Sql } from '../platform/sqlite/Connection';
import type { Progress } from './step';

export const currentVersion = 185;

/** These numbers never had a step, and no database holds them. */
const isGap = (version: number) => version >= 25 && version <= 49;

const calendarMask = 'טוען רשומות יומן';
const masks: Readonly<Record<number, string>> = {
  62: calendarMask,
  67: 'טוען רשומות כרטסת',
  76: calendarMask,
  84: calendarMask,
  97: calendarMask,
  98: calendarMask,
  99: calendarMask,
  101: calendarMask,
  107: calendarMask,
  128: calendarMask,
};

/** The file was last used by a newer application, whose data this one would damage. */
export class NewerDatabaseError extends UserError {
  override name = 'NewerDatabaseError';
  constructor(readonly version: number) {
    super(
      `הנתונים במכשיר נשמרו בגרסה חדשה יותר של התוכנה (${version}) מזו שפתוחה עכשיו (${currentVersion}). ` +
        'הנתונים לא השתנו. יש לעדכן את התוכנה ולפתוח אותה שוב.',
    );
  }
}

/** A step could not be done, and left the database as it was. */
class UpgradeError extends UserError {
  override name = 'UpgradeError';
  constructor(version: number, cause: unknown) {
    super(
      `התאמת הנתונים לגרסה זו של התוכנה נעצרה בשלב ${version} מתוך ${currentVersion}. שום נתון לא אבד. ` +
        `יש לפתוח את התוכנה שוב, ואם ההודעה חוזרת - לפנות לתמיכה.`,
      { cause },
    );
  }
}

export interface UpgradeOptions {
  /** Hears what to show the user while a step works through many rows. */
  progress?: (message: string) => void;
  /** Stops after this step. */
  upTo?: number;
}

/** Brings a database of any version, also an empty one, to the current version. */
export async function upgradeDatabase(sql: Sql, options: UpgradeOptions = {}): Promise<void> {
  const { progress, upTo = currentVersion } = options;
  const stored = await storedVersion(sql);
  if (stored > currentVersion) throw new NewerDatabaseError(stored);
  for (let version = stored + 1; version <= upTo; version++) {
    const mask = masks[version] ?? 'אנא המתן';
    const tell = (done: number) => progress?.(`${mask} %${(done * 100).toFixed(2)}`);
    await upgradeDatabaseToVersion(sql, version, tell).catch((cause) => {
      throw new UpgradeError(version, cause);
    });
  }
}

/** Applies one step and stores its number, both or neither. */
async function upgradeDatabaseToVersion(sql: Sql, version: number, progress: Progress = () => {}) {
  if (isGap(version)) return;
  // Fetched only when it is needed: a start on a current database does without all the built-in texts.
  const { steps } = await import('./steps/steps');
  const step = steps[version];
  if (!step) throw new RangeError(`No such database version: ${version}`);
  const store = `UPDATE metadata SET dbVersion = ${version}`;
  if (typeof step !== 'function') return sql.run([...step, store]);
  await sql.transaction(async (inner) => {
    await step(inner, progress);
    await inner.query(store);
  });
}

async function storedVersion(sql: Sql): Promise<number> {
  await sql.run([
    'CREATE TABLE IF NOT EXISTS metadata(dbVersion INTEGER)',
    'INSERT INTO metadata(dbVersion) SELECT 0 WHERE NOT EXISTS (SELECT 1 FROM metadata)',
  ]);
  return Number((await sql.query('SELECT dbVersion FROM metadata')).rows[0]?.[0]);
}
