/*
 * Drives the save and delete methods of the database and reads the outcome back, mostly with plain
 * SQL, so that what counts is the stored row and not the object in memory. Each test opens its own
 * school with `emptySchool` before it calls builders such as `aStudent` or `aLesson`, which are
 * given no database. Records keep their ids after a save, so many tests change the same object and
 * save it again. The later tests follow what a save does besides its own row: marks for new
 * prices, links between invoices and lessons, and study files that close and open again.
 */
import { describe, expect, test } from 'vitest';
import { aCharge, aLesson, anEntry, anInvoice, aReceipt, aStudent, aTest, at, emptySchool } from '../../test/school';
import { Agreement } from '../model/Agreement';
import { AgreementDateRange } from '../model/AgreementDateRange';
import { CashPayment } from '../model/CashPayment';
import { ChequePayment } from '../model/ChequePayment';
import { Entry } from '../model/Entry';
import { Expense } from '../model/Expense';
import { ExpenseInvoice } from '../model/ExpenseInvoice';
import { Income } from '../model/Income';
import { IncomeInvoice } from '../model/IncomeInvoice';
import { Invoice } from '../model/Invoice';
import { Person } from '../model/Person';
import { Receipt } from '../model/Receipt';
import { Student } from '../model/Student';
import { StudentFile } from '../model/StudentFile';
import { StudentFileAgreement } from '../model/StudentFileAgreement';
import { StudentInvoice } from '../model/StudentInvoice';
import { StudentLicense } from '../model/StudentLicense';
import { StudentReceipt } from '../model/StudentReceipt';
import { Test } from '../model/Test';
import { VehicleMileageEntry } from '../model/VehicleMileageEntry';
import { RecordStore } from '../platform/RecordStore';

/** A receipt of 30 in cash and 70 by cheque. */
function aPaidReceipt(): Receipt {
  // The total is set by hand and has to match the two lines added below, 30 + 70 = 100.
  const receipt = new Receipt({ readonly_sum: 100 });
  receipt.entry = anEntry();
  receipt.cashpayments.add(new CashPayment({ sum: 30 }));
  receipt.chequepayments.add(new ChequePayment({ sum: 70, number: 12 }));
  return receipt;
}

/**
 * An invoice with an entry of its own, on a receipt that has another. Storing one therefore adds
 * two rows to `entries`, and one each to `receipts`, `cashPayments` and `chequePayments`; the
 * counts below rest on this.
 */
function aPaidInvoice(): Invoice {
  const invoice = new Invoice({ sum: 100 });
  invoice.entry = anEntry();
  invoice.receipt = aPaidReceipt();
  return invoice;
}

