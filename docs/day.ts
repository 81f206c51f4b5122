/*
 * Fills a school with one working day for today's date: six students with lessons or a test, some
 * already paid, and a visit to the garage. Existing active students are renamed and booked one by
 * one through the managers, as the application would save them. What has ended by now is marked
 * complete, so the result depends on the hour at which it runs.
 */
import { invoicesManager } from '../src/managers/InvoicesManager';
import { lessonsManager } from '../src/managers/LessonsManager';
import { meetingsManager } from '../src/managers/MeetingsManager';
import { placesManager } from '../src/managers/PlacesManager';
import { reserve } from '../src/managers/StudentEntriesManager';
import { studentsManager } from '../src/managers/StudentsManager';
import { testsManager } from '../src/managers/TestsManager';
import { vehiclesManager } from '../src/managers/VehiclesManager';
import { CashPayment } from '../src/model/CashPayment';
import { Entry } from '../src/model/Entry';
import { Invoice } from '../src/model/Invoice';
import { Lesson } from '../src/model/Lesson';
import { Meeting } from '../src/model/Meeting';
import { Receipt } from '../src/model/Receipt';
import type { Student } from '../src/model/Student';
import { StudentInvoice } from '../src/model/StudentInvoice';
import { Test } from '../src/model/Test';
import { fromSeconds } from '../src/platform/DateUtils';

/**
 * What is left out is filled in by book: 40 minutes, a price of 160 and no place.
 */
interface Appointment {
  time: string;
  name: string;
  minutes?: number;
  price?: number;
  place?: string;
  isPaid?: true;
  isTest?: true;
}

/**
 * In the order of the day, none overlapping. Each takes the active student at the same position,
 * so the school needs at least six.
 */
const APPOINTMENTS: Appointment[] = [
  { time: '8:00', name: 'נועה לוי', place: 'בית', isPaid: true },
  { time: '8:40', name: 'איתי כהן', place: 'תחנה מרכזית', isPaid: true },
  { time: '10:00', name: 'מאיה פרץ', minutes: 30, price: 400, isTest: true },
  { time: '10:30', name: 'דניאל מזרחי', place: 'בית ספר' },
  { time: '11:10', name: 'תמר גולן', minutes: 80, price: 320, place: 'קניון' },
  { time: '13:50', name: 'יונתן ביטון', place: 'בית' },
];

/**
 * The given hour today, in the time zone of the browser.
 */
const at = (time: string) => new Date(`${new Date().toDateString()} ${time}`);

/** Pays in cash, with a printed invoice-receipt; answers its id. */
async function pay(studentId: number, sum: number, start: number): Promise<number> {
  // A function, because the receipt and the invoice each need an entry of their own, with the same
  // time.
  const entry = () => new Entry({ start, finish: start, status: Entry.STATUS_COMPLETE });
  const receipt = new Receipt({ readonly_sum: sum, originalPrinted: 1 });
  receipt.entry = entry();
  receipt.cashpayments.add(new CashPayment({ sum }));
  const studentInvoice = new StudentInvoice({ studentId });
  studentInvoice.invoice = new Invoice({ sum, originalPrinted: 1 });
  studentInvoice.invoice.entry = entry();
  // The invoice holds the receipt, so saving the student's invoice below is the only save made
  // here.
  studentInvoice.invoice.receipt = receipt;
  return (await invoicesManager.saveStudentInvoice(studentInvoice)).id;
}

async function book(student: Student, appointment: Appointment): Promise<void> {
  const { time, name, minutes = 40, price = 160, place = '', isPaid, isTest } = appointment;
  // Expects a first and a last name with one space between them; further words would be dropped.
  const [firstName = '', lastName = ''] = name.split(' ');
  student.registrationFees = 1;
  student.person?.setData({ firstName, lastName, nickName: '' });
  await studentsManager.saveStudent(student);

  const file = student.files.first()!;
  // The teacher and the car come from the student's file. A place that is not found by name
  // becomes 0.
  const studentEntry = reserve(at(time), minutes, {
    studentFileId: file.id,
    teacherId: file.defaultTeacherId,
    vehicleId: file.defaultVehicleId,
    pickupPlaceId: placesManager.getPlaceByName(place)?.id ?? 0,
    price,
  });
  const entry = studentEntry.getEntry();
  // At 11:15 the lesson from 10:30 to 11:10 is complete, while the one that began at 11:10 and
  // takes 80 minutes is not.
  if (fromSeconds(entry.finish) <= new Date()) entry.status = Entry.STATUS_COMPLETE;
  // Paid before the lesson is saved, because the student entry carries the id of the invoice. The
  // payment is dated at the end of the lesson.
  if (isPaid) studentEntry.studentInvoiceId = await pay(student.id, price, entry.finish);
  const item = isTest ? new Test({ passed: Test.PASSED }) : new Lesson();
  item.studentEntry = studentEntry;
  // The student entry is saved along with its test or lesson, each through its own manager.
  await (item instanceof Test ? testsManager.saveTest(item) : lessonsManager.saveLesson(item));
}

/** Enters a working day into the demo school, as it stands at this hour. Its teacher has one car. */
export async function enterDay(): Promise<void> {
  // Keeps the first active car. The slice is a copy, so the loop does not depend on whether the
  // list changes as cars are put out of use.
  for (const vehicle of vehiclesManager.getActiveVehicles().records.slice(1)) {
    vehicle.active = 0;
    await vehiclesManager.saveVehicle(vehicle);
  }
  const students = studentsManager.getActiveStudents().records;
  // One at a time, so each booking is saved before the next one is reserved.
  for (const [index, appointment] of APPOINTMENTS.entries()) await book(students[index]!, appointment);
  const garage = new Meeting({ teacherId: 1 });
  // Follows directly on the last lesson, which begins at 13:50 and takes 40 minutes.
  garage.entry = reserve(at('14:30'), 60, {}, 'מוסך: טיפול 10,000').getEntry();
  await meetingsManager.saveMeeting(garage);
}
