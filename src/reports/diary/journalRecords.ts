/*
 * Loads the records that a daily journal shows, one query for each kind. `loadsOf` builds shared
 * pieces of query config, for the entry, the student and the documents, and puts them together
 * into a table of flags and load functions. `loadJournalRecords` walks that table and runs only
 * the wanted ones. Every kind is limited to the period through its entry.
 */
import type { TimeSpan } from '../../core/TimeSpan';
import type { Model } from '../../data/Model';
import { chargesManager } from '../../managers/ChargesManager';
import { expensesManager } from '../../managers/ExpensesManager';
import { incomesManager } from '../../managers/IncomesManager';
import { invoicesManager } from '../../managers/InvoicesManager';
import { lecturesManager } from '../../managers/LecturesManager';
import { lessonsManager } from '../../managers/LessonsManager';
import { meetingsManager } from '../../managers/MeetingsManager';
import { receiptsManager } from '../../managers/ReceiptsManager';
import type { DailyJournalRequest, JournalChoice, JournalKey } from '../../managers/reports/diaryReports';
import * as configs from '../../managers/reports/documentConfigs';
import { among, type Ids, isAll, type Selection } from '../../managers/reports/gathering';
import { testsManager } from '../../managers/TestsManager';
import { theorysManager } from '../../managers/TheorysManager';
import { Entry } from '../../model/Entry';

const { STATUS_CANCELLED, STATUS_CANCELLED_CHARGED } = Entry;
/** These, and records that name none. */
const orNone = (ids: Ids) => (isAll(ids) ? {} : { containedIn: [...ids, 0] });

const person = { associations: { person: {} } };
/**
 * Optional, so that a record without such a party is still loaded, just without it.
 */
const party = { ...person, optional: true };
const optional = { optional: true };
/** Whose work it was, and with which vehicle. */
const work = { teacher: party, vehicle: optional };
/**
 * The documents of an income are loaded without conditions of their own; the income's entry
 * already limits the days.
 */
const incomeDocuments = {
  incomeInvoice: { associations: { invoice: configs.invoice } },
  incomeReceipt: { associations: { receipt: configs.receipt } },
};

/**
 * A function rather than a promise, so that a kind that isn't wanted never starts its query.
 */
type Load = () => Promise<Iterable<Model>>;

