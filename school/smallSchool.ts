import { FUEL, type Habit } from './Books.ts';
import { addBasics, PACKAGE } from './basics.ts';
import { LESSON, School, type Student, TEST } from './School.ts';
import { Result, type SchoolTable, Status } from './SchoolTables.ts';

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
const SERVICE = 60;

const [FRIDAY, SATURDAY] = [5, 6];
/** When nobody drives. */
const HOLIDAYS = /^((1|2|10|15|22) Tishri|(15|21) Nisan|6 Sivan)$/;
const hebrewDate = new Intl.DateTimeFormat('en-u-ca-hebrew', { day: 'numeric', month: 'long', timeZone: 'UTC' });

const HABITS: readonly Habit[] = [
  { means: 'cashPayments' },
  { means: 'appPayments' },
  { means: 'creditPayments', ahead: 320 },
  { means: 'transferPayments', ahead: 480 },
  { means: 'cashPayments', mayOwe: 480 },
];

const myEmail = 'dana@example.com';
const TEACHER = { firstName: 'דנה', lastName: 'ברק', gender: 1, address: 'הגפן 12', city: 'חיפה', email: myEmail };
const CAR = { licensePlate: 1234567, licenseId: 2, description: 'אוטומטי' };
const SETTINGS = {
  string: { myEmail, accountantEmail: 'accountant@example.com', terminalName: 'demo' },
  int: { calendarDefaultRowInterval: '40', weeklyStudentNameToShow: '1' },
};

/**
 * The small school behind the code 1234, as it stands at this moment: a teacher with her car, the students of some months,
 * what they did and paid, and the weeks that are booked.
 */
export function generateSmallSchool(now: Date, timeZone: string): SchoolTable[] {
  const school = new School(now, timeZone, HABITS);
  const { clock, books, tables } = school;
  addBasics(tables, [TEACHER], [CAR], clock.at(200));
  for (const [type, settings] of Object.entries(SETTINGS)) {
    for (const [key, value] of Object.entries(settings)) tables.add('userSettings', { key, value, type });
  }
  for (const day of [0, 2, 4]) tables.add('standardTestTimes', { day, timeInMinutes: 10 * 60, numTests: 1 });
  let enrolled = 0;
  let students: Student[] = [];

  /** Fills the next part of a day; answers its minutes. */
  const fill = (step: string, day: number, minutes: number): number => {
    const start = clock.at(day, minutes);
    if (step === 'G' && day % DAYS_BETWEEN_SERVICES === 0) {
      const status = clock.isPast(start + SERVICE * 60) ? Status.COMPLETE : Status.RESERVATION;
      const entryId = tables.entry(start, SERVICE, status, 'מוסך: טיפול 10,000');
      tables.add('meetings', { entryId, teacherId: 1 });
      return SERVICE;
    }
    if (step === 'T' || step === 'I') {
      const isInternal = Number(step === 'I');
      const [student, ...others] = students.filter(
        ({ lessons, nextTest }) =>
          lessons >= PACKAGE.lessons && nextTest.isInternal === isInternal && nextTest.from <= day,
      );
      // Two are kept waiting, so that today has its driving test, and the days around it an internal one.
      if (student && (others.length > 1 || Math.abs(day) <= 2 * isInternal)) {
        const result = school.test(student, day, start, isInternal ? 80 : 60);
        // Nothing is booked after a driving test that is still to come.
        if (!isInternal && result !== Result.FAILED) students = students.filter((other) => other !== student);
        return TEST;
      }
    }
    const length = step === 'D' ? 2 * LESSON : LESSON;
    // Of what lies further ahead, less is booked.
    if (step === '.' || school.random(30) < day) return length;
    const next = students
      .filter(({ lessons, lastDay }) => lastDay < day - (lessons < PACKAGE.lessons ? 1 : 3))
      .sort((a, b) => a.lastDay - b.lastDay);
    const student = next[school.random(Math.min(4, next.length))];
    if (student) school.teach(student, day, start, length);
    return length;
  };

  let keptUpTo = FIRST_DAY;
  for (let day = FIRST_DAY; day <= LAST_DAY; day++) {
    const weekday = clock.dateOf(day).getUTCDay();
    const isHoliday = weekday === SATURDAY || HOLIDAYS.test(hebrewDate.format(clock.dateOf(day)));
    // Whoever looks around on one shall see a working day all the same.
    if (isHoliday && day) continue;
    const isDue = day >= FIRST_DAY + enrolled * DAYS_BETWEEN_NEW_STUDENTS;
    if (isDue && day < 0 && students.length < STUDENTS_AT_A_TIME) {
      const student = school.enrol(day);
      const before = (days: number) => clock.at(day - days);
      const papers = { eyeDate: before(90), physicalDate: before(88), theoryDate: before(14 + school.random(60)) };
      Object.assign(student.file, papers, { dmvDate: before(7) });
      students.push(student);
      enrolled++;
    }
    const end = weekday === FRIDAY ? FRIDAY_NOON : EVENING;
    let minutes = MORNING;
    for (const step of DAYS.at(day % DAYS.length)!) if (minutes < end) minutes += fill(step, day, minutes);

    const evening = clock.at(day, end + 2 * LESSON);
    if (!clock.isPast(evening)) continue;
    school.drive(day);
    if (weekday % 2 === 0) books.spend(evening, 180 + school.random(80), FUEL);
    while (keptUpTo < day) books.keep(clock.dateOf(++keptUpTo).getUTCDate(), evening);
  }
  return school.finish();
}
