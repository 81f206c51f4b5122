/*
 * Tests how invoices, receipts and sponsors are saved, numbered, cancelled, deleted and announced,
 * on a fresh empty school for each test. Most tests act through a manager and then compare three
 * things: the rows in the database, the objects in memory and the events heard. Where failure
 * matters, the database or the payment vendor is made to fail on purpose, to show that nothing is
 * left half done.
 */
import { beforeEach, describe, expect, test, vi } from 'vitest';
import { hear } from '../../test/heard';
import { aLesson, anEntry, anInvoice, aReceipt, aStudent, at, emptySchool } from '../../test/school';
import { useOwnVendor } from '../../test/vendor';
import { managerEvents } from '../core/events/managerEvents';
import { type Database, database } from '../database/Database';
import { ClientInvoice } from '../model/ClientInvoice';
import { Entry } from '../model/Entry';
import { Invoice } from '../model/Invoice';
import { Person } from '../model/Person';
import { Receipt } from '../model/Receipt';
import { Sponsor } from '../model/Sponsor';
import { SponsorInvoice } from '../model/SponsorInvoice';
import { SponsorReceipt } from '../model/SponsorReceipt';
import { StudentInvoice } from '../model/StudentInvoice';
import { StudentReceipt } from '../model/StudentReceipt';
import { invoicesManager } from './InvoicesManager';
import { lessonsManager } from './LessonsManager';
import { receiptsManager } from './ReceiptsManager';
import { SponsorsManager } from './SponsorsManager';

let db: Database;
beforeEach(async () => {
  db = await emptySchool();
  for (const method of ['info', 'warn'] as const) vi.spyOn(console, method).mockImplementation(() => {});
});

/**
 * Attaches an unsaved receipt with its own entry, so that saving the owner has the whole chain to
 * store. The same owner is returned with its type kept.
 */
const withReceipt = <O extends { receipt?: Receipt }>(owner: O): O => {
  owner.receipt = new Receipt({ readonly_sum: 100 });
  owner.receipt.entry = anEntry();
  return owner;
};
const withInvoice = <O extends { invoice?: Invoice }>(owner: O): O => {
  owner.invoice = new Invoice({ sum: 100 });
  owner.invoice.entry = anEntry();
  return owner;
};
/**
 * In the order of creation, so a test can name the expected status of each entry by its place.
 */
const statuses = () => db.values('SELECT status FROM entries ORDER BY rowid');

describe('who hears first of a document', () => {
  const { StudentReceiptCreated, StudentReceiptEdited, SponsorReceiptCreated, SponsorReceiptEdited } = managerEvents;
  const { StudentInvoiceCreated, StudentInvoiceEdited } = managerEvents;

  test('for a student’s receipt, the caller', async () => {
    const heard = hear(StudentReceiptCreated, StudentReceiptEdited);
    const receipt = await receiptsManager.save(withReceipt(new StudentReceipt()));
    // Right after the save nothing may have been heard: the caller holds the receipt before any
    // listener learns of it.
    expect(heard).toEqual([]);
    // The announcement comes on its own a little later, hence the waiting instead of a direct
    // check.
    await vi.waitFor(() => expect(heard).toHaveLength(1));
    expect(heard[0]).toMatchObject({ name: 'StudentReceiptCreated', event: { studentReceiptId: receipt.id } });
    // The receipt is stored by now, so a second save of the same object counts as an edit.
    await receiptsManager.save(receipt);
    await vi.waitFor(() => expect(heard.at(-1)?.name).toBe('StudentReceiptEdited'));
  });

  test('for all others, the screens', async () => {
    const heard = hear(SponsorReceiptCreated, SponsorReceiptEdited, StudentInvoiceCreated, StudentInvoiceEdited);
    // Empties the list while reading it, so each check sees only what was heard since the one
    // before.
    const names = () => heard.splice(0).map(({ name }) => name);
    const receipt = await receiptsManager.save(withReceipt(new SponsorReceipt()));
    // Here there is no waiting: the event must have been heard by the time the save resolves.
    expect(names()).toEqual(['SponsorReceiptCreated']);
    await receiptsManager.changeStatus(receipt, Entry.STATUS_CANCELLED);
    expect(names()).toEqual(['SponsorReceiptEdited']);
    const invoice = await invoicesManager.save(withInvoice(new StudentInvoice()));
    expect(names()).toEqual(['StudentInvoiceCreated']);
    // A silent save announces nothing, and the client's invoice after it sets off none of the four
    // events listened to.
    await invoicesManager.saveStudentInvoice(invoice, { silent: true });
    await invoicesManager.save(withInvoice(new ClientInvoice()));
    expect(names()).toEqual([]);
  });
});