describe('a document is stored with its entry and payment lines', () => {
  // The third item is the name of the method to call, so both kinds of document go through the
  // same steps. As the two methods take different records, the argument is cast to `never`.
  test.each([
    ['receipt', Object.assign(new StudentReceipt({ studentId: 1 }), { receipt: aPaidReceipt() }), 'saveStudentReceipt'],
    ['invoice-receipt', Object.assign(new StudentInvoice(), { invoice: aPaidInvoice() }), 'saveStudentInvoice'],
  ] as const)('%s', async (_, document, save) => {
    const db = await emptySchool();
    await db[save](document as never);
    const [receiptId] = await db.values('SELECT rowid FROM receipts');
    // `UNION ALL` keeps both rows although their ids are equal. A plain `UNION` would merge them
    // into one, and a missing payment line would go unnoticed.
    expect(
      await db.values('SELECT receiptId FROM cashPayments UNION ALL SELECT receiptId FROM chequePayments'),
    ).toEqual([receiptId, receiptId]);
    // The objects have their rows by now, so a second save has to update them. A count of 2 would
    // mean that the payment was inserted again.
    await db[save](document as never);
    expect(await db.number('SELECT count(*) FROM cashPayments')).toBe(1);
  });

  test('income and expense, which also go as a whole', async () => {
    const db = await emptySchool();
    const income = new Income();
    income.entry = anEntry();
    income.incomeInvoices.add(Object.assign(new IncomeInvoice(), { invoice: aPaidInvoice() }));
    const expense = new Expense();
    expense.entry = anEntry();
    expense.expenseInvoices.add(Object.assign(new ExpenseInvoice(), { invoice: aPaidInvoice() }));
    await db.saveIncome(income);
    await db.saveExpense(expense);
    // Three entries for each document: its own, that of its invoice and that of the invoice's
    // receipt, 2 × 3 = 6.
    expect(await db.number('SELECT count(*) FROM entries')).toBe(6);
    await db.deletingExpense(expense.id);
    const left = async (table: string) => db.values(`SELECT rowid FROM ${table} WHERE isDeleted = 0 ORDER BY rowid`);
    const { invoice } = income.incomeInvoices.first()!;
    // The query sorts by rowid, while the order in which the three entries were stored is left
    // open here. The comparison function is needed because a plain `sort()` orders numbers as
    // text, with 10 before 9.
    expect(await left('entries')).toEqual(
      [income.entryId, invoice!.entryId, invoice!.receipt!.entryId].sort((a, b) => a - b),
    );
    // Both documents had a cheque of 70, so the id is what tells that the one of the income was
    // kept.
    expect(await left('chequePayments')).toEqual([invoice!.receipt!.chequepayments.first()!.id]);
  });

  test('all or nothing', async () => {
    const db = await emptySchool();
    const before = await db.number('SELECT count(*) FROM entries');
    // `raise(FAIL)` stops the insert but neither ends the transaction nor takes back earlier
    // statements. Rows written before the cheque disappear only if the save itself rolls back.
    await db.query(
      'CREATE TEMP TRIGGER refuse BEFORE INSERT ON main.chequePayments BEGIN SELECT raise(FAIL, "full"); END',
    );
    const document = Object.assign(new StudentInvoice(), { invoice: aPaidInvoice() });
    await expect(db.saveStudentInvoice(document)).rejects.toThrow('full');
    await db.query('DROP TRIGGER refuse');
    expect(await db.number('SELECT count(*) FROM entries')).toBe(before);
    expect(await db.number('SELECT count(*) FROM studentInvoices')).toBe(0);
    // The same object is saved again after the failure. Whatever ids it was given in the first
    // attempt must not make it pass for stored, or its rows would be updated without existing. The
    // one cheque found under its `receiptId` shows that it was inserted.
    await db.saveStudentInvoice(document);
    expect(
      await db.number('SELECT count(*) FROM chequePayments WHERE receiptId = ?', [document.invoice!.receiptId]),
    ).toBe(1);
  });
});

test('a new student is stored with person, licences, files and agreements', async () => {
  const db = await emptySchool();
  const student = new Student({ existingBalance: 5 });
  student.person = new Person({ firstName: 'דנה' });
  // Neither the licence nor the file below names its student, and the agreement doesn't name its
  // file. The save has to fill in these keys once the owners have their ids.
  student.studentLicenses.add(new StudentLicense({ licenseId: 1 }));
  const file = new StudentFile();
  file.studentFileAgreements.add(new StudentFileAgreement({ agreementId: 2 }));
  student.files.add(file);
  await db.saveStudent(student);
  // Loads a second object from the database, with the associations named here, two levels deep for
  // the agreements of a file. Checking `student` itself would say nothing about the rows.
  const loaded = await db.loadStudentByIdAndConfig(student.id, {
    associations: { person: {}, studentLicense: {}, studentFile: { associations: { studentFileAgreement: {} } } },
  });
  expect(loaded!.person!.firstName).toBe('דנה');
  expect(loaded!.studentLicenses.getCount()).toBe(1);
  expect(loaded!.files.first()!.studentFileAgreements.first()!.agreementId).toBe(2);
  // A file that is new together with its agreements isn't marked; the next test shows that one
  // which changes them later is.
  expect(loaded!.files.first()!.didAgreementChange).toBe(0);
});

