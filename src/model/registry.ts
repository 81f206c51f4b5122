/*
 * Maps the names of the models to their classes, so that code holding only a text can get at the
 * right class. A text of unknown origin goes through isModelName() first, which narrows it to
 * ModelName; modelClassOf() then looks it up. Payment methods take a shorter way: paymentClassOf()
 * builds the class name from the method. The types are derived from the same object as the
 * lookups, so the compiler knows the exact class behind a literal name, and the two can't drift
 * apart.
 */
import { capitalize } from '../core/text';
import { Agreement } from './Agreement';
import { AgreementDateRange } from './AgreementDateRange';
import { AppPayment } from './AppPayment';
import { Bank } from './Bank';
import { BarterPayment } from './BarterPayment';
import { Branch } from './Branch';
import { CalendarColorRule } from './CalendarColorRule';
import { CashPayment } from './CashPayment';
import { Charge } from './Charge';
import { ChequePayment } from './ChequePayment';
import { Client } from './Client';
import { ClientInvoice } from './ClientInvoice';
import { CreditPayment } from './CreditPayment';
import { Entry } from './Entry';
import { Expense } from './Expense';
import { ExpenseInvoice } from './ExpenseInvoice';
import { ExpenseReceipt } from './ExpenseReceipt';
import { ExpenseType } from './ExpenseType';
import { ExpenseTypeVat } from './ExpenseTypeVat';
import { FailureReason } from './FailureReason';
import { FailureReasonCategory } from './FailureReasonCategory';
import { Holiday } from './Holiday';
import { Income } from './Income';
import { IncomeDescription } from './IncomeDescription';
import { IncomeInvoice } from './IncomeInvoice';
import { IncomeReceipt } from './IncomeReceipt';
import { InstantText } from './InstantText';
import { Invoice } from './Invoice';
import { InvoiceStudentEntry } from './InvoiceStudentEntry';
import { InvoiceStudentFileAgreement } from './InvoiceStudentFileAgreement';
import { Lecture } from './Lecture';
import { Lesson } from './Lesson';
import { License } from './License';
import { LicenseChapter } from './LicenseChapter';
import { LicenseStage } from './LicenseStage';
import { LicenseTask } from './LicenseTask';
import { Meeting } from './Meeting';
import { Message } from './Message';
import { OtherStudent } from './OtherStudent';
import { Person } from './Person';
import { Place } from './Place';
import { Professional } from './Professional';
import { Receipt } from './Receipt';
import { Sponsor } from './Sponsor';
import { SponsorInvoice } from './SponsorInvoice';
import { SponsorReceipt } from './SponsorReceipt';
import { StandardTestTime } from './StandardTestTime';
import { Student } from './Student';
import { StudentEntry } from './StudentEntry';
import { StudentFile } from './StudentFile';
import { StudentFileAgreement } from './StudentFileAgreement';
import { StudentFileLicenseChapterSignature } from './StudentFileLicenseChapterSignature';
import { StudentFileLicenseTask } from './StudentFileLicenseTask';
import { StudentFileSignature } from './StudentFileSignature';
import { StudentInvoice } from './StudentInvoice';
import { StudentLicense } from './StudentLicense';
import { StudentListColorRule } from './StudentListColorRule';
import { StudentReceipt } from './StudentReceipt';
import { StudyTasksSummarySignature } from './StudyTasksSummarySignature';
import { Supplier } from './Supplier';
import { SystemSetting } from './SystemSetting';
import { Teacher } from './Teacher';
import { TeacherBranch } from './TeacherBranch';
import { TeacherSignature } from './TeacherSignature';
import { TeacherVacation } from './TeacherVacation';
import { Test } from './Test';
import { Tester } from './Tester';
import { TestFailureReason } from './TestFailureReason';
import { TestOtherStudents } from './TestOtherStudents';
import { TestOtherStudentsIncome } from './TestOtherStudentsIncome';
import { Theory } from './Theory';
import { TransferPayment } from './TransferPayment';
import { UserSetting } from './UserSetting';
import { Vat } from './Vat';
import { Vehicle } from './Vehicle';
import { VehicleBranch } from './VehicleBranch';
import { VehicleMileageEntry } from './VehicleMileageEntry';
import { VehicleTeacher } from './VehicleTeacher';
import { VehicleVacation } from './VehicleVacation';

