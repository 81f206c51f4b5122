/*
 * Mounts the student's card over an emptied school, fills that school with lessons, tests,
 * receipts and invoices, and checks what a user would read, tap or hold. Before each test a new
 * student goes into a shared variable, from which the card opener takes the id. Records that a
 * test wants to see must be saved before the opener runs, since it loads the card once.
 */
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { hear } from '../../../test/heard';
import { usePrinters } from '../../../test/printer';
import { aCharge, aLesson, anInvoice, aReceipt, aStudent, aTest, aTheory, at, emptySchool } from '../../../test/school';
import { acknowledge } from '../../../test/screens';
import { useOwnVendor } from '../../../test/vendor';
import { controllerEvents } from '../../core/events/controllerEvents';
import { chooseLanguage } from '../../core/languages/languages';
import { reverse } from '../../managers/printing/paper';
import { settingsManager } from '../../managers/SettingsManager';
import { studentsManager } from '../../managers/StudentsManager';
import type { Student } from '../../model/Student';
import { Connection } from '../../platform/sqlite/Connection';
import { create } from '../../platform/ui/Component';
import { isMasked } from '../../platform/ui/Mask';
import { press, seen } from '../../platform/ui/testing';
import { StudentCard } from './StudentCard';
import { StudentCardEntry } from './StudentCardEntry';

let student: Student;

beforeEach(async () => {
  await emptySchool();
  await Promise.all([settingsManager.init(), chooseLanguage('Hebrew')]);
  // The 100 is where the running balance starts, before any record moves it.
  student = await aStudent({ student: { existingBalance: 100 } });
});

async function openCard(): Promise<StudentCard> {
  const card = create(StudentCard, { studentId: student.id, style: 'block-size: 800px' });
  document.body.append(card);
  // Registered before the load, so the card leaves the page even when loading fails.
  onTestFinished(() => card.destroy());
  await card.load();
  return card;
}

/**
 * Gives the trimmed text of each cell in column order. A cell that holds just an icon comes out as
 * an empty string.
 */
const rowsOf = (card: StudentCard) =>
  card.all(StudentCardEntry).map((row) => [...row.children].map(({ textContent }) => textContent?.trim()));

test('shows what moved the balance, and leads on from there', async () => {
  const fileId = student.files.first()!.id;
  await aLesson({ fileId, start: '2026-03-01 08:00', price: 150.5 });
  const driven = await aTest({ fileId, start: '2026-03-02 09:10', price: 300, passed: 0 });
  await aReceipt({ studentId: student.id, start: '2026-03-03 10:00', sum: 200 });
  await aLesson({ fileId, start: '2026-03-04 08:00', price: 150, status: 1 });
  const heard = hear(controllerEvents.DailyCalendarRequested, controllerEvents.EntryEditRequested);

  const card = await openCard();
  // Read from the bottom up: 100 - 150.5 = -50.5, then the test makes it -350.5, then the receipt
  // brings it back to -150.5. The newest lesson is only reserved, so its 150 leaves the balance as
  // it was.
  expect(rowsOf(card)).toEqual([
    ['2', 'רבי 04/03/26 08:00', 'שיעור', '', '150', '-150.5'],
    ['1', 'שלי 03/03/26 10:00', 'קבלה', '1', '200', '-150.5'],
    ['1', 'שני 02/03/26 09:10', 'טסט', '', '300', '-350.5'],
    ['1', 'ראש 01/03/26 08:00', 'שיעור', '', '150.5', '-50.5'],
  ]);
  expect(await studentsManager.loadBalance(student.id)).toBe(-150.5);
  // The second figure adds the reserved lesson: -150.5 - 150 = -300.5. The reserved lesson isn't
  // counted among the lessons either, and 40 minutes driven make 1.00 lesson of 40.
  expect([...card.querySelectorAll('dl > div')].map(({ textContent }) => textContent)).toEqual([
    'יתרה-150.5',
    '+הזמנות-300.5',
    'מפגשים1',
    'טסטים1',
    'מ.פ.0',
    'תאוריה0',
    'לפי 40 ד.1.00',
  ]);

  // The sum of the payments stays hidden behind this caption until it is tapped.
  press('(הצג)');
  expect(card.textContent).toContain('200 ש"ח');

  // Rows run from the newest down, so the third one is the test. It failed but is complete, which
  // is what makes its status lead to the result.
  const [, , tested] = card.all(StudentCardEntry);
  tested!.emit('cellhold', 'date');
  tested!.emit('cellhold', 'status');
  expect(heard.map(({ event }) => event)).toMatchObject([
    { dateAndTime: at('2026-03-02 09:10') },
    { entryId: driven.id, modelName: 'Test', jumpToResult: true },
  ]);
});