test('a file waits for new prices when its agreements change, and only then', async () => {
  const db = await emptySchool();
  const file = (await aStudent()).files.first()!;
  file.lessonBalance = 80;
  // A change to the balance alone leaves the mark at 0.
  expect((await db.saveStudentFile(file)).didAgreementChange).toBe(0);
  file.studentFileAgreements.first()!.expirationDate = at('2026-03-01');
  file.studentFileAgreements.add(new StudentFileAgreement({ agreementId: 2 }));
  expect((await db.saveStudentFile(file)).didAgreementChange).toBe(1);
  const marks = () => db.values('SELECT didAgreementChange FROM studentFiles');
  expect(await marks()).toEqual([1]);

  // Priced from another screen, while this one still has the file as it was.
  await db.retroactiveCalculatureForStudentFileId(file.id);
  // The file wasn't loaded again after the pricing, so what the object knows of the mark may
  // differ from the row. The new date has to bring the mark back in the row all the same.
  file.studentFileAgreements.first()!.expirationDate = at('2026-04-01');
  await db.saveStudentFile(file);
  expect(await marks()).toEqual([1]);
});

test('an item given to another student gets all that was shown with him, whatever it had by then', async () => {
  const db = await emptySchool();
  const file = (await aStudent()).files.first()!;
  const studentEntry = (await aLesson({ fileId: file.id, start: '2026-03-01', vehicleId: 1 })).studentEntry!;
  // Changes the row alone: the database now has vehicle 2, while `studentEntry` still says 1.
  await db.changeStudentEntryVehicle(studentEntry.id, 2);
  studentEntry.giveTo((await aStudent()).files.first()!);
  await db.saveStudentEntry(studentEntry);
  // The 1 of the object wins over the 2 of the row. A save that wrote just the fields changed on
  // the object would have moved the entry to the other student and left vehicle 2 in it.
  expect(await db.values('SELECT vehicleId FROM studentEntries')).toEqual([1]);
});

test('an invoice that goes to another student pays for no lesson of the first', async () => {
  const db = await emptySchool();
  const [noa, dan] = [await aStudent(), await aStudent()];
  const invoice = await anInvoice({ studentId: noa.id, start: '2026-03-02', sum: 100, withReceipt: true });
  const lesson = await aLesson({ fileId: noa.files.first()!.id, start: '2026-03-02 10:00', price: 100 });
  // The lesson points to the invoice that pays for it, so the link is in the row of the lesson's
  // entry and not in that of the invoice.
  lesson.studentEntry!.studentInvoiceId = invoice.id;
  await db.saveLesson(lesson);
  const paid = () => db.values('SELECT studentInvoiceId FROM studentEntries');
  const stored = (await db.loadStudentInvoicesByConfig({ associations: { invoice: {} } })).first()!;
  // Saved once without a change, to show that the link is dropped because of the new student and
  // not by saving as such.
  await db.saveStudentInvoice(stored);
  expect(await paid()).toEqual([invoice.id]);
  stored.studentId = dan.id;
  await db.saveStudentInvoice(stored);
  // 0 stands for no invoice.
  expect(await paid()).toEqual([0]);
});

test('a passed test closes the study file until it turns out to be failed', async () => {
  const db = await emptySchool();
  // Without an agreement and with a price of 0 below there is nothing to pay, so the result of the
  // test alone decides whether the file is open.
  const { id: fileId } = (await aStudent({ agreementId: 0 })).files.first()!;
  const drivingTest = await aTest({ fileId, start: '2026-03-04 08:00', isInternal: 0, passed: Test.UNKNOWN, price: 0 });
  const active = async (passed: number) => {
    drivingTest.passed = passed;
    await db.saveTest(drivingTest);
    return db.number('SELECT active FROM studentFiles');
  };
  // The items of the array are awaited in order: the pass closes the file, then the correction to
  // failed opens it again.
  expect([await active(Test.PASSED), await active(Test.FAILED)]).toEqual([0, 1]);
  const notices = await db.values('SELECT eventName FROM _triggerEvents');
  // One notice for each of the two changes, and none from storing the test while its result was
  // unknown.
  expect(notices).toEqual(['StudentChangedActiveState', 'StudentChangedActiveState']);
  // Who left for another reason stays away when a result is corrected that has closed nothing.
  await db.query('UPDATE studentFiles SET active = 0');
  // The test was last stored as failed. `saveTest` looks for a pass in the row before it saves,
  // finds none, and so has no file to open.
  expect(await active(Test.UNKNOWN)).toBe(0);
});

