/*
 * Merges the operations of many subject files into one object and puts them on the prototype of
 * `Database`, whose base class `DatabaseFrame` holds the connection and runs the SQL. Operations
 * take the database as `this`, so one can call those of another subject: `candidacy` gets a test's
 * start from `getStartDateTimeForTest` that way. The exported instance starts closed; until
 * `connect` gives it a connection, asking it for SQL throws an `SqlError`.
 */
import { provide } from '../core/services';
import { availability } from './calendar/availability';
import { candidacy } from './calendar/candidacy';
import { entries } from './calendar/entries';
import { holidays } from './calendar/holidays';
import { reservedEntries } from './calendar/reservedEntries';
import { scheduling } from './calendar/scheduling';
import { tests } from './calendar/tests';
import { colorRules } from './colorRules';
import { DatabaseFrame } from './DatabaseFrame';
import { deleting } from './deleting';
import { counts } from './figures/counts';
import { moneyTotals } from './figures/moneyTotals';
import { reports } from './figures/reports';
import { series } from './figures/series';
import { studentQueries } from './figures/studentQueries';
import { studentReports } from './figures/studentReports';
import { testCandidates } from './figures/testCandidates';
import { testStatistics } from './figures/testStatistics';
import { turnover } from './figures/turnover';
import { workDocuments } from './figures/workDocuments';
import { workTotals } from './figures/workTotals';
import { loads } from './loads';
import { mileage } from './masterdata/mileage';
import { savingMileage } from './masterdata/savingMileage';
import { teachers } from './masterdata/teachers';
import { vehicles } from './masterdata/vehicles';
import { balances } from './money/balances';
import { billedItems } from './money/billedItems';
import { documentNumbers } from './money/documentNumbers';
import { manualNumbers } from './money/manualNumbers';
import { partners } from './money/partners';
import { payments } from './money/payments';
import { savingDocuments } from './money/savingDocuments';
import { sponsors } from './money/sponsors';
import { vat } from './money/vat';
import { agreements } from './prices/agreements';
import { prices } from './prices/prices';
import { repricing } from './prices/repricing';
import { references } from './references';
import { saving } from './saving';
import { settings } from './settings';
import { importing } from './start/importing';
import { opening } from './start/opening';
import { birthdays } from './students/birthdays';
import { curriculum } from './students/curriculum';
import { curriculumRepair } from './students/curriculumRepair';
import { savingStudents } from './students/savingStudents';
import { studentCounts } from './students/studentCounts';
import { studentHistory } from './students/studentHistory';
import { studentReminders } from './students/studentReminders';
import { students } from './students/students';
import { tallies } from './students/tallies';
import { texts } from './texts';

/**
 * Walks the tuple of subjects and intersects their types: `[A, B]` goes from `unknown & A` to `A &
 * B`, which the empty rest then gives back. `unknown` is the start because intersecting with it
 * changes nothing.
 */
type Together<S, T = unknown> = S extends readonly [infer First, ...infer Others] ? Together<Others, T & First> : T;

/** All operations in one object. Of two with one name, one would be lost without a word. */
function together<S extends readonly object[]>(...subjects: S): Together<S> {
  const operations: Record<string, unknown> = {};
  for (const [name, operation] of subjects.flatMap(Object.entries)) {
    // `in` also finds what a plain object inherits, so an operation called `toString` is refused
    // as well. The error comes while the module loads, so a clash shows at startup and not at the
    // first call.
    if (name in operations) throw new Error(`Two operations of the database are called "${name}"`);
    operations[name] = operation;
  }
  // The loop fills a record by string keys, from which the compiler cannot derive the separate
  // signatures; the cast brings them back.
  return operations as Together<S>;
}

/** The named operations, a file for each subject. */
const operations = together(
  agreements,
  availability,
  balances,
  billedItems,
  birthdays,
  candidacy,
  colorRules,
  counts,
  curriculum,
  curriculumRepair,
  deleting,
  documentNumbers,
  entries,
  holidays,
  importing,
  loads,
  manualNumbers,
  mileage,
  moneyTotals,
  opening,
  partners,
  payments,
  prices,
  references,
  reports,
  repricing,
  reservedEntries,
  saving,
  savingDocuments,
  savingMileage,
  savingStudents,
  scheduling,
  series,
  settings,
  sponsors,
  studentCounts,
  studentHistory,
  studentQueries,
  studentReminders,
  studentReports,
  students,
  tallies,
  teachers,
  testCandidates,
  tests,
  testStatistics,
  texts,
  turnover,
  vat,
  vehicles,
  workDocuments,
  workTotals,
);
/**
 * Derived from the merged value, so a new subject needs only its import and its place in the list
 * above.
 */
type Operations = typeof operations;

/**
 * Merges with the class of the same name, so that code with `this: Database` sees the operations
 * beside the methods of the frame. It is a type only and adds nothing at run time.
 */
export interface Database extends Operations {}
// biome-ignore lint/suspicious/noUnsafeDeclarationMerging: the operations are put on the prototype below
export class Database extends DatabaseFrame {}
// `transaction` makes a fresh object with `new this.constructor()`. Being on the prototype, the
// operations exist there too, and their `this` is then the object bound to the transaction; on the
// exported instance alone they would be missing inside. An operation named like a method of
// `DatabaseFrame` would hide it, since `together` compares the subjects only with each other.
Object.assign(Database.prototype, operations);

/**
 * Interfaces of one name merge across modules, so the type of the service is stated here, beside
 * its value.
 */
declare module '../core/services' {
  interface Services {
    Database: Database;
  }
}

/** The school's database: everything that reads or writes the school goes through here. */
export const database = provide('Database', new Database());
