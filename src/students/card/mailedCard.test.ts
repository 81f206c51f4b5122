/*
 * Compares the card that is mailed with the one on the screen, which are assembled by separate
 * code and must tell the same story. Each test stores a small school, loads the screen's data and
 * the mailed data for the same student, and checks document numbers, sums, names or counts against
 * each other. Where a setting or a deletion changes the outcome, both sides are read again after
 * the change.
 */
import { expect, test } from 'vitest';
import {
  aLesson,
  anEntry,
  anInvoice,
  aReceipt,
  aStudent,
  aTeacher,
  aTest,
  aVehicle,
  emptySchool,
} from '../../../test/school';
import { assembleStudentCards } from '../../managers/reports/studentCards';
import { settingsManager } from '../../managers/SettingsManager';
import { Invoice } from '../../model/Invoice';
import { SponsorInvoice } from '../../model/SponsorInvoice';
import { StudentFile } from '../../model/StudentFile';
import { loadCard } from './loadCard';
import { sumPayments } from './prepareRows';

/** The student as the mailed card tells of them, and a column of one of its lists. */
async function mail(studentId: number) {
  const { columns, cards } = await assembleStudentCards([studentId], true);
  const card = cards[0] as { student: object } & Record<string, unknown[][]>;
  // Mailed rows are bare arrays, and the names of their columns come separately. The column's
  // position is looked up there, so the tests don't depend on the order of the columns.
  const list = (kind: string, column: string) => {
    const place = (columns as Record<string, string[]>)[kind]!.indexOf(column);
    return card[kind]!.map((row) => row[place]);
  };
  return { student: card.student, files: card.files as object[], list };
}

test('credit documents from before the series are mailed under the number that the card shows', async () => {
  const db = await emptySchool();
  await settingsManager.init();
  const { id: studentId } = await aStudent();
  await aReceipt({ studentId, start: '2026-01-01', sum: 100 });
  const { receiptId } = await aReceipt({ studentId, start: '2026-01-02', sum: -40 });
  await anInvoice({ studentId, start: '2026-01-01', sum: 100, withReceipt: true });
  const { invoiceId } = await anInvoice({ studentId, start: '2026-01-02', sum: -40, withReceipt: true });
  // The old numbers are written straight into the tables, and only on the two credit documents of
  // -40. The others keep the number from their series.
  await db.query("UPDATE receipts SET legacy_receiptNumber = '9/1' WHERE rowid = ?", [receiptId]);
  await db.query("UPDATE invoices SET legacy_invoiceAndReceiptNumber = '9/2' WHERE rowid = ?", [invoiceId]);

  const { studentReceipts, studentInvoices } = (await loadCard(studentId)).stores;
  // Receipts come before invoices here, as in the mailed lists below, because the two are compared
  // by position.
  const shown = [...studentReceipts, ...studentInvoices].map((link) => link.getDocument().getDocumentNumber());
  const { list } = await mail(studentId);
  // The mail may hold a number where the card has text, so both are compared as strings.
  expect([...list('receipts', 'number'), ...list('invoices', 'number')].map(String)).toEqual(shown);
  // Also pins the values themselves, since two sides that were wrong in the same way would still
  // agree. Receipts and invoices each start their own series at 1.
  expect(shown).toEqual(['1', '9/1', '1', '9/2']);
});

test('a receipt that an invoice took over is one payment with it, on the card, in the mail and in the balance', async () => {
  const db = await emptySchool();
  await settingsManager.init();
  const { id: studentId } = await aStudent({ agreementId: 0 });
  const receipt = await aReceipt({ studentId, start: '2026-01-01', sum: 100 });
  const invoice = await anInvoice({ studentId, start: '2026-01-02', sum: 100 });
  // From here on the invoice stands for the receipt of the day before, so the two documents of 100
  // are a single payment.
  await db.setStudentInvoiceStudentReceiptId(invoice.id, receipt.id);
  const { stores, balance } = await loadCard(studentId);
  // Counting both documents would give 200 in either place.
  expect([sumPayments(stores), balance]).toEqual([100, 100]);
  const { list } = await mail(studentId);
  // The two mailed lists together hold one sum, so the pair isn't mailed twice.
  expect([...list('receipts', 'sum'), ...list('invoices', 'sum')]).toEqual([100]);
});

