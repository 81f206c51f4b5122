import type { Habit } from './Books.ts';
import { addBasics, PRICES } from './basics.ts';
import { School, type Student } from './School.ts';
import { Result, type SchoolTable } from './SchoolTables.ts';

export interface BusySchoolOptions {
  /** Everything but teachers and vehicles grows with the years. */
  years?: number;
  studentsPerYear?: number;
}

const TEACHERS = ['נועה', 'איתי', 'מאיה'].map((firstName) => ({ firstName, lastName: 'לוי' }));
const CARS = [1, 2, 3, 4].map((id) => ({
  licensePlate: 2_345_670 + id,
  licenseId: id < 4 ? 1 : 2,
  description: `רכב ${id}`,
}));
/** Students that one teacher has at a time, and the lessons that each of them takes. */
const [AT_A_TIME, LESSONS] = [26, 40];
const BOOKED_DAYS = 14;
const SATURDAY = 6;

/** Everyone pays for five lessons at once, and every other one gets receipts only. */
const HABITS = (['cashPayments', 'chequePayments', 'appPayments'] as const).flatMap((means): Habit[] => [
  { means, mayOwe: 4 * PRICES.lesson },
  { means, mayOwe: 4 * PRICES.lesson, withoutInvoice: true },
]);

/**
 * The work of some years, as much of everything as there can be: lessons, tests, documents, expenses and mileage. Today is
 * about to begin, and the two weeks from then on are booked.
 */
export function generateBusySchool(today: Date, timeZone: string, options: BusySchoolOptions): SchoolTable[] {
  const { years = 10, studentsPerYear = 200 } = options;
  const school = new School(today, timeZone, HABITS);
  const { clock, books, tables } = school;
  addBasics(tables, TEACHERS, CARS, clock.at(200));

  const days: number[] = [];
  for (let day = -Math.round(years * 365.25); day < BOOKED_DAYS; day++) {
    if (clock.dateOf(day).getUTCDay() !== SATURDAY) days.push(day);
  }
  const groups = TEACHERS.map((_, index) => {
    const waiting = Math.floor((years * studentsPerYear + index) / TEACHERS.length);
    return { teacherId: index + 1, waiting, lessonsADay: (waiting * LESSONS) / days.length, students: [] as Student[] };
  });
  for (const [index, day] of days.entries()) {
    const [morning, evening] = [clock.at(day, 7 * 60), clock.at(day, 20 * 60)];
    for (const group of groups) {
      const { teacherId, lessonsADay, students } = group;
      const lessons = Math.round(lessonsADay * (index + 1)) - Math.round(lessonsADay * index);
      for (let slot = 0; slot < lessons; slot++) {
        if (group.waiting && students.length < AT_A_TIME) {
          // The last teacher has two cars.
          const vehicleId = teacherId + (teacherId === TEACHERS.length ? group.waiting % 2 : 0);
          students.push(school.enrol(day, teacherId, vehicleId));
          group.waiting--;
        }
        const student = students[school.random(students.length)]!;
        const before = student.lessons;
        school.teach(student, day, morning + slot * 45 * 60);
        if (student.lessons === before) continue;
        if ([5, 15, 25].includes(student.lessons)) school.attendTheory(student, evening);
        if (student.lessons === 28) school.test(student, day, evening, 60);
        if (student.lessons === 34) school.test(student, day, evening, student.nextTest.isInternal ? 100 : 0);
        if (student.lessons < LESSONS) continue;
        students.splice(students.indexOf(student), 1);
        const passed = school.test(student, day, evening, student.id % 10 ? 100 : 0);
        if (passed === Result.PASSED && !student.isSponsored) books.sell(student, evening, -student.balance);
      }
    }
    if (!clock.isPast(evening)) continue;
    for (const id of CARS.keys()) school.drive(day, id + 1);
    if (index % 5 === 0) books.billSponsor(evening);
    // Two thirds of the working days bring an expense, and as many an income.
    if (index % 3 === 0) continue;
    const booked = { teacherId: 1 + school.random(TEACHERS.length), vehicleId: 1 + school.random(CARS.length) };
    const purchase = { supplierId: 1 + school.random(5), expenseTypeId: 1 + school.random(6) };
    books.lecture(morning, 100 + school.random(400), booked);
    books.spend(morning, 100 + school.random(400), { ...booked, ...purchase });
  }
  return school.finish();
}
