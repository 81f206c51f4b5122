import type { Answer, Binding, Request, Statement, Storage, StorageFailure, Table, Value } from './protocol';

/** A statement that the database refused, with the database's own words. */
export class SqlError extends Error {
  override name = 'SqlError';
  readonly sql: string | undefined;
  readonly failure: StorageFailure | undefined;

  constructor(
    message: string,
    { sql, failure }: { sql?: string | undefined; failure?: StorageFailure | undefined } = {},
  ) {
    super(sql ? `${message}\n${sql}` : message);
    this.sql = sql;
    this.failure = failure;
  }
}

/** What runs statements: the connection itself, or a transaction that holds it. */
export interface Sql {
  query(sql: string, values?: readonly Binding[]): Promise<Table>;
  /** Runs all the statements or none; `progress` hears the share done, every hundred statements. */
  run(statements: readonly Statement[], progress?: (done: number) => void): Promise<void>;
  /**
   * Holds the connection until `work` ends; a failure undoes all of it. Everything inside must go through
   * the `Sql` that `work` is given: a statement sent elsewhere waits for the transaction to end, and fails where the
   * transaction itself waits for it.
   */
  transaction<T>(work: (sql: Sql) => Promise<T>): Promise<T>;
  /** Within a transaction: calls `undo` when what was written is taken back, the latest first. */
  onUndo?(undo: () => void): void;
  /** Within a transaction: calls `next` once everything is stored, and never when it is undone. */
  onCommit?(next: () => void): void;
}

interface Waiting {
  resolve: (result: never) => void;
  reject: (error: Error) => void;
  progress?: ((done: number) => void) | undefined;
}

/** A transaction that has sent nothing for so many seconds waits for a statement that waits for it. */
const STANDSTILL = 4;

function toValue(binding: Binding): Value {
  if (typeof binding === 'boolean') return binding ? 1 : 0;
  if (binding === null || typeof binding !== 'object' || binding instanceof Uint8Array) return binding;
  return JSON.stringify(binding);
}

export interface OpenOptions {
  storage?: Storage;
  /** The bytes of a database file to begin with (storage in memory only). */
  image?: Uint8Array;
  /** Called when something else holds the files for longer; the opening goes on once they are free. */
  onHeld?: () => void;
}

export interface Opened {
  connection: Connection;
  /** There is no file yet: the database grows in memory until `keep`. */
  isNew: boolean;
  /** The device has no room: what is stored can be read, and hardly anything written. */
  isFull: boolean;
}

/** The one connection to the database, which lives in a worker. */
export class Connection implements Sql {
  readonly #worker: Worker;
  readonly #waiting = new Map<number, Waiting>();
  #lastId = 0;
  #transaction: Promise<void> | undefined;
  #failure: Error | undefined;

  private constructor() {
    this.#worker = new Worker(new URL('./worker.ts', import.meta.url), { type: 'module', name: 'database' });
    this.#worker.onmessage = ({ data }: MessageEvent<Answer>) => this.#receive(data);
    this.#worker.onerror = (event) =>
      this.#fail(new SqlError(event.message || 'The database worker stopped', { failure: 'closed' }));
  }

