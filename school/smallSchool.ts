import { Clock } from './Clock.ts';
import {
  CANCELLED,
  CANCELLED_CHARGED,
  COMPLETE,
  FAILED,
  numbers,
  OPEN_END,
  PASSED,
  RESERVATION,
  type Row,
  type SchoolTable,
  SchoolTables,
  UNKNOWN,
} from './SchoolTables.ts';
import { addBasics, addPerson, BY_LESSON, IN_PACKAGE, PACKAGE, PRICES } from './smallSchoolBasics.ts';
import { type Payer, SmallSchoolBooks } from './smallSchoolBooks.ts';

/** Days are counted from today. */
const [FIRST_DAY, LAST_DAY] = [-240, 21];
const STUDENTS_AT_A_TIME = 22;
const DAYS_BETWEEN_NEW_STUDENTS = 4;
const DAYS_BETWEEN_SERVICES = 63;

/**
 * What days hold from the morning on: lessons, double ones, free time, driving tests, internal ones, and now and then the
 * garage. They take turns, and today is the first.
 */
const DAYS = ['LL.TLG.DT.LL.LL', '.LLL.ILL.DLL.L', 'LLIL.L.DLL..LL'];
/** In minutes, from midnight. */
const [MORNING, FRIDAY_NOON, EVENING] = [8 * 60, 13 * 60, 19 * 60];
const [LESSON, TEST, SERVICE] = [40, 30, 60];

const [FRIDAY, SATURDAY] = [5, 6];
/** When nobody drives. */
const HOLIDAYS = /^((1|2|10|15|22) Tishri|(15|21) Nisan|6 Sivan)$/;
const hebrewDate = new Intl.DateTimeFormat('en-u-ca-hebrew', { day: 'numeric', month: 'long', timeZone: 'UTC' });

const GIRLS = ['נועה', 'מאיה', 'תמר', 'שירה', 'יעל', 'לינא', 'הדר', 'רוני', 'אביגיל', 'מיכל', 'ליאן', 'סיוון'];
const BOYS = ['איתי', 'דניאל', 'יונתן', 'עומר', 'אורי', 'כרים', 'עידו', 'נדב', 'אדם', 'גיא', 'רועי', 'אלעד'];
const LAST_NAMES = 'לוי כהן פרץ מזרחי גולן ביטון חדאד פרידמן שפירא סעיד אברהם דיין רוזן'.split(' ');
const STREETS = ['הגפן', 'האורן', 'התמר', 'הרימון', 'האלון'];

interface Student extends Payer {
  readonly file: Row;
  readonly fileId: number;
  readonly inPackage: boolean;
  /** Of forty minutes each. */
  lessons: number;
  lastDay: number;
  /** How many were taken, and from which day on the next one may be. */
  readonly internalTests: { count: number; from: number };
  readonly drivingTests: { count: number; from: number };
}

class SmallSchool {
  readonly #tables = new SchoolTables();
  readonly #books = new SmallSchoolBooks(this.#tables);
  readonly #random = numbers(7);
  readonly #clock: Clock;
  #enrolled = 0;
  /** Those who learn now, and those who have passed. */
  #students: Student[] = [];
  readonly #drivers: Student[] = [];

  constructor(now: Date, timeZone: string) {
    this.#clock = new Clock(now, timeZone);
  }

