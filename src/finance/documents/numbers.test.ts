/*
 * Drives the document screens to prove that numbers follow the dates without gap or double, that a
 * failed save leaves nothing behind, and that changes made meanwhile are not overwritten. Each
 * test starts from an empty school with one active student. Documents come from the test helpers
 * or from a filled screen, while SQL run beside an open screen plays the failure or the other
 * user. For a new document the order is open, confirm, finish; the database is read after that.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { aLesson, anInvoice, aReceipt, aStudent, aTeacher, at, aVehicle, emptySchool } from '../../../test/school';
import { acknowledge, arrives, openScreen, startScreens } from '../../../test/screens';
import { calendarEvents } from '../../core/events/calendarEvents';
import { controllerEvents } from '../../core/events/controllerEvents';
import type { Database } from '../../database/Database';
import { receiptsManager } from '../../managers/ReceiptsManager';
import { Entry } from '../../model/Entry';
import type { Student } from '../../model/Student';
import type { NavigationView } from '../../platform/ui';
import { fill, press } from '../../platform/ui/testing';

const YEAR = 365 * 86_400;

let db: Database;
let noa: Student;
let navigation: NavigationView;

beforeEach(async () => {
  db = await emptySchool();
  noa = await aStudent({ file: { active: 1 } });
  navigation = await startScreens();
});

const open = (entryType = 'studentReceipt', date = '2026-03-05 10:00', more: object = {}) =>
  openScreen(
    navigation,
    new calendarEvents.EntryCreationRequested({
      entryType,
      entryDateAndTime: new Date(date),
      studentId: noa.id,
      ...more,
    }),
  );
/**
 * The awaited text is the end of both questions in confirmTotal.ts, so this works with and without
 * the warning about the limit.
 */
const confirm = async () => {
  press('אישור');
  await acknowledge('האם להמשיך?', 'כן');
};
/**
 * Declines to send the document and waits for the calendar. A test that read the database before
 * this could look while the save is still running.
 */
const finish = async () => {
  await acknowledge('שליחת מסמך כספי', 'ביטול');
  await arrives(navigation, 'יומן');
};
const issue = async (...request: Parameters<typeof open>) => {
  await open(...request);
  fill('סכום', 50);
  await confirm();
  await finish();
};

/** The numbers of the receipts that stand, by their dates. */
const numbers = async () => {
  // The number has to be asked for in the load configuration, beside the entry whose start is
  // needed for sorting.
  const receipts = await db.loadStudentReceiptsByConfig({
    associations: { receipt: { associations: { entry: {} }, custom: { loadReceiptNumber: true } } },
  });
  // Sorting by date makes one comparison cover all three faults: [1, 3] would be a gap, [1, 1] a
  // double and [2, 1] a wrong order.
  return [...receipts]
    .sort((a, b) => a.getEntry().start - b.getEntry().start)
    .map(({ receipt }) => receipt!.receiptNumber);
};

const receiptAt = (start: string | number) => aReceipt({ studentId: noa.id, start, sum: 10 });

