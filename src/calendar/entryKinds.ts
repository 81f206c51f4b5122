/*
 * Describes in one table each kind of item that the calendar shows, so that callers can load any
 * kind, or follow its events, without knowing its manager. `kind` brings a model, a manager and a
 * pair of events into the common shape of `EntryKind`. On each load an `EntryFilter` becomes a
 * load config through small helpers, which put every condition on the record that holds the field:
 * time and status on the entry, the id on the model, teacher and vehicle on the student entry or
 * the model. `kindOf` leads back from an item to its kind.
 */
import type { EventClass } from '../core/events/event';
import { managerEvents } from '../core/events/managerEvents';
import type { AssociatedConfig, LoadConfig } from '../data/loadConfig';
import type { ModelClass } from '../data/Model';
import type { WeeklySchedulingRequest } from '../database/calendar/entries';
import { chargesManager } from '../managers/ChargesManager';
import { expensesManager } from '../managers/ExpensesManager';
import { incomesManager } from '../managers/IncomesManager';
import { invoicesManager } from '../managers/InvoicesManager';
import { lecturesManager } from '../managers/LecturesManager';
import { lessonsManager } from '../managers/LessonsManager';
import { meetingsManager } from '../managers/MeetingsManager';
import { receiptsManager } from '../managers/ReceiptsManager';
import { testsManager } from '../managers/TestsManager';
import { testsOtherStudentsManager } from '../managers/TestsOtherStudentsManager';
import { theorysManager } from '../managers/TheorysManager';
import { Charge } from '../model/Charge';
import { Entry } from '../model/Entry';
import { Expense } from '../model/Expense';
import { Income } from '../model/Income';
import type { Invoice } from '../model/Invoice';
import type { CalendarItem } from '../model/kinds/CalendarItem';
import { Lecture } from '../model/Lecture';
import { Lesson } from '../model/Lesson';
import { Meeting } from '../model/Meeting';
import { Receipt } from '../model/Receipt';
import type { StudentEntry } from '../model/StudentEntry';
import { StudentInvoice } from '../model/StudentInvoice';
import { StudentReceipt } from '../model/StudentReceipt';
import { Test } from '../model/Test';
import { TestOtherStudents } from '../model/TestOtherStudents';
import { Theory } from '../model/Theory';
import type { RecordStore } from '../platform/RecordStore';

/** Which items to load; what is left out doesn't narrow the choice. */
export interface EntryFilter {
  /**
   * Zero counts as left out, because `only` tests for a truthy id.
   */
  id?: number;
  /**
   * Works only together with `finish`; one without the other sets no limit of time.
   */
  start?: Date;
  finish?: Date;
  /**
   * Leaves out both cancelled statuses, the charged one too.
   */
  hideCancelledEntries?: boolean;
  /**
   * An empty list is not the same as none: `[]` still narrows the choice to items whose teacher id
   * is 0, while undefined lets all teachers through. The same holds for vehicles.
   */
  selectedTeacherIds?: readonly number[] | undefined;
  selectedVehicleIds?: readonly number[] | undefined;
}

/**
 * The config is missing here because each kind builds its own from the filter; a caller that
 * handles all kinds alike can't name the model it would belong to.
 */
type SchedulingRequest = Omit<WeeklySchedulingRequest<never>, 'loadConfig'>;

/** One kind of calendar item: how the calendar loads it, and what tells that there is a new one or a changed one. */
export interface EntryKind {
  /**
   * `kindOf` also recognises items by this class and takes the first match in the table, so a
   * model that extends another kind's model would have to stand ahead of it.
   */
  model: ModelClass<CalendarItem>;
  created: EventClass;
  edited: EventClass;
  /** The id of the record that one of these events is about. */
  idOf(event: object): number;
  /**
   * The conditions add up: with both an id and a range of time, an item outside the range isn't
   * found even by its id.
   */
  load(filter: EntryFilter): Promise<Iterable<CalendarItem>>;
  /** What concerns the student, the teacher or the vehicle that is being scheduled. */
  loadForScheduling(request: SchedulingRequest, filter: EntryFilter): Promise<Iterable<CalendarItem>>;
}

