/*
 * Asks to give an entry to another student and checks what the new booking takes from the entry,
 * from the student and from the agreement. Both students share one agreement and the same
 * defaults, and `danasLesson` differs from these on purpose, so a value tells where it came from.
 * `give` starts the switch and picks the student, the tests answer the dialogs that follow, and
 * `items` reads the result, the old row before its copy.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { hear } from '../../test/heard';
import {
  aLesson,
  anAgreement,
  anInvoice,
  aStudent,
  aTest,
  aTheory,
  at,
  aVehicle,
  emptySchool,
} from '../../test/school';
import { showScreens } from '../../test/screens';
import { controllerEvents } from '../core/events/controllerEvents';
import { eventCentral } from '../core/events/EventCentral';
import { managerEvents } from '../core/events/managerEvents';
import type { Database } from '../database/Database';
import { settingsManager } from '../managers/SettingsManager';
import { studentsManager } from '../managers/StudentsManager';
import { Agreement } from '../model/Agreement';
import { AgreementDateRange } from '../model/AgreementDateRange';
import type { CalendarItem } from '../model/kinds/CalendarItem';
import type { Lesson } from '../model/Lesson';
import type { Student } from '../model/Student';
import { TestFailureReason } from '../model/TestFailureReason';
import { press, seen } from '../platform/ui/testing';
import type { Screen } from '../ui/Screen';

const { TYPE_LESSON, TYPE_TEST, TYPE_THEORY } = AgreementDateRange;

let db: Database;
let dana: Student;
let eli: Student;

beforeEach(async () => {
  vi.spyOn(console, 'warn').mockImplementation(() => {});
  db = await emptySchool();
  await settingsManager.init();
  // These prices differ from the 90 of `danasLesson`, so a copy shows whether its price was taken
  // from the agreement.
  const { id: agreementId } = await anAgreement({ agreementType: Agreement.AGREEMENT_TYPE_SIMPLE }, [
    { clauseType: TYPE_LESSON, price: 150 },
    { clauseType: TYPE_TEST, price: 400 },
    { clauseType: TYPE_THEORY, price: 60 },
  ]);
  // Teacher 7 is the files' default, while the entries are booked with teacher 5 where it matters
  // which one is kept.
  const file = { defaultTeacherId: 7, defaultVehicleId: (await aVehicle()).id };
  const student = { birthDate: at('2005-01-01'), pickupPlaceId: 3 };
  dana = await aStudent({ agreementId, student, file });
  eli = await aStudent({ agreementId, student, file });
  await studentsManager.init();
});

const fileOf = (student: Student) => student.files.first()!;

/** Asks for another student, and chooses this one where a list opens. */
async function give(entry: CalendarItem, student: Student) {
  // Either a list opens as a second view or a dialog refuses at once. In the second case there is
  // nobody to choose, and the dialog is left for the test to read.
  const navigation = await showScreens();
  eventCentral.fire(null, new controllerEvents.SwitchEntryStudentRequested({ entry, usePlainList: true }));
  await vi.waitFor(() => expect(navigation.views.length > 1 || seen('dialog') !== undefined).toBe(true), 5000);
  if (navigation.views.length === 1) return;
  // Stands in for a tap in the list: the screen on top fires the choice itself.
  (navigation.activeView as Screen).fire(new controllerEvents.StudentSelected({ studentId: student.id }));
}

/**
 * Each row is an array in the order of the selected columns, so index 0 is the student's file, 1
 * the status and 2 the price. Sorting by rowid puts a copy after its original.
 */
const items = async () =>
  (
    await db.query(
      `SELECT studentFileId, status, price, teacherId, vehicleId, pickupPlaceId, studentInvoiceId, coronaSignature
       FROM studentEntries JOIN entries ON entries.rowid = entryId ORDER BY studentEntries.rowid`,
    )
  ).rows;

/** A reservation of Dana's with teacher 5, for which she has signed. */
async function danasLesson(): Promise<Lesson> {
  const lesson = await aLesson({
    fileId: fileOf(dana).id,
    start: '2026-03-02 09:00',
    status: 1,
    price: 90,
    teacherId: 5,
  });
  // Signed before the switch, so that a copy which took the signature along would be noticed.
  lesson.getStudentEntry().coronaSignature = 'data:image/png;base64,AA';
  return lesson.saveIncludingHasOneAssociations();
}

test('a lesson is cancelled, and booked anew for the other student', async () => {
  const heard = hear(managerEvents.LessonEdited, managerEvents.LessonCreated);
  await give(await danasLesson(), eli);
  // The dialog stands open until it is answered, so it is awaited and closed before the rows are
  // read.
  await vi.waitFor(() => expect(seen('dialog')?.textContent).toContain('פגי תוקף'));
  press('אישור');
  const [old, copy] = await items();
  // The old row stays with Dana's file and only its status moves, from 1 to 3.
  expect(old!.slice(0, 2)).toEqual([fileOf(dana).id, 3]);
  // The copy starts at status 1 with the agreement's 150 instead of 90. It keeps teacher 5
  // although Eli's default is 7, takes Eli's vehicle and pickup place, and has neither invoice nor
  // signature.
  expect(copy).toEqual([fileOf(eli).id, 1, 150, 5, fileOf(eli).defaultVehicleId, 3, 0, '']);
  expect(heard.map(({ name }) => name)).toEqual(['LessonEdited', 'LessonCreated']);
});

