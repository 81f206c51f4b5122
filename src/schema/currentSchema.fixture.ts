/** What a database at the current version is made of, to be compared with what the steps build. */

export const tables = {
  metadata: 'dbVersion INTEGER',
  people:
    'firstName TEXT, lastName TEXT, idNum INTEGER, gender INTEGER, nickName TEXT, address TEXT, city TEXT, zipCode INTEGER, cellPhone TEXT, homePhone TEXT, workPhone TEXT, faxPhone TEXT, comments TEXT, email TEXT, profession TEXT',
  students:
    'personId INTEGER, existingBalance FLOAT, birthDate INTEGER, glasses INTEGER, pickupPlace TEXT, honestyDate INTEGER, medicalDate INTEGER, creationDate INTEGER, readonly_numOfLessons INTEGER, readonly_numOfTests INTEGER, readonly_numOfInternalTests INTEGER, readonly_balance FLOAT, readonly_lastLessonDate INTEGER, readonly_lastTestDate INTEGER, readonly_json TEXT, debtCeiling FLOAT, debtExceededAction INTEGER, isDeleted INTEGER, pickupPlaceId INTEGER, sendSmsOnNewLesson INTEGER, registrationFees INTEGER, obligo INTEGER, obligoSum INTEGER, messageLanguage INTEGER, showHebrewDate INTEGER, hide INTEGER, messageType INTEGER, coronaVaccine INTEGER, sendSmsOnNewTest INTEGER',
  studentFiles:
    'studentId INTEGER, active INTEGER, defaultTeacherId INTEGER, defaultVehicleId INTEGER, lessonBalance INTEGER, internalTestBalance INTEGER, testBalance INTEGER, eyeDate INTEGER, theoryDate INTEGER, dmvDate INTEGER, dmvInputDate INTEGER, physicalDate INTEGER, courseDate INTEGER, courseNumber INTEGER, locationOfForm INTEGER, sponsorId INTEGER, formManualNumber INTEGER, isDeleted INTEGER, didAgreementChange INTEGER, isControlConversionOrRenewal INTEGER, didPassInternalTestInThePast INTEGER, readonly_doesHavePassedInternalTest INTEGER default 0, minimumNumberOfLessons INTEGER',
  studentLicense: 'studentId INTEGER, licenseId INTEGER, isDeleted INTEGER',
  studentFileAgreements: 'studentFileId INTEGER, agreementId INTEGER, expirationDate INTEGER, isDeleted INTEGER',
  studentFileSignatures: 'studentFileId INTEGER, signatureDate INTEGER, signature TEXT',
  otherStudents:
    'personId INTEGER, pickupPlaceId INTEGER, isDeleted INTEGER, isActive INTEGER, teacherOtherStudentId INTEGER, licenseId INTEGER',
  sponsors: 'personId INTEGER, existingBalance FLOAT, referenceNumber TEXT, isDeleted INTEGER, contactPerson TEXT',
  teachers:
    'personId INTEGER, isDeleted INTEGER, isActive INTEGER, teacherLicense INTEGER, professionalManagerLicense INTEGER, schoolName TEXT',
  teacherSignatures: 'teacherId INTEGER, signatureDate INTEGER, signature TEXT',
  testers: 'personId INTEGER, isDeleted INTEGER',
  professionals:
    'personId INTEGER, teacherId INTEGER, existingBalance FLOAT, defaultSettlingMethod INTEGER, isDeleted INTEGER, isActive INTEGER, type INTEGER',
  professionalBranch: 'professionalId INTEGER, branchId INTEGER',
  clients: 'personId INTEGER, isActive INTEGER, exemptFromVat INTEGER, isDeleted INTEGER',
  supplier:
    'personId INTEGER, isActive INTEGER, existingBalance FLOAT, contactPerson TEXT, isDeleted INTEGER, orderIndex INTEGER',
  entries: 'start INTEGER, finish INTEGER, comment TEXT, status INTEGER, isDeleted INTEGER',
  studentEntries:
    'entryId INTEGER, studentFileId INTEGER, vehicleId INTEGER, price FLOAT, pickupPlaceId INTEGER, teacherId INTEGER, studentInvoiceId INTEGER, coronaSignature TEXT',
  lessons: 'studentEntryId INTEGER, readonly_json TEXT, free INTEGER',
  theories: 'studentEntryId INTEGER, readonly_json TEXT',
  charges: 'studentEntryId INTEGER',
  tests:
    'studentEntryId INTEGER, testerId INTEGER, teacherTesterId INTEGER, isInternal INTEGER, passed INTEGER, extraStatus INTEGER, extraTeacherId INTEGER, teacherTesterSettlingMethod INTEGER, teacherTesterSum INTEGER, testerComments TEXT, licenseCategory INTEGER, isVehicleOccupied INTEGER default 1',
  testFailureReasons: 'testId INTEGER, failureReasonId INTEGER, severity INTEGER, testOtherStudentsId INTEGER',
  failureReasons: 'categoryId INTEGER, name TEXT',
  failureReasonCategories: 'name TEXT',
  meetings: 'entryId INTEGER, cancelled INTEGER, readonly_json TEXT, teacherId',
  lectures:
    'entryId INTEGER, teacherId INTEGER, clientId INTEGER, sum FLOAT, subject TEXT, clientInvoiceId INTEGER, incomeId INTEGER',
  testsOtherStudents:
    'entryId INTEGER, otherStudentId INTEGER, teacherOtherStudentId INTEGER, price FLOAT, passed INTEGER, testerComments TEXT, pickupPlaceId INTEGER, isPaid INTEGER, coronaSignature TEXT',
  testOtherStudentsIncomes: 'incomeId INTEGER, testOtherStudentsId INTEGER',
  holidays: 'name TEXT, start INTEGER, finish INTEGER, type INTEGER',
  standardTestTimes: 'day INTEGER, timeInMinutes INTEGER, numTests INTEGER',
  receipts:
    "entryId INTEGER, originalPrinted INTEGER, isCancelled INTEGER, legacy_receiptNumber TEXT, sponsorId INTEGER, sum FLOAT, readonly_sum FLOAT, manualNumber TEXT, description TEXT default ''",
  invoices:
    "entryId INTEGER, sum FLOAT, originalPrinted INTEGER, isCancelled INTEGER, legacy_invoiceNumber TEXT, receiptId INTEGER, sponsorId INTEGER, legacy_invoiceAndReceiptNumber TEXT, isZeroVat INTEGER, manualNumber TEXT, description TEXT default ''",
  studentReceipts: 'receiptId INTEGER, studentId INTEGER, vehicleId INTEGER, teacherId',
  studentInvoices: 'invoiceId INTEGER, studentId INTEGER, vehicleId INTEGER, studentEntryId INTEGER, teacherId',
  sponsorReceipts: 'receiptId INTEGER, sponsorId INTEGER',
  sponsorInvoices: 'invoiceId INTEGER, sponsorId INTEGER',
  clientInvoices: 'invoiceId INTEGER, clientId INTEGER',
  invoiceStudentEntries: 'invoiceId INTEGER, studentEntryId INTEGER, isDeleted INTEGER default 0',
  invoiceStudentFileAgreements:
    'invoiceId INTEGER, studentFileAgreementId INTEGER, sum INTEGER, isDeleted INTEGER default 0',
  cashPayments: 'receiptId INTEGER, sum FLOAT, isDeleted INTEGER',
  chequePayments:
    'receiptId INTEGER, sum FLOAT, bankId INTEGER, branch INTEGER, account INTEGER, number INTEGER, redemption INTEGER, isDeleted INTEGER',
  creditPayments:
    'receiptId INTEGER, sum FLOAT, confirmationNumber INTEGER, confirmingPerson TEXT, redemptionDate INTEGER, isDeleted INTEGER, isPaymentClearing INTEGER, transactionConfirmCode TEXT, lastCreditDigits TEXT',
  transferPayments:
    'receiptId INTEGER, sum FLOAT, bankId INTEGER, branch INTEGER, confirmation INTEGER, isDeleted INTEGER',
  appPayments:
    'receiptId INTEGER, sum FLOAT, account INTEGER, confirmationNumber INTEGER, applicationName TEXT, isDeleted INTEGER, reference TEXT',
  barterPayments: 'receiptId INTEGER, sum FLOAT, isDeleted INTEGER',
  banks: 'bankNumber INTEGER, name TEXT',
  incomes:
    'clientId INTEGER, entryId INTEGER, description TEXT, amount FLOAT, incomeType INTEGER, manualNumber INTEGER, vehicleId INTEGER, teacherId',
  incomeInvoices: 'incomeId INTEGER, invoiceId INTEGER',
  incomeReceipts: 'incomeId INTEGER, receiptId INTEGER',
  incomeDescription: 'description TEXT, orderIndex INTEGER',
  expenses:
    'entryId INTEGER, supplierId INTEGER, amount FLOAT, expenseTypeId INTEGER, vehicleId INTEGER, expenseEssence INTEGER, isDeleted INTEGER, teacherId',
  expenseInvoices: 'expenseId INTEGER, invoiceId INTEGER',
  expenseReceipts: 'expenseId INTEGER, receiptId INTEGER',
  expenseTypes:
    'isActive INTEGER, name TEXT, allowNameChange INTEGER, allowActiveChange INTEGER, allowVatChange INTEGER, isDeleted INTEGER default 0, orderIndex INTEGER',
  expenseTypesVats: 'expenseTypeId INTEGER, start INTEGER, finish INTEGER, percentage FLOAT, isDeleted INTEGER',
  vats: 'start INTEGER, finish INTEGER, vat FLOAT',
  licenses:
    'name TEXT, description TEXT, minAgePracticalTest FLOAT, minAgeTheoreticalTest FLOAT, minAgeLearning FLOAT, minAgeForLicense FLOAT, minAmountLessons INTEGER, specificMinAmountLessons INTEGER, waitingDaysBetweenTests INTEGER, remarks TEXT, warningOverlap INTEGER, doesNeedInternalTest INTEGER, licenseCategory INTEGER, doesNeedMoreDatesForTest INTEGER',
  vehicles:
    'licensePlate INTEGER, licenseId INTEGER, mandatoryInsuranceExpiry INTEGER, warningMandatoryExpired INTEGER, description TEXT, comprehensiveInsuranceExpiry INTEGER, warningComprehensiveExpired INTEGER, licenseExpiry INTEGER, warningLicenseExpired INTEGER, active INTEGER, isDeleted INTEGER, mustEnterMileage INTEGER, internalTestDuration INTEGER',
  vehiclesBranches: 'vehicleId INTEGER, branchId INTEGER, isDeleted INTEGER default 0',
  vehiclesTeachers: 'vehicleId INTEGER, teacherId INTEGER, isDeleted INTEGER',
  vehiclesVacations: 'vehicleId INTEGER, vacationFrom INTEGER, vacationTo INTEGER, comment TEXT, isDeleted INTEGER',
  vehicleMileageEntries:
    'type INTEGER, startKm INTEGER, endKm INTEGER, date INTEGER, comment TEXT, vehicleId INTEGER, isDeleted INTEGER',
  branches: 'name TEXT, isActive INTEGER',
  teachersBranches: 'teacherId INTEGER, branchId INTEGER, isDeleted INTEGER default 0',
  teachersVacations: 'teacherId INTEGER, vacationFrom INTEGER, vacationTo INTEGER, comment TEXT, isDeleted INTEGER',
  places: 'name TEXT, address TEXT, isDeleted INTEGER',
  agreements:
    'description TEXT, lessonDuration INTEGER, agreementPrice FLOAT, agreementType INTEGER, orderIndex INTEGER, isActive INTEGER, isDefault INTEGER, isDeleted INTEGER',
  agreementDateRanges:
    'agreementId INTEGER, type TEXT, start INTEGER, finish INTEGER, amount INTEGER, price FLOAT, priceAfter FLOAT, afterTest INTEGER, afterTestLessonPrice INTEGER, freeLessonsAfter INTEGER, isDeleted INTEGER, clauseType INT default 0',
  licenseStages: 'name TEXT, description TEXT, orderIndex INTEGER, licenseId INTEGER',
  licenseChapters: 'name TEXT, orderIndex INTEGER, licenseStageId INTEGER',
  licenseTasks: 'name TEXT, orderIndex INTEGER, licenseChapterId INTEGER, descriptionHtml TEXT',
  studentFileLicenseTasks:
    'studentFileId INTEGER, completionDate INTEGER, licenseTaskId INTEGER, comment TEXT, status INTEGER',
  studentFileLicenseChapters: 'studentFileId INTEGER, completionDate INTEGER, licenseChapterId INTEGER',
  studentFileLicenseChapterSignatures:
    'studentFileId INTEGER, signatureDate INTEGER, licenseChapterId INTEGER, signature TEXT',
  studyTasksSummarySignatures:
    'studentFileId INTEGER, professionalId INTEGER, date INTEGER, studentSignature TEXT, professionalSignature TEXT',
  userSettings: 'key TEXT, value TEXT, type TEXT',
  systemSettings: 'key TEXT, value TEXT, type TEXT',
  messages: 'key TEXT, value TEXT',
  instantText: 'text TEXT, isDeleted INTEGER, isActive INTEGER, orderIndex INTEGER',
  calendarColorRules:
    'vehicleId INTEGER, entryType TEXT, status INTEGER, background TEXT, font TEXT, isDeleted INTEGER',
  studentListColorRule: 'vehicleId INTEGER, status INTEGER, background TEXT, font TEXT, isDeleted INTEGER',
  _triggerEvents: 'eventName TEXT, jsonParams TEXT',
  log: 'level INTEGER, dateTime INTEGER, component TEXT, message TEXT',
};

