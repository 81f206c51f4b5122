import type { LoadConfig } from '../src/data/loadConfig';
import type { ModelClass } from '../src/data/Model';
import { loadRecords } from '../src/data/records';
import { Lesson } from '../src/model/Lesson';
import { Receipt } from '../src/model/Receipt';
import type { Sql } from '../src/platform/sqlite/Connection';
import { type Measure, timeOf } from './measure';
import { openSchool } from './school';

const ROUNDS = 15;

const middle = (times: number[]) => times.sort((a, b) => a - b)[Math.floor(times.length / 2)]!;

/** Loads records, then sends the statements that took once more, for their rows alone. */
async function compare<C extends ModelClass>(
  name: string,
  limit: number,
  modelClass: C,
  config: LoadConfig<C>,
): Promise<Measure[]> {
  const connection = await openSchool({ years: 2 });
  const statements: Parameters<Sql['query']>[] = [];
  const noting = Object.create(connection, {
    query: {
      value: (...statement: Parameters<Sql['query']>) => {
        statements.push(statement);
        return connection.query(...statement);
      },
    },
  }) as Sql;
  const count = (await loadRecords(noting, modelClass, config)).getCount();
  const records: number[] = [];
  const rows: number[] = [];
  for (let round = 0; round < ROUNDS; round++) {
    records.push(await timeOf(() => loadRecords(connection, modelClass, config)));
    rows.push(
      await timeOf(async () => {
        for (const statement of statements) await connection.query(...statement);
      }),
    );
  }
  connection.terminate();
  const [whole, plain] = [middle(records), middle(rows)];
  const note = `${count} records in ${whole.toFixed(0)} ms, rows in ${plain.toFixed(0)} ms`;
  return [{ name, ratio: whole / plain, limit, note }];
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
    associations: {
      cashPayment: {},
      creditPayment: {},
      transferPayment: {},
      chequePayment: {},
      appPayment: {},
      barterPayment: {},
    },
    fields: { conditions: { id: { between: [1, 1000] } } },
  });
}
