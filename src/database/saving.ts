/*
 * Stores the records of the application, from a single row to a whole list. The methods take the
 * database as `this`, so they work only when called on it. Most are built by `row`, `whole` or
 * `each`, which differ in how much they store and whether they open a transaction. The longer ones
 * add what must happen around the save: a place in the order, lists that need the id of their
 * owner, or a study file that opens again. Inside a transaction they go on with the `db` handed to
 * the callback, not with `this`.
 */
import type { Model } from '../data/Model';
import type { Agreement } from '../model/Agreement';
import type { AgreementDateRange } from '../model/AgreementDateRange';
import type { Bank } from '../model/Bank';
import type { Branch } from '../model/Branch';
import type { CalendarColorRule } from '../model/CalendarColorRule';
import type { Charge } from '../model/Charge';
import type { Client } from '../model/Client';
import type { ClientInvoice } from '../model/ClientInvoice';
import type { ExpenseType } from '../model/ExpenseType';
import type { Income } from '../model/Income';
import type { IncomeDescription } from '../model/IncomeDescription';
import type { InstantText } from '../model/InstantText';
import type { Invoice } from '../model/Invoice';
import type { Lecture } from '../model/Lecture';
import type { Lesson } from '../model/Lesson';
import type { Meeting } from '../model/Meeting';
import type { OtherStudent } from '../model/OtherStudent';
import type { Person } from '../model/Person';
import type { Professional } from '../model/Professional';
import type { Receipt } from '../model/Receipt';
import type { Sponsor } from '../model/Sponsor';
import type { StudentEntry } from '../model/StudentEntry';
import type { StudentFileLicenseChapterSignature } from '../model/StudentFileLicenseChapterSignature';
import type { StudentFileLicenseTask } from '../model/StudentFileLicenseTask';
import type { StudentFileSignature } from '../model/StudentFileSignature';
import type { StudentListColorRule } from '../model/StudentListColorRule';
import type { Supplier } from '../model/Supplier';
import type { Teacher } from '../model/Teacher';
import type { TeacherBranch } from '../model/TeacherBranch';
import type { TeacherSignature } from '../model/TeacherSignature';
import type { TeacherVacation } from '../model/TeacherVacation';
import type { Test } from '../model/Test';
import type { Tester } from '../model/Tester';
import type { TestOtherStudents } from '../model/TestOtherStudents';
import type { TestOtherStudentsIncome } from '../model/TestOtherStudentsIncome';
import type { Theory } from '../model/Theory';
import type { Vehicle } from '../model/Vehicle';
import type { VehicleBranch } from '../model/VehicleBranch';
import type { VehicleVacation } from '../model/VehicleVacation';
import type { RecordStore } from '../platform/RecordStore';
import type { Database } from './Database';
import { IS_DONE, PASSED } from './fragments';
import { reopen, reopenIfUnpaid } from './students/reopening';

export type Records<R extends Model> = Pick<RecordStore<R>, 'allRecords'> | readonly R[];

/** All records of a store, those too that a filter hides. */
export const allOf = <R extends Model>(records: Records<R>): readonly R[] =>
  'allRecords' in records ? records.allRecords : records;

/** Saves records that name their owner, which has its row by now. */
export async function saveOwned<R extends Model, K extends keyof R & string>(
  db: Database,
  records: Records<R>,
  foreignKey: K,
  ownerId: number & R[K],
): Promise<void> {
  // The key is set on each record before its save and replaces what was there, so records made
  // before their owner had an id get it here. They are saved one after another, in the order of
  // the list, deleted and hidden ones included. No transaction is opened here; the callers below
  // do that.
  for (const record of allOf(records)) {
    record[foreignKey] = ownerId;
    await record.saveIncludingHasOneAssociations(db);
  }
}

/**
 * Generic in `S`, so that a caller who saves a subtype gets that subtype back.
 */
type Save<R extends Model> = <S extends R>(this: Database, record: S) => Promise<S>;
type SaveMany<R extends Model> = (this: Database, records: Records<R>) => Promise<void>;

/** The record's row alone. */
function row<R extends Model>(): Save<R> {
  // A plain function, since an arrow function would not receive the database as its `this`.
  return function (record) {
    return record.save(this);
  };
}

/** The record with those that it owns. */
function whole<R extends Model>(): Save<R> {
  return function (record) {
    return record.saveIncludingHasOneAssociations(this);
  };
}

/** Every record with those that it owns: all of them or none. */
function each<R extends Model>(): SaveMany<R> {
  // The first save that fails rejects the whole call, and the records after it are not tried. An
  // empty list opens a transaction and writes nothing.
  return async function (records) {
    await this.transaction(async (db) => {
      for (const record of allOf(records)) await record.saveIncludingHasOneAssociations(db);
    });
  };
}

/** The place after all others in the order of the user's own. */
const lastPlace = (db: Database, table: 'supplier' | 'expenseTypes') =>
  db.number(`SELECT coalesce(max(orderIndex), -1) + 1 FROM ${table} WHERE isDeleted IS NOT 1`);

/** The study file of a driving test, if that was passed and stands. */
const PASSED_IN = `
  SELECT studentFileId FROM tests
  JOIN studentEntries ON studentEntries.rowid = studentEntryId
  JOIN entries ON entries.rowid = entryId AND ${IS_DONE}
  WHERE tests.rowid = ? AND ${PASSED}`;

/**
 * The builder behind a name decides what is stored, not the name.
 * `saveAgreementWithoutAssociations`, built by `row`, writes one row, while
 * `saveAllAgreementsWithoutAssociations`, built by `each`, also saves the has-one associations;
 * neither goes through the clauses as `saveAgreement` does.
 */