/**
 * What a manager must offer to serve a kind. `C` ties the config that goes in to the items that
 * come out.
 */
interface Service<C extends ModelClass<CalendarItem>> {
  loadEntries(config: LoadConfig<C>): Promise<RecordStore<InstanceType<C>>>;
  /**
   * A manager may do without this; `loadForScheduling` then falls back on `loadEntries`.
   */
  loadEntriesForWeeklySchedulingView?(request: WeeklySchedulingRequest<C>): Promise<RecordStore<InstanceType<C>>>;
}

/**
 * Joins the parts of one kind. `C` makes the config fit the model and `F` makes `idOf` fit both
 * events, so each call is checked by itself. The result names neither type, which lets kinds with
 * different models and events stand side by side in one table.
 */
function kind<C extends ModelClass<CalendarItem>, F extends object>(
  model: C,
  service: Service<C>,
  [created, edited]: [EventClass<F>, EventClass<F>],
  idOf: (event: F) => number | undefined,
  configure: (filter: EntryFilter) => LoadConfig<C>,
): EntryKind {
  return {
    model,
    created,
    edited,
    // The cast holds only while callers pass events of this very kind, since the common type knows
    // them just as objects. An event that carries no id gives 0.
    idOf: (event) => idOf(event as F) ?? 0,
    load: (filter) => service.loadEntries(configure(filter)),
    loadForScheduling: (request, filter) => {
      const loadConfig = configure(filter);
      // Where the manager has no load for scheduling, the filter alone decides and `request` is
      // not used. The same config serves both ways, so the filter's limits hold in either case.
      return (
        service.loadEntriesForWeeklySchedulingView?.({ ...request, loadConfig }) ?? service.loadEntries(loadConfig)
      );
    },
  };
}

/**
 * Goes on the model's own fields, never on its entry, whose id is another one. An id of 7 gives `{
 * id: { equals: 7 } }`; none gives no condition.
 */
const only = ({ id }: EntryFilter) => (id ? { id: { equals: id } } : {});

/** An item without a teacher or a vehicle concerns all of them. */
const chosen = (ids: readonly number[] | undefined) => (ids ? { containedIn: [0, ...ids] } : {});

/**
 * Teachers 3 and 8 become `containedIn: [0, 3, 8]`, the 0 standing for items without a teacher.
 * Used alone for meetings and lectures, which the choice of vehicles therefore doesn't narrow.
 * Tests of other students use neither this nor the next helper.
 */
const ofTeacher = ({ selectedTeacherIds }: EntryFilter) => ({ teacherId: chosen(selectedTeacherIds) });
const ofTeacherAndVehicle = (filter: EntryFilter) => ({
  ...ofTeacher(filter),
  vehicleId: chosen(filter.selectedVehicleIds),
});

/**
 * The limits on the entry that holds an item's time and status. Each condition drops out by
 * itself, as spreading undefined or false adds nothing, so `slot({})` sets no limit at all.
 */
const slot = ({ start, finish, hideCancelledEntries }: EntryFilter): AssociatedConfig<typeof Entry> => ({
  fields: {
    conditions: {
      ...(start && finish && { start: { between: [start, finish] } }),
      ...(hideCancelledEntries && { status: { not: [Entry.STATUS_CANCELLED, Entry.STATUS_CANCELLED_CHARGED] } }),
    },
  },
});

/**
 * Marks an association that an item may lack, such as the place of a lesson.
 */
const optional = { optional: true };
/**
 * Loads the person behind a student, tester, client or the like. In `{ ...person, optional: true
 * }` it is that outer record which may be missing, not the person within it.
 */
const person = { associations: { person: {} } };

/**
 * The limits fall on the receipt's own entry. Incomes pass `{}` instead, because their time and
 * status are already limited on the entry of the income itself.
 */