test('an invoice and the lesson that it bills are stored together or not at all, and announced after that', async () => {
  const heard = hear(managerEvents.StudentInvoiceCreated, managerEvents.LessonEdited);
  const file = (await aStudent()).files.first()!;
  const lesson = await aLesson({ fileId: file.id, start: '2026-03-01 10:00' });
  const invoice = withInvoice(new StudentInvoice({ studentId: file.studentId }));
  // Both saves get the transaction's database. The invoice goes first, because the lesson has to
  // carry the id that the invoice gets on being stored.
  const bill = () =>
    database.transaction(async (db) => {
      await invoicesManager.saveStudentInvoice(invoice, { db });
      lesson.studentEntry!.studentInvoiceId = invoice.id;
      await lessonsManager.saveLesson(lesson, { db });
    });
  // Makes every update of a lesson fail. The lesson exists already, so the failure strikes after
  // the invoice has been written, which is the case in which something has to be undone.
  await db.query(`CREATE TEMP TRIGGER refuse BEFORE UPDATE ON main.lessons BEGIN SELECT RAISE(ABORT, 'refused'); END`);
  await expect(bill()).rejects.toThrow('refused');
  expect(heard).toEqual([]);
  // The invoice's row is gone again with the transaction, and no event told of it.
  expect(await db.number('SELECT count(*) FROM studentInvoices')).toBe(0);
  await db.query('DROP TRIGGER refuse');
  // Uses the same objects as the failed attempt, so that attempt must have left them in a state
  // that can be saved again.
  await bill();
  expect(await db.values('SELECT studentInvoiceId FROM studentEntries')).toEqual([invoice.id]);
  // Both announcements follow in the order of the saves.
  await vi.waitFor(() => expect(heard.map(({ name }) => name)).toEqual(['StudentInvoiceCreated', 'LessonEdited']));
  await invoicesManager.changeStatus(invoice, Entry.STATUS_CANCELLED);
  // Cancelling the invoice sets the reference back to 0, so the lesson is no longer billed.
  expect(await db.values('SELECT studentInvoiceId FROM studentEntries')).toEqual([0]);
});

test.each([true, false])('an invoice-receipt is cancelled as a whole, its receipt held or not (%s)', async (isHeld) => {
  const student = await aStudent();
  const made = await anInvoice({ studentId: student.id, start: '2026-03-01', sum: 100, withReceipt: true });
  // If the receipt is not held, the spread below adds nothing and the invoice is loaded without
  // it. The manager then has to reach the receipt's entry by itself.
  const receipt = isHeld ? { associations: { entry: {} } } : undefined;
  const invoice = (await invoicesManager.loadStudentInvoiceByIdAndConfig(made.id, {
    associations: { invoice: { associations: { entry: {}, ...(receipt && { receipt }) } } },
  }))!;
  await invoicesManager.changeStatus(invoice, Entry.STATUS_CANCELLED);
  // Two entries, the invoice's and the receipt's, and both have to be cancelled.
  expect(await statuses()).toEqual([3, 3]);

  await invoicesManager.deleteEntry(invoice);
  expect(invoice.getEntry().isDeleted).toBe(1);
  // Deletion reaches both rows as well, while the line above checks the object in memory.
  expect(await db.values('SELECT isDeleted FROM entries')).toEqual([1, 1]);
});

test('a client’s invoice keeps its new status', async () => {
  const invoice = withInvoice(new ClientInvoice({ clientId: 1 }));
  // Stored by the model itself, so only the change of status passes through the manager.
  await invoice.saveIncludingHasOneAssociations();
  await invoicesManager.changeStatus(invoice, Entry.STATUS_CANCELLED);
  expect(await statuses()).toEqual([3]);
});

test('a receipt that could not be deleted doesn’t look deleted', async () => {
  const receipt = await aReceipt({ studentId: 1, start: '2026-03-01', sum: 100 });
  // With both tables under other names the deletion has nothing to write to and must fail.
  await db.query('ALTER TABLE receipts RENAME TO elsewhere');
  await db.query('ALTER TABLE entries RENAME TO gone');
  await expect(receiptsManager.deleteEntry(receipt)).rejects.toThrow();
  // The object in memory has to keep its old state when the database refuses.
  expect(receipt.getEntry().isDeleted).toBe(0);
});

test('numbers and dates come from the series of the document', async () => {
  const of = { studentId: 1 };
  // Two ordinary invoices, one with a negative sum and one with a receipt make three series, with
  // two documents, one and one.
  await anInvoice({ ...of, start: '2026-03-01', sum: 100 });
  await anInvoice({ ...of, start: '2026-03-02', sum: 100 });
  await anInvoice({ ...of, start: '2026-03-03', sum: -100 });
  await anInvoice({ ...of, start: '2026-03-04', sum: 100, withReceipt: true });
  const dates = [
    await invoicesManager.getLatestDocumentDate(false, false),
    await invoicesManager.getLatestDocumentDate(false, true),
    await invoicesManager.getLatestDocumentDate(true, true),
    await invoicesManager.getBeforeDocumentDate(at('2026-03-02'), false, false),
    await invoicesManager.getAfterDocumentDate(at('2026-03-02'), false, false),
  ];
  // The latest dates of the three series are 2, 3 and 4 March. Around 2 March the ordinary series
  // has only the 1st before it and nothing after it, although the other series have later
  // documents.
  expect(dates.map((date) => date?.getDate())).toEqual([2, 3, 4, 1, undefined]);
  const numbers = [
    await invoicesManager.loadLatestDocumentNumber(false, false),
    await invoicesManager.loadLatestDocumentNumber(true, false),
    await invoicesManager.loadLatestDocumentNumber(true, true),
    await receiptsManager.loadLatestDocumentNumber(),
  ];
  const [first, credit, withReceipts] = numbers as [number, number, number, number];
  // The ordinary series has reached its second number, the other two only their first, so those
  // two are equal.
  expect(first).toBeGreaterThan(credit);
  expect(credit).toBe(withReceipts);
});