/** Each on one column, under the name that follows from table and column, but for `idx_people_idNum`. */
export const indexes = {
  people: ['idNum'],
  students: ['personId'],
  studentFiles: ['sponsorId', 'studentId'],
  studentFileAgreements: ['agreementId', 'expirationDate', 'studentFileId'],
  testers: ['personId'],
  entries: ['finish', 'start'],
  studentEntries: ['entryId', 'pickupPlaceId', 'studentFileId', 'studentInvoiceId', 'vehicleId'],
  lessons: ['studentEntryId'],
  theories: ['studentEntryId'],
  charges: ['studentEntryId'],
  tests: ['passed', 'studentEntryId', 'teacherTesterId', 'testerId'],
  meetings: ['entryId'],
  lectures: ['entryId'],
  testsOtherStudents: ['entryId'],
  receipts: ['entryId'],
  invoices: ['entryId', 'receiptId'],
  studentReceipts: ['receiptId', 'studentId', 'vehicleId'],
  studentInvoices: ['invoiceId', 'studentId', 'vehicleId'],
  sponsorReceipts: ['receiptId', 'sponsorId'],
  sponsorInvoices: ['invoiceId', 'sponsorId'],
  invoiceStudentFileAgreements: ['invoiceId', 'studentFileAgreementId'],
  cashPayments: ['receiptId'],
  chequePayments: ['receiptId'],
  creditPayments: ['receiptId'],
  transferPayments: ['receiptId'],
  incomes: ['entryId'],
  incomeInvoices: ['incomeId'],
  incomeReceipts: ['incomeId'],
  expenses: ['entryId'],
  expenseInvoices: ['expenseId'],
  expenseReceipts: ['expenseId'],
  vehicles: ['licenseId'],
  vehiclesBranches: ['branchId', 'vehicleId'],
  vehiclesTeachers: ['teacherId', 'vehicleId'],
  vehiclesVacations: ['vehicleId'],
  teachersBranches: ['branchId', 'teacherId'],
  teachersVacations: ['teacherId'],
  agreementDateRanges: ['agreementId', 'finish', 'start'],
  licenseStages: ['licenseId'],
  licenseChapters: ['licenseStageId'],
  licenseTasks: ['licenseChapterId'],
  studentFileLicenseTasks: ['licenseTaskId', 'studentFileId'],
  calendarColorRules: ['vehicleId'],
};

