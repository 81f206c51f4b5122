import { UserError } from '../../core/UserError';
import type { Sql } from '../../platform/sqlite/Connection';
import type { BoundStatement } from '../../platform/sqlite/protocol';

type Cell = string | number | null;

interface ImportedTable {
  name: string;
  columns: string[];
  rows: Cell[][];
}

/** A part of a school, as the server sends it. */
export interface ImportPage {
  schemaVersion: number;
  tables: ImportedTable[];
  pages: number;
  last: boolean;
}

const UNREADABLE = 'השרת שלח נתונים שלא ניתן לקרוא. שום נתון לא נשמר.';

const isPositive = (value: unknown) => Number.isInteger(value) && Number(value) > 0;
const isText = (value: unknown) => typeof value === 'string';

function isTable(table: ImportedTable | null): boolean {
  return (
    isText(table?.name) &&
    Array.isArray(table?.columns) &&
    table.columns.every(isText) &&
    Array.isArray(table.rows) &&
    table.rows.every(Array.isArray)
  );
}

/** The page with that number. A reply that is none, or one that would never come to an end, is refused. */
export function readPage(reply: Partial<ImportPage>, page: number): ImportPage {
  const { schemaVersion, tables, pages, last } = reply;
  const isPage =
    isPositive(schemaVersion) &&
    isPositive(pages) &&
    page < Number(pages) &&
    typeof last === 'boolean' &&
    (!last || page === Number(pages) - 1) &&
    Array.isArray(tables) &&
    tables.every(isTable);
  if (!isPage) throw new UserError(UNREADABLE);
  return reply as ImportPage;
}

/** The tables that an import may fill, and whether each of their columns holds numbers. */
export type Columns = Map<string, Map<string, boolean>>;

export async function readColumns(sql: Sql): Promise<Columns> {
  const { rows } = await sql.query(
    `SELECT t.name, c.name, c.type <> 'TEXT' FROM sqlite_master AS t JOIN pragma_table_info(t.name) AS c
     WHERE t.type = 'table' AND t.name NOT LIKE 'sqlite%' AND t.name <> 'metadata'`,
  );
  const known: Columns = new Map();
  for (const [table, column, isNumber] of rows as [string, string, number][]) {
    known.set(table, (known.get(table) ?? new Map([['rowid', true]])).set(column, isNumber === 1));
  }
  return known;
}

/** A cell as its column holds it, or undefined for one that doesn't belong there. */
function readCell(cell: Cell, isNumber: boolean): Cell | undefined {
  if (cell === null || typeof cell === 'number') return cell;
  if (typeof cell !== 'string') return undefined;
  if (!isNumber) return cell;
  if (!cell.trim()) return null;
  return Number.isFinite(Number(cell)) ? Number(cell) : undefined;
}

/** What stores a table's rows; nothing of it where a single cell is out of place. */
export function toStatements({ name, columns, rows }: ImportedTable, known: Columns): BoundStatement[] {
  const kinds = columns.map((column) => known.get(name)?.get(column));
  if (!kinds.length || kinds.includes(undefined) || new Set(columns).size < columns.length) {
    throw new UserError(`הנתונים שהתקבלו אינם מתאימים לתוכנה (${name})`);
  }
  const query = `INSERT INTO ${name} (${columns.join(', ')}) VALUES (${columns.map(() => '?').join(', ')})`;
  return rows.map((row, i) => {
    const values = row.map((cell, column) => readCell(cell, kinds[column] === true));
    if (row.length !== columns.length || values.includes(undefined)) {
      throw new UserError(`הנתונים שהתקבלו פגומים, ולכן לא נשמרו (${name}, שורה ${i + 1})`);
    }
    return { query, values: values as Cell[] };
  });
}
