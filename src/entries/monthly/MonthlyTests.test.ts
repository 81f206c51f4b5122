/*
 * Works the screen that allots the tests of a month to students, from the choice of the month to
 * the stored rows. The clock is set to March 2031, and the setup provides a teacher, a vehicle, an
 * agreement and a standard time for the tests to share. `openMonth` must come before `choose`,
 * which relies on the navigation it sets, and `settles` must follow a choice that is to be
 * accepted, since a seat takes its student only after a while. `stored` then shows what reached
 * the database.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { hear } from '../../../test/heard';
import { anAgreement, anInvoice, aStudent, aTeacher, aTest, at, aVehicle, emptySchool } from '../../../test/school';
import { acknowledge, arrives, startScreens } from '../../../test/screens';
import { controllerEvents } from '../../core/events/controllerEvents';
import { eventCentral } from '../../core/events/EventCentral';
import { UserError } from '../../core/UserError';
import { database } from '../../database/Database';
import { testsManager } from '../../managers/TestsManager';
import { StandardTestTime } from '../../model/StandardTestTime';
import type { Student } from '../../model/Student';
import { Test } from '../../model/Test';
import type { NavigationView } from '../../platform/ui';
import { fill, press } from '../../platform/ui/testing';
import type { Screen } from '../../ui/Screen';
import { TestSeat } from './TestSeat';

const { MonthlyTestsRequested, StudentSelected, TestAllocatedPerStudent, TestAllocationsCreated } = controllerEvents;
const MONTH = '2031-03';
const SUNDAY = 0;
const [RESERVATION, COMPLETE, CANCELLED, CANCELLED_CHARGED] = [1, 2, 3, 4];

let navigation: NavigationView;
let course: { defaultTeacherId: number; defaultVehicleId: number };
let agreementId: number;

beforeEach(async () => {
  // Without fake timers this changes the date alone, so the waiting in these tests still runs in
  // real time.
  vi.setSystemTime(new Date(`${MONTH}-01 09:00`));
  await emptySchool();
  course = { defaultTeacherId: (await aTeacher({ isActive: 1 })).id, defaultVehicleId: (await aVehicle()).id };
  // The price of 300 is what a newly allotted test should cost; tests that are booked beforehand
  // at 250 can be told from it.
  ({ id: agreementId } = await anAgreement({ agreementType: 1 }, [{ clauseType: 2, price: 300 }]));
  // One press on this standard time adds ten seats, from 08:00 on Sundays.
  await new StandardTestTime({ day: SUNDAY, timeInMinutes: 8 * 60, numTests: 10 }).save();
  // Vitest runs the returned function after the test, which gives the real clock back even when
  // the test fails.
  return () => vi.useRealTimers();
});

const aLearner = (firstName: string, birthDate = at('2005-01-01')): Promise<Student> =>
  aStudent({ agreementId, student: { birthDate }, person: { firstName }, file: course });

async function openMonth(): Promise<Screen> {
  navigation = await startScreens();
  eventCentral.fire(null, new MonthlyTestsRequested());
  await vi.waitFor(() => press('אישור'));
  return arrives(navigation, 'הקצאת טסטים');
}

/**
 * Returns once the month's screen is back, which may be before the seat has accepted or refused
 * the student.
 */
async function choose(seat: TestSeat, student: Student): Promise<void> {
  seat.querySelector<HTMLElement>('.field-button')!.click();
  (await arrives(navigation, 'בחר תלמיד')).fire(new StudentSelected({ studentId: student.id }));
  await arrives(navigation, 'הקצאת טסטים');
}

const settles = (seat: TestSeat, student: Student) =>
  vi.waitFor(() => expect(seat.value?.id).toBe(student.id), { timeout: 10_000, interval: 5 });

/**
 * Rows come in the order in which the tests were inserted, not by their start, so the expectations
 * below depend on the order of booking.
 */
async function stored() {
  const { rows } = await database.query(`
    SELECT start, status, studentFileId, price, comment, coronaSignature FROM tests
    JOIN studentEntries ON studentEntries.rowid = studentEntryId
    JOIN entries ON entries.rowid = entryId ORDER BY tests.rowid`);
  return rows.map(([start, status, studentFileId, price, comment, signature]) => {
    return { start, status, studentFileId, price, comment, signature };
  });
}

