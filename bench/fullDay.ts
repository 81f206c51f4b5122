/*
 * Fills a day of whichever school is connected with lessons, tests, meetings, receipts and other
 * records. One counter decides the hour, the student and the kind of each record. Small builders
 * put the nested entries, receipts and invoices in place, and the loop at the end saves each
 * record with what hangs on it. The loop waits for each save before it moves the counter on, so a
 * builder sees one value of it throughout.
 */
import { Charge } from '../src/model/Charge';
import { Entry } from '../src/model/Entry';
import { Expense } from '../src/model/Expense';
import { ExpenseReceipt } from '../src/model/ExpenseReceipt';
import { Income } from '../src/model/Income';
import { IncomeInvoice } from '../src/model/IncomeInvoice';
import { Invoice } from '../src/model/Invoice';
import { Lecture } from '../src/model/Lecture';
import { Lesson } from '../src/model/Lesson';
import { Meeting } from '../src/model/Meeting';
import { Person } from '../src/model/Person';
import { Receipt } from '../src/model/Receipt';
import { Student } from '../src/model/Student';
import { StudentEntry } from '../src/model/StudentEntry';
import { StudentFile } from '../src/model/StudentFile';
import { StudentInvoice } from '../src/model/StudentInvoice';
import { StudentReceipt } from '../src/model/StudentReceipt';
import { Test } from '../src/model/Test';
import { TestOtherStudents } from '../src/model/TestOtherStudents';
import { Theory } from '../src/model/Theory';

export const ENTRIES = 60;
const STUDENTS = 15;
const COMPLETE = 2;

/** Books sixty entries of every kind on a day, for students of their own. */
export async function fillDay(day: Date): Promise<void> {
  const students: Student[] = [];
  for (let i = 0; i < STUDENTS; i++) {
    const student = new Student();
    student.person = new Person({ firstName: 'נועה', lastName: `לוי ${i}`, idNum: 900_000_000 + i });
    // Saved before its file is made, since the file refers to the student by id.
    await student.saveIncludingHasOneAssociations();
    student.files.add(await new StudentFile({ studentId: student.id }).save());
    students.push(student);
  }

  let count = 0;
  // Starts at 07:00 plus a quarter of an hour per count, in seconds: count 4 starts at 08:00 and
  // count 59 at 21:45. An entry of 40 minutes therefore overlaps the starts of the next two.
  // Without minutes it finishes when it starts.
  const entry = (minutes = 0) => {
    const start = day.getTime() / 1000 + (7 * 60 + count * 15) * 60;
    return new Entry({ start, finish: start + minutes * 60, status: COMPLETE });
  };
  const receipt = () => {
    const made = new Receipt({ readonly_sum: 150 });
    made.entry = entry();
    return made;
  };
  // The invoice and its receipt get separate entries with the same start, as the counter doesn't
  // move between them.
  const invoice = () => {
    const made = new Invoice({ sum: 150 });
    made.entry = entry();
    made.receipt = receipt();
    return made;
  };
  // Students take turns by the counter: with 15 of them, count 16 falls to the second. The links
  // are only set in memory here; saving is left to the caller.
  const ofStudent = <R extends Lesson | Test | Theory | Charge>(item: R, minutes = 40): R => {
    const student = students[count % STUDENTS]!;
    item.studentEntry = new StudentEntry({ vehicleId: 1, teacherId: 1, price: 150 });
    item.studentEntry.studentFile = student.files.first()!;
    item.studentEntry.entry = entry(minutes);
    return item;
  };
  const withEntry = <R extends Meeting | Lecture | TestOtherStudents | Expense | Income>(item: R, minutes = 40): R => {
    item.entry = entry(minutes);
    return item;
  };

  const kinds = [
    async () => {
      // This kind comes up at counts 0 and 30. Both fall to the first student in ofStudent, so the
      // lesson belongs to the student whom the invoice names.
      const studentInvoice = new StudentInvoice({ studentId: students[0]!.id });
      studentInvoice.invoice = invoice();
      await studentInvoice.saveIncludingHasOneAssociations();
      const lesson = ofStudent(new Lesson());
      lesson.studentEntry!.studentInvoice = studentInvoice;
      return lesson;
    },
    () => ofStudent(new Test({ licenseCategory: 2 })),
    () => ofStudent(new Theory()),
    () => ofStudent(new Charge(), 0),
    () => withEntry(new Meeting({ teacherId: 1 })),
    () => withEntry(new Lecture({ teacherId: 1, subject: 'נהיגה מונעת' })),
    () => withEntry(new TestOtherStudents()),
    () => {
      const studentReceipt = new StudentReceipt({ studentId: students[1]!.id });
      studentReceipt.receipt = receipt();
      return studentReceipt;
    },
    async () => {
      // The link carries the expense's id, so the expense is saved ahead of it. Such a turn books
      // two entries, one of the expense and one of the receipt.
      const expense = await withEntry(new Expense(), 0).saveIncludingHasOneAssociations();
      const link = new ExpenseReceipt({ expenseId: expense.id });
      link.receipt = receipt();
      return link;
    },
    async () => {
      const income = await withEntry(new Income(), 0).saveIncludingHasOneAssociations();
      const link = new IncomeInvoice({ incomeId: income.id });
      link.invoice = invoice();
      return link;
    },
  ];
  // Two thirds of a day are lessons.
  for (; count < ENTRIES; count++) {
    // Counts that 3 divides walk through the ten kinds: the test is made at counts 3 and 33. Sixty
    // counts give twenty such turns, so each kind comes up twice.
    const make = count % 3 ? () => ofStudent(new Lesson()) : kinds[(count / 3) % kinds.length]!;
    await (await make()).saveIncludingHasOneAssociations();
  }
}
