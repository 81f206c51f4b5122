/*
 * Checks in a database what the triggers do when rows are saved. The first group follows the mark
 * of a passed internal test on the student's file, the second the closing of a file once the
 * driving test is passed and the balance is zero, and the last test the notices of a vehicle.
 * Helpers build the starting state and return small functions that change one thing or read it
 * back.
 */
import { describe, expect, test } from 'vitest';
import { aCharge, aLesson, aStudent, aTest, aVehicle, emptySchool } from '../../test/school';

const [RESERVATION, COMPLETE, CANCELLED] = [1, 2, 3];
/**
 * Of these, PASSED and CONDITION count as passed.
 */
const [FAILED, PASSED, UNKNOWN, CONDITION] = [0, 1, 2, 3];

async function studentFile() {
  const db = await emptySchool();
  const student = await aStudent({ agreementId: 0 });
  const { id: fileId, studentId } = student.files.first()!;
  return { db, fileId, studentId };
}

describe('the mark of a passed internal test', () => {
  async function internalTest(passed: number, status = COMPLETE) {
    const { db, fileId } = await studentFile();
    const other = (result: number) =>
      aTest({ fileId, start: '2026-03-01 08:00', isInternal: 1, passed: result, status: COMPLETE });
    const { id, studentEntry } = await aTest({ fileId, start: '2026-03-02 08:00', isInternal: 1, passed, status });
    const entryId = studentEntry!.entryId;
    return {
      other,
      mark: () => db.number('SELECT readonly_doesHavePassedInternalTest FROM studentFiles'),
      setResult: (result: number) => db.query('UPDATE tests SET passed = ? WHERE _ROWID_ = ?', [result, id]),
      setEntry: (column: 'status' | 'isDeleted', value: number) =>
        db.query(`UPDATE entries SET ${column} = ? WHERE _ROWID_ = ?`, [value, entryId]),
    };
  }

  test('follows the result of a test that took place', async () => {
    const { mark, setResult } = await internalTest(PASSED);
    expect(await mark()).toBe(PASSED);
    // Each result differs from the one before, as the trigger acts only on a change. With no other
    // pass in the file the mark takes the result as it is, even 2.
    for (const result of [CONDITION, FAILED, PASSED, UNKNOWN]) {
      await setResult(result);
      expect(await mark()).toBe(result);
    }
  });

  test.each([PASSED, CONDITION])('comes and goes with the entry of a test with result %i', async (result) => {
    const { mark, setEntry } = await internalTest(result, RESERVATION);
    expect(await mark()).toBe(0);
    await setEntry('status', COMPLETE);
    expect(await mark()).toBe(result);
    await setEntry('isDeleted', 1);
    expect(await mark()).toBe(0);
    await setEntry('isDeleted', 0);
    expect(await mark()).toBe(result);
    await setEntry('status', CANCELLED);
    expect(await mark()).toBe(0);
  });

  test('stays while another test of the file is passed', async () => {
    const { other, mark, setResult, setEntry } = await internalTest(PASSED);
    await other(PASSED);
    await setResult(FAILED);
    expect(await mark()).toBe(PASSED);
    // The test must pass again first: the trigger on entries looks for passed tests only, so with
    // a failed one its fallback to the other pass would not run.
    await setResult(PASSED);
    await setEntry('status', CANCELLED);
    expect(await mark()).toBe(PASSED);
  });
});

