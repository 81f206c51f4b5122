import { beforeEach, expect, test, vi } from 'vitest';
import { anInvoice, aReceipt, aStudent, aTeacher, emptySchool } from '../../test/school';
import { acknowledge } from '../../test/screens';
import { useOwnVendor } from '../../test/vendor';
import { database } from '../database/Database';
import { settingsManager } from '../managers/SettingsManager';
import { StudentInvoice } from '../model/StudentInvoice';
import { StudentReceipt } from '../model/StudentReceipt';
import { handlePrintingOrSendingEmailForStudentFinancialDocument } from './printOrMail';

let vendor: ReturnType<typeof useOwnVendor>;
beforeEach(async () => {
  vi.spyOn(console, 'info').mockImplementation(() => {});
  vendor = useOwnVendor();
  await emptySchool();
  await settingsManager.init();
  await settingsManager.setUserSetting('myEmail', 'teacher@school.example');
  await aTeacher();
});

const printed = (table: 'receipts' | 'invoices') => database.values(`SELECT originalPrinted FROM ${table}`);
const sent = async () => (await vendor.received()).filter(({ path }) => path.startsWith('reports/'));

test('a document is marked as printed once it has gone out, and not before', async () => {
  const student = await aStudent();
  const { id } = await aReceipt({ studentId: student.id, start: '2026-01-05 10:00', sum: 100 });
  const choose = async (choice: string, message?: string) => {
    const done = handlePrintingOrSendingEmailForStudentFinancialDocument(id, StudentReceipt);
    await acknowledge('שליחת מסמך כספי', choice);
    if (message) await acknowledge(message);
    await done;
  };
  await choose('ביטול');
  await choose('למדפסת', 'אין עדיין מדפסת');
  await vendor.behave('reports/studentDocument.php', 'refuse');
  await choose('למייל', 'ארעה בעיה בשליחת המסמך');
  expect(await printed('receipts')).toEqual([0]);
  await vendor.behave('reports/studentDocument.php', 'answer');
  await choose('למייל');
  expect(await printed('receipts')).toEqual([1]);
  expect((await sent()).at(-1)!.body).toMatchObject({
    recipients: { teacher: 'teacher@school.example' },
    document: { originalPrinted: 0, readonly_sum: 100, number: '1' },
  });
  await settingsManager.setUserSetting('myEmail', 'teacher');
  await choose('למייל', 'כתובת האי-מייל שלך לא תקינה');
});

test('a student with an address is offered a copy', async () => {
  const student = await aStudent({ person: { email: 'noa@mail.example' } });
  const { id } = await anInvoice({ studentId: student.id, start: '2026-01-05 10:00', sum: 100 });
  for (const [answer, copy] of [['לא'], ['כן', 'noa@mail.example']] as const) {
    const done = handlePrintingOrSendingEmailForStudentFinancialDocument(id, StudentInvoice, true);
    await acknowledge('שליחת מסמך כספי', 'למייל');
    await acknowledge('האם לשלוח מסמך אלקטרוני לתלמיד?', answer);
    await done;
    const { recipients, asOriginal } = (await sent()).at(-1)!.body as Record<string, { student?: string }>;
    expect([recipients!.student, asOriginal]).toEqual([copy, true]);
  }
});
