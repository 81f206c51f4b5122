/*
 * Describes the services that the records call, and adds them to the Services interface of the
 * core under the names they are provided by. These are types only, so nothing here is loaded at
 * run time and the records don't depend on the code of the managers. Each interface lists just
 * what records need; a manager may offer more.
 */
import type { Services } from '../core/services';
import type { UserSettingKey, UserSettings } from '../core/userSettings';
import type { Charge } from './Charge';
import type { CalendarItem } from './kinds/CalendarItem';
import type { Lecture } from './Lecture';
import type { Lesson } from './Lesson';
import type { Meeting } from './Meeting';
import type { Teacher } from './Teacher';
import type { Test } from './Test';
import type { TestOtherStudents } from './TestOtherStudents';
import type { Theory } from './Theory';

export interface SaveOptions {
  /** The transaction that the save is part of: others hear of it once that is committed. */
  db?: Services['Database'];
  /** Nobody hears of it. */
  silent?: boolean;
}

/** The service that saves items of one kind, changes their status and deletes them. */
export interface ItemManager<Item = CalendarItem> {
  /**
   * Resolves to unknown, so callers can wait for the end of the work but can't rely on a result.
   */
  save(item: Item, options?: SaveOptions): Promise<unknown>;
  changeStatus(item: Item, status: number): Promise<unknown>;
  deleteEntry(item: Item): Promise<unknown>;
}

export interface LessonsForRecords extends ItemManager<Lesson> {
  /** In minutes, by the student's agreement. */
  getNextLessonLengthForLesson(start: Date, studentFileId: number): Promise<number>;
}

export interface StudentsForRecords {
  loadBalance(studentId: number, date?: Date): Promise<number>;
  /** Whether an invoice includes the student entry. */
  doesStudentEntryBelongToInvoice(studentEntryId: number): Promise<boolean>;
  loadNumberOfLessonMinutesForStudent(studentId: number): Promise<number>;
  loadNumberOfTestsForStudent(studentId: number, countReservations: boolean, isInternal: boolean): Promise<number>;
  loadNumberOfTheoriesForStudent(studentId: number, countReservations: boolean): Promise<number>;
}

export interface TeachersForRecords {
  getNumberOfActiveTeachers(): number;
  /**
   * Answers at once despite its name: the result is a teacher or undefined, not a promise.
   */
  loadActiveTeacherById(teacherId: number): Teacher | undefined;
}

export interface VehiclesForRecords {
  countActiveVehicles(): number;
}

export interface LicensesForRecords {
  getLicenseCategoryStringById(licenseCategory: number): string | undefined;
  getLicenseNameStringById(licenseId: number): string | undefined;
}

export interface ClientsForRecords {
  /** Over all dates when none is given. */
  loadBalanceByDate(clientId: number, date?: Date): Promise<number>;
}

export interface SettingsForRecords {
  /**
   * The key decides the type of the value, so callers need no cast.
   */
  getUserSetting<K extends UserSettingKey>(key: K): UserSettings[K];
}

/**
 * Merges with the interface declared in the core. The path has to lead to that very module, and
 * the keys are the names given to provide().
 */
declare module '../core/services' {
  interface Services {
    LessonsManager: LessonsForRecords;
    TestsManager: ItemManager<Test>;
    TheorysManager: ItemManager<Theory>;
    ChargesManager: ItemManager<Charge>;
    MeetingsManager: ItemManager<Meeting>;
    LecturesManager: ItemManager<Lecture>;
    /**
     * Takes its own item type, so a test of the school's students can't be declared as its item by
     * mistake.
     */
    TestsOtherStudentsManager: ItemManager<TestOtherStudents>;
    StudentsManager: StudentsForRecords;
    TeachersManager: TeachersForRecords;
    VehiclesManager: VehiclesForRecords;
    LicensesManager: LicensesForRecords;
    ClientsManager: ClientsForRecords;
    SettingsManager: SettingsForRecords;
  }
}
