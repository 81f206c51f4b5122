/*
 * Measures how much longer it takes to load model objects with their associations than to run the
 * statements that the load sends. Both benchmarks give a model class, the associations to follow
 * and a range of ids to one helper, which opens a two-year school in memory, has the load timed
 * and ends the connection.
 */
import type { LoadConfig } from '../src/data/loadConfig';
import type { ModelClass } from '../src/data/Model';
import { loadRecords } from '../src/data/records';
import { Lesson } from '../src/model/Lesson';
import { Receipt } from '../src/model/Receipt';
import type { Measure } from './measure';
import { openSchool } from './school';
import { againstStatements } from './statements';

/** Loads records, against their rows alone. */
async function compare<C extends ModelClass>(
  name: string,
  limit: number,
  modelClass: C,
  config: LoadConfig<C>,
): Promise<Measure[]> {
  const connection = await openSchool({ years: 2 });
  // The load has to use the sql it is handed: in the first call that is a wrapper which notes the
  // statements to replay.
  const measure = await againstStatements(name, limit, connection, (sql) => loadRecords(sql, modelClass, config));
  connection.terminate();
  return [measure];
}

export function lessonsAsRecords(): Promise<Measure[]> {
  return compare('lessons as records / as rows', 2, Lesson, {
    associations: {
      studentEntry: {
        associations: {
          entry: {},
          studentFile: { associations: { student: { associations: { person: {} } } } },
          vehicle: {},
        },
      },
    },
    fields: { conditions: { id: { between: [1, 10_000] } } },
  });
}

export function receiptsAsRecords(): Promise<Measure[]> {
  return compare('receipts with their payments as records / as rows', 3, Receipt, {
    associations: Receipt.WITH_PAYMENTS,
    fields: { conditions: { id: { between: [1, 1000] } } },
  });
}
