import type { LoadConfig } from '../data/loadConfig';
import type { ModelClass } from '../data/Model';
import { loadRecord, loadRecords } from '../data/records';
import type { RecordStore } from '../platform/RecordStore';
import { type Connection, type Sql, SqlError } from '../platform/sqlite/Connection';
import type { Binding, Statement, Table, Value } from '../platform/sqlite/protocol';
import type { Database } from './Database';

export type Row = Record<string, Value>;

const PAGE = 1000;

/**
 * What every named operation of the database is built on. Inside `transaction` the work is given a `Database` of its
 * own, with the same operations, whose statements all belong to that transaction.
 */
export class DatabaseFrame implements Sql {
  static readonly DB_NAME = 'tamrix.db';

  #connection: Connection | undefined;
  #sql: Sql | undefined;

  /** The open connection, or the transaction that this object belongs to. */
  get sql(): Sql {
    if (!this.#sql) throw new SqlError('The database is closed', { failure: 'closed' });
    return this.#sql;
  }

  get connection(): Connection {
    if (!this.#connection) throw new SqlError('The database is closed', { failure: 'closed' });
    return this.#connection;
  }

  get isOpen(): boolean {
    return this.#sql !== undefined;
  }

  connect(connection: Connection | undefined): void {
    this.#connection = connection;
    this.#sql = connection;
  }

  query(sql: string, values?: readonly Binding[]): Promise<Table> {
    return this.sql.query(sql, values);
  }

  run(statements: readonly Statement[], progress?: (done: number) => void): Promise<void> {
    return this.sql.run(statements, progress);
  }

  transaction<T>(work: (db: Database) => Promise<T>): Promise<T> {
    return this.sql.transaction((sql) => {
      const inside = new (this.constructor as new () => Database)();
      inside.#connection = this.#connection;
      inside.#sql = sql;
      return work(inside);
    });
  }

  onUndo(undo: () => void): void {
    this.sql.onUndo?.(undo);
  }

  /** Calls `next` once what was written here is stored: at the end of the transaction, or at once where there is none. */
  onCommit(next: () => void): void {
    if (this.sql.onCommit) this.sql.onCommit(next);
    else next();
  }

  /** Runs one statement; its rows come as objects by column name. */
  async executeQuery(sql: string, values?: readonly Binding[]): Promise<{ rows: Row[]; insertId: number | null }> {
    const { columns, rows, insertId } = await this.query(sql, values);
    return { rows: rows.map((row) => Object.fromEntries(columns.map((name, i) => [name, row[i]!]))), insertId };
  }

  /** The first column of every row. */
  async values<T extends Value = number>(sql: string, values?: readonly Binding[]): Promise<T[]> {
    return (await this.query(sql, values)).rows.map((row) => row[0] as T);
  }

  /** The one number that a statement answers; nothing counts as 0. */
  async number(sql: string, values?: readonly Binding[]): Promise<number> {
    return Number((await this.query(sql, values)).rows[0]?.[0]) || 0;
  }

  /** Runs a list of statements in one transaction. */
  executeQueries(statements: readonly Statement[], progress?: (done: number) => void): Promise<void> {
    return this.run(statements, progress);
  }

  executeSqlsSequentially(statements: readonly Statement[]): Promise<void> {
    return this.run(statements);
  }

  /** Runs a long list in pages, each in a transaction of its own. */
  async executeQueriesByPaging(statements: readonly Statement[], progress?: (done: number) => void): Promise<void> {
    for (let start = 0; start < statements.length; start += PAGE) {
      await this.run(statements.slice(start, start + PAGE));
      progress?.(Math.min(1, (start + PAGE) / statements.length));
    }
  }

  loadRecordsByConfig<C extends ModelClass>(
    modelClass: C,
    config?: LoadConfig<C>,
  ): Promise<RecordStore<InstanceType<C>>> {
    return loadRecords(this, modelClass, config);
  }

  loadRecordByIdAndConfig<C extends ModelClass>(
    id: number,
    modelClass: C,
    config?: LoadConfig<C>,
  ): Promise<InstanceType<C> | undefined> {
    return loadRecord(this, modelClass, id, config);
  }
}
