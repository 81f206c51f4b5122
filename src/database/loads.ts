/*
 * Turns two tables that pair a name with a model class into load operations for a Database, so
 * that a new plain load needs one more table line and no code. The functions made from the tables
 * hand their class and the caller's configuration to loadRecordsByConfig or
 * loadRecordByIdAndConfig. They read the database from this, so they have to be called as its
 * methods. Loads that need more, such as a fixed order or a choice by activity, are written out
 * beside them. The latter first query ids and then pass a narrowed configuration to a table-made
 * load.
 */
import type { Conditions, LoadConfig } from '../data/loadConfig';
import type { ModelClass } from '../data/Model';
import { Agreement } from '../model/Agreement';
import { Bank } from '../model/Bank';
import { Branch } from '../model/Branch';
import { CalendarColorRule } from '../model/CalendarColorRule';
import { Charge } from '../model/Charge';
import { Client } from '../model/Client';
import { ClientInvoice } from '../model/ClientInvoice';
import { Expense } from '../model/Expense';
import { ExpenseType } from '../model/ExpenseType';
import { FailureReason } from '../model/FailureReason';
import { Income } from '../model/Income';
import { IncomeDescription } from '../model/IncomeDescription';
import { IncomeInvoice } from '../model/IncomeInvoice';
import { IncomeReceipt } from '../model/IncomeReceipt';
import { InstantText } from '../model/InstantText';
import { Invoice } from '../model/Invoice';
import { Lecture } from '../model/Lecture';
import { Lesson } from '../model/Lesson';
import { License } from '../model/License';
import { Meeting } from '../model/Meeting';
import { OtherStudent } from '../model/OtherStudent';
import { Place } from '../model/Place';
import { Professional } from '../model/Professional';
import { Receipt } from '../model/Receipt';
import { Sponsor } from '../model/Sponsor';
import { SponsorInvoice } from '../model/SponsorInvoice';
import { SponsorReceipt } from '../model/SponsorReceipt';
import { StandardTestTime } from '../model/StandardTestTime';
import { Student } from '../model/Student';
import { StudentEntry } from '../model/StudentEntry';
import { StudentFile } from '../model/StudentFile';
import { StudentFileLicenseChapterSignature } from '../model/StudentFileLicenseChapterSignature';
import { StudentFileLicenseTask } from '../model/StudentFileLicenseTask';
import { StudentFileSignature } from '../model/StudentFileSignature';
import { StudentInvoice } from '../model/StudentInvoice';
import { StudentReceipt } from '../model/StudentReceipt';
import { StudyTasksSummarySignature } from '../model/StudyTasksSummarySignature';
import { Supplier } from '../model/Supplier';
import { Teacher } from '../model/Teacher';
import { TeacherBranch } from '../model/TeacherBranch';
import { TeacherSignature } from '../model/TeacherSignature';
import { TeacherVacation } from '../model/TeacherVacation';
import { Test } from '../model/Test';
import { Tester } from '../model/Tester';
import { TestOtherStudents } from '../model/TestOtherStudents';
import { TestOtherStudentsIncome } from '../model/TestOtherStudentsIncome';
import { Theory } from '../model/Theory';
import { Vehicle } from '../model/Vehicle';
import { VehicleBranch } from '../model/VehicleBranch';
import { VehicleMileageEntry } from '../model/VehicleMileageEntry';
import { VehicleTeacher } from '../model/VehicleTeacher';
import { VehicleVacation } from '../model/VehicleVacation';
import type { RecordStore } from '../platform/RecordStore';
import type { Database } from './Database';
import { IS_ACTIVE } from './fragments';

