/*
 * Checks how the database starts on an existing school and how notes written by triggers reach
 * listeners. The first test saves a vehicle, adds two notes that cannot be announced and delivers
 * twice, to show that neither a failing listener nor an odd note holds up the others. The other
 * two tamper with the triggers in the schema and run initDatabase again, comparing what
 * sqlite_master holds before and after.
 */
import { expect, onTestFinished, test, vi } from 'vitest';
import { aVehicle, emptySchool } from '../../../test/school';
import { dataEvents } from '../../core/events/dataEvents';
import { eventCentral } from '../../core/events/EventCentral';
import { Connection } from '../../platform/sqlite/Connection';
import { upgradeDatabase } from '../../schema/DatabaseSchema';
import { database } from '../Database';

test('each notice of a trigger is announced once, whatever the others do', async () => {
  const db = await emptySchool();
  const error = vi.spyOn(console, 'error').mockImplementation(() => {});
  const heard: unknown[] = [];
  for (const event of [dataEvents.VehicleCreated, dataEvents.VehicleDeleted]) {
    onTestFinished(eventCentral.listen(event, (_, fired) => heard.push({ ...fired })));
  }
  // This listener throws while the notes around it have to arrive all the same.
  const fails = () => {
    throw new Error('no');
  };
  onTestFinished(eventCentral.listen(dataEvents.VehicleChangedActiveState, fails));

  const vehicle = await aVehicle();
  await vehicle.save();
  // Neither row can become an event: DatabaseReady is not among the names that triggers may
  // announce, and {'x': 1} names no vehicle or student.
  await db.query(`INSERT INTO _triggerEvents VALUES ('DatabaseReady', '{}'), ('VehicleCreated', '{''x'': 1}')`);
  await db.deliverNotices();
  // Each note is deleted once handled, even when its listener threw, so this second round finds
  // nothing and the two events heard stay two.
  await db.deliverNotices();
  expect(heard).toEqual([
    { eventId: dataEvents.VehicleCreated.ID, vehicleId: vehicle.id },
    { eventId: dataEvents.VehicleDeleted.ID, vehicleId: vehicle.id },
  ]);
  // One for the listener that throws, two for the rows inserted by hand.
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
  // A trigger whose name the current schema does not have must go as well.
  await db.query('CREATE TRIGGER given_up AFTER UPDATE ON tests BEGIN UPDATE studentFiles SET active = 0; END');
  await db.initDatabase();
  expect(await triggers()).toEqual(today);
  // SQLite raises schema_version with each change to the schema, so an equal number proves that a
  // further start rewrote no trigger.
  const version = await db.number('PRAGMA schema_version');
  await db.initDatabase();
  expect(await db.number('PRAGMA schema_version')).toBe(version);
});

test('a school whose device has no room for the triggers of today opens all the same', async () => {
  const { connection } = await Connection.open('school', { storage: 'memory' });
  database.connect(connection);
  onTestFinished(() => {
    database.connect(undefined);
    connection.terminate();
  });
  await upgradeDatabase(connection);
  await database.query('DROP TRIGGER trg_tests_update_update_studentFiles_insert_triggerEvents');
  // Else the old one would leave room for the new one.
  await database.query('VACUUM');
  // With the limit at the present size the file can't grow by a page, so creating the dropped
  // trigger fails for want of room.
  await database.query(`PRAGMA max_page_count = ${await database.number('PRAGMA page_count')}`);
  const count = () => database.number("SELECT count(*) FROM sqlite_master WHERE type = 'trigger'");
  const before = await count();
  await database.initDatabase();
  // The start went through without the trigger; the next one, with room again, makes up for it.
  expect(await count()).toBe(before);
  await database.query('PRAGMA max_page_count = 100000');
  await database.initDatabase();
  expect(await count()).toBe(before + 1);
});
