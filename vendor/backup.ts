/*
 * Joins the pieces of an uploaded backup, unzips the whole and reads the SQLite database in it
 * into plain tables. The pieces wait in the party's data between requests. The last piece sets off
 * the unzipping and reading within its own request, so the others must have come before it. The
 * school then lies in `schools` under the teacher's identity number, where an import finds it by
 * that code.
 */
import sqlite3InitModule from '@sqlite.org/sqlite-wasm';
import { unzipSync } from 'fflate';
import type { ImportedTable, School } from './import.ts';
import { type Handler, json, type Party } from './party.ts';

/** A school as its database file holds it, ready to be imported. */
async function readSchool(file: Uint8Array): Promise<School> {
  const { capi, oo1, wasm } = await sqlite3InitModule();
  const database = new oo1.DB(':memory:', 'c');
  try {
    // The file is copied into SQLite's own memory. The flag hands that memory over to the
    // database, which frees it on closing, so nothing here may free it again.
    const bytes = wasm.allocFromTypedArray(file);
    const { SQLITE_DESERIALIZE_FREEONCLOSE: free } = capi;
    database.checkRc(capi.sqlite3_deserialize(database, 'main', bytes, file.length, file.length, free));
    const names = database.selectValues(
      "SELECT name FROM sqlite_master WHERE type = 'table' AND name NOT LIKE 'sqlite%' AND name <> 'metadata'",
    ) as string[];
    const tables = names.map((name): ImportedTable => {
      const columns: string[] = [];
      // `exec` fills `columns` in the order of each row's values, with the row id in front of
      // both.
      const rows = database.exec(`SELECT rowid, * FROM "${name}"`, {
        rowMode: 'array',
        returnValue: 'resultRows',
        columnNames: columns,
      });
      return { name, columns, rows: rows as ImportedTable['rows'] };
    });
    return { schemaVersion: Number(database.selectValue('SELECT dbVersion FROM metadata')), tables };
  } finally {
    database.close();
  }
}

/** Under the teacher's identity number the school can be brought back at a first start. */
async function offerSchool(party: Party, code: string, archive: Uint8Array): Promise<void> {
  // The archive must hold `backup.db` and nothing else.
  const { 'backup.db': file, ...others } = unzipSync(archive);
  if (!file || Object.keys(others).length) throw new Error('This is no backup');
  const schools = party.data.get('schools') as Record<string, School> | undefined;
  party.data.set('schools', { ...schools, [code]: await readSchool(file) });
}

const joinPieces: Handler = async ({ party, query, bytes }) => {
  const { uniqueId = '', chunkIndex, totalChunks, chunkSize, teacherIdNum = '' } = query;
  const name = `backup-${uniqueId}`;
  const pieces = (party.data.get(name) as Uint8Array[] | undefined) ?? [];
  party.data.set(name, pieces);
  // Indexes count from zero: of 3 pieces, the one with index 2 is the last.
  const isLast = Number(chunkIndex) === Number(totalChunks) - 1;
  // Only the last piece may differ from the agreed size, and none may be empty. A refused piece
  // leaves those already kept as they were.
  if (!bytes.length || (!isLast && bytes.length !== Number(chunkSize))) return json({ success: false, reason: 'size' });
  // Its index gives the place, so a piece sent twice replaces itself.
  pieces[Number(chunkIndex)] = bytes;
  if (isLast) {
    party.data.delete(name);
    await offerSchool(party, teacherIdNum, Buffer.concat(pieces));
  }
  return json({ success: true });
};

export const backupRoutes: [string, Handler][] = [
  ['data/qc/uploadZippedDatabase.php', joinPieces],
  ['data/qc/dataAboutTeacherBackup.php', () => json({ status: 'ok' })],
];
