/*
 * Drives reportsManager from its public methods to the request that reaches the vendor, and checks
 * both the answer the caller gets and the body that was sent. Each test begins with an emptied
 * school, settings loaded anew, the teacher's address stored and one teacher. A test then adds the
 * records it needs, calls a report and reads the last entry of vendor.received(). Tests of
 * failures first change how the vendor behaves, or leave the data empty so that nothing may be
 * sent. Nearly all dates lie around January 2026, so that the periods asked for are fixed.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import {
  aLesson,
  anEntry,
  anInvoice,
  aReceipt,
  aStudent,
  aTeacher,
  at,
  aVehicle,
  emptySchool,
} from '../../../test/school';
import { useOwnVendor } from '../../../test/vendor';
import { database } from '../../database/Database';
import { Invoice } from '../../model/Invoice';
import { Person } from '../../model/Person';
import { Sponsor } from '../../model/Sponsor';
import { SponsorInvoice } from '../../model/SponsorInvoice';
import { press, seen } from '../../platform/ui/testing';
import { reportsManager } from '../ReportsManager';
import { settingsManager } from '../SettingsManager';
import { sponsorsManager } from '../SponsorsManager';

/**
 * Assigned anew before each test; the tests that expect received() to be empty count on a vendor
 * that has seen no earlier request.
 */
let vendor: ReturnType<typeof useOwnVendor>;
beforeEach(async () => {
  vi.spyOn(console, 'info').mockImplementation(() => {});
  vi.spyOn(console, 'error').mockImplementation(() => {});
  vendor = useOwnVendor();
  await emptySchool();
  await settingsManager.init();
  // The VAT report needs this address: a later test empties it and expects the same report not to
  // go out.
  await settingsManager.setUserSetting('myEmail', 'teacher@school.example');
  await aTeacher();
});

/**
 * The 0 in each list makes isAll true, so both stand for everything and the 1 beside it narrows
 * nothing.
 */
const chosen = { teacherIds: [0, 1], vehicleIds: [0, 1] };
/**
 * Serves as the probe for how sending went: it gives true when the report was taken, or else an
 * object with a message. Months count from 0 here, so the period is January.
 */
const vat = () =>
  reportsManager.sendVatReport({
    periodType: 'monthly',
    period: { start: new Date(2026, 0, 1), finish: new Date(2026, 0, 31) },
  });

test('whatever the server does, there is one answer, and it is true', async () => {
  expect(await vat()).toBe(true);
  // The text for the user is the same in all three cases. The sponsor's invoice 1 was not created,
  // so its record stays undefined and success is false whatever the server does.
  for (const behaviour of ['refuse', 'garble', 'fail'] as const) {
    await vendor.behave('*', behaviour);
    expect(await vat()).toMatchObject({ message: 'השליחה נכשלה' });
    expect(await reportsManager.sendInvoiceToSponsor(1)).toEqual({ success: false, record: undefined });
  }
  // With no server to reach, the open format gives false. That differs from the null of the next
  // test, where the files were made but no summary came back.
  vendor.unplug();
  expect(await vat()).toMatchObject({ message: 'השליחה נכשלה' });
  expect(await reportsManager.createOpenFormat(new Date(2026, 0, 1), new Date(2026, 0, 31))).toBe(false);
});

test('what the server answers is read before it is believed', async () => {
  const question = { teacher: {}, subject: 'חשבוניות', content: 'איך מבטלים?' };
  // Each reply is paired with the message the user should see, undefined meaning success. A
  // message of true is no text, so the general failure text takes its place; a text without a
  // status of ok counts as a failure and is shown as it came, even when it reads "ok".
  const answers: [reply: object, message: string | undefined][] = [
    [{ status: 'error', message: true }, 'השליחה נכשלה'],
    [{ status: 'error', message: 'התיבה מלאה' }, 'התיבה מלאה'],
    [{ message: 'ok' }, 'ok'],
    [{ status: 'ok' }, undefined],
  ];
  for (const [reply, message] of answers) {
    await vendor.lay('reply', reply);
    expect(await reportsManager.sendingContactForm(question)).toEqual(message ? { title: 'שגיאה', message } : true);
  }
  // It has to be awaited first, because at(-1) below takes the newest request for the one that
  // this call made.
  await reportsManager.sendDirectDebit();
  expect((await vendor.received()).at(-1)!.body).toMatchObject({ recipients: {}, email: 'teacher@school.example' });
  // The files were made, and no summary of them.
  expect(await reportsManager.createOpenFormat(new Date(2026, 0, 1), new Date(2026, 0, 31))).toBeNull();
});

