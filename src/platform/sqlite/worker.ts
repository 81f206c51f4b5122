import sqlite3InitModule, { type Database, type PreparedStatement, type Sqlite3Static } from '@sqlite.org/sqlite-wasm';
import { lackedRoom, spareTrial, watchStorage } from './fullStorage';
import type { Answer, Request, Table, Value } from './protocol';

/** Prepared statements that stay ready; the least recently used one goes first. */
const PREPARED = 300;
const PROGRESS_EVERY = 100;
const STORAGE_FILES = 6;
const STORAGE_PAUSE = 100;
/** So often the files may be held before anyone is told. */
const QUIET_TRIES = 30;

type Pool = Awaited<ReturnType<Sqlite3Static['installOpfsSAHPoolVfs']>>;

let sqlite: Sqlite3Static;
let pool: Pool | undefined;
let isFull = false;
let database: Database | undefined;
let fileName = '';
const prepared = new Map<string, PreparedStatement>();

class StatementError extends Error {
  constructor(
    message: string,
    readonly sql: string,
  ) {
    super(message);
  }
}

function open(): Database {
  if (!database) throw new Error('The database is closed');
  return database;
}

function prepare(sql: string): PreparedStatement {
  const known = prepared.get(sql);
  if (known) {
    prepared.delete(sql);
    prepared.set(sql, known);
    return known;
  }
  const statement = open().prepare(sql);
  prepared.set(sql, statement);
  if (prepared.size > PREPARED) {
    const [oldest] = prepared.keys();
    if (oldest !== undefined) {
      prepared.get(oldest)?.finalize();
      prepared.delete(oldest);
    }
  }
  return statement;
}

/** The module's own functions: the wrappers around them cost more than reading the value. */
interface Columns {
  sqlite3_column_type(statement: number, column: number): number;
  sqlite3_column_double(statement: number, column: number): number;
  sqlite3_column_text(statement: number, column: number): number;
  sqlite3_column_bytes(statement: number, column: number): number;
}

const decoder = new TextDecoder('utf-8', { ignoreBOM: true });

function readRow(statement: PreparedStatement, count: number): Value[] {
  const { capi, wasm } = sqlite;
  const columns = wasm.exports as unknown as Columns;
  const pointer = statement.pointer as number;
  // Grown, since an array made with its length is posted element by element.
  const row: Value[] = [];
  for (let i = 0; i < count; i++) {
    switch (columns.sqlite3_column_type(pointer, i)) {
      case capi.SQLITE_NULL:
        row.push(null);
        break;
      case capi.SQLITE_INTEGER:
      case capi.SQLITE_FLOAT:
        row.push(columns.sqlite3_column_double(pointer, i));
        break;
      case capi.SQLITE_BLOB:
        row.push(statement.getBlob(i) ?? null);
        break;
      default: {
        const start = columns.sqlite3_column_text(pointer, i);
        const length = columns.sqlite3_column_bytes(pointer, i);
        row.push(length ? decoder.decode(wasm.heap8u().subarray(start, start + length)) : '');
      }
    }
  }
  return row;
}

function execute(sql: string, values: readonly Value[]): Table {
  const { capi } = sqlite;
  const connection = open();
  let statement: PreparedStatement | undefined;
  try {
    statement = prepare(sql);
    if (values.length) statement.bind(values as Value[]);
    const before = capi.sqlite3_total_changes(connection);
    const columns: string[] = [];
    const rows: Value[][] = [];
    let isRow = statement.step();
    // Known only now: a table that changed since the statement was prepared can have more columns.
    const count = capi.sqlite3_column_count(statement);
    for (; isRow; isRow = statement.step()) rows.push(readRow(statement, count));
    for (let i = 0; i < count; i++) columns.push(capi.sqlite3_column_name(statement, i));
    const changed = capi.sqlite3_total_changes(connection) - before;
    const inserted = changed > 0 && /^\s*(insert|replace)/i.test(sql);
    return {
      columns,
      rows,
      insertId: inserted ? Number(capi.sqlite3_last_insert_rowid(connection)) : null,
      changes: changed > 0 ? Number(capi.sqlite3_changes(connection)) : 0,
    };
  } catch (error) {
    throw new StatementError(error instanceof Error ? error.message : String(error), sql);
  } finally {
    // The statement's own `reset` would throw a failure of the last step once more, without the statement's text.
    if (statement) capi.sqlite3_reset(statement);
    if (values.length) statement?.clearBindings();
  }
}

function letGo(): void {
  for (const statement of prepared.values()) statement.finalize();
  prepared.clear();
  database?.close();
  database = undefined;
}

function settle(): void {
  open().exec('PRAGMA temp_store = MEMORY; PRAGMA cache_size = -16000;');
}

/**
 * After a reload the page before can hold the storage for another moment, so a failure is passing, and the files stay:
 * left to itself, the library would delete them all.
 */
