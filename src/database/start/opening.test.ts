import { expect, onTestFinished, test, vi } from 'vitest';
import { aVehicle, emptySchool } from '../../../test/school';
import { dataEvents } from '../../core/events/dataEvents';
import { eventCentral } from '../../core/events/EventCentral';

test('each notice of a trigger is announced once, whatever the others do', async () => {
  const db = await emptySchool();
  const error = vi.spyOn(console, 'error').mockImplementation(() => {});
  const heard: unknown[] = [];
  for (const event of [dataEvents.VehicleCreated, dataEvents.VehicleDeleted]) {
    onTestFinished(eventCentral.listen(event, (_, fired) => heard.push({ ...fired })));
  }
  const fails = () => {
    throw new Error('no');
  };
  onTestFinished(eventCentral.listen(dataEvents.VehicleChangedActiveState, fails));

  const vehicle = await aVehicle();
  await vehicle.save();
  await db.query(`INSERT INTO _triggerEvents VALUES ('DatabaseReady', '{}'), ('VehicleCreated', '{''x'': 1}')`);
  await db.deliverNotices();
  await db.deliverNotices();
  expect(heard).toEqual([
    { eventId: dataEvents.VehicleCreated.ID, vehicleId: vehicle.id },
    { eventId: dataEvents.VehicleDeleted.ID, vehicleId: vehicle.id },
  ]);
  expect(error).toHaveBeenCalledTimes(3);
  expect(await db.number('SELECT count(*) FROM _triggerEvents')).toBe(0);
});

test('a school that has passed the steps gets the triggers of today, once', async () => {
  const db = await emptySchool();
  const triggers = () => db.values("SELECT sql FROM sqlite_master WHERE type = 'trigger' ORDER BY name");
  const today = await triggers();
  const name = 'trg_tests_update_update_studentFiles_insert_triggerEvents';
  await db.run([
    `DROP TRIGGER ${name}`,
    `CREATE TRIGGER ${name} AFTER UPDATE OF passed ON tests BEGIN UPDATE studentFiles SET active = 0; END`,
  ]);
  await db.initDatabase();
  expect(await triggers()).toEqual(today);
  const version = await db.number('PRAGMA schema_version');
  await db.initDatabase();
  expect(await db.number('PRAGMA schema_version')).toBe(version);
});