test('the open format names the teacher in whose name it is made, not one who has left', async () => {
  // The statement has no WHERE and so retires every teacher there is. It must run before the
  // second aTeacher(), who is then the one active teacher and whose idNum the summary must carry.
  await database.query('UPDATE teachers SET isActive = 0');
  const { person } = await aTeacher();
  const summary = await reportsManager.createOpenFormat(new Date(2026, 0, 1), new Date(2026, 0, 31));
  expect(summary).toMatchObject({ teacher: { Person: { idNum: person!.idNum } } });
});

test('an exempt business has sold what it received, but for the months in which it still charged VAT', async () => {
  const { id: studentId } = await aStudent();
  // The && merely puts the two steps in order: a failed report is an object and just as truthy as
  // true, so the last body is read either way.
  const lastReport = async () => (await vat()) && (await vendor.received()).at(-1)!.body;
  // A receipt without an invoice counts as neither kind of sale as long as the business is not
  // exempt.
  await aReceipt({ studentId, start: '2026-01-05', sum: 300 });
  expect(await lastReport()).toMatchObject({ exempt: 0, sales: 0 });
  // 1 is the value that isExempt compares with. From here the same receipt of 300 is reported as
  // exempt income, with no VAT due.
  await settingsManager.setUserSetting('exemptBusiness', 1);
  expect(await lastReport()).toMatchObject({ exempt: 300, sales: 0, due: 0 });
  // One invoice in the month turns the whole month back into one with VAT, and the receipt no
  // longer counts. Of 300 with 17% VAT included, 300 / 1.17 = 256.41 gives sales of 256, and the
  // remaining 43.59 gives 44 due.
  await anInvoice({ studentId, start: '2026-01-04', sum: 300 });
  expect(await lastReport()).toMatchObject({
    exempt: 0,
    sales: Math.round(300 / 1.17),
    due: Math.round(300 - 300 / 1.17),
  });
});

test('a cancelled lesson is among the movements, a cancelled invoice of its sponsor is not', async () => {
  const student = await aStudent();
  const lesson = await aLesson({ fileId: student.files.first()!.id, start: '2026-01-05', price: 100 });
  const sponsor = await Object.assign(new Sponsor(), { person: new Person() }).saveIncludingHasOneAssociations();
  // Called twice for the same lesson: the first invoice is cancelled and the second stands, so a
  // count of one below proves that the cancelled one was left out.
  const bill = async () => {
    const invoice = Object.assign(new Invoice({ sum: 100 }), { entry: anEntry({ start: '2026-01-06' }) });
    const billed = Object.assign(new SponsorInvoice({ sponsorId: sponsor.id }), { invoice });
    return sponsorsManager.createAndSaveSponsorInvoice(billed, [lesson.studentEntryId], []);
  };
  await sponsorsManager.cancelInvoice((await bill()).invoiceId);
  await bill();
  // Status 3 is a cancelled entry. The lesson is found by its start on the 5th; the invoices start
  // on the 6th and keep their status. It happens after the billing, so that the lesson is billed
  // while it still stands.
  await database.query('UPDATE entries SET status = 3 WHERE start = ?', [at('2026-01-05')]);
  const days = { from: new Date(2026, 0, 1), to: new Date(2026, 1, 1) };
  // Cancelled entries are asked for by the 3 among the statuses, so the missing invoice is not the
  // work of this filter.
  const all = { ...days, movementTypes: [1, 5], statuses: [1, 2, 3, 4], showPrice: true };
  expect(await reportsManager.createStudentMovementsReport({ ...all, studentId: student.id })).toBe(true);
  const { movements } = (await vendor.received()).at(-1)!.body as never as { movements: Record<string, unknown[]> };
  expect([movements.lessons?.length, movements.sponsorInvoices?.length]).toEqual([1, 1]);
});