  static async open(name: string, options: OpenOptions = {}): Promise<Opened> {
    const connection = new Connection();
    const { storage = 'device', image, onHeld } = options;
    // Else the browser may clear the database away when the device runs short of space.
    if (storage === 'device') navigator.storage.persist().catch(() => {});
    try {
      const opened = await connection.#send<Omit<Opened, 'connection'>>(
        { type: 'open', name, storage, ...(image && { image }) },
        onHeld,
      );
      return { connection, ...opened };
    } catch (error) {
      connection.terminate();
      throw error;
    }
  }

  query(sql: string, values: readonly Binding[] = []): Promise<Table> {
    return this.#whenFree(sql, () => this.#query(sql, values));
  }

  run(statements: readonly Statement[], progress?: (done: number) => void): Promise<void> {
    return this.#whenFree('a list of statements', () => this.#run(statements, progress));
  }

  transaction<T>(work: (sql: Sql) => Promise<T>): Promise<T> {
    return this.#whenFree('a transaction', async () => {
      let end = () => {};
      this.#transaction = new Promise((resolve) => {
        end = () => {
          this.#transaction = undefined;
          resolve();
        };
      });
      const following: (() => void)[] = [];
      let result: T;
      try {
        result = await this.#nested(work, 1, following);
      } finally {
        end();
      }
      for (const next of following) {
        try {
          next();
        } catch (error) {
          reportError(error);
        }
      }
      return result;
    });
  }

  /** Writes a database that grew in memory to its file, in one go. */
  keep(): Promise<void> {
    return this.#whenFree('keep', () => this.#send({ type: 'keep' }));
  }

  /** Throws away what grew in memory and begins again with an empty database. */
  restart(): Promise<void> {
    return this.#whenFree('restart', () => this.#send({ type: 'restart' }));
  }

  /** The bytes of the whole database file. */
  export(): Promise<Uint8Array<ArrayBuffer>> {
    return this.#whenFree('export', () => this.#send({ type: 'export' }));
  }

  /** The size of the worker's memory in bytes; it never shrinks, so this is also its peak. */
  memory(): Promise<number> {
    return this.#send({ type: 'memory' });
  }

  async close(): Promise<void> {
    await this.#whenFree('close', () => this.#send({ type: 'close' }));
    this.terminate();
  }

  /** Ends the worker at once, whatever it is doing. */
  terminate(): void {
    this.#worker.terminate();
    this.#fail(new SqlError('The database is closed', { failure: 'closed' }));
  }

  async #nested<T>(
    work: (sql: Sql) => Promise<T>,
    depth: number,
    afterwards: (() => void)[],
    outer?: { sql: Sql; isOver: () => boolean },
  ): Promise<T> {
    const name = `work${depth}`;
    const undoing: (() => void)[] = [];
    const following: (() => void)[] = [];
    let over = false;
    // Inner work that goes on after the outer one has failed must not write any more.
    const isOver = () => over || outer?.isOver() === true;
    const inside = async <R>(operation: () => Promise<R>): Promise<R> => {
      if (isOver()) throw new SqlError('This transaction has ended');
      return operation();
    };
    const sql: Sql = {
      query: (text, values = []) => inside(() => this.#query(text, values)),
      run: (statements, progress) => inside(() => this.#run(statements, progress)),
      transaction: (inner) => inside(() => this.#nested(inner, depth + 1, following, { sql, isOver })),
      onUndo: (undo) => undoing.push(undo),
      onCommit: (next) => following.push(next),
    };
    await this.#query(`SAVEPOINT ${name}`, []);
    try {
      const result = await work(sql);
      await inside(() => {
        over = true;
        return this.#query(`RELEASE ${name}`, []);
      });
      for (const undo of undoing) outer?.sql.onUndo?.(undo);
      afterwards.push(...following);
      return result;
    } catch (error) {
      over = true;
      if (!this.#failure && !outer?.isOver()) await this.#send({ type: 'undo', savepoint: name });
      for (const undo of undoing.reverse()) undo();
      throw error;
    }
  }

  #query(sql: string, values: readonly Binding[]): Promise<Table> {
    return this.#send({ type: 'query', sql, values: values.map(toValue) });
  }

  async #run(statements: readonly Statement[], progress?: (done: number) => void): Promise<void> {
    const list = statements.map((statement) =>
      typeof statement === 'string' ? statement : { query: statement.query, values: statement.values.map(toValue) },
    );
    await this.#send({ type: 'run', statements: list, progress: progress !== undefined }, progress);
  }

  /**
   * Begins an operation in the very moment in which no transaction holds the connection: any later, and it could find
   * itself within the next one, and be undone with it.
   */
  async #whenFree<T>(what: string, operation: () => Promise<T>): Promise<T> {
    while (this.#transaction) {
      const { promise: standstill, reject } = Promise.withResolvers<never>();
      let [last, seconds] = [this.#lastId, 0];
      // Counted rather than measured: a page that was frozen goes on where it was.
      const timer = setInterval(() => {
        seconds = this.#waiting.size || this.#lastId !== last ? 0 : seconds + 1;
        last = this.#lastId;
        if (seconds < STANDSTILL) return;
        reject(new SqlError(`Inside a transaction everything must go through its own \`db\`; this did not: ${what}`));
      }, 1000);
      try {
        await Promise.race([this.#transaction, standstill]);
      } finally {
        clearInterval(timer);
      }
    }
    return operation();
  }

  #send<T>(request: Request, progress?: (done: number) => void): Promise<T> {
    if (this.#failure) return Promise.reject(this.#failure);
    const id = ++this.#lastId;
    return new Promise<T>((resolve, reject) => {
      this.#waiting.set(id, { resolve, reject, progress });
      this.#worker.postMessage({ id, request });
    });
  }

  #receive(answer: Answer): void {
    const waiting = this.#waiting.get(answer.id);
    if (!waiting) return;
    if ('progress' in answer) {
      waiting.progress?.(answer.progress);
      return;
    }
    this.#waiting.delete(answer.id);
    if ('error' in answer) waiting.reject(new SqlError(answer.error, answer));
    else waiting.resolve(answer.result as never);
  }

  #fail(error: Error): void {
    this.#failure ??= error;
    for (const { reject } of this.#waiting.values()) reject(error);
    this.#waiting.clear();
  }
}
