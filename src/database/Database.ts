import { provide } from '../core/services';
import { balances } from './balances';
import { counts } from './counts';
import { DatabaseFrame } from './DatabaseFrame';
import { importing } from './importing';
import { loads } from './loads';
import { opening } from './opening';
import { prices } from './prices';
import { repricing } from './repricing';
import { settings } from './settings';

/** The named operations, a file for each subject. */
const operations = {
  ...balances,
  ...counts,
  ...importing,
  ...loads,
  ...opening,
  ...prices,
  ...repricing,
  ...settings,
};
type Operations = typeof operations;

export interface Database extends Operations {}
// biome-ignore lint/suspicious/noUnsafeDeclarationMerging: the operations are put on the prototype below
export class Database extends DatabaseFrame {}
Object.assign(Database.prototype, operations);

declare module '../core/services' {
  interface Services {
    Database: Database;
  }
}

/** The school's database: everything that reads or writes the school goes through here. */
export const database = provide('Database', new Database());
