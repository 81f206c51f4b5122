/*
 * Checks against a real database that the built-in curriculum is stored only where there are no
 * stages, and that its contents and order come out as expected.
 */
import { expect, test } from 'vitest';
import { hear } from '../../test/heard';
import { emptySchool } from '../../test/school';
import { managerEvents } from '../core/events/managerEvents';
import { StudentTasksManager } from './StudentTasksManager';

test('the built-in curriculum fills an empty database, and no other', async () => {
  const db = await emptySchool();
  const counts = () =>
    db.query(`SELECT (SELECT count(*) FROM licenseStages), (SELECT count(*) FROM licenseChapters),
      (SELECT count(*) FROM licenseTasks)`);
  // The school already comes with stages, so the first call must leave all three counts unchanged.
  const before = (await counts()).rows;
  await new StudentTasksManager().initLicenseTaskData();
  expect((await counts()).rows).toEqual(before);

  for (const table of ['licenseStages', 'licenseChapters', 'licenseTasks']) await db.query(`DELETE FROM ${table}`);
  // Listening begins after the first call, whose own ready event would otherwise make two.
  const ready = hear(managerEvents.ManagerReady);
  const manager = new StudentTasksManager();
  await manager.initLicenseTaskData();
  expect(ready).toHaveLength(1);
  expect((await counts()).rows).toEqual([[44, 89, 505]]);

  const stages = await manager.loadStagesByLicenseId(10);
  expect(stages.records.map(({ name }) => name)).toEqual(['שלב א', 'שלב ב', 'שלב ג', 'שלב ד']);
  const places = await db.values(
    `SELECT licenseTasks.orderIndex FROM licenseTasks
     JOIN licenseChapters ON licenseChapters.rowid = licenseChapterId WHERE licenseStageId = ? ORDER BY 1`,
    [stages.first()!.id],
  );
  // The stage's tasks have the places 0 to 16 and then 18: place 17 is not taken.
  expect(places).toEqual([...Array(17).keys(), 18]);
});