/** Each loads the records of its class that a configuration describes. */
const lists = {
  loadAllBanksByConfig: Bank,
  loadAllCalendarColorRules: CalendarColorRule,
  loadBranches: Branch,
  loadChargesByConfig: Charge,
  loadClientInvoicesByConfig: ClientInvoice,
  loadClientsByConfig: Client,
  loadDescriptions: IncomeDescription,
  loadExpenseTypesByConfig: ExpenseType,
  loadExpensesByConfig: Expense,
  loadFailureReasons: FailureReason,
  loadIncomeInvoicesByConfig: IncomeInvoice,
  loadIncomeReceiptsByConfig: IncomeReceipt,
  loadIncomesByConfig: Income,
  loadLecturesByConfig: Lecture,
  loadLessonsByConfig: Lesson,
  loadLicensesByConfig: License,
  loadMeetingsByConfig: Meeting,
  loadOtherStudentsByConfig: OtherStudent,
  loadPlaces: Place,
  loadPlacesByConfig: Place,
  loadProfessionalsByConfig: Professional,
  loadSponsorInvoicesByConfig: SponsorInvoice,
  loadSponsorReceiptsByConfig: SponsorReceipt,
  loadSponsorsByConfig: Sponsor,
  loadStandardTestHours: StandardTestTime,
  loadStudentEntryByConfig: StudentEntry,
  loadStudentFileLicenseChapterSignaturesByConfig: StudentFileLicenseChapterSignature,
  loadStudentFileLicenseTasksByConfig: StudentFileLicenseTask,
  loadStudentFileSignaturesByConfig: StudentFileSignature,
  loadStudentFilesByConfig: StudentFile,
  loadStudentInvoicesByConfig: StudentInvoice,
  loadStudentReceiptsByConfig: StudentReceipt,
  loadStudentsByConfig: Student,
  loadStudyTasksSummarySignaturesByConfig: StudyTasksSummarySignature,
  loadSuppliersByConfig: Supplier,
  loadTeacherSignaturesByConfig: TeacherSignature,
  loadTeacherVacations: TeacherVacation,
  loadTeachersBranchByConfig: TeacherBranch,
  loadTeachersByConfig: Teacher,
  loadTestOtherStudentsIncomesByConfig: TestOtherStudentsIncome,
  loadTestersByConfig: Tester,
  loadTestsByConfig: Test,
  loadTestsOtherStudentsByConfig: TestOtherStudents,
  loadTheoriesByConfig: Theory,
  loadVehicleMileageEntriesByConfig: VehicleMileageEntry,
  loadVehicleVacations: VehicleVacation,
  loadVehiclesBranchByConfig: VehicleBranch,
  loadVehiclesByConfig: Vehicle,
  loadVehiclesTeacherByConfig: VehicleTeacher,
};

/** Each loads the one record of its class that has an id. */
const singles = {
  loadAgreementByIDAndConfig: Agreement,
  loadBranchById: Branch,
  loadChargeByIdAndConfig: Charge,
  loadClientByIdAndConfig: Client,
  loadClientInvoiceByIdAndConfig: ClientInvoice,
  loadExpenseByIdAndConfig: Expense,
  loadExpenseTypeByIdAndConfig: ExpenseType,
  loadIncomeByIdAndConfig: Income,
  loadInstantTextByIdAndConfig: InstantText,
  loadInvoiceByIdAndConfig: Invoice,
  loadLectureByIdAndConfig: Lecture,
  loadLessonByIdAndConfig: Lesson,
  loadMeetingByIdAndConfig: Meeting,
  loadOtherStudentByIdAndConfig: OtherStudent,
  loadProfessionalByIdAndConfig: Professional,
  loadReceiptByIdAndConfig: Receipt,
  loadSponsorByIdAndConfig: Sponsor,
  loadSponsorInvoiceByIdAndConfig: SponsorInvoice,
  loadSponsorReceiptByIdAndConfig: SponsorReceipt,
  loadStudentByIdAndConfig: Student,
  loadStudentInvoiceByIdAndConfig: StudentInvoice,
  loadStudentReceiptByIdAndConfig: StudentReceipt,
  loadSupplierByIdAndConfig: Supplier,
  loadTeacherByIdAndConfig: Teacher,
  loadTestByIdAndConfig: Test,
  loadTestOtherStudentsByIdAndConfig: TestOtherStudents,
  loadTheoryByIdAndCnfig: Theory,
  loadVehicleByIdAndConfig: Vehicle,
};

/**
 * Gives the generated functions their types, so that a caller of loadBranchById gets a Branch and
 * a caller of loadBranches gets a store of them. The keys come from the tables themselves, which
 * keeps names and types in step when a line is added or removed.
 */
type Loads<L extends Record<string, ModelClass>, S extends Record<string, ModelClass>> = {
  /**
   * The class at key K decides both which configuration is accepted and which records come back.
   * The configuration may be left out.
   */
  [K in keyof L]: (this: Database, config?: LoadConfig<L[K]>) => Promise<RecordStore<InstanceType<L[K]>>>;
} & {
  /**
   * The id comes first and the result may be undefined, so callers have to handle an id that finds
   * no record.
   */
  [K in keyof S]: (this: Database, id: number, config?: LoadConfig<S[K]>) => Promise<InstanceType<S[K]> | undefined>;
};

/**
 * Makes one function for each table entry and collects them under the names of the tables. Both
 * loops write into the same object, so a name used in both tables would end up as the single load,
 * because that loop runs second.
 */
function bind<L extends Record<string, ModelClass>, S extends Record<string, ModelClass>>(lists: L, singles: S) {
  const operations: Record<string, unknown> = {};
  // modelClass is a fresh constant on each turn of the loop, so the function made here keeps its
  // own class after the loop has moved on.
  for (const [name, modelClass] of Object.entries(lists)) {
    // This has to be a function expression: an arrow function would take this from bind, not from
    // the database on which the operation is called.
    operations[name] = function (this: Database, config?: LoadConfig<ModelClass>) {
      return this.loadRecordsByConfig(modelClass, config);
    };
  }
  for (const [name, modelClass] of Object.entries(singles)) {
    // It takes id before config, as the type for singles promises, while loadRecordByIdAndConfig
    // expects the class between the two.
    operations[name] = function (this: Database, id: number, config?: LoadConfig<ModelClass>) {
      return this.loadRecordByIdAndConfig(id, modelClass, config);
    };
  }
  // Names that come from Object.entries are plain strings to the compiler, so the link between a
  // name and its class is restored by this cast. The compiler does not check it: a change to the
  // parameters above must be made in Loads too.
  return operations as Loads<L, S>;
}