const cases: Record<string, { act: () => Promise<unknown>; expected: number[] }> = {
  'two confirmations at once': {
    // The second press comes before the question is answered. Only one question is answered here,
    // and only one receipt may result.
    act: async () => {
      await open();
      fill('סכום', 50);
      press('אישור');
      press('אישור');
      await acknowledge('האם להמשיך?', 'כן');
      await finish();
    },
    expected: [1],
  },
  'a save that fails in the middle, and is tried again': {
    act: async () => {
      await open();
      fill('סכום', 50);
      // RAISE(ABORT) undoes just the failing statement. The receipt and entry written in the same
      // save disappear only if the whole transaction is rolled back, which the two checks below
      // demand.
      await db.query(
        `CREATE TEMP TRIGGER refuse BEFORE INSERT ON main.cashPayments BEGIN SELECT RAISE(ABORT, 'x'); END`,
      );
      await confirm();
      await acknowledge('הנתונים לא נשמרו');
      expect(await numbers()).toEqual([]);
      expect(await db.number('SELECT count(*) FROM entries')).toBe(0);
      await db.query('DROP TRIGGER refuse');
      await confirm();
      await finish();
      // The second attempt comes from the same screen and must not store the payment twice.
      expect(await db.values('SELECT sum FROM cashPayments')).toEqual([50]);
    },
    expected: [1],
  },
  'after a cancelled one': {
    act: async () => {
      await receiptAt('2026-03-01');
      // A cancelled receipt keeps its number: the new one becomes 3, not 2.
      await receiptsManager.changeStatus(await receiptAt('2026-03-02'), Entry.STATUS_CANCELLED);
      await issue();
    },
    expected: [1, 2, 3],
  },
  'in a new year': {
    act: async () => {
      // The two receipts are one minute apart, and the count goes on to 2 instead of starting
      // again with the year.
      await receiptAt('2025-12-31 23:59');
      await issue('studentReceipt', '2026-01-01 00:00');
    },
    expected: [1, 2],
  },
  'dated before the last one, then after it': {
    act: async () => {
      await receiptAt('2026-03-05 10:00');
      await open();
      fill('סכום', 50);
      // The same minute as the latest receipt is already refused, before the total is asked about;
      // 10:01 is accepted. The screen stays open, so only the time is corrected.
      press('אישור');
      await acknowledge('יש לבחור תאריך אחרי: 10:00 05/03/2026');
      fill('שעה', new Date('2026-03-05 10:01'));
      await confirm();
      await finish();
    },
    expected: [1, 2],
  },
  'on a phone whose clock was set back': {
    act: async () => {
      // The latest receipt lies a year ahead, as if stored before the clock was set back. A
      // receipt of today cannot follow it, so the user is sent to the clock and nothing is stored.
      await receiptAt(Math.floor(Date.now() / 1000) + YEAR);
      await open('studentReceipt', new Date().toString());
      fill('סכום', 50);
      press('אישור');
      await acknowledge('בדוק את השעון במכשיר');
    },
    expected: [1],
  },
  'while another comes in between': {
    act: async () => {
      await open();
      fill('סכום', 50);
      press('אישור');
      // Once the question is on screen, the first check of the date has passed. Storing the other
      // receipt earlier would test that check instead of the one made after the answer.
      await vi.waitFor(() => expect(document.querySelector('dialog')?.textContent).toContain('האם להמשיך?'));
      // This receipt is dated a day after the one being entered, which would then take a number
      // out of order. The one number expected is that of this receipt.
      await receiptAt('2026-03-06');
      await acknowledge('האם להמשיך?', 'כן');
      await acknowledge('יש לבחור תאריך אחר');
    },
    expected: [1],
  },
  'moved past its neighbour': {
    act: async () => {
      await receiptAt('2026-03-01');
      const { id: entryId } = await receiptAt('2026-03-02');
      // Noon leaves room on the same day: 4 March is refused, but the start of 3 March still lies
      // before this neighbour. An edit is saved without the question about the total.
      await receiptAt('2026-03-03 12:00');
      await openScreen(
        navigation,
        new controllerEvents.EntryEditRequested({ entryId, modelName: 'StudentReceipt', entry: undefined as never }),
      );
      fill('סכום', 50);
      fill('תאריך', new Date('2026-03-04'));
      press('אישור');
      await acknowledge('יש לבחור תאריך בין: 00:00 01/03/2026');
      fill('תאריך', new Date('2026-03-03'));
      press('אישור');
      await finish();
    },
    expected: [1, 2, 3],
  },
};

test.each(Object.entries(cases))('numbers have no gap, no double and no wrong order: %s', async (_name, given) => {
  await given.act();
  expect(await numbers()).toEqual(given.expected);
});

test('of two documents with the same time, only the second can go: the first would leave it its number', async () => {
  const start = '2026-03-05 10:05';
  const invoices = { studentId: noa.id, start, sum: 10, withReceipt: true };
  for (const issueOne of [() => receiptAt(start), () => anInvoice(invoices)]) {
    // The array is evaluated from left to right, so the first document is stored before the
    // second. With equal times, deleting the first would turn number 2 into 1, while nothing
    // follows the second. Cancelling is allowed for the first, as it keeps the number.
    const [first, second] = [await issueOne(), await issueOne()];
    expect([await first.canEntryBeDeleted(), await second.canEntryBeDeleted()]).toEqual([false, true]);
    expect(await first.canEntryBeCancelled()).toBe(true);
  }
});