test('a hold on a document sends it out, from its price as the original', async () => {
  const { strips } = usePrinters('car');
  const { id: studentId } = student;
  await aReceipt({ studentId, start: '2026-03-03 10:00', sum: 200 });
  await aReceipt({ studentId, start: '2026-03-04 10:00', sum: 100, status: 1 });
  const card = await openCard();
  // Holds a cell of the older receipt, chooses the printer and waits for the star that marks the
  // row as sent. The mask must be gone too before the strip is read. Printing gets five seconds,
  // more than the one second that waitFor allows by itself.
  const print = async (column: string) => {
    card.all(StudentCardEntry)[1]!.emit('cellhold', column);
    await acknowledge('שליחת מסמך כספי', 'למדפסת');
    await vi.waitFor(() => expect(rowsOf(card)[1]![3]).toBe('1*'), { timeout: 5000 });
    await vi.waitFor(() => expect(isMasked()).toBe(false));
    return strips
      .at(-1)!
      .map(reverse)
      .find((line) => line.startsWith('מספר'));
  };
  // A hold on the status doesn't ask for an original, yet this first printout is one.
  expect(await print('status')).toBe('מספר קבלה: 1 מקור');
  // The newer receipt has status 1 and isn't complete, so even a hold on its price opens nothing.
  card.all(StudentCardEntry)[0]!.emit('cellhold', 'price');
  expect(seen('dialog')).toBeUndefined();
});

test('the card itself is mailed to the teacher, and to a student who has an address', async () => {
  const vendor = useOwnVendor();
  await settingsManager.setUserSetting('myEmail', 'teacher@school.example');
  const card = await openCard();
  // The menu's entries may appear a moment after the tap, so the second press is repeated until it
  // finds its target.
  const choose = async (action: string) => {
    press('פעולות', card);
    await vi.waitFor(() => press(action));
  };
  // Other posts to the vendor are filtered out, so just the mailed cards count.
  const recipients = async () => {
    const cards = (await vendor.received()).filter(({ path }) => path === 'reports/studentCard.php');
    return cards.map(({ body }) => (body as { recipients: object }).recipients);
  };
  await choose('שלח כרטסת לתלמיד');
  await acknowledge('כתובת אי-מייל לתלמיד לא תקינה');
  await choose('שלח כרטסת למורה');
  // Exactly one mail is expected, which also proves that the refused attempt for the student sent
  // nothing.
  await vi.waitFor(async () => expect(await recipients()).toEqual([{ teacher: 'teacher@school.example' }]));
  student.person!.email = 'noa@mail.example';
  await student.person!.save();
  // The mail to the teacher has to finish before the menu is used again.
  await vi.waitFor(() => expect(isMasked()).toBe(false));
  await choose('שלח כרטסת לתלמיד');
  await vi.waitFor(async () => expect((await recipients())[1]).toMatchObject({ student: 'noa@mail.example' }));
  await vi.waitFor(() => expect(isMasked()).toBe(false));
});

test('a comment opens from the number of its row', async () => {
  const lesson = await aLesson({ fileId: student.files.first()!.id, start: '2026-03-01 08:00' });
  // The tags in the comment must reach the reader as typed characters and not turn into bold text.
  lesson.getEntry().comment = 'חניה <b>לאחור</b>';
  await lesson.getEntry().save();
  const card = await openCard();
  card.get(StudentCardEntry).cell('number')!.click();
  // The panel's title and the comment stand together without a space because textContent joins
  // them.
  expect(seen('dialog')?.textContent).toBe('הערהחניה <b>לאחור</b>');
  // The opener cleans up just the card, so the panel has to be removed here.
  seen('dialog')!.closest<StudentCard>('.component')!.destroy();
});

test('opens with as many statements for three hundred records as for ten', async () => {
  const fileId = student.files.first()!.id;
  const fill = async (count: number) => {
    // Records lie two hours (7200 seconds) apart and go round five makers, with lessons coming
    // twice. Of every ten, number 0 also brings a receipt and number 1 an invoice, so a count of
    // 10 stores 12 records.
    for (let i = 0; i < count; i++) {
      const start = at('2026-03-01') + i * 7200;
      const { id: studentId } = student;
      await [aLesson, aTest, aTheory, aCharge, aLesson][i % 5]!({ fileId, start, price: 100 });
      if (i % 10 < 2) await [aReceipt, anInvoice][i % 2]!({ studentId, start, sum: 50 });
    }
  };
  const countStatements = async () => {
    // The spy sits on the prototype, so it counts the statements of whichever connection is used,
    // and still runs them.
    const query = vi.spyOn(Connection.prototype, 'query');
    const card = await openCard();
    const count = query.mock.calls.length;
    query.mockRestore();
    // Without this check a card that loaded nothing would pass with an equal count.
    expect(card.all(StudentCardEntry).length).toBeGreaterThan(5);
    return count;
  };
  await fill(10);
  const few = await countStatements();
  await fill(300);
  expect(await countStatements()).toBe(few);
});
