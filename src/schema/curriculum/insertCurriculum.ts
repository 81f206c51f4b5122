import type { Sql } from '../../platform/sqlite/Connection';
import { inserts } from '../statements';
import type { Curriculum } from './curriculum';

/**
 * Stores stages, chapters and tasks under their own row ids. Where a school's rows hold one of these ids already, the
 * new row takes the next free one, and what belongs to it follows.
 */
export async function insertCurriculum(sql: Sql, curriculum: Curriculum, description?: (task: string) => string) {
  const { stages, chapters, tasks } = curriculum;
  const stageId = await freeIds(sql, 'licenseStages', stages);
  const chapterId = await freeIds(sql, 'licenseChapters', chapters);
  const taskId = await freeIds(sql, 'licenseTasks', tasks);
  await sql.run([
    ...inserts(
      'licenseStages',
      stages.map(({ id, ...stage }) => ({ _ROWID_: stageId(id), ...stage })),
    ),
    ...inserts(
      'licenseChapters',
      chapters.map(({ id, ...chapter }) => ({
        _ROWID_: chapterId(id),
        ...chapter,
        licenseStageId: stageId(chapter.licenseStageId),
      })),
    ),
    ...inserts(
      'licenseTasks',
      tasks.map(({ id, ...task }) => ({
        _ROWID_: taskId(id),
        ...task,
        licenseChapterId: chapterId(task.licenseChapterId),
        descriptionHtml: task.descriptionHtml ?? description?.(task.name) ?? null,
      })),
    ),
  ]);
}

/** The id itself where it is free, else the next one behind all others. */
export async function freeIds(sql: Sql, table: string, rows: readonly { id: number }[]) {
  const ids = rows.map(({ id }) => id);
  const taken = await sql.query(`SELECT _ROWID_ FROM ${table} WHERE _ROWID_ IN (SELECT value FROM json_each(?))`, [
    ids,
  ]);
  const highest = Number((await sql.query(`SELECT max(_ROWID_) FROM ${table}`)).rows[0]?.[0]);
  let last = Math.max(highest, ...ids);
  const moved = new Map(taken.rows.map(([id]) => [Number(id), ++last]));
  return (id: number) => moved.get(id) ?? id;
}
