/*
 * Declares a catalogue of event classes, each typed with the fields that its listeners can read. A
 * sender builds an event and fires it on the bus, which finds the listeners by the event's
 * identifier alone. The second type argument of `event` names the fields that a sender may leave
 * out because `defaults` supplies them, so the two have to be changed together. An explicit `id`
 * must differ from those in the other catalogues, where a name such as `VehicleCreated` occurs
 * too; otherwise one firing would reach the listeners of both.
 */
import type { Agreement } from '../../model/Agreement';
import type { AgreementDateRange } from '../../model/AgreementDateRange';
import type { Client } from '../../model/Client';
import type { CalendarItem } from '../../model/kinds/CalendarItem';
import type { OtherStudent } from '../../model/OtherStudent';
import type { Sponsor } from '../../model/Sponsor';
import type { Student } from '../../model/Student';
import type { StudentFile } from '../../model/StudentFile';
import type { StudentFileLicenseChapterSignature } from '../../model/StudentFileLicenseChapterSignature';
import type { StudentFileLicenseTask } from '../../model/StudentFileLicenseTask';
import type { StudentFileSignature } from '../../model/StudentFileSignature';
import type { StudyTasksSummarySignature } from '../../model/StudyTasksSummarySignature';
import type { Teacher } from '../../model/Teacher';
import type { TeacherSignature } from '../../model/TeacherSignature';
import type { TeacherVacation } from '../../model/TeacherVacation';
import type { Test } from '../../model/Test';
import type { Vehicle } from '../../model/Vehicle';
import type { RecordStore } from '../../platform/RecordStore';
import type { Notification } from '../../platform/ui/NotificationQueue';
import type { TimeSpan } from '../TimeSpan';
import type { UserSettingKey } from '../userSettings';
import { declareEvents, event } from './event';

/** What the receiving side calls when it is done. */
interface Continuation {
  /**
   * The bus never calls this: `fire` only hands the event over, and calling back is left to
   * whoever handles it. It is optional, so a handler has to check for it first, and it takes no
   * arguments, so a result has to travel in another event.
   */
  callback?: () => void;
  /**
   * Belongs to `callback` and is not the scope given to `listen`: the bus calls a listener with
   * the scope of its registration and leaves this one alone.
   */
  scope?: object;
}

/** Whose tests a list shows: those of these teachers. */
interface TestGroup {
  /**
   * Ids, not `Teacher` records. An empty list and a missing group are different values, and the
   * type allows both.
   */
  teachers: readonly number[];
}

