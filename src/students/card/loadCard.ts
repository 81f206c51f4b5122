/*
 * Collects everything that a student's card needs in two rounds of parallel queries: first the
 * totals, then the records with their teachers, vehicles and document numbers. Associations are
 * loaded along with the lists, so drawing a row needs no query of its own. If one query fails the
 * whole load fails, and no half-filled card comes out.
 */
import { agreementsManager } from '../../managers/AgreementsManager';
import { chargesManager } from '../../managers/ChargesManager';
import { invoicesManager } from '../../managers/InvoicesManager';
import { lessonsManager } from '../../managers/LessonsManager';
import { receiptsManager } from '../../managers/ReceiptsManager';
import { settingsManager } from '../../managers/SettingsManager';
import { studentsManager } from '../../managers/StudentsManager';
import { testsManager } from '../../managers/TestsManager';
import { theorysManager } from '../../managers/TheorysManager';
import { Entry } from '../../model/Entry';

/**
 * Leaves out plain cancellations only; an entry that was cancelled but charged still passes.
 */
const NOT_CANCELLED = { fields: { conditions: { status: { not: [Entry.STATUS_CANCELLED] } } } };
/** Who taught, and on what, may be gone by now. */
const WHERE = {
  teacher: { optional: true, associations: { person: {} } },
  vehicle: { optional: true },
};

/** All that a student's card shows. The number of statements doesn't grow with the student's records. */
export async function loadCard(studentId: number) {
  const ofStudent = { fields: { conditions: { studentId: { equals: studentId } } } };
  // Cancelled invoices never show.
  const listed = settingsManager.getUserSetting('studentCardHideCancelledEntries') === 1 ? NOT_CANCELLED : {};
  // The condition lies on the innermost entry, while teacher and vehicle are optional, so a lesson
  // stays listed after its teacher is removed.
  const entries = { associations: { studentEntry: { associations: { entry: listed, ...WHERE } } } };
  const invoice = { associations: { entry: NOT_CANCELLED }, custom: { loadInvoiceNumber: true } };
  // Unlike invoices, cancelled receipts follow the user's setting.
  const receipt = { associations: { entry: listed }, custom: { loadReceiptNumber: true } };

  // The names must keep the order of the calls below. The two test counts differ in the last flag,
  // which picks internal tests.
  const [balance, reservationBalance, lessonCount, testCount, internalTestCount, theoryCount, lessonMinutes] =
    await Promise.all([
      studentsManager.loadBalance(studentId),
      studentsManager.loadReservationBalance(studentId),
      studentsManager.loadNumberOfLessonsForStudent(studentId),
      studentsManager.loadNumberOfTestsForStudent(studentId, false, false),
      studentsManager.loadNumberOfTestsForStudent(studentId, false, true),
      studentsManager.loadNumberOfTheoriesForStudent(studentId, false),
      studentsManager.loadNumberOfLessonMinutesForStudent(studentId),
    ]);
  // Sponsor invoices are found through the student and bring their sponsor instead of a teacher
  // and vehicle. Agreements come with the latest expiration first.
  const [studentReceipts, studentInvoices, sponsorInvoices, lessons, tests, theories, charges, agreements] =
    await Promise.all([
      receiptsManager.loadEntries({ associations: { receipt, ...WHERE }, ...ofStudent }),
      invoicesManager.loadEntries({ associations: { invoice, ...WHERE }, ...ofStudent }),
      invoicesManager.loadSponsorInvoicesByStudentId(studentId, {
        associations: { invoice, sponsor: { optional: true, associations: { person: {} } } },
      }),
      lessonsManager.loadEntriesByStudentId(studentId, entries),
      testsManager.loadEntriesByStudentId(studentId, entries),
      theorysManager.loadEntriesByStudentId(studentId, entries),
      chargesManager.loadEntriesByStudentId(studentId, entries),
      agreementsManager.loadEntriesByStudentId(studentId, {
        associations: { agreement: {} },
        fields: { order: { expirationDate: 'desc' } },
      }),
    ]);
  return {
    balance,
    reservationBalance,
    lessonCount,
    testCount,
    internalTestCount,
    theoryCount,
    lessonMinutes,
    agreements: agreements.records,
    stores: {
      studentReceipts: studentReceipts.records,
      studentInvoices: studentInvoices.records,
      sponsorInvoices: sponsorInvoices.records,
      lessons: lessons.records,
      tests: tests.records,
      theories: theories.records,
      charges: charges.records,
    },
  };
}

/**
 * Derived from the result, so a field added above reaches the card's code without a second
 * declaration.
 */
export type CardData = Awaited<ReturnType<typeof loadCard>>;