export const saving = {
  saveAgreementWithoutAssociations: row<Agreement>(),
  saveBank: row<Bank>(),
  saveBranch: row<Branch>(),
  saveClientInvoice: row<ClientInvoice>(),
  saveDescription: row<IncomeDescription>(),
  saveInvoice: row<Invoice>(),
  savePerson: row<Person>(),
  saveReceipt: row<Receipt>(),
  saveStudentEntry: row<StudentEntry>(),
  saveStudentFileSignature: row<StudentFileSignature | TeacherSignature>(),
  saveTeacherBranch: row<TeacherBranch>(),
  saveVehicleBranch: row<VehicleBranch>(),

  saveClient: whole<Client>(),
  saveLecture: whole<Lecture>(),
  saveMeeting: whole<Meeting>(),
  saveOtherStudent: whole<OtherStudent>(),
  saveProfessional: whole<Professional>(),
  saveSponsor: whole<Sponsor>(),
  saveTeacher: whole<Teacher>(),
  saveTester: whole<Tester>(),
  saveTestOtherStudents: whole<TestOtherStudents>(),
  saveTestOtherStudentsIncome: whole<TestOtherStudentsIncome>(),
  saveVehicle: whole<Vehicle>(),

  saveAgreementDateRanges: each<AgreementDateRange>(),
  saveAllAgreementsWithoutAssociations: each<Agreement>(),
  saveAllIncomes: each<Income>(),
  saveCalendarColorRules: each<CalendarColorRule>(),
  saveExpenseTypesStore: each<ExpenseType>(),
  saveInstantTextList: each<InstantText>(),
  saveLectures: each<Lecture>(),
  saveStore: each<Model>(),
  saveStudentFileLicenseChapterSignatures: each<StudentFileLicenseChapterSignature>(),
  saveStudentFileLicenseTasks: each<StudentFileLicenseTask>(),
  saveStudentListColorRules: each<StudentListColorRule>(),
  saveSuppliersStore: each<Supplier>(),
  saveTeacherVacation: each<TeacherVacation>(),
  saveVehicleVacations: each<VehicleVacation>(),

  // Lessons, theories and, further down, tests are all written through `saveAndReprice`, so a
  // change there reaches all three.
  saveLesson(this: Database, lesson: Lesson): Promise<Lesson> {
    return this.saveAndReprice(lesson);
  },
  saveTheory(this: Database, theory: Theory): Promise<Theory> {
    return this.saveAndReprice(theory);
  },

  saveCharge(this: Database, charge: Charge): Promise<Charge> {
    // The save is handed over as a callback, so `reopenIfUnpaid` decides when it runs and on which
    // `db`. Cancelling a discount of -400, for example, can leave a debt that opens the study file
    // again.
    return reopenIfUnpaid(this, 'charges', charge, (db) => charge.saveIncludingHasOneAssociations(db));
  },

  /** A passed test closes the study file. Whoever turns out not to have passed it goes on learning. */
  saveTest(this: Database, test: Test): Promise<Test> {
    return this.transaction(async (db) => {
      // Has to be read before the save, which may overwrite the result, the student or the status
      // in the rows. Afterwards the query would no longer find the file that the pass had closed.
      // A new test has no row yet and so gives no file.
      const fileId = await db.number(PASSED_IN, [test.id]);
      await db.saveAndReprice(test);
      // Asked after the save, about the file that had the pass before. If a pass moves from file 1
      // to file 2, `fileId` is 1, no pass is left there, and file 1 opens. With another passed
      // test in file 1 it stays closed.
      if (fileId && !(await db.isStudentPassedTest(fileId))) await reopen(db, fileId);
      return test;
    });
  },

  /** A new supplier comes last. */
  async saveSupplier(this: Database, supplier: Supplier): Promise<Supplier> {
    // Only a supplier without a row gets a place; a stored one keeps its own. Deleted suppliers
    // don't count: with places 0 to 4 in use the new one gets 5, and in an empty table -1 + 1 = 0.
    if (supplier.phantom) supplier.orderIndex = await lastPlace(this, 'supplier');
    return supplier.saveIncludingHasOneAssociations(this);
  },

  /** A new text comes last. */
  async saveInstantText(this: Database, text: InstantText): Promise<InstantText> {
    if (text.phantom) text.orderIndex = (await this.getMaxInstantTextsOrderIndex()) + 1;
    return text.save(this);
  },

  /** The agreement with the clauses that it holds. */
  saveAgreement(this: Database, agreement: Agreement): Promise<Agreement> {
    return this.transaction(async (db) => {
      // The agreement goes first, because a new one gets its id only by this save and the clauses
      // need it as their key.
      await agreement.saveIncludingHasOneAssociations(db);
      await saveOwned(db, agreement.dateRanges, 'agreementId', agreement.id);
      return agreement;
    });
  },

  async saveAllAgreements(this: Database, agreements: Records<Agreement>): Promise<void> {
    await this.transaction(async (db) => {
      // `saveAgreement` asks for a transaction of its own inside this one. The outer one makes the
      // list a unit: if the third agreement fails, the first two aren't kept either.
      for (const agreement of allOf(agreements)) await db.saveAgreement(agreement);
    });
  },

  /** The type with its VAT shares. A new one comes last. */
  saveExpenseType(this: Database, expenseType: ExpenseType): Promise<ExpenseType> {
    return this.transaction(async (db) => {
      // The place is set before the save so that it is written with the row. The VAT shares come
      // after it, as they need the id of the type.
      if (expenseType.phantom) expenseType.orderIndex = await lastPlace(db, 'expenseTypes');
      await expenseType.saveIncludingHasOneAssociations(db);
      await saveOwned(db, expenseType.expenseTypeVats, 'expenseTypeId', expenseType.id);
      return expenseType;
    });
  },
};