/** How the records of some days are loaded, and whether they are wanted. Where all is chosen, nothing limits them. */
function loadsOf(
  { start, finish }: TimeSpan,
  include: JournalChoice,
  { teacherIds, vehicleIds }: Selection,
): Record<JournalKey, readonly [isWanted: boolean, Load]> {
  // The condition on an entry: it starts within the period and, unless cancelled ones are wanted,
  // has neither of the two cancelled statuses. An empty `status` sets no condition. The earliest
  // comes first.
  const entryOf = (withCancelled: boolean) => ({
    fields: {
      conditions: {
        start: { between: [start, finish] as const },
        status: withCancelled ? {} : { not: [STATUS_CANCELLED, STATUS_CANCELLED_CHARGED] },
      },
      order: { start: 'asc' as const },
    },
  });
  const entry = entryOf(include.includeCancelledEntries);
  // Incomes and financial documents use this one whatever the user chose: with cancelled entries
  // switched on, a cancelled lesson is loaded but a cancelled invoice is not.
  const standing = entryOf(false);
  // Makes a new config with the entry added to the associations, and leaves the shared one as it
  // was, since `incomeDocuments` uses it without an entry.
  const documentOf = <C extends { associations?: object }>(config: C) => ({
    ...config,
    associations: { ...config.associations, entry: standing },
  });
  const [invoice, receipt] = [documentOf(configs.invoice), documentOf(configs.receipt)];

  // The plain limit on ids. `emptyTest` uses `orNone` instead: for the teachers 3 and 5 it accepts
  // 3, 5 and 0, and so keeps tests that have no teacher yet.
  const teacherId = among(teacherIds);
  const vehicleId = among(vehicleIds);
  const student = { studentFile: { associations: { student: person } }, teacher: party, place: optional, entry };
  // What lessons, charges and, without the empty ones, tests hang on: an entry with its student,
  // limited by both teacher and vehicle.
  const booking = { associations: { ...student, vehicle: optional }, fields: { conditions: { teacherId, vehicleId } } };
  /** One that no student has been given yet has no teacher and no vehicle either. */
  const emptyTest = {
    associations: { ...booking.associations, studentFile: { ...student.studentFile, ...optional } },
    fields: { conditions: { teacherId: orNone(teacherIds), vehicleId: orNone(vehicleIds) } },
  };
  const ofTeacher = { conditions: { teacherId } };
  const ofVehicle = { conditions: { vehicleId } };
  const { includeFinancicalDocument: withDocuments } = include;

  // The limits differ by kind. Bookings are held to teacher and vehicle, lectures, meetings and
  // theories to the teacher, and student documents to the vehicle. Incomes, expenses and sponsor
  // documents are limited here by the days alone. Lessons and tests are always wanted; one switch
  // governs all five kinds from student invoices to sponsor receipts.
  return {
    lessons: [true, () => lessonsManager.loadEntries({ associations: { studentEntry: booking } })],
    tests: [
      true,
      () =>
        testsManager.loadEntries({ associations: { studentEntry: include.includeEmptyTests ? emptyTest : booking } }),
    ],
    incomes: [
      include.includeIncomes,
      () =>
        incomesManager.loadEntries({ associations: { entry: standing, ...work, client: party, ...incomeDocuments } }),
    ],
    expenses: [
      include.includeExpenses,
      () =>
        expensesManager.loadEntries({
          associations: {
            entry,
            ...work,
            supplier: party,
            expenseInvoice: { associations: { invoice: configs.invoice } },
            expenseReceipt: { associations: { receipt: configs.receipt } },
          },
        }),
    ],
    lectures: [
      include.includeLectures,
      () =>
        lecturesManager.loadEntries({
          fields: ofTeacher,
          associations: {
            entry,
            client: party,
            income: { ...optional, associations: { entry: {}, client: party, ...incomeDocuments } },
          },
        }),
    ],
    meetings: [
      include.includeMeetings,
      () => meetingsManager.loadEntries({ fields: ofTeacher, associations: { entry } }),
    ],
    theories: [
      include.includeTheories,
      () =>
        theorysManager.loadEntries({ associations: { studentEntry: { associations: student, fields: ofTeacher } } }),
    ],
    studentInvoices: [
      withDocuments,
      () => invoicesManager.loadEntries({ fields: ofVehicle, associations: { ...work, student: person, invoice } }),
    ],
    studentReceipts: [
      withDocuments,
      () => receiptsManager.loadEntries({ fields: ofVehicle, associations: { ...work, student: person, receipt } }),
    ],
    charges: [withDocuments, () => chargesManager.loadEntries({ associations: { studentEntry: booking } })],
    sponsorInvoices: [
      withDocuments,
      () => invoicesManager.loadSponsorInvoicesByConfig({ associations: { sponsor: person, invoice } }),
    ],
    sponsorReceipts: [
      withDocuments,
      () => receiptsManager.loadSponsorReceiptsByConfig({ associations: { sponsor: person, receipt } }),
    ],
  };
}

/** The records that a journal is to hold, by their kinds; a kind that isn't wanted is missing. */
export async function loadJournalRecords(
  period: TimeSpan,
  include: JournalChoice,
  selection: Selection,
): Promise<DailyJournalRequest['stores']> {
  // Partial, because a kind that was switched off gets no key at all, which differs from a wanted
  // kind without records.
  const records: Partial<Record<JournalKey, Iterable<Model>>> = {};
  // The kinds load one after another in the order of the table. If one fails, the error goes to
  // the caller, the later ones aren't started and no partial result is returned.
  for (const [key, [isWanted, load]] of Object.entries(loadsOf(period, include, selection))) {
    if (isWanted) records[key as JournalKey] = await load();
  }
  return records;
}