/**
 * The name of each trigger with the head of its statement: when it fires, on what, and on which
 * table. The test cuts this head out of the stored SQL, so a new moment, event or table has to be
 * changed here, while a change in a trigger's body goes unnoticed. With `UPDATE OF passed` the
 * trigger fires only for updates that set that column, even to the value it had; a plain `UPDATE`
 * fires whichever column is set. Two triggers share the head `BEFORE UPDATE ON entries` and differ
 * by name, `trg_` and `trg2_`, so both entries are needed.
 */
export const triggers = {
  trg_internalTest_insert_update_studentFile: 'BEFORE INSERT ON tests',
  trg_internalTest_update_entries_update_studentFile: 'BEFORE UPDATE ON entries',
  trg_internalTest_update_internalTest_update_studentFile: 'BEFORE UPDATE ON tests',
  trg_vehicle_isDeleted_update_insert_triggerEvents: 'BEFORE UPDATE OF isDeleted ON vehicles',
  trg_vehicle_active_update_insert_triggerEvents: 'BEFORE UPDATE OF active ON vehicles',
  trg_vehicle_insert_insert_triggerEvents: 'AFTER INSERT ON vehicles',
  trg_studentInvoice_insert_update_studentFiles_insert_triggerEvents: 'AFTER INSERT ON studentInvoices',
  trg_tests_update_update_studentFiles_insert_triggerEvents: 'AFTER UPDATE OF passed ON tests',
  trg_charge_insert_update_studentFiles_insert_triggerEvents: 'AFTER INSERT ON charges',
  trg2_internalTest_update_entries_update_studentFile: 'BEFORE UPDATE ON entries',
};

