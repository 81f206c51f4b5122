/** What the page and the database worker say to each other: one message an operation, one answer each. */

export type Value = string | number | null | Uint8Array;

/** A list is bound as one JSON text, to be read with `json_each(?)`. */
export type Binding = Value | boolean | readonly (string | number | null)[];

export interface BoundStatement {
  query: string;
  values: readonly Binding[];
}
export type Statement = string | BoundStatement;

export interface Table {
  columns: string[];
  rows: Value[][];
  /** The new row's id, when the statement inserted one. */
  insertId: number | null;
  changes: number;
}

/** What keeps the database from any work, whatever the statement. */
export type StorageFailure = 'full' | 'closed';

export type Storage = 'device' | 'memory';

export type Request =
  | { type: 'open'; name: string; storage: Storage; image?: Uint8Array }
  | { type: 'query'; sql: string; values: readonly Value[] }
  | { type: 'run'; statements: readonly (string | { query: string; values: readonly Value[] })[]; progress: boolean }
  | { type: 'undo'; savepoint: string }
  | { type: 'keep' }
  | { type: 'restart' }
  | { type: 'export' }
  | { type: 'memory' }
  | { type: 'close' };

export type Answer =
  | { id: number; result: unknown }
  | { id: number; error: string; sql?: string | undefined; failure?: StorageFailure | undefined }
  | { id: number; progress: number };