/**
 * Shorthand properties make each key the same as the imported class name, and the registry test
 * expects modelName to equal it too. A new model needs its import and its line here; until then
 * isModelName() answers false for it and the registry test passes over its file. The object has no
 * type annotation on purpose: declared as a record of strings to model classes, it would lose both
 * the list of names and the particular class of each. The order of the lines doesn't affect the
 * lookups.
 */
const models = {
  Agreement,
  AgreementDateRange,
  AppPayment,
  Bank,
  BarterPayment,
  Branch,
  CalendarColorRule,
  CashPayment,
  Charge,
  ChequePayment,
  Client,
  ClientInvoice,
  CreditPayment,
  Entry,
  Expense,
  ExpenseInvoice,
  ExpenseReceipt,
  ExpenseType,
  ExpenseTypeVat,
  FailureReason,
  FailureReasonCategory,
  Holiday,
  Income,
  IncomeDescription,
  IncomeInvoice,
  IncomeReceipt,
  InstantText,
  Invoice,
  InvoiceStudentEntry,
  InvoiceStudentFileAgreement,
  Lecture,
  Lesson,
  License,
  LicenseChapter,
  LicenseStage,
  LicenseTask,
  Meeting,
  Message,
  OtherStudent,
  Person,
  Place,
  Professional,
  Receipt,
  Sponsor,
  SponsorInvoice,
  SponsorReceipt,
  StandardTestTime,
  Student,
  StudentEntry,
  StudentFile,
  StudentFileAgreement,
  StudentFileLicenseChapterSignature,
  StudentFileLicenseTask,
  StudentFileSignature,
  StudentInvoice,
  StudentLicense,
  StudentListColorRule,
  StudentReceipt,
  StudyTasksSummarySignature,
  Supplier,
  SystemSetting,
  Teacher,
  TeacherBranch,
  TeacherSignature,
  TeacherVacation,
  Test,
  TestFailureReason,
  TestOtherStudents,
  TestOtherStudentsIncome,
  Tester,
  Theory,
  TransferPayment,
  UserSetting,
  Vat,
  Vehicle,
  VehicleBranch,
  VehicleMileageEntry,
  VehicleTeacher,
  VehicleVacation,
};

/**
 * Grows and shrinks with the object above, so removing a model turns literal uses of its name into
 * compile errors.
 */
export type ModelName = keyof typeof models;

/** The names by which screens know the means of payment. */
export type PaymentMethod = 'cash' | 'cheque' | 'credit' | 'transfer' | 'app' | 'barter';

/**
 * Looks at own properties only. With the "in" operator, "toString" would pass as a model, since
 * plain objects inherit it. Upper and lower case count: "Bank" is a model, "bank" is not.
 */
export const isModelName = (name: string): name is ModelName => Object.hasOwn(models, name);

/** The class of the records that answer to this name. */
export function modelClassOf<K extends ModelName>(name: K): (typeof models)[K] {
  // Needs no fallback, as the type admits registered names only. Given the literal "Bank", the
  // result is typed as the Bank class, not as some model.
  return models[name];
}

/** The class of a receipt's lines of one method. */
export function paymentClassOf<M extends PaymentMethod>(method: M): (typeof models)[`${Capitalize<M>}Payment`] {
  // "cheque" becomes "Cheque" and then "ChequePayment". This ties the class names to the methods:
  // a further method compiles only once a class named after it, ending in Payment, is registered.
  // The compiler checks the built key as well, which works only while capitalize() keeps the
  // literal type.
  return models[`${capitalize(method)}Payment`];
}
