import type { Sql } from '../platform/sqlite/Connection';
import type { Statement } from '../platform/sqlite/protocol';

/** Hears how far a long step is: the share done, from 0 to 1. */
export type Progress = (done: number) => void;

/**
 * One numbered step of the schema: fixed statements, or work that reads before it writes. The runner gives each
 * step a transaction of its own, in which it also stores the step's number; a step never does that itself.
 */
export type Step = readonly Statement[] | ((sql: Sql, progress: Progress) => Promise<void>);
