import { getJson } from '../../core/http';
import { UserError } from '../../core/UserError';
import { currentVersion, upgradeDatabase } from '../../schema/DatabaseSchema';
import type { Database } from '../Database';
import { type Columns, type ImportPage, readColumns, readPage, toStatements } from './importPage';

const PAGE_SIZE = 1000;
const TIME_OUT = 180_000;
/** Up to here, schools kept texts that take ten times the room of all the rest; the next step gives it back. */
const LAST_WITH_TEXTS = 111;

interface Reply extends Partial<ImportPage> {
  status?: string;
  message?: string;
}

async function fetchPage(code: string, page: number): Promise<ImportPage> {
  const query = { code, page, pageSize: PAGE_SIZE };
  const reply = await getJson<Reply | null>('data/import', query, { timeout: TIME_OUT }).catch((cause) => {
    throw new UserError('החיבור לשרת כשל', { cause });
  });
  if (reply?.status === 'ok') return readPage(reply, page);
  const { message } = reply ?? {};
  if (message === `no such code ${code}`) throw new UserError(`לא נמצאו נתונים לקוד שהוקש.\nהקוד שהוקש:\n${code}`);
  throw new UserError(message || 'החיבור לשרת כשל');
}

export const importing = {
  /**
   * Fetches a school by its code into the new database, which still grows in memory: when anything fails, nothing of
   * it remains. Tables that the school brings replace the built-in rows of theirs.
   */
  async importDataFromServer(
    this: Database,
    code: string,
    progress: (percent: number) => void,
    signal?: AbortSignal,
  ): Promise<void> {
    const { connection } = this;
    const givenUp = new Promise<never>((_, reject) => {
      signal?.addEventListener('abort', () => reject(signal.reason));
    });
    givenUp.catch(() => {});
    try {
      let triggers: [string, string][] = [];
      let known: Columns = new Map();
      const begun = new Set<string>();
      for (let page = 0, last = false; !last; page++) {
        const reply = await Promise.race([fetchPage(code, page), givenUp]);
        if (!page) {
          if (reply.schemaVersion > currentVersion) throw new UserError('יש לעדכן את התוכנה לפני ייבוא הנתונים');
          // Without this, which has to come before the first table, a file only shrinks by giving rows other ids.
          if (reply.schemaVersion <= LAST_WITH_TEXTS) await connection.query('PRAGMA auto_vacuum = INCREMENTAL');
          await upgradeDatabase(connection, { upTo: reply.schemaVersion });
          triggers = (await connection.query("SELECT name, sql FROM sqlite_master WHERE type = 'trigger'"))
            .rows as never;
          // The school comes as it was: nothing in it happens anew.
          await connection.run(triggers.map(([name]) => `DROP TRIGGER ${name}`));
          known = await readColumns(connection);
        }
        const statements = reply.tables.flatMap((table) => {
          const inserts = toStatements(table, known);
          if (begun.has(table.name)) return inserts;
          begun.add(table.name);
          return [{ query: `DELETE FROM ${table.name}`, values: [] }, ...inserts];
        });
        await connection.run(statements, (done) => progress(Math.round((100 * (page + done)) / reply.pages)));
        last = reply.last;
      }
      await connection.run(triggers.map(([, sql]) => sql));
    } catch (error) {
      await connection.restart();
      throw error;
    }
  },
};