test('a theory lesson takes no vehicle from its new student', async () => {
  const theory = await aTheory({ fileId: fileOf(dana).id, start: '2026-03-02 09:00', status: 1, teacherId: 5 });
  await give(theory, eli);
  await vi.waitFor(() => expect(seen('dialog')?.textContent).toContain('פגי תוקף'));
  press('אישור');
  // The vehicle and the pickup place are 0 although Eli has both; the price is the agreement's 60
  // for theory.
  expect((await items())[1]).toEqual([fileOf(eli).id, 1, 60, 5, 0, 0, 0, '']);
});

test('an internal test takes along what the examiner found wrong', async () => {
  const failed = await aTest({ fileId: fileOf(dana).id, start: '2026-03-02 09:00', isInternal: 1, passed: 0 });
  await new TestFailureReason({ testId: failed.id, failureReasonId: 4, severity: 2 }).save();
  await give(failed, eli);
  await vi.waitFor(() => expect(seen('dialog')?.textContent).toContain('פגי תוקף'));
  press('אישור');
  const { rows } = await db.query('SELECT testId, failureReasonId, severity FROM testFailureReasons');
  // The copy is the next test stored, hence `failed.id + 1`. The reason is copied, not moved: the
  // first test keeps its own.
  expect(rows).toEqual([
    [failed.id, 4, 2],
    [failed.id + 1, 4, 2],
  ]);
});

test('a lesson goes to nobody whose credit limit forbids it', async () => {
  // Without a WHERE this reaches both students, so Eli is under the limit too.
  await db.query('UPDATE students SET obligo = 2');
  const lesson = await danasLesson();
  // Changes the stored row only; the `lesson` object passed on is not reloaded here.
  await db.query('UPDATE entries SET start = ?, finish = ?', [at('2031-03-02 09:00'), at('2031-03-02 09:40')]);
  await give(lesson, eli);
  await vi.waitFor(() => expect(seen('dialog')?.textContent).toContain('לא ניתן לקבוע: התלמיד יחרוג'));
  press('אישור');
  // One row means that no copy was booked.
  expect(await items()).toHaveLength(1);
});

test('where the new lesson can’t be stored the old one stands', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {});
  const lesson = await danasLesson();
  // Set up only after Dana's lesson is stored, as it refuses every further insert into `lessons`,
  // her own included.
  await db.executeQuery("CREATE TRIGGER full BEFORE INSERT ON lessons BEGIN SELECT raise(ABORT, 'disk full'); END");
  await give(lesson, eli);
  await vi.waitFor(() => expect(seen('dialog')?.textContent).toContain('הפעולה נכשלה, הנתונים לא נשמרו'));
  press('אישור');
  // The cancelling must not outlast the failed booking: the row is still Dana's, with status 1,
  // and there is no second one.
  expect((await items()).map(([file, status]) => [file, status])).toEqual([[fileOf(dana).id, 1]]);
});

test('what is on an invoice stays', async () => {
  const lesson = await danasLesson();
  const invoice = await anInvoice({ studentId: dana.id, start: '2026-03-02 10:00', sum: 90, withReceipt: true });
  // The invoice is linked by hand and saved, since the refusal depends on the entry's
  // `studentInvoiceId`.
  lesson.getStudentEntry().studentInvoiceId = invoice.id;
  await lesson.saveIncludingHasOneAssociations();
  await give(lesson, eli);
  await vi.waitFor(() => expect(seen('dialog')?.textContent).toContain('הרשומה מופיעה בחשבונית'));
  press('אישור');
  expect(await items()).toHaveLength(1);
});

test('a test without a student becomes that of the one chosen', async () => {
  for (const date of ['dmvDate', 'eyeDate', 'theoryDate', 'physicalDate'] as const)
    fileOf(eli)[date] = at('2026-02-01');
  await fileOf(eli).save();
  // File 0 stands for no student, so there is nobody to cancel the test for.
  const free = await aTest({ fileId: 0, start: '2026-03-02 12:00', isInternal: 0 });
  const heard = hear(controllerEvents.TestAllocatedPerStudent);
  await give(free, eli);
  // Any number of dialogs may come before the event, so each retry closes the one it finds and
  // looks again.
  await vi.waitFor(async () => {
    if (seen('dialog')) press('אישור');
    expect(heard).toHaveLength(1);
  });
  expect(heard[0]!.event.testId).toBe(free.id);
  // Still a single row: the same test now has Eli's file, the agreement's 400 and the file's
  // default teacher and vehicle.
  expect((await items()).map((item) => item.slice(0, 5))).toEqual([
    [fileOf(eli).id, 1, 400, 7, fileOf(eli).defaultVehicleId],
  ]);
});