test('nothing to send is told apart from a failure, and nothing is sent', async () => {
  const days = { from: new Date(2026, 0, 1), to: new Date(2026, 0, 31) };
  const movements = { ...days, statuses: [2], showPrice: true };
  // The answers are compared with the messages by position, so the order of these keys has to
  // match the list below. Without vehicles the mileage report runs its loop zero times and ends in
  // NO_DATA.
  const answers = {
    invoices: await reportsManager.sendInvoicesReport({ ...chosen, ...days, includeSponsorDocuments: true }),
    cheques: await reportsManager.sendChequePaymentsReceivedReport({ ...chosen, ...days, order: 0 }),
    noCards: await reportsManager.createStudentCardForAllStudentsCardsReport([]),
    noTypes: await reportsManager.createStudentMovementsReport({ ...movements, studentId: 1, movementTypes: [] }),
    noVehicles: await reportsManager.monthlyMileageEntries(days.from, []),
    birthdays: await reportsManager.sendBirthDayReport(0),
  };
  // A report that was sent after all would show up as false in place of its message, and the
  // comparison would fail.
  const messages = Object.values(answers).map((answer) => answer !== true && answer.message);
  expect(messages).toEqual([
    'אין רשומות בטווח המבוקש',
    'אין נתונים בתנאים הנבחרים',
    'אין נתונים בתנאים הנבחרים',
    'אין תנועות בתנאים המבוקשים',
    'אין נתונים בתנאים הנבחרים',
    'אין תלמידים בנתונים המבוקשים',
  ]);
  expect(await vendor.received()).toEqual([]);
});

test('nothing goes out to an address that is none', async () => {
  // The address has no @ and so is not valid, although it is not empty.
  const student = await aStudent({ person: { email: 'noa' } });
  expect(await reportsManager.sendingMessageForNewStudent(student)).toBe(false);
  expect(await reportsManager.createStudentCardReport(student.id, { sendToStudent: true })).toBe(false);
  // Emptied only after the two cases of the student, which would otherwise fail for want of the
  // teacher's address and prove nothing about the student's.
  await settingsManager.setUserSetting('myEmail', '');
  expect(await vat()).not.toBe(true);
  expect(await vendor.received()).toEqual([]);
});

test("a student's card goes to the student too when it is meant for the student", async () => {
  const student = await aStudent({
    person: { email: 'noa@mail.example' },
    student: { creationDate: at('2026-02-01') },
  });
  // The lesson lies before the stored creation date of 1 February, so the card has to give the
  // lesson's start as the beginning.
  await aLesson({ fileId: student.files.first()!.id, start: '2026-01-05 10:00' });
  await reportsManager.createStudentCardReport(student.id, { sendToStudent: true });
  const { recipients, card } = (await vendor.received()).at(-1)!.body as {
    recipients: object;
    card: { student: object; lessons: number[][] };
  };
  expect(recipients).toEqual({ teacher: 'teacher@school.example', student: 'noa@mail.example' });
  // The student began earlier than was stored.
  expect(card.student).toMatchObject({ creationDate: at('2026-01-05 10:00') });
  expect(card.lessons).toHaveLength(1);
});

test('cancelled receipts are on a mailed card where the teacher sees them, cancelled invoices never', async () => {
  // With hiding switched off, the cancelled receipt has to appear. The cancelled invoice stays out
  // all the same, which gives the counts 1 and 0.
  await settingsManager.setUserSetting('studentCardHideCancelledEntries', 0);
  const { id: studentId } = await aStudent();
  const cancelled = { studentId, start: '2026-01-05', sum: 100, status: 3 };
  await aReceipt(cancelled);
  await anInvoice(cancelled);
  await reportsManager.createStudentCardReport(studentId);
  const { card } = (await vendor.received()).at(-1)!.body as never as { card: Record<string, unknown[]> };
  expect([card.receipts?.length, card.invoices?.length]).toEqual([1, 0]);
});