/** The configuration with only those of its records that meet these conditions as well. */
export function narrow<C extends ModelClass>(config: LoadConfig<C>, more: Conditions<C>): LoadConfig<C> {
  // Both defaults matter: a configuration may have no fields, or fields without conditions. In
  // either case the old conditions become an empty object, which can still stand in the list
  // below.
  const { conditions = {} } = config.fields ?? {};
  // Joins old and new conditions with "and" instead of merging their keys, so a condition on id
  // that is already there is kept beside a new one on id. For example, active equals 1 narrowed by
  // id in [3, 5] becomes and: [{ active: { equals: 1 } }, { id: { containedIn: [3, 5] } }]. The
  // spreads copy the other settings into new objects, so the caller's configuration stays as it
  // was and can be used again.
  return { ...config, fields: { ...config.fields, conditions: { and: [conditions, more] } } } as LoadConfig<C>;
}

/** The configuration with only these of its records. */
export const among = <C extends ModelClass>(config: LoadConfig<C>, ids: readonly number[]): LoadConfig<C> =>
  narrow(config, { id: { containedIn: ids } } as Conditions<C>);

/**
 * Ascending: for order indexes 2 and 5 the result is -3, which puts 2 first.
 */
const byOrderIndex = (a: { orderIndex: number }, b: { orderIndex: number }) => a.orderIndex - b.orderIndex;

/**
 * The generated operations are spread in first, so a method written out below would replace a
 * generated one of the same name.
 */
export const loads = {
  ...bind(lists, singles),

  /** In the user's own order, whatever else the configuration asks for. */
  async loadAgreementsByConfig(this: Database, config?: LoadConfig<typeof Agreement>): Promise<RecordStore<Agreement>> {
    const agreements = await this.loadRecordsByConfig(Agreement, config);
    // Sorting has to follow the load, since it works on the loaded store in place and its result
    // is not used.
    agreements.sort(byOrderIndex);
    return agreements;
  },

  // Instant texts are sorted by orderIndex after loading, just as agreements are, so an order
  // given in the configuration does not survive.
  async loadInstantTextsByConfig(
    this: Database,
    config?: LoadConfig<typeof InstantText>,
  ): Promise<RecordStore<InstantText>> {
    const texts = await this.loadRecordsByConfig(InstantText, config);
    texts.sort(byOrderIndex);
    return texts;
  },

  /** The file's agreements come in the order in which they end. */
  async loadStudentFileByIdAndConfig(
    this: Database,
    id: number,
    config?: LoadConfig<typeof StudentFile>,
  ): Promise<StudentFile | undefined> {
    const file = await this.loadRecordByIdAndConfig(id, StudentFile, config);
    // When no file was found, the optional chaining skips the whole sort and undefined is
    // returned. Otherwise the earliest expiration date comes first: 100 before 200.
    file?.studentFileAgreements.sort((a, b) => a.expirationDate - b.expirationDate);
    return file;
  },

  /** A student is active while one of the files is. */
  loadActiveStudentIds(this: Database): Promise<number[]> {
    // IS_ACTIVE is a piece of SQL put into the statement as text, and the inactive list below
    // negates the same piece. Changing it there moves students from one list to the other.
    return this.values(`SELECT rowid FROM students WHERE ${IS_ACTIVE}`);
  },

  // The empty default is needed because narrowing reads config.fields, which would throw on
  // undefined.
  async loadActiveStudentsByConfig(
    this: Database,
    config: LoadConfig<typeof Student> = {},
  ): Promise<RecordStore<Student>> {
    // The inner await finishes before the students are loaded, so the ids are those of that
    // moment. The caller's own conditions still apply, which means that an active student can be
    // left out by them.
    return this.loadStudentsByConfig(among(config, await this.loadActiveStudentIds()));
  },

  async loadInactiveStudentsByConfig(
    this: Database,
    config: LoadConfig<typeof Student> = {},
  ): Promise<RecordStore<Student>> {
    // In SQL, NOT of NULL is again NULL, so the two lists complement each other only for students
    // for whom IS_ACTIVE yields true or false.
    const ids = await this.values(`SELECT rowid FROM students WHERE NOT ${IS_ACTIVE}`);
    // With no ids the list of permitted ids is empty, which matches no student; it does not lift
    // the restriction.
    return this.loadStudentsByConfig(among(config, ids));
  },
};
