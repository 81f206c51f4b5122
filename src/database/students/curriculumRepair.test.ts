/*
 * Checks which rows outlive the two repairs, the removal of surplus progress and the rebuilding of
 * the curriculum. Each test starts from a new school with one student file, held in the shared
 * `db` and `fileId`. The progress tests write rows through `mark`, run the removal and compare
 * what is left; the last test compares whole tables before and after a rebuild.
 */
import { beforeEach, expect, test } from 'vitest';
import { aStudent, aVehicle, emptySchool } from '../../../test/school';
import type { database } from '../Database';

let db: typeof database;
let fileId: number;

beforeEach(async () => {
  db = await emptySchool();
  // Progress in another licence than the vehicle's is surplus, so this must be the licence that
  // task 1 belongs to.
  const vehicle = await aVehicle({ licenseId: 1 });
  fileId = (await aStudent({ file: { defaultVehicleId: vehicle.id } })).files.first()!.id;
});

const mark = (licenseTaskId: number, status: number, comment: string | null = null) =>
  db.query('INSERT INTO studentFileLicenseTasks (studentFileId, licenseTaskId, status, comment) VALUES (?, ?, ?, ?)', [
    fileId,
    licenseTaskId,
    status,
    comment,
  ]);

/** Progress of one task, and which of it stays. */
test.each<[string, [number, string | null][], number[]]>([
  [
    'the older of two that are done, for its comment',
    [
      [1, 'טוב'],
      [1, ''],
    ],
    [0],
  ],
  [
    'the newer of two that are done',
    [
      [1, null],
      [1, null],
    ],
    [1],
  ],
  [
    'done before half done, whatever was said',
    [
      [1, null],
      [2, 'כמעט'],
    ],
    [0],
  ],
  [
    'half done with a blank for a comment',
    [
      [2, ' '],
      [2, null],
    ],
    [0],
  ],
  [
    'nothing of several undone',
    [
      [0, null],
      [0, ''],
      [0, null],
    ],
    [],
  ],
  [
    'the newest undone one with a comment',
    [
      [0, 'א'],
      [0, 'ב'],
      [0, null],
    ],
    [1],
  ],
  ['a single undone one', [[0, null]], [0]],
])('of double progress there stays %s', async (_, rows, expected) => {
  for (const [status, comment] of rows) await mark(1, status, comment);
  // Read before the removal, which may delete the first row. The rows went in one after another,
  // so a rowid less this one is the index in `rows`: 1 means the second.
  const first = await db.number('SELECT min(rowid) FROM studentFileLicenseTasks');
  await db.removeDoubleTasks();
  const left = await db.values('SELECT rowid FROM studentFileLicenseTasks');
  expect(left.map((id) => id - first)).toEqual(expected);
});

test('progress of another licence goes; that of tasks which no longer exist stays', async () => {
  const other = await db.number(
    `SELECT min(licenseTasks.rowid) FROM licenseTasks JOIN licenseChapters ON licenseChapters.rowid = licenseChapterId
     JOIN licenseStages ON licenseStages.rowid = licenseStageId WHERE licenseId = 3`,
  );
  await mark(other, 1);
  // No task has this id, so the inner join on tasks drops the row and it never counts as surplus.
  await mark(99_999, 1);
  await db.removeDoubleTasks();
  expect(await db.values('SELECT licenseTaskId FROM studentFileLicenseTasks')).toEqual([99_999]);
});

test('a rebuilt curriculum is the built-in one; progress, own licences and days between tests stay', async () => {
  const tables = ['licenses', 'licenseStages', 'licenseChapters', 'licenseTasks'];
  const read = async () =>
    Promise.all(tables.map(async (table) => (await db.query(`SELECT rowid, * FROM ${table} ORDER BY rowid`)).rows));
  const before = await read();
  await db.query('UPDATE licenseTasks SET descriptionHtml = NULL');
  // Nothing in the school stands in a deleted chapter's place any more, so the rebuild falls back
  // on the built-in id, which is why even the rowids compare equal.
  await db.query('DELETE FROM licenseChapters WHERE rowid % 7 = 0');
  await db.query("UPDATE licenses SET name = 'שלי' WHERE rowid = 2");
  await db.rebuildCurriculum();
  expect(await read()).toEqual(before);

  await db.query('UPDATE licenses SET waitingDaysBetweenTests = 5 WHERE rowid = 1');
  await db.query("INSERT INTO licenses (rowid, name) VALUES (90, 'סירה')");
  // The rebuild deletes only stages whose licence is a built-in one, so a stage under licence 90
  // keeps its row.
  await db.query("INSERT INTO licenseStages (rowid, name, orderIndex, licenseId) VALUES (900, 'ים', 0, 90)");
  await db.rebuildCurriculum();
  expect(await db.number('SELECT waitingDaysBetweenTests FROM licenses WHERE rowid = 1')).toBe(5);
  expect(await db.number('SELECT licenseId FROM licenseStages WHERE rowid = 900')).toBe(90);
});