test('a sponsor pays the same part of an invoice in the mail as on the card', async () => {
  const db = await emptySchool();
  await settingsManager.init();
  const student = await aStudent({ agreementId: 2 });
  const fileId = student.files.first()!.id;
  const { studentEntryId } = await aLesson({ fileId, start: '2026-01-01', price: 100 });
  const [linkId] = await db.values('SELECT rowid FROM studentFileAgreements');
  const sponsorInvoice = new SponsorInvoice({ sponsorId: 1 });
  // The invoice covers one lesson of 100 and the student's agreement, to which the other 3000
  // belong.
  sponsorInvoice.invoice = new Invoice({ sum: 3100 });
  sponsorInvoice.invoice.entry = anEntry({ start: '2026-01-02' });
  await db.createAndSaveSponsorInvoice(sponsorInvoice, [studentEntryId], [linkId!]);

  // Loads both sides anew on each call, so it sees the deletions made in between.
  const parts = async () => {
    const { sponsorInvoices } = (await loadCard(student.id)).stores;
    return [
      sponsorInvoices.map(({ partialSum }) => partialSum),
      (await mail(student.id)).list('sponsorInvoices', 'sum'),
    ];
  };
  expect(await parts()).toEqual([[3100], [3100]]);
  // Without the file or its agreement link the 3000 fall away and the lesson's 100 remain. Each
  // table is restored before the next is marked, so each deletion is tested by itself.
  for (const removed of ['studentFiles', 'studentFileAgreements']) {
    await db.query(`UPDATE ${removed} SET isDeleted = 1`);
    expect(await parts()).toEqual([[100], [100]]);
    await db.query(`UPDATE ${removed} SET isDeleted = 0`);
  }
});

test('the mailed card calls the teacher and the vehicle as the one on the screen does', async () => {
  await emptySchool();
  await settingsManager.init();
  const student = await aStudent();
  const [teacher, vehicle] = [await aTeacher(), await aVehicle()];
  // The nickname is saved before either card is loaded, so both find it in the database.
  await Object.assign(teacher.person!, { nickName: 'דני' }).save();
  const booked = { teacherId: teacher.id, vehicleId: vehicle.id };
  await aLesson({ fileId: student.files.first()!.id, start: '2026-01-01', ...booked });
  const place = (await loadCard(student.id)).stores.lessons[0]!.getStudentEntry();
  const { list } = await mail(student.id);
  // What is expected comes from the very methods that the row on the screen calls for these cells.
  expect(list('lessons', 'teacher')).toEqual([place.teacher!.getFormattedName()]);
  expect(list('lessons', 'vehicle')).toEqual([place.vehicle!.toStringDescriptionOrLicensePlate()]);
});

test('the mailed card counts as many lessons and tests as the one on the screen', async () => {
  await emptySchool();
  await settingsManager.init();
  const student = await aStudent({ file: { testBalance: 1 } });
  const fileId = student.files.first()!.id;
  // Every status gets one lesson, one test and one internal test, so the totals show which
  // statuses count.
  for (const status of [1, 2, 3, 4]) {
    await aLesson({ fileId, start: '2026-01-01', status });
    await aTest({ fileId, start: '2026-01-02', status });
    await aTest({ fileId, start: '2026-01-03', status, isInternal: 1 });
  }
  const counts = async () => {
    const { lessonCount, testCount, internalTestCount } = await loadCard(student.id);
    // The screen's counts are put under the names that the mail uses, so they can be matched
    // directly.
    const shown = { numOfLessons: lessonCount, numOfTests: testCount, numOfInternalTests: internalTestCount };
    expect((await mail(student.id)).student).toMatchObject(shown);
    return Object.values(shown);
  };
  // Tests: 1 carried over in the file, 1 complete and 1 cancelled but charged make 3. Internal
  // tests have nothing carried over, which leaves 2.
  expect(await counts()).toEqual([1, 3, 2]);
  await settingsManager.setUserSetting('studentCardHideCancelledAndChargedEntries', 0);
  // With the setting off the charged cancellations drop out of both test counts. The lesson count
  // is 1 either way.
  expect(await counts()).toEqual([1, 2, 1]);
});

test('the mailed card tells how many lessons each course had, by the same setting', async () => {
  await emptySchool();
  await settingsManager.init();
  // The 80 are minutes carried over, worth two lessons of 40.
  const { id: studentId, files } = await aStudent({ file: { lessonBalance: 80 } });
  const second = await new StudentFile({ studentId }).save();
  await aLesson({ fileId: files.first()!.id, start: '2026-01-01' });
  await aLesson({ fileId: second.id, start: '2026-01-02', status: 4 });
  // The first course has 80 / 40 = 2 lessons carried over and 1 driven, so 3. The second has just
  // its charged cancellation.
  expect((await mail(studentId)).files).toMatchObject([{ numOfLessons: 3 }, { numOfLessons: 1 }]);
  await settingsManager.setUserSetting('studentCardHideCancelledAndChargedEntries', 0);
  // The setting touches only the second course, whose single lesson was cancelled.
  expect((await mail(studentId)).files).toMatchObject([{ numOfLessons: 3 }, { numOfLessons: 0 }]);
});
