/*
 * Checks the rules of the master data records: how names, phones and plates are shown, which
 * documents of a student file run out, which agreement or VAT share is in force, and what
 * validation rejects. The clock stands at 15 January 2026, 10:30 local time, before each test, and
 * the expected day counts are measured from there. Records are built in memory, with links
 * assigned by hand or put into a RecordStore. The student file tests share one settings object,
 * which is filled anew before each of them.
 */
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import { provide } from '../core/services';
import { validate } from '../data/validation';
import { RecordStore } from '../platform/RecordStore';
import { Agreement } from './Agreement';
import { CashPayment } from './CashPayment';
import { ChequePayment } from './ChequePayment';
import { ExpenseType } from './ExpenseType';
import { ExpenseTypeVat } from './ExpenseTypeVat';
import { License } from './License';
import { Person } from './Person';
import { Student } from './Student';
import { StudentFile } from './StudentFile';
import { StudentFileAgreement } from './StudentFileAgreement';
import { TransferPayment } from './TransferPayment';
import { Vehicle } from './Vehicle';

/**
 * Seconds since 1970 in local time, with months counted from 1, so at(2025, 7, 15) is 15 July.
 */
const at = (year: number, month: number, day: number, hour = 0) =>
  new Date(year, month - 1, day, hour).getTime() / 1000;

beforeEach(() => {
  // Only Date is faked, so real timers and promises go on working.
  vi.useFakeTimers({ now: new Date(2026, 0, 15, 10, 30), toFake: ['Date'] });
});
afterEach(() => {
  vi.useRealTimers();
});

describe('a person', () => {
  test.each([
    [{ firstName: 'דנה', lastName: 'כהן' }, 'דנה כהן'],
    [{ firstName: 'דנה', lastName: 'כהן', nickName: 'דודו' }, 'דנה (דודו) כהן'],
  ])('%o is shown as %s', (names, shown) => {
    expect(new Person(names).getFormattedName()).toBe(shown);
  });

  // The fax number stays out of the list of phones, and its seven digits are shown unchanged. A
  // missing cell phone gives undefined.
  test('phone numbers and address leave out what is missing', () => {
    const person = new Person({ homePhone: '031234567', workPhone: '0501234567', faxPhone: '1234567', city: 'ערד' });
    expect(person.getPhoneNumbersAsArray()).toEqual(['03-123-4567', '050-123-4567']);
    expect([person.getFormattedFaxPhone(), person.getFormattedCellPhone()]).toEqual(['1234567', undefined]);
    expect(person.getFormattedAddress()).toBe('ערד');
    const student = new Student();
    student.person = new Person({ id: 1 });
    expect([student.getFormattedActualPhone(), student.getFormattedAddress()]).toEqual(['ללא', undefined]);
  });
});

// Seven digits are grouped 2-3-2 and eight stay together. The last column prefers the description
// and falls back to the plate.
test.each([
  [1234567, '', '12-345-67', '12-345-67', '12-345-67'],
  [12345678, '', '12345678', '12345678', '12345678'],
  [1234567, 'מאזדה', '12-345-67', '12-345-67 (מאזדה)', 'מאזדה'],
])('the plate %i', (licensePlate, description, plate, both, name) => {
  const vehicle = new Vehicle({ licensePlate, description });
  expect([
    vehicle.getFormattedLicensePlate(),
    vehicle.getFormattedLicensePlateAndDescription(),
    vehicle.toStringDescriptionOrLicensePlate(),
  ]).toEqual([plate, both, name]);
});

// The digits after the point are a number of months, not a fraction of a year: 16.6 is 16 years
// and 6 months, 16.11 is 16 years and 11.
test.each([
  [16.6, 6],
  [17, 0],
  [16.11, 11],
  [16.1, 1],
  [16.05, 0],
])('the age %f has %i months', (age, months) => {
  expect(new License({ minAgeLearning: age }).getMinAgeLearningMonths()).toBe(months);
});

