import { database } from '../src/database/Database';
import { startOrder } from '../src/managers/startOrder';
import { Connection } from '../src/platform/sqlite/Connection';
import { upgradeDatabase } from '../src/schema/DatabaseSchema';
import { type Measure, timeOf } from './measure';
import { openSchool } from './school';

const ROUNDS = 9;

async function start(connection: Connection): Promise<number> {
  database.connect(connection);
  return timeOf(async () => {
    for (const service of startOrder) await service.init();
  });
}

/** The start of all services on a school of ten years over that on an empty one. */
export async function startUp(): Promise<Measure[]> {
  const { connection: empty } = await Connection.open('empty', { storage: 'memory' });
  await upgradeDatabase(empty);
  const school = await openSchool();
  // The first start stores what every school begins with.
  for (const connection of [empty, school]) await start(connection);
  const times: [number, number][] = [];
  while (times.length < ROUNDS) times.push([await start(school), await start(empty)]);
  database.connect(undefined);
  for (const connection of [empty, school]) connection.terminate();
  const [full, bare] = [0, 1].map((column) => Math.min(...times.map((time) => time[column]!)));
  const note = `(${full!.toFixed(0)} ms over ${bare!.toFixed(0)} ms)`;
  return [{ name: 'start of the services, ten years / empty', ratio: full! / bare!, limit: 2, note }];
}
