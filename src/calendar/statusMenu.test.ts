/*
 * Runs `chooseStatus` against a database and open screens, and answers its sheets and questions by
 * their texts. Its promise settles only when the chosen action is over, so the tests keep it,
 * answer what appears and await it last. What counts afterwards is the item's status or the stored
 * rows.
 */
import { expect, test, vi } from 'vitest';
import { aLesson, anEntry, aReceipt, aStudent, emptySchool } from '../../test/school';
import { acknowledge, arrives, startScreens } from '../../test/screens';
import { lessonsManager } from '../managers/LessonsManager';
import { settingsManager } from '../managers/SettingsManager';
import { CreditPayment } from '../model/CreditPayment';
import { Entry } from '../model/Entry';
import { Expense } from '../model/Expense';
import { isMasked } from '../platform/ui/Mask';
import { fill, press } from '../platform/ui/testing';
import { chooseStatus } from './statusMenu';

test('a business exempt from VAT completes a lesson with its receipt, dated when it may be; left without one, it stays', async () => {
  const db = await emptySchool();
  const student = await aStudent({ file: { active: 1 } });
  const now = Math.floor(Date.now() / 1000);
  const { id } = await aLesson({ fileId: student.files.first()!.id, start: now - 3600, status: 1, price: 100 });
  // This receipt is a minute old and the lesson began an hour ago, so the lesson's own start lies
  // before the latest document.
  await aReceipt({ studentId: student.id, start: now - 60, sum: 10 });
  const navigation = await startScreens();
  // With this setting the lesson is paid by a receipt, the screen that `pay` waits for.
  await settingsManager.setUserSetting('exemptBusiness', 1);
  const lesson = (await lessonsManager.loadEntryById(id, {
    associations: { studentEntry: { associations: { entry: {}, studentFile: {} } } },
  }))!;
  // The promise comes back inside an object: an async function that returned it bare would wait
  // for it, and it can't settle before the editor is left.
  const pay = async () => {
    const done = chooseStatus(lesson);
    // The mask is up as soon as the call returns, while the possible actions are still being
    // gathered.
    expect(isMasked()).toBe(true);
    await acknowledge('בוצע ושולם', 'בוצע ושולם');
    await arrives(navigation, 'קבלה');
    return { done };
  };

  const left = await pay();
  press('חזור');
  await left.done;
  expect(lesson.getStatus()).toBe(Entry.STATUS_RESERVATION);

  const paid = await pay();
  fill('סכום', 100);
  // Makes the change of status fail while the receipt is being saved. Both belong together, so the
  // lesson keeps status 1 and the count stays at the one earlier receipt.
  await db.query(
    `CREATE TEMP TRIGGER refuse BEFORE UPDATE OF status ON main.entries BEGIN SELECT RAISE(ABORT, 'x'); END`,
  );
  press('אישור');
  await acknowledge('האם להמשיך?', 'כן');
  await acknowledge('הנתונים לא נשמרו');
  expect([lesson.getStatus(), await db.number('SELECT count(*) FROM receipts')]).toEqual([1, 1]);
  await db.query('DROP TRIGGER refuse');
  // The editor is still open after the failure, with the sum filled in, so the same press can
  // succeed now.
  press('אישור');
  await acknowledge('האם להמשיך?', 'כן');
  // Whoever leaves at the question whether to print has driven and paid all the same.
  await vi.waitFor(() => expect(lesson.getStatus()).toBe(Entry.STATUS_COMPLETE));
  await acknowledge('שליחת מסמך כספי', 'ביטול');
  await paid.done;
  expect(await db.values('SELECT readonly_sum FROM receipts')).toEqual([10, 100]);
});

test('a receipt with a later one behind it stays; with the last one, no money goes back to a card', async () => {
  await emptySchool();
  const studentId = (await aStudent()).id;
  const receipt = await aReceipt({ studentId, start: '2026-03-01 10:00', sum: 10 });
  const last = await aReceipt({ studentId, start: '2026-03-01 11:00', sum: 20 });
  await startScreens();
  const refused = chooseStatus(receipt);
  await acknowledge('שיש אחריו מסמך נוסף');
  await refused;

  // Added in memory only, which is enough: the warning is derived from the item that is passed in.
  last.getReceipt()!.creditpayments.add(new CreditPayment({ sum: 20, isPaymentClearing: 1 }));
  const given = chooseStatus(last);
  await acknowledge('מחק', 'מחק');
  // With "no" the question answers false and `deleteEntry` isn't called.
  await acknowledge('הכרטיס חויב', 'לא');
  await given;
});

test('an expense that an older version left without its document can be deleted', async () => {
  const db = await emptySchool();
  // It gets an entry but no document, so the warning about a charged card has to cope with finding
  // none.
  const expense = new Expense();
  expense.entry = anEntry();
  await expense.saveIncludingHasOneAssociations();
  await startScreens();
  const deleted = chooseStatus(expense);
  await acknowledge('מחק', 'מחק');
  await acknowledge('הנך עומד למחוק', 'כן');
  await deleted;
  // Deleting keeps the row and marks it.
  expect(await db.values('SELECT isDeleted FROM entries')).toEqual([1]);
});

test('who uses the study tasks marks them right after the lesson', async () => {
  const db = await emptySchool();
  const student = await aStudent({ file: { active: 1 } });
  const { id } = await aLesson({ fileId: student.files.first()!.id, start: '2026-03-01 10:00', status: 1 });
  const navigation = await startScreens();
  await settingsManager.setUserSetting('usedStudyTasks', 1);
  const lesson = (await lessonsManager.loadEntryById(id, {
    associations: { studentEntry: { associations: { entry: {} } } },
  }))!;
  const done = chooseStatus(lesson);
  await acknowledge('בוצע', 'בוצע');
  await done;
  // `chooseStatus` opens the tasks without waiting for them, so their screen is awaited apart from
  // `done`.
  const editor = await arrives(navigation, student.getFormattedName());
  expect(editor.textContent).toContain('מהמשימות');
  expect(await db.values('SELECT status FROM entries')).toEqual([Entry.STATUS_COMPLETE]);
});