test('twenty students get the tests of a month in one pass, all of them or none', async () => {
  const students: Student[] = [];
  for (let number = 1; number <= 20; number++) students.push(await aLearner(`תלמיד ${number}`));
  // Eleven years old in March 2031, and so refused, while the other learners are twenty-six.
  const child = await aLearner('קטנה', at('2020-01-01'));
  const screen = await openMonth();
  // The later Sunday is added first, yet the seats must stand by date: the first ten on the 2nd,
  // the last ten on the 9th.
  for (const day of [9, 2]) {
    press('הוסף שעה סטנדרטית');
    await vi.waitFor(() => press(`ראשון, ${day} מרץ, 08:00`));
    await vi.waitFor(() => expect(screen.all(TestSeat)).toHaveLength(day === 9 ? 10 : 20));
  }
  const seats = screen.all(TestSeat);
  await choose(seats[0]!, child);
  await acknowledge('אינך רשאי לשבצו לטסט');
  // The refusal leaves the seat empty, ready for the first of the twenty.
  expect(seats[0]!.value).toBeNull();
  for (const [index, student] of students.entries()) {
    await choose(seats[index]!, student);
    await settles(seats[index]!, student);
  }
  // No seat is named, and the note goes to the last of the twenty, as the stored comments show.
  fill('הערה', 'אחרון');

  // Keeps hold of the real method before the spy replaces it, so that the first nineteen calls can
  // still store their tests.
  const save = testsManager.save.bind(testsManager);
  let saved = 0;
  const saving = vi.spyOn(testsManager, 'save').mockImplementation((...item) => {
    if (++saved === 20) throw new UserError('המכשיר מלא');
    return save(...item);
  });
  press('אישור');
  await acknowledge('המכשיר מלא');
  // The twentieth failure must undo the nineteen that went before, while the seats keep their
  // students so that the same screen can be confirmed again.
  expect([await stored(), seats.map(({ value }) => value?.id)]).toEqual([[], students.map(({ id }) => id)]);
  saving.mockRestore();
  // Listens from the second attempt on, so the list holds just what a successful one fires: one
  // event of each kind for all twenty tests.
  const heard = hear(TestAllocationsCreated, TestAllocatedPerStudent);
  press('אישור');
  await vi.waitFor(() => expect(screen.isDestroyed).toBe(true), 10_000);
  const tests = await stored();
  expect(tests.map(({ studentFileId }) => studentFileId)).toEqual(students.map(({ files }) => files.first()!.id));
  expect(tests[1]).toMatchObject({ start: at(`${MONTH}-02 08:30`), status: RESERVATION, price: 300, comment: '' });
  // The tenth seat of a day starts nine half hours after 08:00, at 12:30.
  expect(tests[19]).toMatchObject({ start: at(`${MONTH}-09 12:30`), comment: 'אחרון' });
  expect(heard.map(({ name }) => name)).toEqual(['TestAllocationsCreated', 'TestAllocatedPerStudent']);
});

test('booked tests are cancelled, vacated or given to another student; what was held or billed stays', async () => {
  const [noa, dan] = [await aLearner('נועה'), await aLearner('דן')];
  const [fileId, other] = [noa, dan].map(({ files }) => files.first()!.id) as [number, number];
  const book = (day: number, status = RESERVATION) =>
    aTest({ fileId, start: `${MONTH}-0${day} 10:00`, minutes: 30, status, price: 250 });
  // Booked in the order of their days, so a seat's position is also that of its stored row:
  // `seats[0]` is the 2nd and `seats[7]` the 9th.
  const [given] = [await book(2), await book(3), await book(4), await book(5), await book(6, COMPLETE)];
  const billed = await book(7);
  await book(8);
  await book(9, CANCELLED_CHARGED);
  const invoice = await anInvoice({ studentId: noa.id, start: MONTH, sum: 250, withReceipt: true });
  billed.getStudentEntry().studentInvoiceId = invoice.id;
  // Belongs to the student who had the test, and must not pass to the one who gets it.
  given.getStudentEntry().coronaSignature = 'data:image/png;base64,AA';
  for (const one of [billed, given]) await one.getStudentEntry().save();

  const screen = await openMonth();
  const seats = screen.all(TestSeat);
  press('בטל טסט', seats[0]);
  await vi.waitFor(() => expect(seats[0]!.classList).toContain('cancelled'));
  // Giving a cancelled test to another student makes it a reservation again, in the same row.
  await choose(seats[0]!, dan);
  await settles(seats[0]!, dan);
  press('בטל טסט', seats[1]);
  press('הסר תלמיד', seats[2]);
  press('בטל טסט', seats[3]);
  // The second press takes the cancellation back, so the first must have shown its effect before
  // it comes.
  await vi.waitFor(() => expect(seats[3]!.classList).toContain('cancelled'));
  press('בטל טסט', seats[3]);
  expect([seats[4]!.disabled, seats[4]!.textContent]).toEqual([
    true,
    expect.stringContaining('נועה לוי --- בוצע, לא ידוע'),
  ]);
  // A test on an invoice keeps its student; the press brings up a message instead.
  press('הסר תלמיד', seats[5]);
  await acknowledge('הטסט מופיע בחשבונית');
  await choose(seats[6]!, dan);
  await settles(seats[6]!, dan);
  // Cancelling after another student was chosen drops that choice: the row is stored as cancelled
  // for the student who had it.
  press('בטל טסט', seats[6]);
  press('בטל טסט', seats[7]);
  await vi.waitFor(() => expect(seats.map((seat) => seat.matches('.cancelled')).slice(6)).toEqual([true, true]));
  press('אישור');
  await vi.waitFor(() => expect(screen.isDestroyed).toBe(true), 10_000);
  const tests = await stored();
  // Removing a student makes two rows of one test: the third is cancelled in the student's name,
  // and a ninth is added at the same time for nobody. The charged cancellation of the 9th has
  // become a plain one.
  expect(tests.map(({ status, studentFileId }) => [status, studentFileId])).toEqual([
    [RESERVATION, other],
    [CANCELLED, fileId],
    [CANCELLED, fileId],
    [RESERVATION, fileId],
    [COMPLETE, fileId],
    [RESERVATION, fileId],
    [CANCELLED, fileId],
    [CANCELLED, fileId],
    [RESERVATION, 0],
  ]);
  expect(tests[0]).toMatchObject({ price: 300, signature: '' });
  expect(tests[8]).toMatchObject({ start: at(`${MONTH}-04 10:00`) });
  expect(await database.number('SELECT count(*) FROM tests WHERE passed = ?', [Test.UNKNOWN])).toBe(9);
});

