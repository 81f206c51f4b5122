/*
 * Supplies tests with a school in memory and with the people, entries and documents to fill it.
 * `emptySchool` comes first: it connects `database` and opens a savepoint, to which everything is
 * rolled back when the test ends. The builders then create models, link them and save them, mostly
 * with one call that also stores the associated models. What a test leaves out gets a default.
 */
import { onTestFinished } from 'vitest';
import { database } from '../src/database/Database';
import { Agreement } from '../src/model/Agreement';
import { AgreementDateRange } from '../src/model/AgreementDateRange';
import { Charge } from '../src/model/Charge';
import { Entry } from '../src/model/Entry';
import { Invoice } from '../src/model/Invoice';
import { Lesson } from '../src/model/Lesson';
import { Person } from '../src/model/Person';
import { Receipt } from '../src/model/Receipt';
import { Student } from '../src/model/Student';
import { StudentEntry } from '../src/model/StudentEntry';
import { StudentFile } from '../src/model/StudentFile';
import { StudentFileAgreement } from '../src/model/StudentFileAgreement';
import { StudentInvoice } from '../src/model/StudentInvoice';
import { StudentReceipt } from '../src/model/StudentReceipt';
import { Teacher } from '../src/model/Teacher';
import { Test } from '../src/model/Test';
import { Theory } from '../src/model/Theory';
import { Vehicle } from '../src/model/Vehicle';
import { Connection } from '../src/platform/sqlite/Connection';
import { upgradeDatabase } from '../src/schema/DatabaseSchema';

/**
 * Holds the promise rather than the connection, so calls that come while the school is still being
 * built wait for the same one.
 */
let opened: Promise<Connection> | undefined;

async function newSchool(): Promise<Connection> {
  // When no school is kept, the answer has an empty body and the length is 0. Spreading that 0
  // below adds nothing, so `image` is left out altogether.
  const kept = new Uint8Array(await (await fetch('/kept-school')).arrayBuffer());
  const { connection } = await Connection.open('school', { storage: 'memory', ...(kept.length && { image: kept }) });
  if (!kept.length) {
    await upgradeDatabase(connection);
    // Exported straight after the upgrade, before a test has added rows, so other files of tests
    // start with the built-in ones only.
    await fetch('/kept-school', { method: 'PUT', body: await connection.export() });
  }
  return connection;
}

/** Connects `database` to a new school, with the built-in rows only, until the test has ended and is undone. */
export async function emptySchool(): Promise<typeof database> {
  opened ??= newSchool();
  const connection = await opened;
  await connection.query('SAVEPOINT test');
  database.connect(connection);
  // The database is disconnected first, so nothing can reach the connection through it during the
  // rollback. `ROLLBACK TO` undoes the changes but leaves the savepoint standing; `RELEASE`
  // removes it, or one more would pile up with each test.
  onTestFinished(async () => {
    database.connect(undefined);
    await connection.query('ROLLBACK TO test');
    await connection.query('RELEASE test');
  });
  return database;
}

/** Whole seconds of a local time: `at('2026-03-01 09:40')`. */
export const at = (time: string) => new Date(time.includes(' ') ? time : `${time} 00:00`).getTime() / 1000;

/**
 * What a model's constructor takes as its first argument, without undefined, so the builders'
 * options follow the models by themselves.
 */
type DataOf<C extends abstract new (...args: never) => unknown> = NonNullable<ConstructorParameters<C>[0]>;

const RESERVATION = 1;
const COMPLETE = 2;
/**
 * In seconds since 1970 this falls in the year 2286.
 */
const OPEN_END = 9999999999;

/**
 * Never reset between tests, so each person made here gets another number: 100000001, then
 * 100000002.
 */
let people = 0;
const aPerson = (name: string) => new Person({ firstName: name, lastName: 'לוי', idNum: 100_000_000 + ++people });

export async function aTeacher(data: DataOf<typeof Teacher> = {}): Promise<Teacher> {
  const teacher = new Teacher(data);
  teacher.person = aPerson('מורה');
  return teacher.saveIncludingHasOneAssociations();
}

export async function aVehicle(data: DataOf<typeof Vehicle> = {}): Promise<Vehicle> {
  // Defaults stand before `data`, so a test can replace any of them. Two vehicles made without
  // data share one licence plate.
  return new Vehicle({ licensePlate: 1234567, licenseId: 1, active: 1, ...data }).save();
}

interface StudentOptions {
  student?: DataOf<typeof Student>;
  file?: DataOf<typeof StudentFile>;
  person?: DataOf<typeof Person>;
  /** The agreement of the file; the built-in simple one if not given, none for 0. */
  agreementId?: number;
}

/** A student with one file; `student.files.first()` is the file. */
export async function aStudent({ student, file, person, agreementId = 1 }: StudentOptions = {}): Promise<Student> {
  const made = new Student(student);
  made.person = aPerson('נועה');
  // Applied over the default person, so a test names only the fields it cares about.
  made.person.setData(person ?? {});
  // Must precede the file, which needs the student's id.
  await made.saveIncludingHasOneAssociations();
  const saved = await new StudentFile({ ...file, studentId: made.id }).save();
  // The saved rows are also added to the collections in memory, so a test can use the returned
  // student without loading it again.
  made.files.add(saved);
  if (agreementId) {
    const link = new StudentFileAgreement({ studentFileId: saved.id, agreementId, expirationDate: OPEN_END });
    saved.studentFileAgreements.add(await link.save());
  }
  return made;
}

