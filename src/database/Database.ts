import { provide } from '../core/services';
import { agreements } from './agreements';
import { availability } from './availability';
import { balances } from './balances';
import { billedItems } from './billedItems';
import { birthdays } from './birthdays';
import { candidacy } from './candidacy';
import { colorRules } from './colorRules';
import { counts } from './counts';
import { curriculum } from './curriculum';
import { curriculumRepair } from './curriculumRepair';
import { DatabaseFrame } from './DatabaseFrame';
import { deleting } from './deleting';
import { documentNumbers } from './documentNumbers';
import { entries } from './entries';
import { holidays } from './holidays';
import { importing } from './importing';
import { loads } from './loads';
import { manualNumbers } from './manualNumbers';
import { mileage } from './mileage';
import { moneyTotals } from './moneyTotals';
import { opening } from './opening';
import { partners } from './partners';
import { payments } from './payments';
import { prices } from './prices';
import { references } from './references';
import { reports } from './reports';
import { repricing } from './repricing';
import { reservedEntries } from './reservedEntries';
import { saving } from './saving';
import { savingDocuments } from './savingDocuments';
import { savingMileage } from './savingMileage';
import { savingStudents } from './savingStudents';
import { scheduling } from './scheduling';
import { series } from './series';
import { settings } from './settings';
import { sponsors } from './sponsors';
import { studentCounts } from './studentCounts';
import { studentHistory } from './studentHistory';
import { studentQueries } from './studentQueries';
import { studentReminders } from './studentReminders';
import { studentReports } from './studentReports';
import { students } from './students';
import { tallies } from './tallies';
import { teachers } from './teachers';
import { testCandidates } from './testCandidates';
import { testStatistics } from './testStatistics';
import { tests } from './tests';
import { texts } from './texts';
import { turnover } from './turnover';
import { vat } from './vat';
import { vehicles } from './vehicles';
import { workDocuments } from './workDocuments';
import { workTotals } from './workTotals';

type Together<S, T = unknown> = S extends readonly [infer First, ...infer Others] ? Together<Others, T & First> : T;

/** All operations in one object. Of two with one name, one would be lost without a word. */
function together<S extends readonly object[]>(...subjects: S): Together<S> {
  const operations: Record<string, unknown> = {};
  for (const [name, operation] of subjects.flatMap(Object.entries)) {
    if (name in operations) throw new Error(`Two operations of the database are called "${name}"`);
    operations[name] = operation;
  }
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
