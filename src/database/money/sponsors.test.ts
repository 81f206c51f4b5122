/*
 * Checks how sponsors' invoices take up entries and agreements and give them back, and which
 * cheque counts as a student's latest. Every test begins with `emptySchool`, because the helpers
 * save their models without being handed a database. The expected values build on each other
 * inside a test, so moving a step changes what the later ones should find.
 */
import { expect, test } from 'vitest';
import { aCharge, aLesson, anInvoice, aReceipt, aStudent, aTest, aTheory, at, emptySchool } from '../../../test/school';
import { ChequePayment } from '../../model/ChequePayment';
import { Entry } from '../../model/Entry';
import { Invoice } from '../../model/Invoice';
import { Person } from '../../model/Person';
import { Sponsor } from '../../model/Sponsor';
import { SponsorInvoice } from '../../model/SponsorInvoice';
import { fromSeconds } from '../../platform/DateUtils';

async function aSponsor() {
  const sponsor = new Sponsor();
  sponsor.person = new Person({ firstName: 'קרן' });
  return sponsor.saveIncludingHasOneAssociations();
}

/**
 * Left unsaved, since `createAndSaveSponsorInvoice` stores it with its links. Status 2 matters: an
 * invoice whose entry has another status doesn't count as billed.
 */
function anInvoiceFor(sponsorId: number, sum: number) {
  const sponsorInvoice = new SponsorInvoice({ sponsorId });
  sponsorInvoice.invoice = new Invoice({ sum });
  sponsorInvoice.invoice.entry = new Entry({ start: at('2026-01-05'), finish: at('2026-01-05'), status: 2 });
  return sponsorInvoice;
}

test('a sponsor is billed once for what its students did, until the invoice is cancelled', async () => {
  const db = await emptySchool();
  const sponsor = await aSponsor();
  const student = await aStudent({ file: { sponsorId: sponsor.id }, agreementId: 2 });
  const file = student.files.first()!;
  // This student's file isn't given the sponsor, so nothing of his may show up in the sponsor's
  // lists.
  const other = await aStudent({ agreementId: 0 });
  const entries = { fileId: file.id, start: '2026-01-01 10:00' };
  // From here to the charge of -1 there is one entry for each of the six billable types. The
  // failed test and the theory lesson with price 0 are listed too.
  const lesson = await aLesson({ ...entries, price: 100 });
  await aTest({ ...entries, price: 265, passed: 0 });
  await aTest({ ...entries, price: 150, passed: 1, isInternal: 1 });
  await aTheory({ ...entries, price: 0 });
  await aCharge({ ...entries, price: 30 });
  await aCharge({ ...entries, price: -1 });
  // Three lessons that must stay out: one starts at the limit itself, which is excluded, one has
  // status 1 and so hasn't taken place, and one lies in the other student's file.
  await aLesson({ ...entries, price: 100, start: '2026-01-02' });
  await aLesson({ ...entries, price: 100, status: 1 });
  await aLesson({ ...entries, fileId: other.files.first()!.id, price: 100 });

  const limit = fromSeconds(at('2026-01-02'));
  // The default sort compares the pairs as text, such as "1,100" and "2,265". It makes the result
  // independent of the order in the query, which goes by name and time.
  const billable = async () =>
    (await db.loadStudentEntriesBySponsorUpToDate(sponsor.id, limit))
      .map(({ entryType, price }) => [entryType, price])
      .sort();
  const all = [
    [1, 100],
    [2, 265],
    [3, 150],
    [4, 0],
    [5, 30],
    [6, -1],
  ];
  expect(await billable()).toEqual(all);

  const [link] = file.studentFileAgreements.records;
  // The 3100 is the agreement's 3000 and the lesson's 100. The lesson must then vanish from the
  // billable entries while the other five stay.
  const first = await db.createAndSaveSponsorInvoice(
    anInvoiceFor(sponsor.id, 3100),
    [lesson.studentEntryId],
    [link!.id],
  );
  expect(await billable()).toEqual(all.slice(1));
  // The agreement is paid for: a second invoice has nothing left to bill, and isn't the student's.
  const second = await db.createAndSaveSponsorInvoice(anInvoiceFor(sponsor.id, 0), [], [link!.id]);
  const ofStudent = await db.loadSponsorInvoicesByStudentId(student.id, { associations: { invoice: {} } });
  expect([...ofStudent].map(({ partialSum }) => partialSum)).toEqual([3100]);
  expect((await db.loadSponsorInvoicesByStudentId(other.id)).getCount()).toBe(0);
  // Raising the price leaves 0.1 to bill. In floating point 3000.1 - 3000 is slightly less than
  // that, so the third invoice also checks the rounding to cents.
  await db.query('UPDATE agreements SET agreementPrice = 3000.1');
  const third = await db.createAndSaveSponsorInvoice(anInvoiceFor(sponsor.id, 0.1), [], [link!.id]);
  // The second invoice does have a link to the agreement, but with sum 0, and `loadBilledItems`
  // gives nothing for it.
  const sumsOf = async ({ invoiceId }: SponsorInvoice) => (await db.loadBilledItems(invoiceId)).map(({ sum }) => sum);
  expect([await sumsOf(first), await sumsOf(second), await sumsOf(third)]).toEqual([[3000, 100], [], [0.1]]);

  await db.cancelSponsorInvoice(first.invoiceId);
  expect(await billable()).toEqual(all);

  // What the student paid for with an invoice of its own is not the sponsor's any more, while that invoice stands.
  const own = await anInvoice({ studentId: student.id, start: '2026-01-01', sum: 100, withReceipt: true });
  await db.query('UPDATE studentEntries SET studentInvoiceId = ? WHERE rowid = ?', [own.id, lesson.studentEntryId]);
  expect(await billable()).toEqual(all.slice(1));
  // The lesson still points to this invoice. It becomes billable again only because the invoice's
  // entry no longer has status 2.
  own.invoice!.entry!.status = 3;
  await own.invoice!.entry!.save();
  expect(await billable()).toEqual(all);
  // The first sponsor is referred to by a file and by invoices, so the list is empty. A new
  // sponsor gets its own id back.
  expect(await db.ifCanDeleteSponsor(sponsor.id)).toEqual([]);
  expect(await db.ifCanDeleteSponsor((await aSponsor()).id)).toHaveLength(1);
  expect((await db.loadStudentAssignedToSponsor(sponsor.id)).map(({ isActive }) => isActive)).toEqual([true]);
});

