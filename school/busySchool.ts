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

export interface BusySchoolOptions {
  /** The day on which it stands; the two weeks after it are booked. */
  today: Date;
  /** Everything but teachers and vehicles grows with the years. */
  years: number;
  studentsPerYear: number;
  teachers: number;
  vehicles: number;
  /** How many people and places a new database brings. */
  given: { people: number; places: number };
}

const LESSONS = 40;
const BOOKED_DAYS = 14;
/** The price of the built-in agreement that covers a whole course. */
const PACKAGE = 3000;
/** Students that one teacher has at a time. */
const AT_A_TIME = 26;

const FIRST_NAMES = ['נועה', 'איתי', 'מאיה', 'דניאל', 'תמר', 'יונתן', 'שירה', 'עומר', 'יעל', 'אורי', 'לינא', 'כרים'];
const LAST_NAMES = ['לוי', 'כהן', 'מזרחי', 'פרץ', 'ביטון', 'אברהם', 'חדאד', 'פרידמן', 'שפירא', 'סעיד', 'גולן'];

/** The work of some years, as much of everything as there can be: lessons, tests, documents, expenses and mileage. */
export function generateBusySchool(options: BusySchoolOptions): SchoolTable[] {
  const { today, years, studentsPerYear, teachers, vehicles, given } = options;
  const random = numbers(7);
  const pick = <T>(list: readonly T[]): T => list[random(list.length)] as T;
  const school = new SchoolTables(given);

  const person = (firstName: string, lastName = pick(LAST_NAMES)) =>
    school.add('people', {
      firstName,
      lastName,
      idNum: 200_000_000 + random(99_999_999),
      gender: random(2),
      nickName: '',
      cellPhone: `05${20_000_000 + random(79_999_999)}`,
      email: '',
    });

  for (let id = 1; id <= teachers; id++) {
    school.add('teachers', { personId: person(pick(FIRST_NAMES)), isDeleted: 0, isActive: 1 });
  }
  for (let id = 1; id <= vehicles; id++) {
    school.add('vehicles', {
      licensePlate: 1_000_000 + random(8_999_999),
      licenseId: id <= teachers ? 1 : 2,
      description: `רכב ${id}`,
      active: 1,
      isDeleted: 0,
      mustEnterMileage: 1,
      internalTestDuration: 30,
    });
    school.add('vehiclesTeachers', { vehicleId: id, teacherId: Math.min(id, teachers), isDeleted: 0 });
  }
  for (const name of ['בית הספר', 'התחנה המרכזית', 'הקניון']) {
    school.add('places', { name, address: '', isDeleted: 0 });
  }
  for (let id = 1; id <= 5; id++) school.add('testers', { personId: person(pick(FIRST_NAMES)), isDeleted: 0 });
  const sponsorId = school.add('sponsors', { personId: person('קרן הקליטה', ''), existingBalance: 0, isDeleted: 0 });
  const clientId = school.add('clients', {
    personId: person('בית הספר הריאלי', ''),
    isActive: 1,
    exemptFromVat: 0,
    isDeleted: 0,
  });

  let receipts = 0;
  const receipt = (start: number, sum: number) => {
    const number = ++receipts;
    const means: [table: string, payment: Row][] = [
      ['cashPayments', {}],
      ['chequePayments', { bankId: 12, branch: 600, account: 123456, number: 1000 + number }],
      ['appPayments', { account: 0, confirmationNumber: number, applicationName: 'ארנק' }],
    ];
    return school.receipt(start, sum, ...pick(means));
  };

  /** The working days, Saturdays left out, up to the last booked one. */
  const days: Date[] = [];
  const first = new Date(today.getFullYear() - years, today.getMonth(), today.getDate());
  const last = new Date(today.getFullYear(), today.getMonth(), today.getDate() + BOOKED_DAYS);
  for (const day = first; day < last; day.setDate(day.getDate() + 1)) if (day.getDay() !== 6) days.push(new Date(day));
  const now = today.getTime() / 1000;

  class Course {
    readonly studentId: number;
    readonly file: Row;
    readonly fileId: number;
    readonly price: number;
    readonly sponsored: boolean;
    readonly billed: number[] = [];
    lessons = 0;
    owed: number;

    constructor(
      readonly number: number,
      readonly teacherId: number,
      readonly vehicleId: number,
      start: number,
    ) {
      this.sponsored = number % 20 === 1;
      const inPackage = number % 4 === 0;
      this.price = inPackage ? 0 : 100;
      this.owed = inPackage ? PACKAGE : 0;
      this.studentId = school.add('students', {
        personId: person(pick(FIRST_NAMES)),
        existingBalance: 0,
        birthDate: number % 50 === 0 ? 0 : start - (17 * 365 + random(4000)) * 86_400,
        creationDate: start,
        isDeleted: 0,
        pickupPlaceId: random(4),
        registrationFees: 1,
        messageLanguage: 1,
        messageType: 1,
      });
      this.file = {
        studentId: this.studentId,
        active: 1,
        defaultTeacherId: teacherId,
        defaultVehicleId: vehicleId,
        sponsorId: this.sponsored ? sponsorId : 0,
        isDeleted: 0,
        didAgreementChange: 0,
        readonly_doesHavePassedInternalTest: 0,
      };
      this.fileId = school.add('studentFiles', this.file);
      const link = { studentFileId: this.fileId, expirationDate: OPEN_END, isDeleted: 0 };
      school.add('studentFileAgreements', { ...link, agreementId: inPackage ? 2 : 1 });
    }

    #appointment(
      table: 'lessons' | 'tests' | 'theories',
      [start, minutes, status]: [start: number, minutes: number, status: number],
      price: number,
      details?: Row,
    ): void {
      if (status === COMPLETE || status === CANCELLED_CHARGED) this.owed += price;
      const { fileId: studentFileId, vehicleId, teacherId } = this;
      const studentEntry = { studentFileId, vehicleId, price, teacherId };
      const id = school.appointment(table, school.entry(start, minutes, status), studentEntry, details);
      if (this.sponsored && status === COMPLETE && price) this.billed.push(id);
    }

    #test(start: number, isInternal: number, result: number): void {
      const isDone = start < now;
      const passed = isDone ? result : UNKNOWN;
      const price = this.price && (isInternal ? 150 : 265);
      const testerId = isInternal ? 0 : 1 + random(5);
      const status = isDone ? COMPLETE : RESERVATION;
      this.#appointment('tests', [start, 30, status], price, { testerId, isInternal, passed });
      if (passed !== PASSED) return;
      if (isInternal) this.file.readonly_doesHavePassedInternalTest = 1;
      else this.file.active = 0;
    }

    #pay(start: number, withInvoice: boolean): void {
      const inParts = this.price ? this.owed : PACKAGE / (LESSONS / 5);
      const sum = this.lessons === LESSONS && this.number % 7 === 0 ? inParts / 2 : inParts;
      this.owed -= sum;
      const booked = { studentId: this.studentId, vehicleId: this.vehicleId, teacherId: this.teacherId };
      const receiptId = receipt(start, sum);
      if (withInvoice) {
        school.add('studentInvoices', { invoiceId: school.invoice(start, sum, receiptId), ...booked });
      } else school.add('studentReceipts', { receiptId, ...booked });
    }

    /** One more lesson, and what a course brings with it at this point: tests, theory, a document. */
    lesson(start: number, dayEnd: number): void {
      const done = start < now;
      const chance = random(100);
      const status = done ? (chance < 4 ? CANCELLED : chance < 5 ? CANCELLED_CHARGED : COMPLETE) : RESERVATION;
      this.lessons++;
      this.#appointment('lessons', [start, 40, status], this.price);
      if (this.lessons === 5 || this.lessons === 15 || (this.lessons === 25 && this.number % 2)) {
        this.#appointment('theories', [dayEnd, 45, done ? COMPLETE : RESERVATION], 0);
      }
      const passesAtOnce = this.number % 5 < 2;
      if (this.lessons === 28) this.#test(dayEnd + 3600, 1, passesAtOnce ? FAILED : PASSED);
      if (this.lessons === 34) this.#test(dayEnd + 3600, passesAtOnce ? 1 : 0, passesAtOnce ? PASSED : FAILED);
      if (this.lessons === LESSONS) this.#test(dayEnd + 3600, 0, this.number % 10 ? PASSED : FAILED);
      if (this.lessons % 5 || !done) return;
      if (this.sponsored && this.billed.length) {
        const invoiceId = school.invoice(dayEnd, this.billed.length * this.price);
        school.add('sponsorInvoices', { invoiceId, sponsorId });
        for (const studentEntryId of this.billed.splice(0)) {
          school.add('invoiceStudentEntries', { invoiceId, studentEntryId, isDeleted: 0 });
        }
        this.owed = 0;
      } else this.#pay(dayEnd, this.lessons % 10 === 0);
    }
  }

  const total = years * studentsPerYear;
  let courses = 0;
  const groups = Array.from({ length: teachers }, (_, teacher) => {
    const students = Math.floor((total + teacher) / teachers);
    return { taught: [] as Course[], waiting: students, lessons: students * LESSONS, given: 0 };
  });
  for (const [index, day] of days.entries()) {
    const at = (minutes: number) => new Date(day).setHours(0, minutes, 0, 0) / 1000;
    for (const [teacher, group] of groups.entries()) {
      const due = Math.round((group.lessons * (index + 1)) / days.length);
      for (let slot = 0; group.given < due; slot++, group.given++) {
        if (group.waiting && group.taught.length < AT_A_TIME) {
          group.waiting--;
          const vehicleId = teacher + 1 + (teacher === teachers - 1 ? group.waiting % 2 : 0);
          group.taught.push(new Course(courses++, teacher + 1, vehicleId, at(0)));
        }
        const [course] = group.taught.splice(random(group.taught.length), 1) as [Course];
        course.lesson(at(420 + slot * 45), at(1200));
        if (course.lessons < LESSONS) group.taught.push(course);
      }
    }
    for (let vehicleId = 1; vehicleId <= vehicles; vehicleId++) {
      if (at(0) >= now) break;
      const startKm = 10_000 + index * 180;
      const endKm = startKm + 150 + random(30);
      school.add('vehicleMileageEntries', { type: 0, startKm, endKm, date: at(0), vehicleId, isDeleted: 0 });
    }
    // Two thirds of the working days bring an expense, and as many an income.
    if (index % 3 === 0 || at(0) >= now) continue;
    const sum = 100 + random(400);
    const booked = { vehicleId: 1 + random(vehicles), teacherId: 1 + random(teachers) };
    const income = { clientId, entryId: school.entry(at(600)), description: 'הרצאה', amount: 1, ...booked };
    const incomeId = school.add('incomes', income);
    school.add('incomeInvoices', { incomeId, invoiceId: school.invoice(at(600), sum, receipt(at(600), sum)) });
    const expenseId = school.add('expenses', {
      entryId: school.entry(at(610)),
      supplierId: 1 + random(5),
      amount: 1,
      expenseTypeId: 1 + random(6),
      expenseEssence: random(10) ? 0 : 1,
      ...booked,
    });
    school.add('expenseInvoices', { expenseId, invoiceId: school.invoice(at(610), sum, receipt(at(610), sum)) });
  }
  return school.tables;
}
