import { Connection } from '../../platform/sqlite/Connection';
import type { Curriculum } from '../../schema/curriculum/curriculum';
import { insertCurriculum } from '../../schema/curriculum/insertCurriculum';
import { upgradeDatabase } from '../../schema/DatabaseSchema';
import type { Database } from '../Database';

/**
 * What a file's progress holds more than once for one task, or for a task of another licence category. Done goes before
 * half done, a comment before none, and the newest before the others. Progress of tasks that no longer exist stays.
 */
const SURPLUS = `
  WITH tasks AS (
    SELECT licenseTasks.rowid AS id, licenseId FROM licenseTasks
    JOIN licenseChapters ON licenseChapters.rowid = licenseChapterId
    JOIN licenseStages ON licenseStages.rowid = licenseStageId
  ), progress AS (
    SELECT done.rowid AS id, tasks.licenseId, vehicles.licenseId AS learned, status IN (1, 2) OR comment <> '' AS isTold,
           count(*) OVER task AS rows,
           row_number() OVER (task ORDER BY status = 1 DESC, status = 2 DESC, coalesce(comment, '') <> '' DESC, done.rowid DESC)
             AS place
    FROM studentFileLicenseTasks AS done
    JOIN studentFiles ON studentFiles.rowid = studentFileId AND studentFiles.isDeleted = 0
    JOIN vehicles ON vehicles.rowid = defaultVehicleId
    JOIN tasks ON tasks.id = licenseTaskId
    WHERE vehicles.licenseId IN (SELECT licenseId FROM tasks)
    WINDOW task AS (PARTITION BY studentFileId, licenseTaskId)
  )
  SELECT id FROM progress WHERE licenseId <> learned OR place > 1 OR (rows > 1 AND isTold IS NOT 1)`;

type Row = Record<string, string | number | null> & { id: number };
const TABLES = ['licenses', 'licenseStages', 'licenseChapters', 'licenseTasks'] as const;
type Tables = Record<(typeof TABLES)[number], Row[]>;

async function readTables(sql: Pick<Connection, 'query'>): Promise<Tables> {
  const read = async (table: string): Promise<Row[]> => {
    const { columns, rows } = await sql.query(`SELECT _ROWID_ AS id, * FROM ${table} ORDER BY _ROWID_`);
    return rows.map((row) => Object.fromEntries(columns.map((column, i) => [column, row[i]])) as Row);
  };
  return Object.fromEntries(await Promise.all(TABLES.map(async (table) => [table, await read(table)]))) as Tables;
}

/** The tables as a new school begins with them. */
async function readBuiltIn(): Promise<Tables> {
  const { connection } = await Connection.open('curriculum', { storage: 'memory' });
  try {
    await upgradeDatabase(connection);
    return await readTables(connection);
  } finally {
    connection.terminate();
  }
}

/** Where each row stands in the curriculum: what stands in the same place keeps its id, and with it all progress. */
function placesOf({ licenseStages, licenseChapters, licenseTasks }: Tables): Map<Row, string> {
  const places = new Map<Row, string>();
  const place = (rows: Row[], parentOf: (row: Row) => string | undefined) => {
    const byId = new Map<number, string>();
    for (const row of rows) {
      const name = `${parentOf(row)}/${row.orderIndex} ${row.name}`;
      places.set(row, name);
      byId.set(row.id, name);
    }
    return byId;
  };
  const stages = place(licenseStages, ({ licenseId }) => String(licenseId));
  const chapters = place(licenseChapters, ({ licenseStageId }) => stages.get(Number(licenseStageId)));
  place(licenseTasks, ({ licenseChapterId }) => chapters.get(Number(licenseChapterId)));
  return places;
}

/** Gives each built-in row the id that it has in the school, or one that no other row has. */
function matchIds(builtIn: Row[], places: Map<Row, string>, present: Row[], presentPlaces: Map<Row, string>) {
  const known = new Map(present.map((row) => [presentPlaces.get(row), row.id]));
  const ids = new Map(builtIn.map((row) => [row.id, known.get(places.get(row))]));
  const taken = new Set(ids.values());
  let last = Math.max(0, ...present.map(({ id }) => id), ...builtIn.map(({ id }) => id));
  for (const [id, found] of ids) {
    if (found === undefined) ids.set(id, taken.has(id) ? ++last : id);
  }
  return (id: unknown) => ids.get(Number(id)) ?? 0;
}

export const curriculumRepair = {
  /** Leaves at most one row of progress for each file and task. */
  async removeDoubleTasks(this: Database): Promise<void> {
    await this.query(`DELETE FROM studentFileLicenseTasks WHERE rowid IN (${SURPLUS})`);
  },

  /**
   * Brings licence categories and study tasks back to what a new school begins with. Categories of the school's own, the
   * days between tests, and the students' progress stay.
   */
  async rebuildCurriculum(this: Database): Promise<void> {
    const builtIn = await readBuiltIn();
    await this.transaction(async (db) => {
      const present = await readTables(db);
      const [places, presentPlaces] = [placesOf(builtIn), placesOf(present)];
      const idOf = (table: (typeof TABLES)[number]) => matchIds(builtIn[table], places, present[table], presentPlaces);
      const [stageId, chapterId, taskId] = [idOf('licenseStages'), idOf('licenseChapters'), idOf('licenseTasks')];

      const known = new Set(present.licenses.map(({ id }) => id));
      await db.run([
        ...builtIn.licenses.map(({ id, ...license }) => {
          const columns = Object.keys(license).filter((name) => !known.has(id) || name !== 'waitingDaysBetweenTests');
          const values = columns.map((name) => license[name] ?? null);
          return known.has(id)
            ? {
                query: `UPDATE licenses SET ${columns.map((name) => `${name} = ?`)} WHERE _ROWID_ = ?`,
                values: [...values, id],
              }
            : {
                query: `INSERT INTO licenses (_ROWID_, ${columns}) VALUES (?, ${columns.map(() => '?')})`,
                values: [id, ...values],
              };
        }),
        {
          query: 'DELETE FROM licenseStages WHERE licenseId IN (SELECT value FROM json_each(?))',
          values: [builtIn.licenses.map(({ id }) => id)],
        },
        'DELETE FROM licenseChapters WHERE licenseStageId NOT IN (SELECT _ROWID_ FROM licenseStages)',
        'DELETE FROM licenseTasks WHERE licenseChapterId NOT IN (SELECT _ROWID_ FROM licenseChapters)',
      ]);
      const { licenseStages, licenseChapters, licenseTasks } = builtIn;
      await insertCurriculum(db, {
        stages: licenseStages.map((stage) => ({ ...stage, id: stageId(stage.id) })),
        chapters: licenseChapters.map((chapter) => ({
          ...chapter,
          id: chapterId(chapter.id),
          licenseStageId: stageId(chapter.licenseStageId),
        })),
        tasks: licenseTasks.map((task) => ({
          ...task,
          id: taskId(task.id),
          licenseChapterId: chapterId(task.licenseChapterId),
        })),
      } as Curriculum);
    });
  },
};
