import { provide } from '../core/services';
import { availability } from './availability';
import { balances } from './balances';
import { colorRules } from './colorRules';
import { counts } from './counts';
import { curriculum } from './curriculum';
import { DatabaseFrame } from './DatabaseFrame';
import { holidays } from './holidays';
import { importing } from './importing';
import { loads } from './loads';
import { mileage } from './mileage';
import { opening } from './opening';
import { prices } from './prices';
import { repricing } from './repricing';
import { settings } from './settings';
import { teachers } from './teachers';
import { texts } from './texts';
import { vehicles } from './vehicles';

/** The named operations, a file for each subject. */
const operations = {
  ...availability,
  ...balances,
  ...colorRules,
  ...counts,
  ...curriculum,
  ...holidays,
  ...importing,
  ...loads,
  ...mileage,
  ...opening,
  ...prices,
  ...repricing,
  ...settings,
  ...teachers,
  ...texts,
  ...vehicles,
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