async function openPool(tellHeld: () => void): Promise<Pool> {
  const options = { name: 'tamrix', forceReinitIfPreviouslyFailed: true, preserveOnInitFailure: true };
  for (let tries = 1; ; tries++) {
    try {
      const opened = await sqlite.installOpfsSAHPoolVfs(options);
      // A first start that was cut short can have left fewer. A school that is there opens in any case.
      await opened.reserveMinimumCapacity(STORAGE_FILES).catch((error) => {
        if (!opened.getFileCount()) throw error;
      });
      return opened;
    } catch (error) {
      if (lackedRoom(error)) {
        // Without room for files of its own a new school can't begin.
        if (isFull) throw error;
        isFull = true;
        spareTrial();
        continue;
      }
      if (tries === QUIET_TRIES) {
        console.warn('The files are held', error);
        tellHeld();
      }
      await new Promise((resolve) => setTimeout(resolve, STORAGE_PAUSE));
    }
  }
}

function loadLibrary(): Promise<Sqlite3Static> {
  watchStorage();
  return sqlite3InitModule();
}

function openFile(): void {
  if (!pool) throw new Error('There is no storage on this device');
  database = new pool.OpfsSAHPoolDb(fileName);
  // A log that is written ahead, since this storage never finds the journal that an interrupted write leaves.
  database.exec('PRAGMA locking_mode = EXCLUSIVE; PRAGMA journal_mode = WAL; PRAGMA synchronous = FULL;');
  settle();
}

/** A new database grows in memory, so that a start that is cut short leaves nothing behind. */
function openDraft(image?: Uint8Array): void {
  database = new sqlite.oo1.DB(':memory:', 'c');
  if (image) {
    const { capi, wasm } = sqlite;
    const bytes = wasm.allocFromTypedArray(image);
    const flags = capi.SQLITE_DESERIALIZE_FREEONCLOSE | capi.SQLITE_DESERIALIZE_RESIZEABLE;
    database.checkRc(capi.sqlite3_deserialize(database, 'main', bytes, image.byteLength, image.byteLength, flags));
  }
  settle();
}

function undo(savepoint: string): void {
  // A full disk can have ended the whole transaction already.
  const capi = sqlite.capi as typeof sqlite.capi & { sqlite3_get_autocommit(db: Database): number };
  if (capi.sqlite3_get_autocommit(open())) return;
  try {
    execute(`ROLLBACK TO ${savepoint}`, []);
    execute(`RELEASE ${savepoint}`, []);
  } catch (error) {
    // The first failure is the one to tell of.
    console.error('Undoing failed', error);
  }
}

/** Runs all the statements, or none of them. */
function runAll(request: Extract<Request, { type: 'run' }>, report: (done: number) => void): void {
  const { statements } = request;
  execute('SAVEPOINT list', []);
  try {
    let remaining = statements.length;
    for (const statement of statements) {
      if (typeof statement === 'string') execute(statement, []);
      else execute(statement.query, statement.values);
      remaining--;
      if (request.progress && remaining % PROGRESS_EVERY === 0) report(1 - remaining / statements.length);
    }
    execute('RELEASE list', []);
  } catch (error) {
    undo('list');
    throw error;
  }
}

async function answer(request: Request, report: (done: number) => void): Promise<unknown> {
  switch (request.type) {
    case 'open': {
      sqlite ??= await loadLibrary();
      letGo();
      fileName = `/${request.name}`;
      if (request.storage === 'memory') {
        openDraft(request.image);
        return { isNew: !request.image, isFull };
      }
      pool ??= await openPool(() => report(0));
      const exists = pool.getFileNames().includes(fileName);
      if (exists) openFile();
      else openDraft();
      return { isNew: !exists, isFull };
    }
    case 'query':
      return execute(request.sql, request.values);
    case 'run':
      return runAll(request, report);
    case 'undo':
      return undo(request.savepoint);
    case 'keep': {
      if (!pool || open().filename === fileName) return;
      const image = sqlite.capi.sqlite3_js_db_export(open());
      letGo();
      try {
        pool.unlink(`${fileName}-wal`);
        await pool.importDb(fileName, image);
        openFile();
      } catch (error) {
        openDraft(image);
        throw error;
      }
      return;
    }
    case 'restart':
      letGo();
      openDraft();
      return;
    case 'export': {
      const image = sqlite.capi.sqlite3_js_db_export(open());
      // Says in the file's header that there is no log beside it; without one, not every reader would open it.
      image.fill(1, 18, 20);
      return image;
    }
    case 'memory':
      return sqlite.wasm.heap8u().byteLength;
    case 'close':
      open();
      letGo();
      pool?.pauseVfs();
      pool = undefined;
      return;
  }
}

// The answers keep the order of the questions: some operations wait for the storage.
let last: Promise<void> = Promise.resolve();
self.onmessage = ({ data }: MessageEvent<{ id: number; request: Request }>) => {
  const { id, request } = data;
  const post = (message: Answer, transfer: Transferable[] = []) => self.postMessage(message, { transfer });
  last = last.then(async () => {
    try {
      const result = await answer(request, (progress) => post({ id, progress }));
      // A whole school needn't be in memory twice.
      post({ id, result }, result instanceof Uint8Array ? [result.buffer] : []);
    } catch (error) {
      const sql = error instanceof StatementError ? error.sql : undefined;
      const failure = lackedRoom(error) ? 'full' : database ? undefined : 'closed';
      post({ id, error: error instanceof Error ? error.message : String(error), sql, failure });
    }
  });
};