test('sponsors stay at hand, in their order, and are billed with an announcement', async () => {
  const sponsors = new SponsorsManager();
  await sponsors.init();
  // Without sponsors the select field still offers the choice of none, with the value 0.
  expect(sponsors.getAllSponsorsForSelectField()).toEqual([{ text: '(ללא)', value: 0 }]);
  const sponsor = (firstName: string) => Object.assign(new Sponsor(), { person: new Person({ firstName }) });
  const first = await sponsors.saveSponsor(sponsor('קרן ת'));
  const second = await sponsors.saveSponsor(sponsor('קרן א'));
  // The picker sorts by name: the sponsor saved second comes first.
  expect(sponsors.getAllSponsorsForPicker().map(({ value }) => value)).toEqual([second, first]);
  // A separately loaded object, not the one the manager holds, is renamed and saved, to show that
  // the list at hand takes over the change.
  const copy = (await sponsors.loadSponsorByIdAndConfig(first.id, { associations: { person: {} } }))!;
  copy.person!.firstName = 'קרן ב';
  await sponsors.saveSponsor(copy);
  // This list keeps the order of creation; sorted by name the two would stand the other way round.
  expect(sponsors.getAllSponsors().records.map(({ person }) => person?.firstName)).toEqual(['קרן ב', 'קרן א']);

  const student = await aStudent({ file: { sponsorId: first.id } });
  const lesson = await aLesson({ fileId: student.files.first()!.id, start: '2026-03-01 08:00', price: 120 });
  const heard = hear(managerEvents.SponsorInvoiceCreated);
  const invoice = withInvoice(new SponsorInvoice({ sponsorId: first.id }));
  const saved = await sponsors.createAndSaveSponsorInvoice(invoice, [lesson.studentEntryId], []);
  expect(heard).toMatchObject([{ event: { sponsorInvoiceId: saved.id, sponsorInvoice: saved } }]);
  // Once billed, the lesson is no longer among the entries still open for the sponsor.
  expect(await sponsors.loadStudentEntriesBySponsorUpToDate(first.id, new Date(2026, 3, 1))).toEqual([]);
  await sponsors.cancelInvoice(saved.invoiceId);
  // Cancelling the invoice opens the entry for billing again.
  expect(await sponsors.loadStudentEntriesBySponsorUpToDate(first.id, new Date(2026, 3, 1))).toHaveLength(1);
  await sponsors.deleteSponsor(second.id);
  expect(sponsors.getAllSponsors().getCount()).toBe(1);
});

test('the result of a card payment is asked for by its identifier; no answer is not a refusal', async () => {
  const vendor = useOwnVendor();
  // An empty identifier is answered without asking the vendor, as the next check shows.
  expect(await receiptsManager.getTransactionResponseByGuid('')).toBe('unknown');
  expect(await vendor.received()).toEqual([]);
  const transaction = { response: '000', transactionConfirmCode: '0123', lastCreditDigits: '4580' };
  await vendor.lay('transactions', {
    'a&b=c': { ...transaction, other: 1 },
    declined: { response: '033' },
    odd: { response: true },
    list: ['000'],
  });
  expect(await receiptsManager.getTransactionResponseByGuid('a&b=c')).toEqual(transaction);
  // A declined payment is an answer too and comes back with its response.
  expect(await receiptsManager.getTransactionResponseByGuid('declined')).toMatchObject({ response: '033' });
  expect(await receiptsManager.getTransactionResponseByGuid('elsewhere')).toBe('unknown');
  // Both are known to the vendor, but one has a response that is no text and the other is a list,
  // so neither counts as an answer.
  for (const guid of ['odd', 'list']) {
    expect(await receiptsManager.getTransactionResponseByGuid(guid)).toBe('unanswered');
  }
  // Garbled replies and failed requests give the same result, even for a payment that was answered
  // before. It differs from "unknown", which stands for an identifier the vendor doesn't have.
  for (const behaviour of ['garble', 'fail'] as const) {
    await vendor.behave('*', behaviour);
    expect(await receiptsManager.getTransactionResponseByGuid('a&b=c')).toBe('unanswered');
  }
});
