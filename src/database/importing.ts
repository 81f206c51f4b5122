import { getJson } from '../core/http';
import { UserError } from '../core/UserError';
import type { Sql } from '../platform/sqlite/Connection';
import type { BoundStatement } from '../platform/sqlite/protocol';
import { currentVersion, upgradeDatabase } from '../schema/DatabaseSchema';
import type { Database } from './Database';

const PAGE_SIZE = 1000;
const TIME_OUT = 180_000;

interface ImportedTable {
  name: string;
  columns: string[];
  rows: (string | number | null)[][];
}

interface ImportPage {
  status: string;
  message?: string;
  schemaVersion: number;
  tables: ImportedTable[];
  pages: number;
  last: boolean;
}

/** The server's own words for an import that it refused; an empty message means that it wasn't reached. */
export class ImportError extends UserError {
  override name = 'ImportError';
}

async function fetchPage(code: string, page: number): Promise<ImportPage> {
  let reply: ImportPage;
  try {
    reply = await getJson<ImportPage>('data/import', { code, page, pageSize: PAGE_SIZE }, { timeout: TIME_OUT });
  } catch {
    throw new ImportError('');
  }
  if (reply.status !== 'ok') throw new ImportError(reply.message ?? '');
  return reply;
}

/** What the database has: the import may fill these tables and columns, and nothing else. */
async function readColumns(sql: Sql): Promise<Map<string, Set<string>>> {
  const { rows } = await sql.query(
    `SELECT t.name, c.name FROM sqlite_master AS t JOIN pragma_table_info(t.name) AS c
     WHERE t.type = 'table' AND t.name NOT LIKE 'sqlite%' AND t.name <> 'metadata'`,
  );
  const known = new Map<string, Set<string>>();
  for (const [table, column] of rows as [string, string][]) {
    known.set(table, (known.get(table) ?? new Set(['rowid'])).add(column));
  }
  return known;
}

function toStatements({ name, columns, rows }: ImportedTable, known: Map<string, Set<string>>): BoundStatement[] {
  const allowed = known.get(name);
  if (!allowed || !columns.every((column) => allowed.has(column))) {
    throw new ImportError(`הנתונים שהתקבלו אינם מתאימים לתוכנה (${name})`);
  }
  const query = `INSERT INTO ${name} (${columns.join(', ')}) VALUES (${columns.map(() => '?').join(', ')})`;
  return rows.map((values) => ({ query, values }));
}

export const importing = {
  /**
   * Fetches a school by its code into the new database, which still grows in memory: when anything fails, nothing of
   * it remains. Tables that the school brings replace the built-in rows of theirs.
   */
  async importDataFromServer(this: Database, code: string, progress: (percent: number) => void): Promise<void> {
    const { connection } = this;
    try {
      let triggers: [string, string][] = [];
      let known = new Map<string, Set<string>>();
      const begun = new Set<string>();
      for (let page = 0, last = false; !last; page++) {
        const reply = await fetchPage(code, page);
        if (!page) {
          if (reply.schemaVersion > currentVersion) throw new ImportError('יש לעדכן את התוכנה לפני ייבוא הנתונים');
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