/** What screens, the navigation bar, the side menu and the router say to each other. */
export const controllerEvents = declareEvents('Tamrix.controller.events', {
  AboutDestroyed: event(),
  AboutRequested: event(),
  AgreementCreated: event<{ agreement: Agreement }>(),
  AgreementCreationRequested: event<Continuation & { agreement?: Agreement }>(),
  AgreementDateRangeDestroyed: event(),
  AgreementDateRangeEditRequested: event<
    {
      /**
       * A whole store, not a single record. `AgreementDateRangeEdited` carries the same type under
       * another name, `agreementDateRange`, so a listener to both cannot read them alike.
       */
      dateRangeOfAgreement: RecordStore<AgreementDateRange>;
      /**
       * Required here and in `AgreementDateRangeEdited` as well, which lets a listener match the
       * edited ranges to the request.
       */
      issue: number;
      /**
       * Numbers and strings may be mixed. When left out it reads as an empty list, so a listener
       * can go through it without a check.
       */
      agreementFields: readonly (number | string)[];
    },
    'agreementFields'
  >({ defaults: () => ({ agreementFields: [] }) }),
  AgreementDateRangeEdited: event<{ agreementDateRange: RecordStore<AgreementDateRange>; issue: number }>(),
  AgreementEditDestroyed: event(),
  AgreementEditRequested: event<{ agreementId: number }>(),
  AgreementEdited: event<{ agreementId: number }>(),
  AgreementsListEdited: event<{ callBack?: () => void }>(),
  AgreementsListScreenRequested: event<Continuation>(),
  AllStudentsCardsReportSent: event(),
  BirthDayReportSent: event(),
  BranchesListRequested: event<Continuation>(),
  ButtonsVisibilityChange: event(),
  CashButtonTapped: event(),
  ChargeDestroyed: event(),
  ChartsRequested: event(),
  ClientCardFileRequested: event<{ clientId: number }>(),
  ClientCreated: event<{ clientId: number }>(),
  ClientCreationRequested: event<{ clientId?: number }>(),
  ClientEditViewDestroyed: event(),
  ClientEdited: event<{ clientId: number }>(),
  ClientEditionRequested: event<{ clientId: number }>({ id: 'evtClientEditRequested' }),
  ClientInvoiceCreationRequested: event<{ client?: Client }>(),
  ClientsListRequested: event(),
  ConfirmButtonNeeded: event<Continuation>(),
  ConfirmButtonTapped: event<Continuation>(),
  ConfirmButtonUnneeded: event<Continuation>(),
  ContactFormRequested: event<{ template?: string }>(),
  ContactFormSent: event(),
  CoronaSignatureEdited: event<{ entry: CalendarItem }>(),
  CoronaSignatureRequested: event<Continuation & { entry: CalendarItem; readOnly?: boolean }>(),
  CreateMovementsReportDestroyed: event(),
  DailyCalendarRequested: event<{ dateAndTime?: number }>(),
  DailyJournalReportSent: event(),
  DateSelected: event<{ selectedDate: TimeSpan | readonly Date[] }, 'selectedDate'>({
    // Without a date the event carries an empty array, not a `TimeSpan`. A listener has to tell
    // the two shapes apart before it reads `start` and `finish`: on an array both are undefined.
    defaults: () => ({ selectedDate: [] }),
  }),
  DateSelectionRequested: event<{ type: string; timeSpan?: TimeSpan }, 'type'>({
    // Only `type` has a fallback; `timeSpan` stays undefined when no period is passed. As `type`
    // is a plain string, the compiler does not notice a misspelt one.
    defaults: () => ({ type: 'dayRange' }),
  }),
  EditSettingsRequested: event<{ template?: string }>(),
  EntryEditRequested: event<
    Continuation & {
      /**
       * The record itself, for a sender that has it at hand. Both this and `entryId` are optional,
       * so a listener cannot count on either one and has to look at both.
       */
      entry?: CalendarItem;
      /**
       * Lets a sender ask for an entry by its number, without holding the record.
       */
      entryId?: number;
      /**
       * Optional for the sender but a string for every listener: the fallback is '', which is
       * falsy and can be tested plainly.
       */
      modelName: string;
      /**
       * Reads as false unless the sender sets it, so an ordinary request need not mention it.
       */
      jumpToResult: boolean;
      /** Another start, to be stored at once. */
      moveTo?: Date;
    },
    'modelName' | 'jumpToResult'
  >({ defaults: () => ({ modelName: '', jumpToResult: false }) }),
  EntryEdited: event<{ entry?: CalendarItem; entryId?: number }>(),
  ExpenseByExpenseTypeReportSent: event(),
  ExpenseCreated: event<{ expenseId: number }>(),
  ExpenseCreationRequested: event<Continuation & { expenseId?: number }>(),
  ExpenseEditDestroyed: event(),
  ExpenseEdited: event<{ expenseId: number }>(),
  ExpenseEditionRequested: event<{ expenseId: number }>(),
  ExpenseListEdited: event<{ callBack?: () => void }>(),
  ExpenseListRequested: event<Continuation>(),
  ExpenseTypeCardFileRequested: event<{ expenseTypeId: number }>(),
  ExpenseTypeCreated: event<{ expenseTypeId: number }>(),
  ExpenseTypeCreationRequested: event<{ expenseTypeId?: number }>(),
  ExpenseTypeEditRequested: event<{ expenseTypeId: number }>(),
  ExpenseTypeEditViewDestroyed: event(),
  ExpenseTypeEdited: event<{ expenseTypeId: number }>(),
  ExpenseTypesListEdited: event<{ callBack?: () => void }>(),
  ExpenseTypesListRequested: event(),
  GenerateReportRequested: event(),
  IconsCalendarRequested: event(),
  ImageSignatureChanged: event<
    {
      /**
       * No field of this event is required, so the compiler accepts one that says nothing of what
       * was signed. A listener has to look at which fields are there.
       */
      studentFileId?: number;
      licenseChapterId?: number;
      /**
       * Each kind of signature record has a field of its own, so the field that is filled tells a
       * listener which type it holds.
       */
      studentFileLicenseChapterSignature?: StudentFileLicenseChapterSignature;
      studyTasksSummarySignature?: StudyTasksSummarySignature;
      /**
       * The one field here that can be read without a check: it falls back to false, while the
       * others may be undefined.
       */
      isProfessionalSignature: boolean;
      entry?: CalendarItem;
    },
    'isProfessionalSignature'
  >({ id: 'imageSignatureChanged', defaults: () => ({ isProfessionalSignature: false }) }),
  IncomeCreated: event<{ incomeId: number }>(),
  IncomeCreationRequested: event<Continuation & { incomeId?: number }>(),
  IncomeEditDestroyed: event(),
  IncomeEdited: event<{ incomeId: number }>(),
  IncomeEditionRequested: event<{ incomeId: number }>(),
  IncomesListEdited: event<{ callBack?: () => void }>(),
  IncomesListRequested: event<Continuation>(),
  InstantTextCreated: event<{ instantTextId: number }>(),
  InstantTextCreationRequested: event<{ instantTextId?: number }>(),
  InstantTextEditViewDestroyed: event(),
  InstantTextEdited: event<{ instantTextId: number }>(),
  InstantTextEditionRequested: event<{ instantTextId: number }>(),
  InstantTextListEdited: event<{ callBack?: () => void }>(),
  InstantTextListRequested: event<Continuation>(),
  InternalTestIncomeRequested: event(),
  InternalTestsListRequested: event<
    {
      /**
       * Left out for an open period. An empty `TimeSpan` would not do instead, as its bounds
       * default to 0, which is a value and not the lack of a bound.
       */
      timeSpan?: TimeSpan;
      /**
       * Falls back to an empty list, so a listener can ask for its length at once but has to
       * decide what no selection means.
       */
      selectedLicenses: readonly number[];
      /**
       * Separate from `otherStudents`, and each is optional: a request can name teachers for one
       * group, for the other, for both or for neither.
       */
      students?: TestGroup;
      otherStudents?: TestGroup;
    },
    'selectedLicenses'
  >({ defaults: () => ({ selectedLicenses: [] }) }),
  InternalTestsReportSent: event(),
  InvoicesExcelReportSent: event(),
  InvoicesReportSent: event(),
  IrsTaxReportSent: event(),
  LicenseEditViewDestroyed: event(),
  LicenseEdited: event<{ licenseId: number }>(),
  LicenseEditionRequested: event<{ licenseId: number }>({ id: 'evtLicenseEditRequested' }),
  LicenseListScreenRequested: event<Continuation>(),
  ManagementToolsRequested: event(),
  MenuButtonTapped: event(),
  MessagesChanged: event(),
  MessagesRequested: event<{ template?: string }>(),
  MileageEditRequested: event<{ vehicle?: Vehicle }>(),
  MileageEntriesSent: event(),
  MonthlySummaryByYeartSent: event(),
  MonthlyTestsRequested: event(),
  MovementsReportSent: event(),
  NavigationPaneHidden: event(),
  NavigationPaneShown: event(),
  OldCalendarRequested: event(),
  OpenFormatSent: event(),
  OtherStudentCreated: event<{ otherStudentId: number }>({ id: 'controller_evtOtherStudentCreated' }),
  OtherStudentCreationRequested: event(),
  OtherStudentEditRequested: event<{ otherStudent?: OtherStudent; otherStudentId?: number }>(),
  OtherStudentEdited: event<{ otherStudentId: number }>(),
  OtherStudentEditedDestroyed: event(),
  OtherStudentsListRequested: event<Continuation>(),
  PaymentsEdited: event(),
  PaymentsReceivedReportDestroy: event(),
  PaymentsReceivedSent: event(),
  PeriodicBalanceReportSent: event(),
  PickupPlaceCreated: event<{ pickupPlaceId: number }>(),
  PickupPlaceCreationRequested: event<{ pickupPlaceId?: number }>(),
  PickupPlaceEditViewDestroyed: event(),
  PickupPlaceEdited: event<{ pickupPlaceId: number }>(),
  PickupPlaceEditionRequested: event<{ pickupPlaceId: number }>(),
  PickupPlacesListRequested: event(),
  ProfessionalCreated: event<{ professionalId: number }>(),
  ProfessionalCreationRequested: event<Continuation & { professionalId?: number }>(),
  ProfessionalEditDestroyed: event(),
  ProfessionalEditRequested: event<{ professionalId: number }>(),
  ProfessionalEdited: event<{ professionalId: number }>(),
  ProfessionalsListScreenRequested: event<Continuation>(),
  QueriesRequested: event(),
  ReservedEntriesReportSent: event(),
  SelectDateDestroyed: event(),
  SendInvoicesToAccountantRequested: event(),
  SendStudentFinancialDocumentsDestroyed: event(),
  SendStudentFinancialDocumentsRequested: event<{ studentId: number }>(),
  SendStudentMovementsRequested: event<{ studentId: number; studentName: string }>(),
  ShowNotification: event<Notification, 'notificationType' | 'text' | 'duration' | 'dismissable'>({
    // A sender that passes only `text` gets a warning that cannot be dismissed, with a duration of
    // 0. One that passes nothing shows the word 'error'. A change here alters every notification
    // that leaves these fields out.
    defaults: () => ({ notificationType: 'warning', text: 'error', duration: 0, dismissable: false }),
  }),
  ShowStudentCardRequested: event<{ studentId: number }>(),
  ShowStudentTasksRequested: event<{ studentFileId: number }>(),
  SignatureCreated: event<
    {
      /**
       * This record and the three other signature records below recur in
       * `SignatureCreationRequested` under the same names, so that what was asked for and what was
       * made can be compared field by field. All four are optional.
       */
      studentFileLicenseChapterSignature?: StudentFileLicenseChapterSignature;
      studyTasksSummarySignature?: StudyTasksSummarySignature;
      /**
       * Falls back to false here, in the request and in `ImageSignatureChanged` alike. Changing
       * one fallback alone would make the same omission mean different things.
       */
      isProfessionalSignature: boolean;
      studentFileSignature?: StudentFileSignature;
      teacherSignature?: TeacherSignature;
      /** The image itself; the health declaration keeps it. */
      coronaSignature: string | false;
    },
    'isProfessionalSignature' | 'coronaSignature'
  >({ defaults: () => ({ isProfessionalSignature: false, coronaSignature: false }) }),
  SignatureCreationRequested: event<
    {
      /**
       * Has no fallback: without it a listener reads undefined and needs a heading of its own.
       */
      title?: string;
      studentFileLicenseChapterSignature?: StudentFileLicenseChapterSignature;
      studyTasksSummarySignature?: StudyTasksSummarySignature;
      isProfessionalSignature: boolean;
      studentFileSignature?: StudentFileSignature;
      teacherSignature?: TeacherSignature;
      /**
       * Only a flag, whereas the field of this name in `SignatureCreated` holds the image or
       * false. Code that handles both events can test either for truth, but must not take `true`
       * for an image.
       */
      coronaSignature: boolean;
    },
    'isProfessionalSignature' | 'coronaSignature'
  >({ defaults: () => ({ isProfessionalSignature: false, coronaSignature: false }) }),
  SignatureViewDestroyed: event(),
  SponsorCreated: event<{ sponsor: Sponsor }>(),
  SponsorCreationRequested: event<Continuation>(),
  SponsorEditDestroyed: event(),
  SponsorEditRequested: event<{ sponsorId: number; jumpToCard: boolean }, 'jumpToCard'>({
    // A yes or no here, while the field of the same name in `StudentFileEditRequested` names the
    // card to open. A value for one does not fit the other.
    defaults: () => ({ jumpToCard: false }),
  }),
  SponsorEdited: event<{ sponsor: Sponsor }>(),
  SponsorInvoiceCreationRequested: event<{ sponsor?: Sponsor }>(),
  SponsorReceiptCreationRequested: event<{ sponsorId?: number }>(),
  SponsorsListScreenRequested: event<Continuation>(),
  StudentCreated: event<{ student?: Student; studentId?: number }>(),
  StudentCreationRequested: event<Continuation>(),
  StudentDataConcentrationReportSent: event(),
  StudentDeleted: event<{ studentId: number }>(),
  StudentEditRequested: event<{ student?: Student; studentId?: number }>(),
  StudentEdited: event<{ student?: Student; studentId: number }>(),
  StudentFileCreated: event<{ studentFile: StudentFile }>(),
  StudentFileCreationRequested: event(),
  StudentFileDestroyed: event<Continuation & { studentFileId?: number }>(),
  StudentFileEditRequested: event<
    Continuation & { studentFileId: number; jumpToCard?: 'dates' | 'agreements' | 'studyTasks' }
  >(),
  StudentFileEdited: event<Continuation & { studentFileId: number }>(),
  StudentFinancialDocumentsSent: event(),
  StudentSelected: event<{ student?: Student; studentId: number }>(),
  StudentSelectionRequested: event<
    {
      /**
       * Takes an argument, which is why this event does not use `Continuation`. The id can be
       * null, so a caller has to handle that case before looking up a student.
       */
      callback?: (studentId: number | null) => void;
      /**
       * Goes with the `callback` of this event; the bus does not use it.
       */
      scope?: object;
      /**
       * Falls back to false, so a plain request for a student can be made without any fields.
       */
      testCandidatesRequested: boolean;
      /**
       * The type does not tie this to `testCandidatesRequested`: a request for candidates compiles
       * without a test, so a listener has to expect undefined.
       */
      testId?: number;
      /** What the student is chosen for; follows the list's title. */
      suffix?: string;
    },
    'testCandidatesRequested'
  >({ defaults: () => ({ testCandidatesRequested: false }) }),
  StudentsExpiredDateSent: event(),
  StudentsForBroshReportSent: event(),
  StudentsListReportSent: event(),
  StudentsMovementsExcelReportSent: event(),
  StudentsNegBalanceReportDestroy: event(),
  StudentsNegBalanceReportSent: event(),
  StudentsWithoutEventSent: event(),
  SupplierCardFileRequested: event<{ supplierId: number }>(),
  SupplierCreated: event<{ supplierId: number }>(),
  SupplierCreationRequested: event<{ supplierId?: number }>(),
  SupplierEditViewDestroyed: event(),
  SupplierEdited: event<{ supplierId: number }>(),
  SupplierEditionRequested: event<{ supplierId: number }>(),
  SuppliersListEdited: event<{ callBack?: () => void }>(),
  SuppliersListRequested: event(),
  SwitchEntryStudentRequested: event<{
    /**
     * As in `EntryEditRequested`, record and number are both optional and either may be missing.
     * There is no `modelName` here, so a number alone comes without the name of its model.
     */
    entry?: CalendarItem;
    entryId?: number;
    /** Offers all students for a driving test too, not its candidates alone. */
    usePlainList?: boolean;
  }>(),
  TaskDetailsChanged: event<{ record: StudentFileLicenseTask }>({ id: 'taskDetailsChanged' }),
  TaxPercentagesEditRequested: event(),
  TaxPercentagesEdited: event(),
  TeacherCreated: event<{ teacher: Teacher }>(),
  TeacherCreationRequested: event<Continuation>(),
  TeacherEditDestroyed: event(),
  TeacherEditRequested: event<{ teacher?: Teacher }>(),
  TeacherEdited: event<{ teacherId: number }>(),
  TeacherVacationsEdited: event<{ teacherVacation?: TeacherVacation }>(),
  TeachersBranchEdited: event(),
  TeachersBranchesEditRequested: event<{ branchId: number }>(),
  TeachersListRequested: event<Continuation>(),
  TeachersVacationsRequested: event<{ teacherId: number }>(),
  TestAllocatedPerStudent: event<{ testId: number }>(),
  TestAllocationsCreated: event(),
  TestCandidatesStudentsReportSent: event(),
  TestFailed: event<{ test: Test }>(),
  TestFailureFormEdited: event(),
  TestOtherStudentIncomeRequested: event<{ testOtherStudentsId?: number; incomeId?: number }>(),
  TesterCreated: event<{ testerId: number }>(),
  TesterCreationRequested: event<{ testerId?: number }>(),
  TesterEditViewDestroyed: event(),
  TesterEdited: event<{ testerId: number }>(),
  TesterEditionRequested: event<{ testerId: number }>(),
  TestsOtherStudentsReportSent: event(),
  TestsReportSent: event(),
  TitleChange: event(),
  ToggleShowUndoneTasksButtonTapped: event<{ hideCompletedStudyTasks: boolean }, 'hideCompletedStudyTasks'>({
    id: 'toggleShowUndoneTasksButtonTapped',
    // The event carries a state and not a bare change, so a listener can apply it without knowing
    // the former one. Left out, it reads as false: completed tasks are not hidden.
    defaults: () => ({ hideCompletedStudyTasks: false }),
  }),
  TrafficRegulationsRequested: event(),
  TransferStudentsCompleted: event(),
  TransferStudentsRequested: event<{ destinationVehicle: number; sourceVehicle: number }>(),
  UserSettingsEdited: event<{ keys: readonly UserSettingKey[] }>(),
  VatReportDetailsSent: event(),
  VatReportSent: event(),
  VehicleCreated: event<{ vehicle?: Vehicle; vehicleId: number }>({ id: 'controller_evtVehicleCreated' }),
  VehicleCreationRequested: event(),
  VehicleEditRequested: event<{ vehicle?: Vehicle; vehicleId?: number }>(),
  VehicleEdited: event<{ vehicleId: number }>(),
  VehicleEditedDestroyed: event(),
  VehicleVacationsEdited: event(),
  VehicleVacationsRequested: event<{ vehicleId: number }>(),
  VehiclesBranchEdited: event(),
  VehiclesBranchesEditRequested: event<{ branchId: number }>(),
  VehiclesListEdited: event<{ callBack?: () => void }>(),
  VehiclesListRequested: event<Continuation>(),
  VehiclesTeacherEditRequested: event<{ teacherId: number }>(),
  VehiclesTeacherEdited: event(),
});