test('a pass that was entered for the wrong student closes the file of the right one in its place', async () => {
  const db = await emptySchool();
  const [wrong, right] = [await aStudent({ agreementId: 0 }), await aStudent({ agreementId: 0 })];
  const place = { fileId: wrong.files.first()!.id, start: '2026-03-04 08:00', price: 0 };
  const drivingTest = await aTest({ ...place, isInternal: 0, passed: Test.UNKNOWN });
  // A second object of the same test, loaded while the result is still unknown. Saving it later
  // mustn't wipe out the pass entered in the meantime.
  const before = (await db.loadTestsByConfig({ associations: { studentEntry: {} } })).first()!;
  const active = () => db.values('SELECT active FROM studentFiles ORDER BY rowid');
  drivingTest.passed = Test.PASSED;
  await db.saveTest(drivingTest);
  // A screen that was open before the result was entered leaves it as it is.
  await db.saveTest(before);
  expect(await active()).toEqual([0, 1]);
  // The pass moves along with the entry. `saveTest` reads the first student's file from the row
  // before saving, so it can still open that one, while the second file is closed.
  drivingTest.studentEntry!.studentFileId = right.files.first()!.id;
  await db.saveTest(drivingTest);
  expect(await active()).toEqual([1, 0]);
  // The result stays at passed. A test counts as a pass only while its entry stands, so cancelling
  // the entry is enough to open the file.
  drivingTest.getEntry().status = Entry.STATUS_CANCELLED;
  await db.saveTest(drivingTest);
  expect(await active()).toEqual([1, 1]);
});

test('who has passed is back when a payment or a discount that closed the study file is taken back', async () => {
  const db = await emptySchool();
  const [noa, dan] = [await aStudent({ agreementId: 0 }), await aStudent({ agreementId: 0 })];
  const fileId = noa.files.first()!.id;
  // Passed, but 400 is owed, so the file closes only once that is covered. Each block below covers
  // the 400 in some way, sees the file closed, takes the cover back and sees it open, which leaves
  // the debt in place for the next block.
  const passed = await aTest({ fileId, start: '2026-03-04 08:00', isInternal: 0, passed: Test.PASSED, price: 400 });
  const isActive = () => db.number('SELECT active FROM studentFiles WHERE rowid = ?', [fileId]);
  const pay = () => anInvoice({ studentId: noa.id, start: '2026-03-04 09:00', sum: 400, withReceipt: true });

  const others = await pay();
  expect(await isActive()).toBe(0);
  // The payment still exists but counts for the other student, so the 400 is open again for this
  // one.
  others.studentId = dan.id;
  await db.saveStudentInvoice(others);
  expect(await isActive()).toBe(1);

  const cancelled = await pay();
  expect(await isActive()).toBe(0);
  cancelled.getEntry().status = Entry.STATUS_CANCELLED;
  await db.saveStudentInvoice(cancelled);
  expect(await isActive()).toBe(1);

  const deleted = await pay();
  expect(await isActive()).toBe(0);
  await db.deleteStudentInvoice(deleted.id);
  expect(await isActive()).toBe(1);

  // A charge with a negative price works as a discount: 400 - 400 = 0, with no payment at all.
  const discount = await aCharge({ fileId, start: '2026-03-04 10:00', price: -400 });
  expect(await isActive()).toBe(0);
  discount.setStatus(Entry.STATUS_CANCELLED);
  await db.saveCharge(discount);
  expect(await isActive()).toBe(1);

  const receipt = await aReceipt({ studentId: noa.id, start: '2026-03-04 11:00', sum: 400 });
  // The receipt has no invoice here. The closed file is expected after the test has been saved
  // once more, not right after the receipt.
  await db.saveTest(passed);
  expect(await isActive()).toBe(0);
  await db.deleteReceipt(receipt.receiptId, receipt.getEntry().id);
  expect(await isActive()).toBe(1);

  await pay();
  expect(await isActive()).toBe(0);
  const credit = Object.assign(new StudentInvoice({ studentId: noa.id }), { invoice: aPaidInvoice() });
  // Puts -400 in the place of the 100 that `aPaidInvoice` gives. The credit takes the payment back
  // while the invoice of that payment stays as it is.
  credit.invoice!.setData({ sum: -400 });
  await db.saveStudentInvoice(credit);
  expect(await isActive()).toBe(1);

  // Who has come back to learn for another licence is among the students as it is.
  const last = await pay();
  // A second study file for the same student. Deleting the payment brings the debt back just as
  // before, but this time the first file stays closed.
  await new StudentFile({ studentId: noa.id }).save();
  await db.deleteStudentInvoice(last.id);
  expect(await isActive()).toBe(0);
});

