import { Connection } from '../src/platform/sqlite/Connection';
import type { BoundStatement } from '../src/platform/sqlite/protocol';
import { upgradeDatabase } from '../src/schema/DatabaseSchema';

export interface SchoolOptions {
  /** Everything but teachers and vehicles grows with the years. */
  years?: number;
  studentsPerYear?: number;
}

/** The day on which every generated school stands; the two weeks after it are booked. */
export const TODAY = new Date(2026, 0, 4);

const TEACHERS = 3;
const VEHICLES = 4;
const LESSONS = 40;
const BOOKED_DAYS = 14;
/** The price of the built-in agreement that covers a whole course. */
const PACKAGE = 3000;
/** Students that one teacher has at a time. */
const AT_A_TIME = 26;
const ROWS_A_STATEMENT = 20_000;

const [RESERVATION, COMPLETE, CANCELLED, CANCELLED_CHARGED] = [1, 2, 3, 4];
const [FAILED, PASSED, UNKNOWN] = [0, 1, 2];
const OPEN_END = 9999999999;

type Cell = number | string;
type Columns = Record<string, Cell>;

/** Collects the rows of one table, each with the id that it will have. */
class Rows {
  readonly #rows: Cell[][] = [];
  #columns: string[] | undefined;

  constructor(
    readonly table: string,
    private readonly before = 0,
  ) {}

  add(row: Columns): number {
    this.#columns ??= Object.keys(row);
    this.#rows.push(Object.values(row));
    return this.before + this.#rows.length;
  }

  /** A few large statements: the rows travel as JSON and never become statements of their own. */
  get statements(): BoundStatement[] {
    const columns = this.#columns;
    if (!columns) return [];
    const cells = columns.map((_, i) => `value ->> ${i}`).join(', ');
    const query = `INSERT INTO ${this.table} (rowid, ${columns.join(', ')}) SELECT ? + key, ${cells} FROM json_each(?)`;
    const statements: BoundStatement[] = [];
    for (let start = 0; start < this.#rows.length; start += ROWS_A_STATEMENT) {
      const page = this.#rows.slice(start, start + ROWS_A_STATEMENT);
      statements.push({ query, values: [this.before + start + 1, JSON.stringify(page)] });
    }
    return statements;
  }
}

/** The same numbers at every run. */
function numbers(seed: number): (limit: number) => number {
  let state = seed;
  return (limit) => {
    state = (Math.imul(state, 1664525) + 1013904223) >>> 0;
    return Math.floor((state / 2 ** 32) * limit);
  };
}

const FIRST_NAMES = ['נועה', 'איתי', 'מאיה', 'דניאל', 'תמר', 'יונתן', 'שירה', 'עומר', 'יעל', 'אורי', 'לינא', 'כרים'];
const LAST_NAMES = ['לוי', 'כהן', 'מזרחי', 'פרץ', 'ביטון', 'אברהם', 'חדאד', 'פרידמן', 'שפירא', 'סעיד', 'גולן'];

