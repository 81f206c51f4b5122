import { beforeEach, expect, test, vi } from 'vitest';
import { usePrinters } from '../../test/printer';
import { anInvoice, aReceipt, aStudent, aTeacher, emptySchool } from '../../test/school';
import { acknowledge } from '../../test/screens';
import { useOwnVendor } from '../../test/vendor';
import { database } from '../database/Database';
import { reverse } from '../managers/printing/paper';
import { settingsManager } from '../managers/SettingsManager';
import { StudentInvoice } from '../model/StudentInvoice';
import { StudentReceipt } from '../model/StudentReceipt';
import { handlePrintingOrSendingEmailForStudentFinancialDocument } from './printOrMail';

let vendor: ReturnType<typeof useOwnVendor>;
// The order matters: the school is emptied before the settings are loaded, and the teacher's
// address is set only after that, since mailing is refused without a valid one.
beforeEach(async () => {
  vi.spyOn(console, 'info').mockImplementation(() => {});
  vendor = useOwnVendor();
  await emptySchool();
  await settingsManager.init();
  await settingsManager.setUserSetting('myEmail', 'teacher@school.example');
  await aTeacher();
});

/**
 * Gives the mark of every row in the table, so [0] means a single document that is not marked yet.
 */
const printed = (table: 'receipts' | 'invoices') => database.values(`SELECT originalPrinted FROM ${table}`);
/**
 * Drops whatever else the vendor received, so that at(-1) is the last report.
 */
const sent = async () => (await vendor.received()).filter(({ path }) => path.startsWith('reports/'));

test('a document is marked as printed once it has gone out, and not before', async () => {
  const student = await aStudent();
  const { id } = await aReceipt({ studentId: student.id, start: '2026-01-05 10:00', sum: 100 });
  // Awaiting the call at once would hang, because it waits for the dialogs that the next lines
  // answer.
  const choose = async (choice: string, message?: string) => {
    const done = handlePrintingOrSendingEmailForStudentFinancialDocument(id, StudentReceipt);
    await acknowledge('שליחת מסמך כספי', choice);
    if (message) await acknowledge(message);
    await done;
  };
  await choose('ביטול');
  await vendor.behave('reports/studentDocument.php', 'refuse');
  await choose('למייל', 'ארעה בעיה בשליחת המסמך');
  expect(await printed('receipts')).toEqual([0]);
  await vendor.behave('reports/studentDocument.php', 'answer');
  await choose('למייל');
  expect(await printed('receipts')).toEqual([1]);
  // The body still says originalPrinted 0 although the row now says 1: the mark is set only after
  // sending.
  expect((await sent()).at(-1)!.body).toMatchObject({
    recipients: { teacher: 'teacher@school.example' },
    document: { originalPrinted: 0, readonly_sum: 100, number: '1' },
  });
  await settingsManager.setUserSetting('myEmail', 'teacher');
  await choose('למייל', 'כתובת האי-מייל שלך לא תקינה');
  // From here on the document counts as cancelled, which is found out after the choice, when it is
  // loaded.
  await database.query('UPDATE entries SET status = 3');
  await choose('למדפסת', 'המסמך בוטל או נמחק');
});

test('what was printed before comes out as a copy, but for whoever asks for the original', async () => {
  const { port, strips } = usePrinters('car');
  const student = await aStudent();
  const { id } = await anInvoice({ studentId: student.id, start: '2026-01-05 10:00', sum: 117, withReceipt: true });
  const printIt = async (asOriginal?: boolean) => {
    const done = handlePrintingOrSendingEmailForStudentFinancialDocument(id, StudentInvoice, asOriginal);
    await acknowledge('שליחת מסמך כספי', 'למדפסת');
    return done;
  };
  // Only the first connection fails, so trying again succeeds within the same call.
  port.connect.mockRejectedValueOnce(new Error('off'));
  const first = printIt();
  await acknowledge('לא נמצאה מדפסת', 'נסה שוב');
  expect(await first).toBe(true);
  // An invoice issued with a receipt marks both rows.
  expect([await printed('invoices'), await printed('receipts')]).toEqual([[1], [1]]);
  await printIt();
  await printIt(true);
  // Strips hold their lines reversed for the printer; reversing them again makes the title
  // searchable.
  const titles = strips.map((lines) => lines.map(reverse).find((line) => line.startsWith('מספר')));
  expect(titles).toEqual(['מקור', 'העתק', 'מקור'].map((mark) => `מספר חשבונית מס קבלה: 1 ${mark}`));

  port.isOffered = false;
  const refused = printIt();
  await acknowledge('הדפדפן הזה אינו מתחבר למדפסת הקבלות');
  expect(await refused).toBe(false);
});

test('a student with an address is offered a copy', async () => {
  const student = await aStudent({ person: { email: 'noa@mail.example' } });
  const { id } = await anInvoice({ studentId: student.id, start: '2026-01-05 10:00', sum: 100 });
  // The first pair has no second item, so copy is undefined, just as the student's address must be
  // when the answer is no.
  for (const [answer, copy] of [['לא'], ['כן', 'noa@mail.example']] as const) {
    const done = handlePrintingOrSendingEmailForStudentFinancialDocument(id, StudentInvoice, true);
    await acknowledge('שליחת מסמך כספי', 'למייל');
    await acknowledge('האם לשלוח מסמך אלקטרוני לתלמיד?', answer);
    await done;
    const { recipients, asOriginal } = (await sent()).at(-1)!.body as Record<string, { student?: string }>;
    expect([recipients!.student, asOriginal]).toEqual([copy, true]);
  }
});
