import { generateSmallSchool } from '../school/smallSchool.ts';
import { type Answer, json, type Party, type Request } from './party.ts';

export interface ImportedTable {
  name: string;
  columns: string[];
  rows: (string | number | null)[][];
}
export interface School {
  schemaVersion: number;
  tables: ImportedTable[];
}

/** A machine that keeps no time zone of its own goes by the teacher's. */
const { timeZone } = Intl.DateTimeFormat().resolvedOptions();
const zone = timeZone.endsWith('UTC') ? 'Asia/Jerusalem' : timeZone;

/** The school behind the code 1234. It stays as it was on its first page until someone begins anew. */
function smallSchool({ data }: Party, isBegun: boolean): School {
  if (!isBegun || !data.has('smallSchool')) {
    data.set('smallSchool', { schemaVersion: 185, tables: generateSmallSchool(new Date(), zone) });
  }
  return data.get('smallSchool') as School;
}

/** A school by its code, a page of rows at a time. */
export function answerImport({ query, party }: Request): Answer {
  const { code = '', page = '0', pageSize = '1000' } = query;
  const schools = party.data.get('schools') as Record<string, School> | undefined;
  const found = schools?.[code] ?? (code === '1234' ? smallSchool(party, page !== '0') : undefined);
  if (!found) return json({ status: 'error', message: `no such code ${code}` });
  const size = Math.max(1, Number(pageSize));
  const pages = Math.max(1, Math.ceil(found.tables.reduce((count, { rows }) => count + rows.length, 0) / size));
  const tables: ImportedTable[] = [];
  /** The page's first row, counted from the table's. */
  let start = Number(page) * size;
  for (const { name, columns, rows } of found.tables) {
    const part = rows.slice(Math.max(0, start), Math.max(0, start + size));
    if (part.length) tables.push({ name, columns, rows: part });
    start -= rows.length;
  }
  return json({ status: 'ok', schemaVersion: found.schemaVersion, tables, pages, last: Number(page) + 1 >= pages });
}