test('whoever reads a report of invoices finds each under the number that it carries', async () => {
  const { id: studentId } = await aStudent();
  // This one keeps its own number, 1, while the two credits of -40 are given older numbers below,
  // one on an invoice and one on a receipt.
  await anInvoice({ studentId, start: '2026-01-05', sum: 100, withReceipt: true });
  const { invoiceId } = await anInvoice({ studentId, start: '2026-01-06', sum: -40, withReceipt: true });
  const { receiptId } = await aReceipt({ studentId, start: '2026-01-07', sum: -40 });
  await database.query("UPDATE invoices SET legacy_invoiceAndReceiptNumber = '9/1' WHERE rowid = ?", [invoiceId]);
  await database.query("UPDATE receipts SET legacy_receiptNumber = '9/2' WHERE rowid = ?", [receiptId]);
  const period = { from: new Date(2026, 0, 1), to: new Date(2026, 0, 31) };
  await reportsManager.sendInvoicesReport({ ...period, ...chosen, includeSponsorDocuments: false });
  // The report travels as an HTML page, read by its position among the requests; the last position
  // is the length less one.
  const page = new DOMParser().parseFromString(await vendor.read((await vendor.received()).length - 1), 'text/html');
  const column = Array.from(page.querySelectorAll('td:nth-child(2)'), (cell) => cell.textContent);
  // Three cells for five documents: an invoice and its receipt share a row under the invoice's
  // number, and a receipt without an invoice shows its own.
  expect(column).toEqual(['1', '9/1', '9/2']);
});

test('whoever reads a report finds what was chosen for it', async () => {
  await aStudent({ person: { cellPhone: '0501234567', address: 'הרצל 5' } });
  const everybody = { vehicleId: 0, teacherIds: [0], students: 0, sort: 1, openingDates: null };
  await reportsManager.studentsListReport({ ...everybody, showAddress: false, showPhone: true });
  const page = await vendor.read((await vendor.received()).length - 1);
  // The student has both details, so the missing address is due to the choice and not to missing
  // data.
  expect([page.includes('0501234567'), page.includes('הרצל 5')]).toEqual([true, false]);
});

test("a mailed document carries the school's own words", async () => {
  // The ampersand shows that the text goes out as plain data: it must arrive as it was typed, not
  // as an HTML entity.
  await settingsManager.setUserSetting('customSignatureLong', 'תודה & להתראות');
  const student = await aStudent();
  const document = await anInvoice({ studentId: student.id, sum: 100, start: '2026-01-05' });
  expect(await reportsManager.sendFinancialDocumentToStudent(document)).toBe(true);
  expect((await vendor.received()).at(-1)!.body).toMatchObject({ note: 'תודה & להתראות' });
});

test('the month after December is January', async () => {
  // Month 11 is December. The second month of the caption is reckoned from the start, so both the
  // month and the year have to roll over.
  const period = { start: new Date(2026, 11, 1), finish: new Date(2027, 0, 31) };
  await reportsManager.sendVatReport({ periodType: 'biMonthly', period });
  expect((await vendor.received()).at(-1)!.body).toMatchObject({ caption: 'לחודשים 12/2026 - 1/2027' });
});

test('the curriculum of a licence that has none is 0 percent', async () => {
  const vehicle = await aVehicle({ licenseId: 99 });
  const student = await aStudent({ file: { defaultVehicleId: vehicle.id } });
  expect(await reportsManager.sendStudyTasks(student.files.first()!.id)).toBe(true);
  // A share of zero stages would be a division by zero, so 0 has to be given outright.
  expect((await vendor.received()).at(-1)!.body).toMatchObject({ percentage: 0, stages: [] });
});

test('the teacher is told when nobody is tested on a day', async () => {
  // Not awaited yet: the promise waits for the message box to be answered, and awaiting it here
  // would keep the test from ever pressing the button.
  const told = reportsManager.sendTestMessages(new Date(2026, 0, 5));
  await vi.waitFor(() => expect(seen('dialog p.message-box-text')?.textContent).toBe('אין תלמידים עם טסט ביום זה'));
  press('אישור');
  await told;
});