const receipt = (filter: EntryFilter): AssociatedConfig<typeof Receipt> => ({
  associations: { entry: slot(filter), ...Receipt.WITH_PAYMENTS },
  custom: { loadReceiptNumber: true },
});

/**
 * Only the invoice's entry is limited. The receipt is optional, since a plain invoice has none,
 * and its entry is loaded without conditions so that the filter isn't applied to it a second time.
 */
const invoice = (filter: EntryFilter): AssociatedConfig<typeof Invoice> => ({
  // An invoice-receipt has one number, the invoice's.
  associations: {
    entry: slot(filter),
    receipt: { associations: { entry: {}, ...Receipt.WITH_PAYMENTS }, optional: true },
  },
  custom: { loadInvoiceNumber: true },
});

/** The invoice-receipt with which an entry was paid. */
const studentInvoice = { optional: true, associations: { invoice: invoice({}) } };

/**
 * Serves the kinds whose time hangs on a student entry: lessons, tests, theories and charges.
 * Teacher and vehicle are conditions of the student entry here, while the id stays with the model.
 * The caller's associations are spread last, so one named `entry` or `studentFile` would replace
 * the one given here and lose its limits.
 */
const studentEntry = (
  filter: EntryFilter,
  associations: AssociatedConfig<typeof StudentEntry>['associations'],
): AssociatedConfig<typeof StudentEntry> => ({
  associations: {
    entry: slot(filter),
    studentFile: { optional: true, associations: { student: person } },
    ...associations,
  },
  fields: { conditions: ofTeacherAndVehicle(filter) },
});

/**
 * One pair for each kind, handed to `kind` with the created event first. The order matters: both
 * have the same type there, so the types alone don't tell a swapped pair. What the events carry
 * differs from kind to kind, which is why each kind brings its own way to read the id.
 */
const {
  LessonCreated,
  LessonEdited,
  TestCreated,
  TestEdited,
  TestOtherStudentsCreated,
  TestOtherStudentsEdited,
  MeetingCreated,
  MeetingEdited,
  LectureCreated,
  LectureEdited,
  TheoryCreated,
  TheoryEdited,
  StudentInvoiceCreated,
  StudentInvoiceEdited,
  StudentReceiptCreated,
  StudentReceiptEdited,
  ChargeCreated,
  ChargeEdited,
  ExpenseCreated,
  ExpenseEdited,
  IncomeCreated,
  IncomeEdited,
} = managerEvents;

