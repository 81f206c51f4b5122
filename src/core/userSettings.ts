/** Every user setting with the value it has until someone changes it. Switches are 0 and 1. */
export const userSettingDefaults = {
  // Calendar view
  /** Minutes after midnight, as `finishHour`. */
  startHour: 480,
  finishHour: 1320,
  /** In minutes. */
  dailyHideSlotsShorterThan: 10,
  /** 0 is Sunday. */
  weeklyFirstDayOfWeek: 0,
  weeklyNumberOfDaysToShow: 6,
  weeklyStudentNameToShow: 0,
  /** A JSON list of ids, as all lists of teachers, vehicles, testers and licences here. */
  calendarSelectedTeachers: '[1]',
  calendarSelectedVehicles: '[1]',
  calendarLessonCalculationMethod: 0,
  calendarFilterStudentList: 1,
  /** In minutes, as all intervals and durations here. */
  calendarDefaultRowInterval: 40,
  calendarMinutesIntervalAfterEntry: 0,
  hideCancelledEntries: 1,
  hideCancelledTests: 1,
  dailyHideReceiptsInvoices: 0,
  weeklyHideReceiptsInvoices: 0,
  dailyHideDiscountsDebits: 0,
  weeklyHideDiscountsDebits: 0,
  dailyHideExpenses: 0,
  weeklyHideExpenses: 0,
  dailyHideIncomes: 0,
  weeklyHideIncomes: 0,
  dailyHidePrices: 0,
  weeklyHidePrices: 0,
  dailyHideBalances: 0,
  weeklyHideBalances: 0,
  /** In percent, as all font sizes. */
  calendarEntryFontSize: 140,
  weeklyFontSize: 100,
  workSummeryFontSize: 100,
  calendarHolidayTypes: '[1,2,3,4,5,6]',
  showHebrewDate: 0,
  defaultShowHebrewDate: 0,
  showStudentsBirthdays: 1,
  showInactiveStudentsBirthdays: 0,
  showNewDateTimeComponentExplanation: 1,
  defaultCreateEntry: '{"entryType": "lesson1","iconCls": "Steering-Wheel","text": " "}',

  // Entries and scheduling
  warnOnOpenReservations: 0,
  allowCompleteInFuture: 1,
  allowDoubleBooking: 1,
  /** How long after its start a reservation completes itself; 0 is never. */
  numOfMinutesForAutoDoneLessons: 0,
  numOfMinutesForAutoDoneInternalTests: 0,
  numOfMinutesForAutoDoneTests: 0,
  numOfMinutesForAutoDoneTheories: 0,
  maxDaysInPastForAutoDone: 30,
  defaultTestDurationForStandardHours: 45,
  doubleLessonByTime: 0,
  legalLessonDuration: 40,
  oneHourForDoubleTests: 0,
  possibleTestDurations: '[30]',
  checkTestDates: 1,
  defaultTeacherForEditMeetingView: 1,
  professionalForTestOtherStudents: 1,
  testOtherStudentsSum: 0,
  testOtherStudentsDuration: 40,
  internalTestsClient: 0,
  internalTestsSum: 0,
  /** Minutes after midnight. */
  defaultHourForExpenses: 480,
  defaultVehicleIdForSpeedometerView: 1,

  // How long documents hold, in months, and how early reminders come
  theoryValidityInMonths: 24,
  dmvValidityInMonths: 24,
  physicalValidityInMonths: 24,
  eyeValidityInMonths: 24,
  honestyValidityInMonths: 24,
  medicalValidityInMonths: 24,
  teoreticalCourseValidityInMonths: 24,
  notifyTheoryExpiredInDays: 15,
  notifyDmvExpiredInDays: 15,
  notifyPhysicalExpiredInDays: 15,
  notifyEyeExpiredInDays: 15,
  notifyHonestyExpiredInDays: 15,
  notifyMedicalExpiredInDays: 15,
  notifyTeoreticalCourseExpiredInDays: 15,
  notifyLessonFinishInMinutes: 0,
  notifyLessonStartInMinutes: 0,
  notifyTestInDays: 2,
  notifyMeetingStartInMinutes: 30,
  birthdayReminderInDays: 1,
  vehicleDefaultMandatoryInsuranceReminderInDays: 30,
  vehicleDefaultSupplementalInsuranceReminderInDays: 30,
  vehicleDefaultPermitReminderInDays: 30,

  // Students, student card and study tasks
  studentCardHideCancelledAndChargedEntries: 1,
  studentCardHideCancelledEntries: 1,
  studentListShowActiveStudents: 1,
  studentListShowInactiveStudents: 0,
  studentListSelectedTeachers: '[]',
  studentListSelectedVehicles: '[]',
  studentListSortBy: 'last',
  studentsListFontSize: 100,
  cardFontSize: 100,
  displayActiveVehicle: 1,
  /** 0 shows active agreements only. */
  agreementListDisplayFilter: 2,
  defaultCityForNewStudentView: '',
  defaultZipCodeForNewStudentView: 0,
  insertDatesForNewStudent: 1,
  /** The JSON text of a letter: its greeting, then its paragraphs. Empty until the first refresh. */
  newStudentMessageMale: '""',
  newStudentMessageFemale: '""',
  usedStudyTasks: 0,
  hideCompletedStudyTasks: 0,
  hideDateStudyTasks: 0,

  // Messages and language
  defaultMessageLanguage: 1,
  defaultMessageType: 1,
  defaultSendSmsOnNewLesson: 0,
  defaultSendSmsOnNewTest: 0,
  defaultSendSmsForResultTest: 0,
  language: 'Hebrew',

  // Money, documents and addresses
  invoiceDescription: 'לימודי נהיגה',
  /** Documents above this sum are questioned, or refused with `stopOnFinancialDocumentIsMaxValue`. */
  studentFinancialDocumentMaxValue: 500,
  stopOnFinancialDocumentIsMaxValue: 0,
  businessLocationEilat: 0,
  exemptBusiness: 0,
  /** Advance payments of income tax by period; `finish` in seconds. */
  taxPercentages: '[{"finish":9999999999, "percentage":0.1}]',
  socialSecurityMonthlyPayment: 0,
  customSignatureLong: '',
  customSignatureShort: '',
  myEmail: '',
  accountantEmail: '',
  schoolEmail: '',
  terminalName: '',

  // Remembered choices of queries and reports
  studentsNegBalanceReportSortBy: 'lastName',
  sortingTestCandidatesStudentsList:
    '[{"value": 1, "descOrder":0}, {"value": 2, "descOrder":0}, {"value": 3, "descOrder":0}]',
  sortingStudentsListForBrosh:
    '[{"value": 1, "descOrder":0}, {"value": 2, "descOrder":0}, {"value": 3, "descOrder":0}]',
  studentsWithoutLessonsSortOrder: 1,
  studentsWithoutLessonsSortType: 0,
  studentsWithoutLessonsDateFilter: '1',
  studentsWithoutEventsSortOrder: 1,
  studentsWithoutEventsSortType: 0,
  studentsWithoutEventsNumberDaysFilter: 14,
  testsStatisticsCategoryFilter: 3,
  testsStatisticsDateFilter: '1',
  testsStatisticsCategoryTeachersFilter: '[]',
  testsStatisticsCategoryVehiclesFilter: '[]',
  testsStatisticsCategoryTestersFilter: '[]',
  studentsNegBalanceSortOrder: 0,
  studentsNegBalanceSortType: 0,
  studentsNegBalanceTeachersFilter: '[]',
  expiryDatesForVehicleVehiclesFilter: '[]',
  internalTestsSortOrder: 1,
  internalTestsSortType: 0,
  internalTestsStudentsSelected: 1,
  internalTestsOtherStudentsSelected: 1,
  internalTestsTeachersFilter: '[]',
  internalTestsProfessionalsFilter: '[]',
  internalTestsLicensesFilter: '[]',
  dailyJournalTeachersFilter: '[0]',
  dailyJournalVehiclesFilter: '[]',
  dailyJournalIncludeEntriesFilter:
    '{"includeEmptyLines":true,"includeAddress":true,"includePhoneNumber":true,"includeCancelledEntries":false,"includeMileageEntries":true,"includeIncomes":false,"includeExpenses":false,"includeFinancicalDocument":false,"includeMeetings":true,"includeLectures":true,"includeTheories":true,"includeEmptyTests":true,"includeLessons":true,"includeTests":true,"includeInternalTests":true}',
  paymentsReceivedVehiclesFilter: '[0]',
  paymentsReceivedTeachersFilter: '[0]',
  paymentsReceivedType: 1,
  paymentsReceivedOrder: 0,
  paymentsReceivedStartDateFilter: 0,
  paymentsReceivedFinishDateFilter: 0,
  studentsMovementsExcelMovementsFilter: '[1]',
  studentsMovementsExcelStatusFilter: '[2]',
  studentsMovementsExcelShowPrice: 0,
  studentsMovementsExcelNumOfLessons: 28,

  // System and maintenance
  /** Log lines are kept for an upload. */
  collectErrors: 0,
  /** In seconds; 0 is never. */
  lastSuccessfulBackupPerformed: 0,
  isInDevelopmentMode: 0,
  /** This device's number among those of the school. */
  userDeviceNumber: 1,
  /** The Bluetooth address of the receipt printer found last. */
  BtA: '',
  /** Card payments whose documents aren't stored yet, by their identifiers. */
  openCharges: '{}',
};

/** The settings that the vendor's server may change, and add to. */
export const systemSettingDefaults = {
  controlRenewalConversionWaitTimeBetweenTestsInDays: 7,
};

export type UserSettings = typeof userSettingDefaults;
export type UserSettingKey = keyof UserSettings;
/** The keys of the settings that hold a number. */
export type NumberSettingKey = {
  [K in UserSettingKey]: UserSettings[K] extends number ? K : never;
}[UserSettingKey];
