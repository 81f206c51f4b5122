/*
 * Starts the services in their order, first on an empty school and then on one with two years of
 * data. The first run checks the ready events, the second that the active students agree with the
 * database.
 */
import { expect, onTestFinished, test, vi } from 'vitest';
import { openSchool } from '../../bench/school';
import { emptySchool } from '../../test/school';
import { eventCentral } from '../core/events/EventCentral';
import { managerEvents } from '../core/events/managerEvents';
import { database } from '../database/Database';
import { studentsManager } from './StudentsManager';
import { startOrder } from './startOrder';

test('every service of a new school reports ready once, and a school of years starts as well', async () => {
  vi.spyOn(console, 'info').mockImplementation(() => {});
  const ready: unknown[] = [];
  // Listening must begin before the first `init`, or early events would be missed.
  onTestFinished(eventCentral.listen(managerEvents.ManagerReady, (service) => ready.push(service)));
  await emptySchool();
  for (const service of startOrder) await service.init();
  // A fixed number, so adding or removing a service means changing it here too.
  expect(ready).toHaveLength(38);
  // Compares the order as well, so a service that reports twice or out of turn fails.
  expect(ready).toEqual(startOrder);

  const school = await openSchool({ years: 2 });
  onTestFinished(() => school.terminate());
  database.connect(school);
  for (const service of startOrder) await service.init();
  // DISTINCT, because a student with two active files is still one student.
  const active = await database.values(`SELECT DISTINCT studentId FROM studentFiles WHERE active = 1`);
  expect(studentsManager.getActiveStudents().getCount()).toBe(active.length);
  expect(studentsManager.getActiveStudents().first()?.getDefaultTeacher()).toBeTruthy();
});