test('an invoice is stored with the lesson that it bills, or neither; its date is free and never ahead', async () => {
  // The lesson starts 1800 seconds from now, and the invoice stored below lies at soon - 3600,
  // which is 1800 seconds ago. The new invoice has to be dated before the lesson.
  const soon = Math.floor(Date.now() / 1000) + 1800;
  const [teacher, vehicle] = [await aTeacher({ isActive: 1 }), await aVehicle()];
  const given = { teacherId: teacher.id, vehicleId: vehicle.id };
  const lesson = await aLesson({ fileId: noa.files.first()!.id, start: soon, price: 100, ...given });
  lesson.studentEntry!.vehicle = vehicle;
  await anInvoice({ studentId: noa.id, start: soon - 3600, sum: 10, withReceipt: true });
  const entryParams = { entryCompletedInvoice: lesson };
  await open('studentInvoiceAndReceipt', '2026-03-05', { entryParams });
  fill('סכום', 100);
  // Refuses the change to the lesson, so the invoice saved along with it must vanish too.
  await db.query(`CREATE TEMP TRIGGER refuse BEFORE UPDATE ON main.lessons BEGIN SELECT RAISE(ABORT, 'x'); END`);
  await confirm();
  await acknowledge('הנתונים לא נשמרו');
  // The one invoice is the earlier one. The lesson in memory must be back at 0 as well, because
  // the next attempt uses the same object.
  expect([await db.number('SELECT count(*) FROM studentInvoices'), lesson.studentEntry!.studentInvoiceId]).toEqual([
    1, 0,
  ]);
  await db.query('DROP TRIGGER refuse');
  await confirm();
  await finish();
  expect(await db.values('SELECT studentInvoiceId FROM studentEntries')).toEqual([2]);
  expect((await db.loadStudentInvoicesByConfig()).getById(2)).toMatchObject(given);
  const [start] = await db.values(
    'SELECT start FROM entries JOIN invoices ON invoices.entryId = entries.rowid ORDER BY invoices.rowid DESC LIMIT 1',
  );
  // Neither the start of the lesson, which is still ahead, nor the requested day becomes the date
  // of the invoice.
  expect(start).toBeLessThan(soon);
  expect(start).toBeGreaterThan(at('2026-03-05'));
});

// Each statement changes the lesson after the screen has taken its copy. They need no WHERE, since
// the lesson is the only entry stored at that moment.
test.each([
  ['cancelled', 'UPDATE entries SET status = 3'],
  ['deleted', 'UPDATE entries SET isDeleted = 1'],
  ['given to another student', 'UPDATE studentEntries SET studentFileId = 0'],
  ['paid', 'UPDATE studentEntries SET studentInvoiceId = 7'],
])('what was %s while its payment was being entered stays so; what was paid is stored alone', async (_, change) => {
  const lesson = await aLesson({ fileId: noa.files.first()!.id, start: '2026-03-01 10:00', status: 1, price: 50 });
  await open('studentInvoiceAndReceipt', '2026-03-01', { entryParams: { entryCompletedInvoice: lesson } });
  fill('סכום', 50);
  await db.query(change);
  const stored = () =>
    db.executeQuery('SELECT * FROM studentEntries JOIN entries ON entries.rowid = entryId WHERE entryId = ?', [
      lesson.getEntry().id,
    ]);
  // Taken after the change, with all columns of both tables, so that any later write to the lesson
  // shows up as a difference.
  const before = await stored();
  press('אישור');
  // Going on stores the payment as an invoice of its own, without the lesson.
  await acknowledge('הרשומה לתשלום בוטלה, הועברה או שולמה בינתיים', 'המשך');
  await acknowledge('סה"כ: 50₪', 'כן');
  await finish();
  expect(await stored()).toEqual(before);
  expect(await db.values('SELECT sum FROM invoices')).toEqual([50]);
});

test('a stored invoice keeps a sum, for without one it would be numbered among the credit invoices', async () => {
  const { id: entryId } = await anInvoice({ studentId: noa.id, start: '2026-03-01', sum: 80 });
  await openScreen(navigation, new controllerEvents.EntryEditRequested({ entryId, modelName: 'StudentInvoice' }));
  fill('סכום', 0);
  press('אישור');
  await acknowledge('יש להזין סכום');
  fill('סכום', 90.5);
  press('אישור');
  await finish();
  expect(await db.values('SELECT sum FROM invoices')).toEqual([90.5]);
});

test('a document that is cancelled while its editor is open stays as it was', async () => {
  const invoice = await anInvoice({ studentId: noa.id, start: '2026-03-01', sum: 80 });
  const request = new controllerEvents.EntryEditRequested({ entryId: invoice.id, modelName: 'StudentInvoice' });
  await openScreen(navigation, request);
  fill('סכום', 90);
  // Written straight to the database, so the open editor still holds the earlier status. Only a
  // look at the stored row can tell that the invoice was cancelled.
  await db.query('UPDATE entries SET status = 3 WHERE rowid = ?', [invoice.getEntry().id]);
  press('אישור');
  await acknowledge('הרשומה בוטלה בינתיים');
  expect(await db.values('SELECT sum FROM invoices')).toEqual([80]);
  // Printing from the same outdated screen is refused too, though only after the user has agreed
  // to print.
  press('הדפס');
  await acknowledge('האם להדפיס?', 'כן');
  await acknowledge('המסמך בוטל או נמחק');
});