describe('a file closes', () => {
  /** A student who passed the driving test and owes for three lessons that cost 300.30 together. */
  async function passedStudent() {
    const { db, fileId, studentId } = await studentFile();
    for (const day of [1, 2, 3]) await aLesson({ fileId, start: `2026-03-0${day} 08:00`, price: 100.1 });
    const drivingTest = await aTest({ fileId, start: '2026-03-04 08:00', isInternal: 0, passed: PASSED, price: 0 });
    const pay = async (sum: number, receiptId = 1) => {
      const entry = await db.query('INSERT INTO entries(status, isDeleted) VALUES (2, 0)');
      const invoice = await db.query('INSERT INTO invoices(entryId, sum, receiptId) VALUES (?, ?, ?)', [
        entry.insertId,
        sum,
        receiptId,
      ]);
      // This row fires the trigger, so the invoice and its entry must stand before it.
      await db.query('INSERT INTO studentInvoices(invoiceId, studentId) VALUES (?, ?)', [invoice.insertId, studentId]);
    };
    return {
      db,
      fileId,
      drivingTest,
      pay,
      isActive: () => db.number('SELECT active FROM studentFiles WHERE _ROWID_ = ?', [fileId]),
      notices: () => db.values('SELECT eventName || jsonParams FROM _triggerEvents'),
      notice: `StudentChangedActiveState{'studentId': ${studentId}}`,
    };
  }

  test('when an invoice-receipt settles the balance to the cent', async () => {
    const { pay, isActive, notices, notice } = await passedStudent();
    await pay(200.2);
    await pay(100.09);
    // 200.20 and 100.09 leave one cent open, and an invoice without a receipt does not pay it.
    await pay(0.01, 0);
    expect([await isActive(), await notices()]).toEqual([1, []]);
    await pay(0.01);
    expect([await isActive(), await notices()]).toEqual([0, [notice]]);
  });

  test('when a charge settles the balance', async () => {
    const { fileId, pay, isActive, notices, notice } = await passedStudent();
    // This leaves 50 in the student's favour, and a credit keeps the file open just as a debt
    // does; the charges of 49 and 1 use it up.
    await pay(350.3);
    await aCharge({ fileId, start: '2026-03-05 08:00', price: 49 });
    expect(await isActive()).toBe(1);
    await aCharge({ fileId, start: '2026-03-05 08:00', price: 1 });
    expect([await isActive(), await notices()]).toEqual([0, [notice]]);
  });

  test('when a student who owes nothing passes the driving test, once', async () => {
    const { drivingTest, pay, isActive, notices, notice } = await passedStudent();
    const save = (passed: number) => {
      drivingTest.passed = passed;
      return drivingTest.save();
    };
    // The test fails first, or the payment itself would close the file.
    await save(FAILED);
    await pay(300.3);
    expect(await isActive()).toBe(1);
    await save(PASSED);
    // The second save names the result again, but the file is no longer active, so no second
    // notice follows.
    await save(PASSED);
    expect([await isActive(), await notices()]).toEqual([0, [notice]]);
  });

  test.each([{ status: CANCELLED }, { isDeleted: 1 }])(
    'but not when the passed test is taken back: %o',
    async (change) => {
      const { drivingTest, pay, isActive } = await passedStudent();
      const studentEntry = drivingTest.studentEntry!;
      // The test now costs 400, so the payment of 300.30 leaves that much owed and closes nothing.
      studentEntry.price = 400;
      await drivingTest.saveIncludingHasOneAssociations();
      await pay(300.3);
      studentEntry.entry!.setData(change);
      // With the test taken back its 400 falls away and the balance is zero while passed is still
      // 1, so it is the trigger's look at the entry that keeps the file open.
      await drivingTest.saveIncludingHasOneAssociations();
      expect(await isActive()).toBe(1);
    },
  );
});

test('every save of a vehicle leaves its notices', async () => {
  const db = await emptySchool();
  const vehicle = await aVehicle();
  // Nothing has changed, yet both update triggers fire, since they go by the columns that the
  // statement names.
  await vehicle.save();
  // Sorted, because SQLite does not promise the order in which two triggers on one event run.
  expect(await db.values('SELECT eventName || jsonParams FROM _triggerEvents ORDER BY eventName')).toEqual([
    `VehicleChangedActiveState{'vehicleId': ${vehicle.id}}`,
    `VehicleCreated{'vehicleId': ${vehicle.id}}`,
    `VehicleDeleted{'vehicleId': ${vehicle.id}}`,
  ]);
});