test('who has no pickup place gets that of a test without a student, not that of the student before', async () => {
  const [noa, dan] = [await aLearner('נועה'), await aLearner('דן')];
  // Stores the same pickup place for both tests, so that the outcome can differ only by whether
  // the test had a student.
  const book = async (day: number, fileId: number) => {
    const test = await aTest({ fileId, start: `${MONTH}-0${day} 10:00`, minutes: 30, status: RESERVATION });
    test.getStudentEntry().pickupPlaceId = 7;
    await test.getStudentEntry().save();
  };
  await book(2, 0);
  await book(3, noa.files.first()!.id);
  const screen = await openMonth();
  for (const seat of screen.all(TestSeat)) {
    await choose(seat, dan);
    await settles(seat, dan);
  }
  press('אישור');
  await vi.waitFor(() => expect(screen.isDestroyed).toBe(true), 10_000);
  // The test without a student keeps its place 7 for the new one; the other loses it, because that
  // 7 was the former student's.
  expect(await database.values('SELECT pickupPlaceId FROM studentEntries ORDER BY rowid')).toEqual([7, 0]);
});

// The three changes are made to the stored test after the screen has read it; only the first uses
// the file that is passed.
test.each<[what: string, change: (test: Test, fileId: number) => unknown]>([
  ['was given to someone else', (test, fileId) => Object.assign(test.getStudentEntry(), { studentFileId: fileId })],
  ['was cancelled', (test) => test.setStatus(CANCELLED)],
  ['was held', (test) => test.setStatus(COMPLETE)],
])('a test that %s while the month stood open is not given away', async (_, change) => {
  const [noa, dan] = [await aLearner('נועה'), await aLearner('דן')];
  const test = await aTest({ fileId: 0, start: `${MONTH}-02 10:00`, minutes: 30, status: RESERVATION });
  const screen = await openMonth();
  const [seat] = screen.all(TestSeat);
  await choose(seat!, dan);
  await settles(seat!, dan);
  change(test, noa.files.first()!.id);
  await testsManager.save(test);
  const before = await stored();
  press('אישור');
  await acknowledge('הטסט ב-02/03/2031 10:00 השתנה בינתיים');
  // The whole allotment is refused, so the rows stay as the other change left them.
  expect(await stored()).toEqual(before);
});

test('a month that is asked for again brings back its screen, with the rows that were not stored yet', async () => {
  const month = await openMonth();
  month.click();
  // A later day of the same month, so that confirming the picker asks for March again.
  vi.setSystemTime(new Date(`${MONTH}-02 17:30`));
  eventCentral.fire(null, new MonthlyTestsRequested());
  // Holds on to this very picker, so that the wait below ends when it has left the page.
  const picker = await vi.waitFor(() => document.querySelector('dialog[open]')!.parentElement!);
  press('אישור');
  await vi.waitFor(() => expect(picker.isConnected).toBe(false));
  await arrives(navigation, month.title);
  // Compares the screen itself and not just its title: a second screen for the month, or a new one
  // in its place, would fail here.
  expect(navigation.views.filter(({ title }) => title === month.title)).toEqual([month]);
});