/** An agreement with its clauses; what a clause leaves out is not set, and it holds for all time. */
export async function anAgreement(
  data: DataOf<typeof Agreement>,
  clauses: readonly DataOf<typeof AgreementDateRange>[] = [],
): Promise<Agreement> {
  const agreement = await new Agreement({ lessonDuration: 40, ...data }).save();
  for (const clause of clauses) {
    // `finish` may be replaced by the clause, but `agreementId` comes last, so a clause can't end
    // up with another agreement.
    const values = { finish: OPEN_END, ...clause, agreementId: agreement.id };
    agreement.dateRanges.add(await new AgreementDateRange(values).save());
  }
  return agreement;
}

interface EntryOptions {
  fileId: number;
  /** Local time, or whole seconds. */
  start: string | number;
  minutes?: number;
  status?: number;
  price?: number;
  teacherId?: number;
  vehicleId?: number;
}

/**
 * Links the entry but saves nothing; the builders below store it along with their own model.
 * Price, teacher and vehicle pass through `data` to the student's entry, while time and status go
 * to the entry itself. A start of '2026-03-01 09:40' with the default 40 minutes adds 2400 seconds
 * and finishes at 10:20.
 */
function aStudentEntry({ fileId, start, minutes = 40, status = COMPLETE, ...data }: EntryOptions): StudentEntry {
  const begin = typeof start === 'number' ? start : at(start);
  const studentEntry = new StudentEntry({ ...data, studentFileId: fileId });
  studentEntry.entry = new Entry({ start: begin, finish: begin + minutes * 60, status });
  return studentEntry;
}

/** These write the rows alone: no other entry is priced again. */
export async function aLesson(options: EntryOptions): Promise<Lesson> {
  const lesson = new Lesson();
  lesson.studentEntry = aStudentEntry(options);
  return lesson.saveIncludingHasOneAssociations();
}

export async function aTheory(options: EntryOptions): Promise<Theory> {
  const theory = new Theory();
  theory.studentEntry = aStudentEntry(options);
  return theory.saveIncludingHasOneAssociations();
}

export async function aCharge(options: EntryOptions): Promise<Charge> {
  const charge = new Charge();
  // A charge takes no time: it finishes when it starts, unless the options give minutes.
  charge.studentEntry = aStudentEntry({ minutes: 0, ...options });
  return charge.saveIncludingHasOneAssociations();
}

export async function aTest({
  isInternal,
  passed,
  testerId,
  ...options
}: EntryOptions & { isInternal?: number; passed?: number; testerId?: number }): Promise<Test> {
  // Fields that were not given are left out rather than passed as undefined.
  const test = new Test({
    ...(isInternal !== undefined && { isInternal }),
    ...(passed !== undefined && { passed }),
    ...(testerId !== undefined && { testerId }),
  });
  // A test without a result is still a reservation. The comparison is with undefined, so `passed:
  // 0` is a result too and makes it complete. A status in the options overrides both.
  test.studentEntry = aStudentEntry({ status: passed === undefined ? RESERVATION : COMPLETE, ...options });
  return test.saveIncludingHasOneAssociations();
}

interface DocumentOptions {
  studentId: number;
  start: string | number;
  sum: number;
  status?: number;
}

/** The entry of a document, not stored yet. */
export const anEntry = ({
  start = '2026-03-01',
  status = COMPLETE,
}: Partial<Pick<DocumentOptions, 'start' | 'status'>> = {}): Entry => {
  const moment = typeof start === 'number' ? start : at(start);
  // A document marks a moment, so start and finish are equal.
  return new Entry({ start: moment, finish: moment, status });
};

/** A student's receipt; its rows alone, without payment lines. */
export async function aReceipt({ studentId, sum, ...time }: DocumentOptions): Promise<StudentReceipt> {
  const receipt = new Receipt({ readonly_sum: sum });
  receipt.entry = anEntry(time);
  const link = new StudentReceipt({ studentId });
  link.receipt = receipt;
  // Saving the link is enough: the receipt hangs on it, and the entry on the receipt.
  return link.saveIncludingHasOneAssociations();
}

/** A student's invoice, or an invoice-receipt. */
export async function anInvoice({
  studentId,
  sum,
  withReceipt = false,
  ...time
}: DocumentOptions & { withReceipt?: boolean }): Promise<StudentInvoice> {
  const invoice = new Invoice({ sum });
  invoice.entry = anEntry(time);
  if (withReceipt) {
    const receipt = new Receipt({ readonly_sum: sum });
    // A second entry with the same time and status, so invoice and receipt don't share one. The
    // receipt is reached through the invoice; no `StudentReceipt` is made for it.
    receipt.entry = anEntry(time);
    invoice.receipt = receipt;
  }
  const link = new StudentInvoice({ studentId });
  link.invoice = invoice;
  return link.saveIncludingHasOneAssociations();
}
