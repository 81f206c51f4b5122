import { type Answer, json, type Request } from './party.ts';

export interface ImportedTable {
  name: string;
  columns: string[];
  rows: (string | number | null)[][];
}
export interface School {
  schemaVersion: number;
  tables: ImportedTable[];
}

const now = Math.floor(Date.now() / 1000);

/** The school behind the code 1234: one teacher, one vehicle and two students. */
const school: School = {
  schemaVersion: 185,
  tables: [
    {
      name: 'people',
      columns: ['rowid', 'firstName', 'lastName', 'idNum', 'gender', 'cellPhone'],
      rows: [
        [1, 'דנה', 'ברק', 123456782, 1, '050-1234567'],
        [2, 'נועה', 'לוי', 234567899, 1, '052-7654321'],
        [3, 'אדם', 'חדד', 345678906, 0, '054-1112223'],
      ],
    },
    { name: 'teachers', columns: ['rowid', 'personId', 'isActive', 'isDeleted'], rows: [[1, 1, 1, 0]] },
    {
      name: 'vehicles',
      columns: ['rowid', 'licensePlate', 'description', 'licenseId', 'active', 'isDeleted'],
      rows: [[1, '1234567', 'ידני', 1, 1, 0]],
    },
    {
      name: 'students',
      columns: ['rowid', 'personId', 'birthDate', 'creationDate', 'isDeleted'],
      rows: [
        [1, 2, now - 18 * 31_557_600, now, 0],
        [2, 3, now - 19 * 31_557_600, now, 0],
      ],
    },
    {
      name: 'studentFiles',
      columns: ['rowid', 'studentId', 'active', 'defaultTeacherId', 'defaultVehicleId', 'isDeleted'],
      rows: [
        [1, 1, 1, 1, 1, 0],
        [2, 2, 1, 1, 1, 0],
      ],
    },
  ],
};

/** A school by its code, a page of rows at a time. */
export function answerImport({ query, party }: Request): Answer {
  const { code = '', page = '0', pageSize = '1000' } = query;
  const schools = { 1234: school, ...(party.data.get('schools') as Record<string, School> | undefined) };
  const found = schools[code as never] as School | undefined;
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