describe('a student file', () => {
  const settings: Record<string, number> = {};
  beforeEach(() => {
    // "Dmv" yields notifyDmvExpiredInDays and dmvValidityInMonths: notice 15 days ahead, validity
    // 6 months.
    for (const kind of ['Dmv', 'Theory', 'Eye', 'Physical', 'Honesty', 'Medical', 'TeoreticalCourse']) {
      settings[`notify${kind}ExpiredInDays`] = 15;
      settings[`${kind.charAt(0).toLowerCase()}${kind.slice(1)}ValidityInMonths`] = 6;
    }
    // The function reads the shared object at each call, so a test can still change a setting
    // afterwards.
    provide('SettingsManager', { getUserSetting: (key: string) => settings[key] } as never);
  });

  // Gives texts such as "theory -1", or "dmv undefined" where the date is missing.
  const expired = (file: StudentFile) => file.getExpiredDates().map(({ name, diff }) => `${name} ${diff}`);

  // Six months are added and whole days compared. 14 July 23:00 runs out on 14 January, less than
  // a day before now, yet counts as -1. 30 July gives 15 days and is still listed; 31 July gives
  // 16 and is not.
  test.each([
    ['today', at(2025, 7, 15), ['theory 0']],
    ['yesterday', at(2025, 7, 14, 23), ['theory -1']],
    ['on the last day of the notice', at(2025, 7, 30), ['theory 15']],
    ['later', at(2025, 7, 31), []],
  ])('a date that expires %s', (_, theoryDate, result) => {
    // The other dates run to 1 July 2026, far beyond the notice, so that only theory can show up.
    const file = new StudentFile({ theoryDate, dmvDate: at(2026, 1, 1), eyeDate: at(2026, 1, 1) });
    file.physicalDate = at(2026, 1, 1);
    expect(expired(file)).toEqual(result);
  });

  test('validity counts calendar months', () => {
    // The end is 44 days away, so the usual 15 days of notice would leave it out.
    settings.notifyTheoryExpiredInDays = 99;
    const file = new StudentFile({ theoryDate: at(2025, 8, 31) });
    const theory = file.getExpiredDates().find(({ name }) => name === 'theory');
    // 31 August plus six months would be 31 February; it is cut back to the 28th and doesn't run
    // into March.
    expect(theory?.expiryDate).toEqual(new Date(2026, 1, 28));
  });

  test('missing documents are named; their kinds follow the licence and the settings', () => {
    const file = new StudentFile();
    // A notice of 0 days turns the kind off: eye is missing from the list although it has no date.
    settings.notifyEyeExpiredInDays = 0;
    expect(expired(file)).toEqual(['dmv undefined', 'theory undefined', 'physical undefined']);
    file.vehicle = new Vehicle({ id: 1 });
    file.vehicle.license = new License({ id: 1, doesNeedMoreDatesForTest: 1 });
    file.student = new Student({ id: 1, medicalDate: at(2025, 7, 16) });
    file.courseDate = at(2025, 7, 17);
    // With this licence the three further kinds appear and physical is not among them. The medical
    // date comes from the student, the course date from the file: 17 July runs out on 17 January,
    // in 2 days.
    expect(expired(file).slice(2)).toEqual(['teoreticalCourse 2', 'honesty undefined', 'medical 1']);
  });

  // The expiration date doubles as the id, which keeps the links within one store distinct.
  const agreementUntil = (description: string, expirationDate: number, isDeleted = 0) => {
    const link = new StudentFileAgreement({ id: expirationDate, expirationDate, isDeleted });
    link.agreement = new Agreement({ id: 1, description });
    return link;
  };
  const open = () => agreementUntil('open', 9999999999);

  // An agreement that ends at midnight today is already over at 10:30, so the open one takes its
  // place.
  test.each([
    [
      'the one that ends next',
      [agreementUntil('old', at(2026, 1, 14)), agreementUntil('next', at(2026, 2, 15)), open()],
      'next',
    ],
    ['in any order', [open(), agreementUntil('next', at(2026, 2, 15))], 'next'],
    ['the open one', [agreementUntil('ends today', at(2026, 1, 15)), open()], 'open'],
    ['not a deleted one', [agreementUntil('next', at(2026, 2, 15), 1), open()], 'open'],
    ['the last when all have ended', [agreementUntil('a', 1), agreementUntil('b', 2)], 'b'],
  ])('agreement in force: %s', (_, agreements, expected) => {
    const file = new StudentFile();
    file.studentFileAgreements = new RecordStore(agreements);
    expect(file.getCurrentAgreement()?.description).toBe(expected);
  });

  test('without agreements there is none, and a student without files has no value either', () => {
    // Keeps the expected errors out of the test output while counting them.
    const error = vi.spyOn(console, 'error').mockImplementation(() => {});
    const file = new StudentFile();
    file.studentFileAgreements = new RecordStore([agreementUntil('gone', 9999999999, 1)]);
    expect([file.getCurrentAgreement(), file.studentFileAgreements.getCount()]).toEqual([undefined, 0]);
    expect(new Student().getTheoryDate()).toBeUndefined();
    expect(error).toHaveBeenCalledTimes(2);
    error.mockRestore();
  });

  test('the actual file is the first active one, else the first', () => {
    const student = new Student();
    // The second file is given no value for active and counts as active by default.
    student.files = new RecordStore([new StudentFile({ id: 1, active: 0 }), new StudentFile({ id: 2 })]);
    expect(student.getActualStudentFile()?.id).toBe(2);
    student.files.getAt(1)!.active = 0;
    expect(student.getActualStudentFile()?.id).toBe(1);
  });
});

// The first share ends one second before the second begins. Each leaves its other end unset, which
// counts as unlimited.
test('the VAT share in force follows the day', () => {
  const type = new ExpenseType();
  type.expenseTypeVats = new RecordStore([
    new ExpenseTypeVat({ id: 1, finish: at(2026, 1, 1) - 1, percentage: 1 }),
    new ExpenseTypeVat({ id: 2, start: at(2026, 1, 1), percentage: 0.66 }),
  ]);
  expect(type.getCurrentExpenseTypeVat()?.percentage).toBe(0.66);
  vi.setSystemTime(new Date(2025, 11, 15));
  expect(type.getCurrentExpenseTypeVat()?.percentage).toBe(1);
});

// Fields are expected in the order in which validation reports them. A share may be 0 but not
// above 1, and a payment of 0.5 is enough.
test.each([
  [new Person(), ['firstName']],
  [new CashPayment({ sum: 0.5 }), []],
  [new CashPayment({ sum: -20 }), ['sum']],
  [new ChequePayment({ sum: 100 }), ['bankId', 'branch', 'account', 'number']],
  [new TransferPayment({ sum: 100 }), []],
  [new ExpenseTypeVat({ percentage: 1.2 }), ['percentage']],
  [new ExpenseTypeVat({ percentage: 0 }), []],
  [new ExpenseType({ isActive: 2 }), ['name', 'isActive']],
])('%# what keeps a record from being saved', (record, fields) => {
  expect(validate(record).map(({ field }) => field)).toEqual(fields);
});