test('all agreements of a list are stored with their clauses, the hidden ones too', async () => {
  const db = await emptySchool();
  const agreements = await db.loadAgreementsByConfig({ associations: { agreementDateRange: {} } });
  const added = new Agreement({ description: 'חדש' });
  added.dateRanges.add(new AgreementDateRange({ clauseType: 1, price: 120 }));
  agreements.add(added);
  // Marked before the filter is set, so that the filter hides this agreement from the store. Its
  // mark is stored only if the save goes through the hidden records too.
  agreements.getAt(0)!.isDeleted = 1;
  agreements.filterBy(({ isDeleted }) => !isDeleted);
  await db.saveAllAgreements(agreements);
  expect(await db.values('SELECT isDeleted FROM agreements')).toEqual([1, 0, 0, 0, 0]);
  // The clause was added without an `agreementId`; it gets that of the agreement once this has its
  // row.
  expect(await db.values('SELECT price FROM agreementDateRanges WHERE agreementId = ?', [added.id])).toEqual([120]);
  // An empty list is accepted and does nothing.
  await db.saveAllAgreements(new RecordStore<Agreement>());
});

test("a vehicle's rides follow one another", async () => {
  const db = await emptySchool();
  const ride = (date: string, startKm: number, endKm: number) =>
    new VehicleMileageEntry({ vehicleId: 1, date: at(date), startKm, endKm });
  // The zeros are readings not entered. The rides hold one of each kind: a missing start, both
  // missing, a full one, a deleted one, and a missing start after the deleted one.
  const rides = new RecordStore([
    ride('2026-03-01', 0, 100),
    ride('2026-03-02', 0, 0),
    ride('2026-03-03', 180, 250),
    Object.assign(ride('2026-03-04', 1, 2), { isDeleted: 1 }),
    ride('2026-03-05', 0, 300),
  ]);
  await db.saveDailyMileageEntries(rides);
  // The first ride has none before it and takes its own end, 100. The second starts at that 100
  // and ends where the third starts, 180. The last follows the 250 of the third, not the 2 of the
  // deleted ride, which is no longer among those of the store.
  expect([...rides].map(({ startKm }) => startKm)).toEqual([100, 100, 180, 250]);
  expect(await db.values('SELECT endKm FROM vehicleMileageEntries WHERE isDeleted = 0')).toEqual([100, 180, 250, 300]);
  // Whoever has mistyped a reading finds the ride as it was entered.
  await db.saveDailyMileageEntries([ride('2026-03-06', 3000, 0), ride('2026-03-07', 310, 320)]);
  // The next ride starts at 310, below 3000, so it can't serve as the end of this one and the 0
  // stays. Above, the second ride did get its end from the next start.
  expect(await db.values('SELECT endKm FROM vehicleMileageEntries WHERE startKm = 3000')).toEqual([0]);
});
