import { Books, type Habit } from './Books.ts';
import { addPerson, BY_LESSON, IN_PACKAGE, PACKAGE, PRICES } from './basics.ts';
import { Clock } from './Clock.ts';
import { OPEN_END, Result, type Row, type SchoolTable, SchoolTables, Status } from './SchoolTables.ts';

/** In minutes. */
export const [LESSON, TEST] = [40, 30];

const { CANCELLED, CANCELLED_CHARGED } = Status;
/** What becomes of five lessons in a hundred. */
const CANCELLATIONS = [CANCELLED, CANCELLED, CANCELLED, CANCELLED, CANCELLED_CHARGED];

const GIRLS = ['נועה', 'מאיה', 'תמר', 'שירה', 'יעל', 'לינא', 'הדר', 'רוני', 'אביגיל', 'מיכל', 'ליאן', 'סיוון'];
const BOYS = ['איתי', 'דניאל', 'יונתן', 'עומר', 'אורי', 'כרים', 'עידו', 'נדב', 'אדם', 'גיא', 'רועי', 'אלעד'];
const LAST_NAMES = 'לוי כהן פרץ מזרחי גולן ביטון חדאד פרידמן שפירא סעיד אברהם דיין רוזן'.split(' ');
const STREETS = ['הגפן', 'האורן', 'התמר', 'הרימון', 'האלון'];

export interface Student {
  /** Of the file as well: everyone has one. */
  readonly id: number;
  readonly file: Row;
  /** The teacher and the car. */
  readonly booked: Row;
  readonly inPackage: boolean;
  readonly isSponsored: boolean;
  readonly habit: Habit;
  /** What is left of the payments, or is owed where it is below 0. */
  balance: number;
  /** Of forty minutes each. */
  lessons: number;
  lastDay: number;
  /** The kind that comes next, how many of it were taken, and from which day on it may be. */
  nextTest: { isInternal: 0 | 1; taken: number; from: number };
}

interface Appointment {
  start: number;
  minutes: number;
  price: number;
  /** Unless it says otherwise, what is over was done. */
  status?: number;
}

/** What a generated school is made of, and what comes of its lessons and tests: rows, prices, results and payments. */
export class School {
  readonly clock: Clock;
  readonly tables = new SchoolTables();
  readonly books = new Books(this.tables);
  #students = 0;
  readonly #drivers: Student[] = [];
  readonly #km = new Map<number, number>();
  #lessonsOfLastWeek = 0;
  #lot = 7;

  /** Its clocks go as in the time zone. */
  constructor(
    now: Date,
    timeZone: string,
    private readonly habits: readonly Habit[],
  ) {
    this.clock = new Clock(now, timeZone);
  }