/**
 * The rows that come with a new database, in the order of their row ids and columns. Besides these there are only the
 * maker, the reasons why tests fail and the curriculum.
 */
export const rows = {
  licenses: `
ידני B | רכב מנועי במשקל כולל מותר עד 3,500 ק"ג, רשאי להסיע עד 8 נוסעים פרט לנהג, גם כאשר גורר גרור במשקל עד 1500 ק"ג | 16.9 | 16.6 | 16.6 | 16.9 | 28 | 0 | 21 | חייב מלווה 6 חודשים ראשונים | 1 | 1 | 1 | 0
אוטומטי B | רכב מנועי במשקל כולל מותר עד 3,500 ק"ג, רשאי להסיע עד 8 נוסעים פרט לנהג, גם כאשר גורר גרור במשקל עד 1500 ק"ג | 16.9 | 16.6 | 16.6 | 16.9 | 28 | 0 | 21 | חייב מלווה 6 חודשים ראשונים | 1 | 1 | 1 | 0
C | רכב מנועי מסחרי ורכב עבודה במשקל כולל מותר מעל 12,000 ק"ג, גם כאשר גורר גרור במשקל כולל מותר עד 3,500 | 19 | 19 | 18 | 19 | 20 | 0 | 21 | חייב וותק שנה בדרגה C1 ,אישור מהמכון הרפואי, קורס נהגי רכב כבד | 1 | 1 | 3 | 1
C1 | רכב מנועי מסחרי ורכב עבודה במשקל כולל מותר מעל 3,500 ק"ג ועד 12,000 ק"ג, גם כאשר גורר גרור במשקל כולל מותר עד 3,500 ק"ג | 17.6 | 17.6 | 17 | 18 | 32 | 20 | 21 | חייב ב-20 שיעורים B מי שמחזיק ברישיון נהיגה דרגה | 1 | 1 | 1 | 0
C+E | רכב מנועי מסחרי ורכב עבודה במשקל כולל מותר מעל 3,500 | 20 | 20 | 18 | 20 | 12 | 8 | 21 | חייב וותק שנה בדרגה C, מספר שיעורים מינימלי לרכב מחובר או מורכב - 8, אישור מהמכון הרפואי, קורס נהגי רכב כבד | 1 | 1 | 3 | 1
1 | טרקטור | 16 | 15.5 | 15 | 16 | 8 | 6 | 21 | חייב בקורס עיוני ומבחן מעשי בטרקטור. לנהיגת מלגזה - חייב בהדרכה + מבחן ובהיתר לנהיגת מלגזה ובגיל מעל 18 שנים. 6 שיעורי נהיגה של 40 דקות לפחות - לבעל רישיון נהיגה 8 שיעורי נהיגה לפחות של 40 דקות לפחות - לחסר רישיון נהיגה | 1 | 0 | 5 | 0
D | אוטובוס | 20 | 20 | 18 | 21 | 40 | 0 | 21 | למונית, רכב סיור ובאוטובוס זעיר חייב בקורס רכב ציבורי, 8 שנות לימוד לפחות. שנתיים וותק בדרגה C או B. עומד בתנאי תקנה 15 ב. לתקנות התעבורה. | 1 | 1 | 4 | 1
D1 | מונית, רכב סיור ואוטובוס זעיר ציבורי במשקל כולל מותר עד 5,000 ק"ג ומספר מקומות ישיבה עד 16 נוסעים מלבד הנהג | 20 | 20 | 18 | 21 | 0 | 0 | 21 | למונית, רכב סיור ובאוטובוס זעיר חייב בקורס רכב ציבורי 8 שנות לימוד לפחות אישור מהמכון הרפואי שנתיים וותק בדרגה B או C תקנה 15 | 1 | 0 | 1 | 0
D3 | אוטובוס זעיר פרטי | 0 | 0 | 0 | 0 | 0 | 0 | 21 | וותק של שנתיים לפחות בדרגה B קורס לאוטובוס זעיר פרטי מבחן שליטה על רכב מסוג M2 במשקל כולל 2400 עד 5000 ק"ג | 1 | 0 | 1 | 1
A | אופנוע שהספק מנועו עולה על 47.46 כוחות סוס (35 קילוואט) | 21 | 18 | 18 | 21 | 8 | 0 | 7 | ותק של שנה בדרגה A1 | 0 | 0 | 2 | 0
A1 | אופנוע עד 47.46 כוחות סוס (35 קילוואט) | 18 | 17.5 | 18 | 18 | 15 | 0 | 7 | מי שמחזיק ברישיון נהיגה דרגה A2 חייב ב-8 שיעורים לפחות. | 0 | 0 | 2 | 0
A2 | אופנוע עד 14.6 כוחות סוס ועד 11 קילוואט | 16 | 15.5 | 16 | 16 | 15 | 0 | 7 | למי שלא מלאו 17 שנה חייב בהסכמת ההורים או אפוטרופוס | 0 | 0 | 2 | 0
D2 | אוטובוס זעיר ציבורי | 0 | 0 | 0 | 0 | 0 | 0 | 21 | וותק של שנתיים לפחות בדרגה B קורס לאוטובוס זעיר ציבורי מבחן שליטה על רכב מסוג M2 במשקל כולל 2.4 עד 5 טון | 1 | 0 | 1 | 1
  `,
  agreements: `
הסכם רגיל | 40 | 0 | 1 | 1 | 1 | 1 | 0
הסכם מורכב 28 שיעורים 1 טסט 1 מ.פ | 40 | 3000 | 2 | 2 | 1 | 0 | 0
הסכם מורכב + כל שיעור 10 חינם | 40 | 0 | 3 | 3 | 1 | 0 | 0
הסכם מורכב + שיעורים חינם עד טסט 2 | 40 | 3000 | 3 | 4 | 1 | 0 | 0
  `,
  agreementDateRanges: `
1 | null | 0 | 9999999999 | -1 | 100 | -1 | -1 | -1 | -1 | 0 | 1
1 | null | 0 | 9999999999 | -1 | 265 | -1 | -1 | -1 | -1 | 0 | 2
1 | null | 0 | 9999999999 | -1 | 150 | -1 | -1 | -1 | -1 | 0 | 3
1 | null | 0 | 9999999999 | -1 | 0 | -1 | -1 | -1 | -1 | 0 | 4
2 | null | 0 | 9999999999 | 28 | 0 | 100 | -1 | -1 | -1 | 0 | 1
2 | null | 0 | 9999999999 | 1 | 0 | 265 | -1 | -1 | -1 | 0 | 2
2 | null | 0 | 9999999999 | 1 | 0 | 150 | -1 | -1 | -1 | 0 | 3
2 | null | 0 | 9999999999 | 0 | 0 | 0 | -1 | -1 | -1 | 0 | 4
3 | null | 0 | 9999999999 | 999 | 100 | 100 | -1 | -1 | -1 | 0 | 1
3 | null | 0 | 9999999999 | 999 | 265 | 265 | -1 | -1 | -1 | 0 | 2
3 | null | 0 | 9999999999 | 9 | 150 | 150 | -1 | -1 | -1 | 0 | 3
3 | null | 0 | 9999999999 | 0 | 0 | 0 | -1 | -1 | -1 | 0 | 4
3 | null | 0 | 9999999999 | -1 | -1 | -1 | 999 | 100 | 10 | 0 | 5
4 | null | 0 | 9999999999 | 999 | 0 | 100 | -1 | -1 | -1 | 0 | 1
4 | null | 0 | 9999999999 | 1 | 0 | 265 | -1 | -1 | -1 | 0 | 2
4 | null | 0 | 9999999999 | 1 | 0 | 150 | -1 | -1 | -1 | 0 | 3
4 | null | 0 | 9999999999 | 0 | 0 | 0 | -1 | -1 | -1 | 0 | 4
4 | null | 0 | 9999999999 | -1 | -1 | -1 | 2 | 100 | 999 | 0 | 5
  `,
  people: `
ספק ברירת מחדל |  | 0 | 0 | null | null | null | 0 |  |  |  |  | null | null | null
ביטוח לאומי |  | 0 | 0 | null | null | null | 0 |  |  |  |  | null | null | null
מס הכנסה |  | 0 | 0 | null | null | null | 0 |  |  |  |  | null | null | null
מע"מ |  | 0 | 0 | null | null | null | 0 |  |  |  |  | null | null | null
  `,
  supplier: `
1 | 1 | 0 | null | 0 | 1
2 | 1 | 0 | null | 0 | 2
3 | 1 | 0 | null | 0 | 3
4 | 1 | 0 | null | 0 | 4
  `,
  places: `
קניון |  | 0
בית |  | 0
בית ספר |  | 0
תחנה מרכזית |  | 0
  `,
  instantText: `
לצערי השיעור הקרוב מתבטל, אחזור אליך לכשאוכל, תודה וסליחה | 0 | 1 | 1
אני בדרך אליך, למקום המפגש שקבענו, אגיע תוך מספר דקות | 0 | 1 | 2
אבקש להתקשר אלי לכשיתאפשר לך | 0 | 1 | 3
יש לך טסט, לא לשכוח להביא תעודת זהות ואגרה משולמת. בהצלחה | 0 | 1 | 4
אחזור אליך לכשאוכל | 0 | 1 | 5
אני ממתין לך במשרד | 0 | 1 | 6
  `,
  vats: `
1009836000 | 1024088399 | 0.17
1024088400 | 1078091999 | 0.18
1078092000 | 1125521999 | 0.17
1125522000 | 1151701199 | 0.165
1151701200 | 1246395599 | 0.155
1246395600 | 1262296799 | 0.165
1262296800 | 1346446799 | 0.16
1346446800 | 1370120399 | 0.17
1370120400 | 1443646799 | 0.18
1443646800 | 9999999999 | 0.17
  `,
  expenseTypes: `
1 | מס הכנסה | 0 | 0 | 0 | 0 | 1
1 | ביטוח לאומי | 0 | 0 | 0 | 0 | 2
1 | מע"מ | 0 | 0 | 0 | 0 | 3
1 | דלק | 0 | 0 | 1 | 0 | 4
1 | סולר | 0 | 0 | 1 | 0 | 5
1 | הוצאות מחשוב Velmora מערכות | 0 | 0 | 0 | 0 | 6
  `,
  expenseTypesVats: `
1 | 0 | 9999999999 | 0 | 0
2 | 0 | 9999999999 | 0 | 0
3 | 0 | 9999999999 | 0 | 0
4 | 0 | 9999999999 | 1 | 0
5 | 0 | 9999999999 | 1 | 0
6 | 0 | 9999999999 | 1 | 0
  `,
  failureReasonCategories: `
שליטה ברכב
הדרך
התנועה
משימות מיוחדות
  `,
  userSettings: `
calendarDefaultRowInterval | 40 | int
  `,
};