test('an invoice whose links cannot be saved is not saved either', async () => {
  const db = await emptySchool();
  // Agreement links are inserted after the invoice and its entry links, so the count of 0 below
  // depends on the rollback.
  await db.query('DROP TABLE invoiceStudentFileAgreements');
  await expect(db.createAndSaveSponsorInvoice(anInvoiceFor(1, 100), [1], [1])).rejects.toThrow();
  expect(await db.number('SELECT count(*) FROM invoices')).toBe(0);
});

test('a new cheque repeats the bank of the latest one, whatever document carried it', async () => {
  const db = await emptySchool();
  const [studentId, otherId] = [(await aStudent()).id, (await aStudent()).id];
  // The cheques share bank and branch, so the account number alone tells which one was found.
  const pay = (receiptId: number, account: number) =>
    new ChequePayment({ receiptId, bankId: 12, branch: 600, account, sum: 50 }).save();
  expect(await db.loadDetailsLatestChequePaymentForStudent(studentId)).toBeUndefined();
  await pay((await aReceipt({ studentId, sum: 50, start: '2026-01-02' })).receiptId, 1);
  const invoice = await anInvoice({ studentId, sum: 50, start: '2026-01-03', withReceipt: true });
  await pay(invoice.invoice!.receiptId, 2);
  // Saved after account 2 but dated before it: the date of the document decides, not the order of
  // saving. Account 4 is newer still but belongs to another student.
  await pay((await aReceipt({ studentId, sum: 50, start: '2026-01-01' })).receiptId, 3);
  await pay((await aReceipt({ studentId: otherId, sum: 50, start: '2026-01-04' })).receiptId, 4);
  expect(await db.loadDetailsLatestChequePaymentForStudent(studentId)).toEqual({
    bankId: 12,
    branch: 600,
    account: 2,
  });

  await db.query('UPDATE studentReceipts SET vehicleId = 1, teacherId = 1');
  const [from, to] = [fromSeconds(at('2026-01-01')), fromSeconds(at('2026-01-03'))];
  // Account 2 is missing from both lists, since only the receipts were given vehicle 1 and teacher
  // 1 so far. Account 4 falls after the timespan.
  const accounts = async (order: number) =>
    (await db.loadChequePaymentsByTimespan(from, to, order, [1], [1])).map(({ account }) => account);
  expect([await accounts(0), await accounts(1)]).toEqual([
    [3, 1],
    [1, 3],
  ]);
  // The receipt that an invoice takes over is paid once.
  const [late] = await db.values('SELECT rowid FROM studentReceipts ORDER BY rowid');
  // Now the invoice passes the filter as well. It takes over the receipt of account 1, which is
  // then reachable by two ways but must be listed once, and account 2 no longer hangs on the
  // invoice.
  await db.query('UPDATE studentInvoices SET vehicleId = 1, teacherId = 1');
  await db.setStudentInvoiceStudentReceiptId(invoice.id, late!);
  expect(await accounts(0)).toEqual([3, 1]);
});