/** All that the calendar shows. Signatures are never loaded with it. */
export const entryKinds = {
  lessons: kind(
    Lesson,
    lessonsManager,
    [LessonCreated, LessonEdited],
    ({ lessonId, lesson }) => lessonId ?? lesson?.id,
    (filter) => ({
      associations: { studentEntry: studentEntry(filter, { place: optional, vehicle: optional, studentInvoice }) },
      fields: { conditions: only(filter) },
    }),
  ),
  tests: kind(
    Test,
    testsManager,
    [TestCreated, TestEdited],
    ({ testId, test }) => testId ?? test?.id,
    (filter) => ({
      associations: {
        tester: { ...person, optional: true },
        professional: { ...person, optional: true },
        studentEntry: studentEntry(filter, { place: optional, vehicle: optional, studentInvoice }),
      },
      fields: { conditions: only(filter) },
    }),
  ),
  testsOtherStudents: kind(
    TestOtherStudents,
    testsOtherStudentsManager,
    [TestOtherStudentsCreated, TestOtherStudentsEdited],
    ({ testOtherStudentsId, testOtherStudents }) => testOtherStudentsId ?? testOtherStudents?.id,
    (filter) => ({
      associations: {
        entry: slot(filter),
        professional: { ...person, optional: true },
        otherStudent: { ...person, optional: true },
        place: optional,
      },
      fields: { conditions: only(filter) },
    }),
  ),
  meetings: kind(
    Meeting,
    meetingsManager,
    [MeetingCreated, MeetingEdited],
    ({ meetingId, meeting }) => meetingId ?? meeting?.id,
    (filter) => ({
      associations: { entry: slot(filter) },
      fields: { conditions: { ...only(filter), ...ofTeacher(filter) } },
    }),
  ),
  lectures: kind(
    Lecture,
    lecturesManager,
    [LectureCreated, LectureEdited],
    ({ lectureId, lecture }) => lectureId ?? lecture?.id,
    (filter) => ({
      associations: {
        entry: slot(filter),
        client: { ...person, optional: true },
        income: {
          optional: true,
          associations: { incomeInvoice: { associations: { invoice: { custom: { loadInvoiceNumber: true } } } } },
        },
      },
      fields: { conditions: { ...only(filter), ...ofTeacher(filter) } },
    }),
  ),
  theories: kind(
    Theory,
    theorysManager,
    [TheoryCreated, TheoryEdited],
    ({ theoryId, theory }) => theoryId ?? theory?.id,
    (filter) => ({
      associations: { studentEntry: studentEntry(filter, { place: optional, studentInvoice }) },
      fields: { conditions: only(filter) },
    }),
  ),
  studentInvoices: kind(
    StudentInvoice,
    invoicesManager,
    [StudentInvoiceCreated, StudentInvoiceEdited],
    (event) => event.studentInvoiceId,
    (filter) => ({
      associations: { student: { ...person, optional: true }, invoice: invoice(filter) },
      fields: { conditions: { ...only(filter), ...ofTeacherAndVehicle(filter) } },
    }),
  ),
  studentReceipts: kind(
    StudentReceipt,
    receiptsManager,
    [StudentReceiptCreated, StudentReceiptEdited],
    (event) => event.studentReceiptId,
    (filter) => ({
      associations: { student: { ...person, optional: true }, receipt: receipt(filter) },
      fields: { conditions: { ...only(filter), ...ofTeacherAndVehicle(filter) } },
    }),
  ),
  charges: kind(
    Charge,
    chargesManager,
    [ChargeCreated, ChargeEdited],
    ({ chargeId, charge }) => chargeId ?? charge?.id,
    (filter) => ({
      associations: { studentEntry: studentEntry(filter, { vehicle: optional }) },
      fields: { conditions: only(filter) },
    }),
  ),
  expenses: kind(
    Expense,
    expensesManager,
    [ExpenseCreated, ExpenseEdited],
    (event) => event.entry?.id,
    (filter) => ({
      associations: {
        entry: slot(filter),
        supplier: { ...person, optional: true },
        expenseInvoice: { associations: { invoice: { associations: { receipt: optional } } } },
        expenseReceipt: { associations: { receipt: {} } },
      },
      fields: { conditions: { ...only(filter), ...ofTeacherAndVehicle(filter) } },
    }),
  ),
  incomes: kind(
    Income,
    incomesManager,
    [IncomeCreated, IncomeEdited],
    (event) => event.income?.id,
    (filter) => ({
      associations: {
        entry: slot(filter),
        client: { ...person, optional: true },
        incomeInvoice: { associations: { invoice: invoice({}) } },
        incomeReceipt: { associations: { receipt: receipt({}) } },
      },
      fields: { conditions: { ...only(filter), ...ofTeacherAndVehicle(filter) } },
    }),
  ),
} satisfies Record<string, EntryKind>;

/**
 * The names come from the table's own keys, so a new kind is known here at once. This works
 * because the table is checked with `satisfies`; annotated as a `Record<string, EntryKind>`, its
 * keys would widen to any string, and a misspelt name in a list such as `LASTING` would pass.
 */
export type EntryKindName = keyof typeof entryKinds;

/** The kinds that take time. */
export const LASTING = [
  'lessons',
  'tests',
  'testsOtherStudents',
  'meetings',
  'lectures',
  'theories',
] as const satisfies readonly EntryKindName[];

/** Whatever the calendar shows is of one of its kinds. */
export const kindOf = (item: CalendarItem): EntryKind =>
  Object.values<EntryKind>(entryKinds).find(({ model }) => item instanceof model)!;