/** Fills a new database with the work of some years: lessons, tests, documents, expenses and mileage. */
export async function fillSchool(connection: Connection, options: SchoolOptions = {}): Promise<void> {
  const { years = 10, studentsPerYear = 200 } = options;
  const random = numbers(7);
  const pick = <T>(list: readonly T[]): T => list[random(list.length)] as T;

  const built = await connection.query('SELECT (SELECT count(*) FROM people), (SELECT count(*) FROM places)');
  const tables: Rows[] = [];
  const rows = (table: string, before = 0) => {
    const made = new Rows(table, before);
    tables.push(made);
    return made;
  };

  // In the order of writing: documents come before tests, so that no trigger looks for balances to close.
  const people = rows('people', Number(built.rows[0]?.[0]));
  const places = rows('places', Number(built.rows[0]?.[1]));
  const teachers = rows('teachers');
  const vehicles = rows('vehicles');
  const vehiclesTeachers = rows('vehiclesTeachers');
  const mileage = rows('vehicleMileageEntries');
  const testers = rows('testers');
  const sponsors = rows('sponsors');
  const clients = rows('clients');
  const students = rows('students');
  const files = rows('studentFiles');
  const fileAgreements = rows('studentFileAgreements');
  const entries = rows('entries');
  const studentEntries = rows('studentEntries');
  const receipts = rows('receipts');
  const cash = rows('cashPayments');
  const cheques = rows('chequePayments');
  const apps = rows('appPayments');
  const invoices = rows('invoices');
  const studentReceipts = rows('studentReceipts');
  const studentInvoices = rows('studentInvoices');
  const sponsorInvoices = rows('sponsorInvoices');
  const invoiceStudentEntries = rows('invoiceStudentEntries');
  const incomes = rows('incomes');
  const incomeInvoices = rows('incomeInvoices');
  const expenses = rows('expenses');
  const expenseInvoices = rows('expenseInvoices');
  const lessons = rows('lessons');
  const theories = rows('theories');
  const tests = rows('tests');

  const person = (firstName: string, lastName = pick(LAST_NAMES)) =>
    people.add({
      firstName,
      lastName,
      idNum: 200_000_000 + random(99_999_999),
      gender: random(2),
      nickName: '',
      cellPhone: `05${20_000_000 + random(79_999_999)}`,
      email: '',
    });
  const entry = (start: number, minutes: number, status = COMPLETE) =>
    entries.add({ start, finish: start + minutes * 60, comment: '', status, isDeleted: 0 });

  for (let id = 1; id <= TEACHERS; id++)
    teachers.add({ personId: person(pick(FIRST_NAMES)), isDeleted: 0, isActive: 1 });
  for (let id = 1; id <= VEHICLES; id++) {
    vehicles.add({
      licensePlate: 1_000_000 + random(8_999_999),
      licenseId: id <= TEACHERS ? 1 : 2,
      description: `רכב ${id}`,
      active: 1,
      isDeleted: 0,
      mustEnterMileage: 1,
      internalTestDuration: 30,
    });
    vehiclesTeachers.add({ vehicleId: id, teacherId: Math.min(id, TEACHERS), isDeleted: 0 });
  }
  for (const name of ['בית הספר', 'התחנה המרכזית', 'הקניון']) places.add({ name, address: '', isDeleted: 0 });
  for (let id = 1; id <= 5; id++) testers.add({ personId: person(pick(FIRST_NAMES)), isDeleted: 0 });
  const sponsorId = sponsors.add({ personId: person('קרן הקליטה', ''), existingBalance: 0, isDeleted: 0 });
  const clientId = clients.add({
    personId: person('בית הספר הריאלי', ''),
    isActive: 1,
    exemptFromVat: 0,
    isDeleted: 0,
  });

  const receipt = (start: number, sum: number) => {
    const id = receipts.add({
      entryId: entry(start, 0),
      originalPrinted: 1,
      readonly_sum: sum,
      legacy_receiptNumber: '',
    });
    const line = { receiptId: id, sum, isDeleted: 0 };
    const means = random(3);
    if (means === 0) cash.add(line);
    else if (means === 1) cheques.add({ ...line, bankId: 12, branch: 600, account: 123456, number: 1000 + id });
    else apps.add({ ...line, account: 0, confirmationNumber: id, applicationName: 'ארנק' });
    return id;
  };
  const invoice = (start: number, sum: number, receiptId = 0) =>
    invoices.add({
      entryId: entry(start, 0),
      sum,
      originalPrinted: 1,
      legacy_invoiceNumber: '',
      receiptId,
      legacy_invoiceAndReceiptNumber: '',
      isZeroVat: 0,
    });

  /** The working days, Saturdays left out, up to the last booked one. */
  const days: Date[] = [];
  const first = new Date(TODAY.getFullYear() - years, TODAY.getMonth(), TODAY.getDate());
  const last = new Date(TODAY.getFullYear(), TODAY.getMonth(), TODAY.getDate() + BOOKED_DAYS);
  for (const day = first; day < last; day.setDate(day.getDate() + 1)) if (day.getDay() !== 6) days.push(new Date(day));
  const now = TODAY.getTime() / 1000;

  class Course {
    readonly studentId: number;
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
      this.studentId = students.add({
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
      this.fileId = files.add({
        studentId: this.studentId,
        active: 1,
        defaultTeacherId: teacherId,
        defaultVehicleId: vehicleId,
        sponsorId: this.sponsored ? sponsorId : 0,
        isDeleted: 0,
        didAgreementChange: 0,
      });
      const link = { studentFileId: this.fileId, expirationDate: OPEN_END, isDeleted: 0 };
      fileAgreements.add({ ...link, agreementId: inPackage ? 2 : 1 });
    }

    #studentEntry(start: number, minutes: number, price: number, status: number): number {
      if (status === COMPLETE || status === CANCELLED_CHARGED) this.owed += price;
      const id = studentEntries.add({
        entryId: entry(start, minutes, status),
        studentFileId: this.fileId,
        vehicleId: this.vehicleId,
        price,
        pickupPlaceId: 0,
        teacherId: this.teacherId,
        studentInvoiceId: 0,
        coronaSignature: '',
      });
      if (this.sponsored && status === COMPLETE && price) this.billed.push(id);
      return id;
    }

    #test(start: number, isInternal: number, passed: number): void {
      const done = start < now;
      const price = this.price && (isInternal ? 150 : 265);
      tests.add({
        studentEntryId: this.#studentEntry(start, 30, price, done ? COMPLETE : RESERVATION),
        testerId: isInternal ? 0 : 1 + random(5),
        isInternal,
        passed: done ? passed : UNKNOWN,
      });
    }

    #pay(start: number, withInvoice: boolean): void {
      const inParts = this.price ? this.owed : PACKAGE / (LESSONS / 5);
      const sum = this.lessons === LESSONS && this.number % 7 === 0 ? inParts / 2 : inParts;
      this.owed -= sum;
      const booked = { studentId: this.studentId, vehicleId: this.vehicleId, teacherId: this.teacherId };
      const receiptId = receipt(start, sum);
      if (withInvoice) studentInvoices.add({ invoiceId: invoice(start, sum, receiptId), ...booked });
      else studentReceipts.add({ receiptId, ...booked });
    }

    /** One more lesson, and what a course brings with it at this point: tests, theory, a document. */
    lesson(start: number, dayEnd: number): void {
      const done = start < now;
      const chance = random(100);
      const status = done ? (chance < 4 ? CANCELLED : chance < 5 ? CANCELLED_CHARGED : COMPLETE) : RESERVATION;
      this.lessons++;
      lessons.add({ studentEntryId: this.#studentEntry(start, 40, this.price, status) });
      if (this.lessons === 5 || this.lessons === 15 || (this.lessons === 25 && this.number % 2)) {
        const theoryStatus = done ? COMPLETE : RESERVATION;
        theories.add({ studentEntryId: this.#studentEntry(dayEnd, 45, 0, theoryStatus) });
      }
      const passesAtOnce = this.number % 5 < 2;
      if (this.lessons === 28) this.#test(dayEnd + 3600, 1, passesAtOnce ? FAILED : PASSED);
      if (this.lessons === 34) this.#test(dayEnd + 3600, passesAtOnce ? 1 : 0, passesAtOnce ? PASSED : FAILED);
      if (this.lessons === LESSONS) this.#test(dayEnd + 3600, 0, this.number % 10 ? PASSED : FAILED);
      if (this.lessons % 5 || !done) return;
      if (this.sponsored && this.billed.length) {
        const invoiceId = invoice(dayEnd, this.billed.length * this.price);
        sponsorInvoices.add({ invoiceId, sponsorId });
        for (const studentEntryId of this.billed.splice(0)) {
          invoiceStudentEntries.add({ invoiceId, studentEntryId, isDeleted: 0 });
        }
        this.owed = 0;
      } else this.#pay(dayEnd, this.lessons % 10 === 0);
    }
  }

  const total = years * studentsPerYear;
  let courses = 0;
  const groups = Array.from({ length: TEACHERS }, (_, teacher) => {
    const students = Math.floor((total + teacher) / TEACHERS);
    return { taught: [] as Course[], waiting: students, lessons: students * LESSONS, given: 0 };
  });
  for (const [index, day] of days.entries()) {
    const at = (minutes: number) => new Date(day).setHours(0, minutes, 0, 0) / 1000;
    for (const [teacher, group] of groups.entries()) {
      const due = Math.round((group.lessons * (index + 1)) / days.length);
      for (let slot = 0; group.given < due; slot++, group.given++) {
        if (group.waiting && group.taught.length < AT_A_TIME) {
          group.waiting--;
          const vehicleId = teacher + 1 + (teacher === TEACHERS - 1 ? group.waiting % 2 : 0);
          group.taught.push(new Course(courses++, teacher + 1, vehicleId, at(0)));
        }
        const [course] = group.taught.splice(random(group.taught.length), 1) as [Course];
        course.lesson(at(420 + slot * 45), at(1200));
        if (course.lessons < LESSONS) group.taught.push(course);
      }
    }
    for (let vehicleId = 1; vehicleId <= VEHICLES; vehicleId++) {
      if (at(0) >= now) break;
      const startKm = 10_000 + index * 180;
      mileage.add({ type: 0, startKm, endKm: startKm + 150 + random(30), date: at(0), vehicleId, isDeleted: 0 });
    }
    // Two thirds of the working days bring an expense, and as many an income.
    if (index % 3 === 0 || at(0) >= now) continue;
    const sum = 100 + random(400);
    const booked = { vehicleId: 1 + random(VEHICLES), teacherId: 1 + random(TEACHERS) };
    const incomeId = incomes.add({ clientId, entryId: entry(at(600), 0), description: 'הרצאה', amount: 1, ...booked });
    incomeInvoices.add({ incomeId, invoiceId: invoice(at(600), sum, receipt(at(600), sum)) });
    const expense = { entryId: entry(at(610), 0), supplierId: 1 + random(5), amount: 1, expenseTypeId: 1 + random(6) };
    const expenseId = expenses.add({ ...expense, expenseEssence: random(10) ? 0 : 1, ...booked });
    expenseInvoices.add({ expenseId, invoiceId: invoice(at(610), sum, receipt(at(610), sum)) });
  }

  await connection.run(tables.flatMap(({ statements }) => statements));
  await connection.run([
    `UPDATE studentFiles SET active = 0 WHERE rowid IN (
       SELECT studentFileId FROM studentEntries JOIN tests ON tests.studentEntryId = studentEntries.rowid
       WHERE isInternal = 0 AND passed = 1)`,
    'DELETE FROM _triggerEvents',
  ]);
}

const images = new Map<string, Promise<Uint8Array>>();

/** A school in memory. Built once for each size, then opened from its image. */
export async function openSchool(options: SchoolOptions = {}): Promise<Connection> {
  const key = JSON.stringify(options);
  const building = images.get(key) ?? buildImage(options);
  images.set(key, building);
  const { connection } = await Connection.open(`school ${key}`, { storage: 'memory', image: await building });
  return connection;
}

async function buildImage(options: SchoolOptions): Promise<Uint8Array> {
  const { connection } = await Connection.open('new school', { storage: 'memory' });
  await upgradeDatabase(connection);
  await fillSchool(connection, options);
  const image = await connection.export();
  connection.terminate();
  return image;
}