/** The stages of the curriculum: id, licence, name, subject, place, and the ids of their chapters and tasks. */
export const stages = `
1 | 1 | שלב א | תפעול הרכב | 0 | 1-3 | 1-21
2 | 1 | שלב ב | הדרך | 1 | 4-6 | 22-33
3 | 1 | שלב ג | התנועה | 2 | 7-8 | 34-43
4 | 1 | שלב ד | משימות נהיגה מיוחדות | 3 | 9-10 | 44-52
5 | 2 | שלב א | תפעול הרכב | 0 | 11-13 | 53-73
6 | 2 | שלב ב | הדרך | 1 | 14-16 | 74-85
7 | 2 | שלב ג | התנועה | 2 | 17-18 | 86-95
8 | 2 | שלב ד | משימות נהיגה מיוחדות | 3 | 19-20 | 96-104
9 | 3 | שלב א | תפעול הרכב | 0 | 21-23 | 105-120
10 | 4 | שלב א | תפעול הרכב | 0 | 24-26 | 121-136
11 | 5 | שלב א | תפעול הרכב | 0 | 27-29 | 137-152
12 | 3 | שלב ב | הדרך | 1 | 30-32 | 153-162
13 | 4 | שלב ב | הדרך | 1 | 33-35 | 163-172
14 | 5 | שלב ב | הדרך | 1 | 36-38 | 173-182
15 | 3 | שלב ג | התנועה | 2 | 39-40 | 183-189
16 | 4 | שלב ג | התנועה | 2 | 41-42 | 190-196
17 | 5 | שלב ג | התנועה | 2 | 43-44 | 197-203
18 | 6 | שלב א | הכרת הכלי ומכלוליו | 0 | 45-45 | 204-211
19 | 6 | שלב ב | הדרך | 1 | 46-46 | 212-219
20 | 6 | שלב ג | הדרך | 2 | 47-47 | 220-229
21 | 7 | שלב א | תפעול הרכב | 0 | 48-50 | 230-243
22 | 8 | שלב א | תפעול הרכב | 0 | 51-53 | 244-257
23 | 9 | שלב א | תפעול הרכב | 0 | 54-56 | 258-271
24 | 7 | שלב ב | הדרך | 1 | 57-59 | 272-287
25 | 8 | שלב ב | הדרך | 1 | 60-62 | 288-303
26 | 9 | שלב ב | הדרך | 1 | 63-65 | 304-319
27 | 7 | שלב ג | התנועה | 2 | 66-67 | 320-327
28 | 8 | שלב ג | התנועה | 2 | 68-69 | 328-335
29 | 9 | שלב ג | התנועה | 2 | 70-71 | 336-343
30 | 7 | שלב ד | משימות נהיגה מיוחדות | 3 | 72-73 | 344-354
31 | 8 | שלב ד | משימות נהיגה מיוחדות | 3 | 74-75 | 355-365
32 | 9 | שלב ד | משימות נהיגה מיוחדות | 3 | 76-77 | 366-376
33 | 10 | שלב א | תפעול הרכב | 0 | 78-78 | 377-394
34 | 11 | שלב א | תפעול הרכב | 0 | 79-79 | 395-412
35 | 12 | שלב א | תפעול הרכב | 0 | 80-80 | 413-430
36 | 10 | שלב ב | הדרך | 1 | 81-81 | 431-438
37 | 11 | שלב ב | הדרך | 1 | 82-82 | 439-446
38 | 12 | שלב ב | הדרך | 1 | 83-83 | 447-454
39 | 10 | שלב ג | התנועה | 2 | 84-84 | 455-463
40 | 11 | שלב ג | התנועה | 2 | 85-85 | 464-472
41 | 12 | שלב ג | התנועה | 2 | 86-86 | 473-481
42 | 10 | שלב ד | משימות נהיגה מיוחדות | 3 | 87-87 | 482-489
43 | 11 | שלב ד | משימות נהיגה מיוחדות | 3 | 88-88 | 490-497
44 | 12 | שלב ד | משימות נהיגה מיוחדות | 3 | 89-89 | 498-505
45 | 13 | שלב א | תפעול הרכב | 0 | 90-92 | 506-519
46 | 13 | שלב ב | הדרך | 1 | 93-95 | 520-535
47 | 13 | שלב ג | התנועה | 2 | 96-97 | 536-543
48 | 13 | שלב ד | משימות נהיגה מיוחדות | 3 | 98-99 | 544-554
49 | 3 | שלב ד | משימות נהיגה מיוחדות | 3 | 100-101 | 555-565
50 | 4 | שלב ד | משימות נהיגה מיוחדות | 3 | 102-103 | 566-576
51 | 5 | שלב ד | משימות נהיגה מיוחדות | 3 | 104-105 | 577-587
`;
