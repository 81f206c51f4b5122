import { database } from '../src/database/Database';
import { startOrder } from '../src/managers/startOrder';
import { Connection } from '../src/platform/sqlite/Connection';
import { upgradeDatabase } from '../src/schema/DatabaseSchema';
import { type Measure, timeOf } from './measure';
import { openSchool } from './school';

const ROUNDS = 25;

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
  const pairs: { ratio: number; note: string }[] = [];
  while (pairs.length < ROUNDS) {
    const [full, bare] = [await start(school), await start(empty)];
    pairs.push({ ratio: full / bare, note: `(${full.toFixed(0)} ms over ${bare.toFixed(0)} ms)` });
  }
  database.connect(undefined);
  for (const connection of [empty, school]) connection.terminate();
  // The middle pair: single starts of a few milliseconds differ by half.
  const middle = pairs.sort((a, b) => a.ratio - b.ratio)[(ROUNDS - 1) / 2]!;
  return [{ name: 'start of the services, ten years / empty', limit: 2, ...middle }];
}
