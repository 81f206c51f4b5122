/*
 * Compares some work on a connection with the bare statements it sends. The work runs once on a
 * wrapper that notes its queries, then 15 times on the plain connection, each time followed by a
 * replay of the noted queries. The work therefore has to stand being repeated and has to use the
 * sql it is given.
 */
import type { Connection, Sql } from '../src/platform/sqlite/Connection';
import { type Measure, timeOf } from './measure';

const ROUNDS = 15;

/**
 * Sorts the given array in place. Of 15 times it takes the eighth, so a few slow rounds do not
 * move the result.
 */
const middle = (times: number[]) => times.sort((a, b) => a - b)[Math.floor(times.length / 2)]!;

type Query = Parameters<Sql['query']>;

/** The same, but what it is asked is noted, within transactions too. */
function noting<S extends Sql>(sql: S, statements: Query[]): S {
  const query = (...statement: Query) => {
    statements.push(statement);
    return sql.query(...statement);
  };
  // The inner sql is wrapped too and notes into the same list.
  const transaction = <T>(work: (inside: Sql) => Promise<T>) =>
    sql.transaction((inside) => work(noting(inside, statements)));
  // Only query and transaction are overridden; the rest is inherited from the wrapped object.
  return Object.create(sql, { query: { value: query }, transaction: { value: transaction } }) as S;
}

/** The statements that some work sends. */
export async function statementsOf(
  connection: Connection,
  work: (sql: Connection) => Promise<unknown>,
): Promise<Query[]> {
  const statements: Query[] = [];
  await work(noting(connection, statements));
  return statements;
}

/** How many times as long some work takes as its statements alone. */
export async function againstStatements(
  name: string,
  limit: number,
  connection: Connection,
  work: (sql: Connection) => Promise<unknown>,
): Promise<Measure> {
  const statements = await statementsOf(connection, work);
  const [wholes, plains]: [number[], number[]] = [[], []];
  for (let round = 0; round < ROUNDS; round++) {
    wholes.push(await timeOf(() => work(connection)));
    plains.push(
      await timeOf(async () => {
        for (const statement of statements) await connection.query(...statement);
      }),
    );
  }
  const [whole, plain] = [middle(wholes), middle(plains)];
  const note = `${whole.toFixed(0)} ms, its ${statements.length} statements ${plain.toFixed(0)} ms`;
  return { name, ratio: whole / plain, limit, note };
}