  /** A whole number below the limit; the same ones at every run. */
  random(limit: number): number {
    this.#lot = (Math.imul(this.#lot, 1664525) + 1013904223) >>> 0;
    return Math.floor((this.#lot / 2 ** 32) * limit);
  }

  enrol(day: number, teacherId = 1, vehicleId = 1): Student {
    const id = ++this.#students;
    const gender = id % 2;
    const names = gender ? GIRLS : BOYS;
    const personId = addPerson(this.tables, {
      firstName: names[(id >> 1) % names.length]!,
      lastName: LAST_NAMES[id % LAST_NAMES.length]!,
      gender,
      address: `${STREETS[id % STREETS.length]} ${1 + this.random(60)}`,
      city: 'חיפה',
    });
    const age = id % 9 === 5 ? 26 : 17;
    this.tables.add('students', {
      personId,
      existingBalance: 0,
      birthDate: this.clock.at(day - age * 366 - this.random(300)),
      creationDate: this.clock.at(day),
      isDeleted: 0,
      pickupPlaceId: 1 + (id % 4),
      registrationFees: 1,
      messageLanguage: 1,
      messageType: 1,
    });
    const isSponsored = id % 14 === 8;
    const file: Row = {
      studentId: id,
      active: 1,
      defaultTeacherId: teacherId,
      defaultVehicleId: vehicleId,
      sponsorId: Number(isSponsored),
      isDeleted: 0,
      didAgreementChange: 0,
      readonly_doesHavePassedInternalTest: 0,
    };
    this.tables.add('studentFiles', file);
    const inPackage = id % 9 === 3;
    const agreementId = inPackage ? IN_PACKAGE : BY_LESSON;
    const agreement = { studentFileId: id, agreementId, expirationDate: OPEN_END, isDeleted: 0 };
    this.tables.add('studentFileAgreements', agreement);
    const student: Student = {
      id,
      booked: { teacherId, vehicleId },
      isSponsored,
      habit: this.habits[id % this.habits.length]!,
      balance: 0,
      file,
      inPackage,
      lessons: 0,
      lastDay: day - 2,
      nextTest: { isInternal: 1, taken: 0, from: day },
    };
    if (inPackage) {
      student.balance = -PACKAGE.price;
      this.books.sell(student, this.clock.at(day, 8 * 60), PACKAGE.price, { means: 'chequePayments' });
    }
    return student;
  }

  teach(student: Student, day: number, start: number, minutes = LESSON): void {
    const chance = this.random(100);
    // Of the last week, some lessons are still to be marked.
    const isForgotten = day < 0 && day > -7 && ++this.#lessonsOfLastWeek % 8 === 0;
    const isOver = !isForgotten && this.clock.isPast(start + minutes * 60);
    const status = isOver ? (CANCELLATIONS[chance] ?? Status.COMPLETE) : Status.RESERVATION;
    const count = minutes / LESSON;
    const afterPackage = Math.min(count, Math.max(0, student.lessons + count - PACKAGE.lessons));
    const price = PRICES.lesson * (student.inPackage ? afterPackage : count);
    student.lastDay = day;
    if (status !== CANCELLED) student.lessons += count;
    this.#book(student, 'lessons', { start, minutes, price, status });
  }

  /** The student's next test, passed with so many chances in a hundred; answers the result. */
  test(student: Student, day: number, start: number, chances: number): number {
    const { isInternal, taken } = student.nextTest;
    const isOver = this.clock.isPast(start + TEST * 60);
    const passed = !isOver ? Result.UNKNOWN : this.random(100) < chances ? Result.PASSED : Result.FAILED;
    const price = student.inPackage && !taken ? 0 : isInternal ? PRICES.internalTest : PRICES.test;
    student.lastDay = day;
    const testerId = isInternal ? 0 : 1 + this.random(3);
    const details = { testerId, teacherTesterId: isInternal, licenseCategory: 1 - isInternal, isInternal, passed };
    this.#book(student, 'tests', { start, minutes: TEST, price }, details);
    student.nextTest = { isInternal, taken: taken + 1, from: Number.POSITIVE_INFINITY };
    if (passed === Result.FAILED) student.nextTest.from = day + (isInternal ? 7 : 21);
    else if (passed === Result.PASSED && isInternal) {
      student.file.readonly_doesHavePassedInternalTest = 1;
      student.nextTest = { isInternal: 0, taken: 0, from: day + 4 };
    } else if (passed === Result.PASSED) this.#drivers.push(student);
    return passed;
  }

  attendTheory(student: Student, start: number): void {
    this.#book(student, 'theories', { start, minutes: LESSON, price: 0 });
  }

  #book(student: Student, table: 'lessons' | 'tests' | 'theories', appointment: Appointment, details?: Row): void {
    const { start, minutes, price } = appointment;
    const end = start + minutes * 60;
    const { status = this.clock.isPast(end) ? Status.COMPLETE : Status.RESERVATION } = appointment;
    const studentEntry: Row = {
      entryId: this.tables.entry(start, minutes, status),
      studentFileId: student.id,
      price,
      pickupPlaceId: table === 'lessons' ? 1 + (student.id % 4) : 0,
      studentInvoiceId: 0,
      ...student.booked,
    };
    const studentEntryId = this.tables.add('studentEntries', studentEntry);
    this.tables.add(table, { studentEntryId, ...details });
    if (status !== Status.COMPLETE && status !== CANCELLED_CHARGED) return;
    studentEntry.studentInvoiceId = this.books.charge(student, studentEntryId, end, price);
  }

  drive(day: number, vehicleId = 1): void {
    const startKm = this.#km.get(vehicleId) ?? 41_250;
    const endKm = startKm + 130 + this.random(60);
    this.#km.set(vehicleId, endKm);
    const date = this.clock.at(day);
    this.tables.add('vehicleMileageEntries', { type: 0, startKm, endKm, date, vehicleId, isDeleted: 0 });
  }

  /** The school as it stands. As in the application, a file closes once the test is passed and everything is paid. */
  finish(): SchoolTable[] {
    for (const { file, balance } of this.#drivers) file.active = Number(balance !== 0);
    return this.tables.tables;
  }
}