  generate(): SchoolTable[] {
    const clock = this.#clock;
    addBasics(this.#tables, clock.at(200));
    let km = 41_250;
    let keptUpTo = FIRST_DAY;
    for (let day = FIRST_DAY; day <= LAST_DAY; day++) {
      const weekday = clock.dateOf(day).getUTCDay();
      const isHoliday = weekday === SATURDAY || HOLIDAYS.test(hebrewDate.format(clock.dateOf(day)));
      // Whoever looks around on one shall see a working day all the same.
      if (isHoliday && day) continue;
      const isDue = day >= FIRST_DAY + this.#enrolled * DAYS_BETWEEN_NEW_STUDENTS;
      if (isDue && day < 0 && this.#students.length < STUDENTS_AT_A_TIME) this.#enrol(day);

      const end = weekday === FRIDAY ? FRIDAY_NOON : EVENING;
      let minutes = MORNING;
      for (const step of DAYS.at(day % DAYS.length)!) if (minutes < end) minutes += this.#fill(step, day, minutes);

      const evening = clock.at(day, end + 2 * LESSON);
      if (!clock.isPast(evening)) continue;
      const startKm = km;
      km += 130 + this.#random(60);
      const ride = { type: 0, startKm, endKm: km, date: clock.at(day), vehicleId: 1, isDeleted: 0 };
      this.#tables.add('vehicleMileageEntries', ride);
      if (weekday % 2 === 0) this.#books.fillUp(evening, 180 + this.#random(80));
      while (keptUpTo < day) this.#books.keep(clock.dateOf(++keptUpTo).getUTCDate(), evening);
    }
    // As in the application, a file closes once everything is paid.
    for (const { file, balance } of this.#drivers) file.active = Number(balance !== 0);
    return this.#tables.tables;
  }

  #enrol(day: number): void {
    const at = (daysBefore: number) => this.#clock.at(day - daysBefore);
    const number = this.#enrolled++;
    const gender = Number(number % 2 === 0);
    const names = gender ? GIRLS : BOYS;
    const personId = addPerson(this.#tables, {
      firstName: names[(number >> 1) % names.length]!,
      lastName: LAST_NAMES[number % LAST_NAMES.length]!,
      gender,
      address: `${STREETS[number % STREETS.length]} ${1 + this.#random(60)}`,
      city: 'חיפה',
    });
    const age = number % 9 === 5 ? 26 : 17;
    const studentId = this.#tables.add('students', {
      personId,
      existingBalance: 0,
      birthDate: at(age * 366 + this.#random(300)),
      creationDate: at(0),
      isDeleted: 0,
      pickupPlaceId: 1 + (number % 4),
      registrationFees: 1,
      messageLanguage: 1,
      messageType: 1,
    });
    const isSponsored = number % 14 === 8;
    const file: Row = {
      studentId,
      active: 1,
      defaultTeacherId: 1,
      defaultVehicleId: 1,
      sponsorId: Number(isSponsored),
      eyeDate: at(90),
      physicalDate: at(88),
      theoryDate: at(14 + this.#random(60)),
      dmvDate: at(7),
      isDeleted: 0,
      didAgreementChange: 0,
      readonly_doesHavePassedInternalTest: 0,
    };
    const fileId = this.#tables.add('studentFiles', file);
    const inPackage = number % 9 === 3;
    const agreementId = inPackage ? IN_PACKAGE : BY_LESSON;
    const agreement = { studentFileId: fileId, agreementId, expirationDate: OPEN_END, isDeleted: 0 };
    this.#tables.add('studentFileAgreements', agreement);
    const student: Student = {
      number,
      studentId,
      isSponsored,
      balance: inPackage ? -PACKAGE.price : 0,
      file,
      fileId,
      inPackage,
      lessons: 0,
      lastDay: day - 2,
      internalTests: { count: 0, from: day },
      drivingTests: { count: 0, from: Number.POSITIVE_INFINITY },
    };
    if (inPackage) this.#books.sell(student, this.#clock.at(day, MORNING), PACKAGE.price, 'chequePayments');
    this.#students.push(student);
  }

  /** Fills the next part of a day; answers its minutes. */
  #fill(step: string, day: number, minutes: number): number {
    const start = this.#clock.at(day, minutes);
    if (step === 'G' && day % DAYS_BETWEEN_SERVICES === 0) {
      const status = this.#clock.isPast(start + SERVICE * 60) ? COMPLETE : RESERVATION;
      const entryId = this.#tables.entry(start, SERVICE, status, 'מוסך: טיפול 10,000');
      this.#tables.add('meetings', { entryId, teacherId: 1 });
      return SERVICE;
    }
    if (step === 'T' || step === 'I') {
      const kind = step === 'T' ? 'drivingTests' : 'internalTests';
      const ready = this.#students.filter(({ lessons, [kind]: { from } }) => lessons >= PACKAGE.lessons && from <= day);
      // Two are kept waiting, so that today has its driving test, and the days around it an internal one.
      const kept = Math.abs(day) <= (step === 'T' ? 0 : 2) ? 0 : 2;
      if (ready.length > kept) {
        this.#test(ready[0]!, kind, day, start);
        return TEST;
      }
    }
    const length = step === 'D' ? 2 * LESSON : LESSON;
    // Of what lies further ahead, less is booked.
    if (step === '.' || this.#random(30) < day) return length;
    const next = this.#students
      .filter(({ lessons, lastDay }) => lastDay < day - (lessons < PACKAGE.lessons ? 1 : 3))
      .sort((a, b) => a.lastDay - b.lastDay);
    const student = next[this.#random(Math.min(4, next.length))];
    if (student) this.#teach(student, day, start, length);
    return length;
  }

  #teach(student: Student, day: number, start: number, minutes: number): void {
    const chance = this.#random(100);
    // Of the last week, some lessons are still to be marked.
    const isOpen = !this.#clock.isPast(start + minutes * 60) || (day < 0 && day > -7 && chance > 93);
    const status = isOpen ? RESERVATION : chance < 4 ? CANCELLED : chance < 5 ? CANCELLED_CHARGED : COMPLETE;
    const count = minutes / LESSON;
    const afterPackage = Math.min(count, Math.max(0, student.lessons + count - PACKAGE.lessons));
    const price = PRICES.lesson * (student.inPackage ? afterPackage : count);
    student.lastDay = day;
    if (status !== CANCELLED) student.lessons += count;
    this.#book(student, 'lessons', [start, minutes, status], price, 1 + (student.number % 4));
  }

  #test(student: Student, kind: 'internalTests' | 'drivingTests', day: number, start: number): void {
    const isInternal = Number(kind === 'internalTests');
    const isOver = this.#clock.isPast(start + TEST * 60);
    const passed = !isOver ? UNKNOWN : this.#random(100) < (isInternal ? 80 : 60) ? PASSED : FAILED;
    const isIncluded = student.inPackage && !student[kind].count;
    const price = isIncluded ? 0 : isInternal ? PRICES.internalTest : PRICES.test;
    student.lastDay = day;
    student[kind].count++;
    student[kind].from = passed === FAILED ? day + (isInternal ? 7 : 21) : Number.POSITIVE_INFINITY;
    this.#book(student, 'tests', [start, TEST, isOver ? COMPLETE : RESERVATION], price, 0, {
      testerId: isInternal ? 0 : 1 + this.#random(3),
      teacherTesterId: isInternal,
      licenseCategory: 1 - isInternal,
      isInternal,
      passed,
    });
    if (isInternal && passed === PASSED) {
      student.file.readonly_doesHavePassedInternalTest = 1;
      student.drivingTests.from = day + 4;
    }
    if (isInternal || passed === FAILED) return;
    // Nothing is booked after a test that is still to come.
    this.#students = this.#students.filter((other) => other !== student);
    if (passed === PASSED) this.#drivers.push(student);
  }

  #book(
    student: Student,
    table: 'lessons' | 'tests',
    [start, minutes, status]: [start: number, minutes: number, status: number],
    price: number,
    pickupPlaceId: number,
    details?: Row,
  ): void {
    const isCharged = status === COMPLETE || status === CANCELLED_CHARGED;
    const paysAhead = student.lessons < PACKAGE.lessons - 4;
    const studentInvoiceId = isCharged ? this.#books.charge(student, start + minutes * 60, price, paysAhead) : 0;
    const studentEntry = { studentFileId: student.fileId, vehicleId: 1, teacherId: 1, price };
    const studentEntryId = this.#tables.appointment(
      table,
      this.#tables.entry(start, minutes, status),
      { ...studentEntry, pickupPlaceId, studentInvoiceId },
      details,
    );
    if (student.isSponsored && isCharged && price) this.#books.leaveToSponsor(student, studentEntryId, price);
  }
}

/**
 * The small school behind the code 1234, as it stands at this moment: a teacher with her car, the students of some months,
 * what they did and paid, and the weeks that are booked. Its clocks go as in the time zone.
 */
export const generateSmallSchool = (now: Date, timeZone: string): SchoolTable[] =>
  new SmallSchool(now, timeZone).generate();
