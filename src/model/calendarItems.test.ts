/*
 * Checks how calendar items word themselves, which actions they allow, which icons they list and
 * how signatures reach the screen. Most tests build unsaved records with the helpers below and
 * read answers from stubbed managers, which look at the shared `settings` and `school` objects on
 * each call. A test changes those objects to set its scene, and `beforeEach` puts them back. The
 * last test instead saves to and loads from a database, because it is about what is fetched and
 * written.
 */
import { beforeEach, describe, expect, test, vi } from 'vitest';
import { emptySchool } from '../../test/school';
import { provide } from '../core/services';
import { userSettingDefaults } from '../core/userSettings';
import { readDetail } from '../platform/ui/details/details';
import { Charge } from './Charge';
import { Client } from './Client';
import { Entry } from './Entry';
import { Holiday } from './Holiday';
import type { CalendarItem, IconDetailField } from './kinds/CalendarItem';
import { Lecture } from './Lecture';
import { Lesson } from './Lesson';
import { Meeting } from './Meeting';
import { OtherStudent } from './OtherStudent';
import { Person } from './Person';
import { Place } from './Place';
import { Student } from './Student';
import { StudentEntry } from './StudentEntry';
import { StudentFile } from './StudentFile';
import { Teacher } from './Teacher';
import { Test } from './Test';
import { TestOtherStudents } from './TestOtherStudents';
import { Theory } from './Theory';
import { Vehicle } from './Vehicle';

/**
 * 5 March 2026 at 08:05 local time, in seconds; months count from 0, so 2 is March. Using local
 * time keeps the expected clock texts the same in any time zone.
 */
const START = new Date(2026, 2, 5, 8, 5).getTime() / 1000;
const PNG =
  'data:image/png;base64,iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAQAAAC1HAwCAAAAC0lEQVR42mNkYAAAAAYAAjCB0C8AAAAASUVORK5CYII=';

/**
 * The stubs close over these two objects, so they are changed in place and never replaced.
 * `minutes` is missing from the reset because no test changes it.
 */
const settings = { ...userSettingDefaults };
const school = { teachers: 1, vehicles: 1, isInvoiced: false, minutes: 500, nextLength: 50 };

beforeEach(() => {
  // Writing the defaults over the same object undoes what an earlier test set. The row interval of
  // 45 is chosen to differ from the other lesson lengths, so that the counts can tell them apart.
  Object.assign(settings, userSettingDefaults, { calendarDefaultRowInterval: 45 });
  Object.assign(school, { teachers: 1, vehicles: 1, isInvoiced: false, nextLength: 50 });
  provide('SettingsManager', { getUserSetting: (key) => settings[key] });
  provide('VehiclesManager', { countActiveVehicles: () => school.vehicles });
  provide('TeachersManager', {
    getNumberOfActiveTeachers: () => school.teachers,
    // Only teacher 1 is active; another id, such as 8 below, stands for one who left.
    loadActiveTeacherById: (id) => (id === 1 ? withPerson(new Teacher({ id }), 'רון', 'כהן') : undefined),
  });
  provide('LicensesManager', {
    getLicenseCategoryStringById: (category) => (category === 2 ? 'B ,B1' : undefined),
    getLicenseNameStringById: (id) => (id === 3 ? 'C1' : undefined),
  });
  provide('StudentsManager', {
    // The answer depends on the id, so student 7 must give 70 and a wrong id would show.
    loadBalance: async (studentId) => studentId * 10,
    doesStudentEntryBelongToInvoice: async () => school.isInvoiced,
    loadNumberOfLessonMinutesForStudent: async () => school.minutes,
    // Each combination of arguments has its own number, which reveals what the caller asked for: 9
    // would mean that reservations were counted, 1 is for internal tests and 2 for the others.
    loadNumberOfTestsForStudent: async (_, reservations, isInternal) => (reservations ? 9 : isInternal ? 1 : 2),
    // Here 4 means that reservations were included and 3 that they were not.
    loadNumberOfTheoriesForStudent: async (_, reservations) => (reservations ? 4 : 3),
  });
  // The cast lets a stub with a single method stand in for the whole manager.
  provide('LessonsManager', { getNextLessonLengthForLesson: async () => school.nextLength } as never);
});

/**
 * Attaches a new person and returns the same owner, so that the call can be used inside an
 * expression. The phone number has no dashes, which lets a test see the formatting add them.
 */
function withPerson<R extends { person?: Person }>(owner: R, firstName: string, lastName: string): R {
  owner.person = new Person({ id: 1, firstName, lastName, cellPhone: '0501234567', city: 'ערד' });
  return owner;
}

/**
 * Overrides for each record in the chain behind an item; what is left out keeps the defaults of
 * the helpers.
 */
interface Details {
  entry?: ConstructorParameters<typeof Entry>[0];
  studentEntry?: ConstructorParameters<typeof StudentEntry>[0];
  file?: ConstructorParameters<typeof StudentFile>[0];
  student?: ConstructorParameters<typeof Student>[0];
}

/**
 * A reservation of 2400 seconds, 08:05 to 08:45. The overrides are spread last and win, but a
 * changed `start` does not move `finish`.
 */
const anEntry = (data: Details['entry'] = {}) =>
  new Entry({ id: 1, start: START, finish: START + 2400, status: Entry.STATUS_RESERVATION, ...data });

/** Gives an item its student entry; with `file: { id: 0 }` it has no student. */
function of<Item extends Lesson | Test | Theory | Charge>(item: Item, details: Details = {}): Item {
  // The fees are set because a student without them gets a "!" after the name, which would show up
  // in the expected texts.
  const student = new Student({ id: 7, registrationFees: 100, ...details.student });
  const file = new StudentFile({ id: 6, ...details.file });
  const studentEntry = new StudentEntry({ id: 5, price: 150, teacherId: 1, ...details.studentEntry });
  file.student = withPerson(student, 'נועה', 'לוי');
  // An id of 0 leaves the file unattached, and since the student is reached through the file, the
  // item then has no student either.
  if (file.id) studentEntry.studentFile = file;
  studentEntry.vehicle = new Vehicle({ id: 4, licensePlate: 1234567, description: 'פולו' });
  // A place is attached only when the overrides name one; otherwise the item has no place at all.
  if (studentEntry.pickupPlaceId) studentEntry.place = new Place({ id: studentEntry.pickupPlaceId, name: 'תחנה' });
  studentEntry.entry = anEntry(details.entry);
  item.studentEntry = studentEntry;
  return item;
}

/**
 * For items that hold their entry directly, without a student entry in between.
 */
const owning = <Item extends Meeting | Lecture | TestOtherStudents>(item: Item, entry?: Details['entry']): Item => {
  item.entry = anEntry(entry);
  return item;
};

/**
 * Joins the icon names in list order, so one string comparison checks which details are present
 * and in what order.
 */
const icons = (details: IconDetailField[]) => details.map(({ icon }) => icon).join(' ');
const NO_STUDENT = { file: { id: 0 } };

describe('an entry', () => {
  test('tells its times, and keeps whole seconds', () => {
    // 2430 seconds are 40.5 minutes: the duration keeps the half, its text rounds up to 41, and
    // the clock text drops the 30 seconds of 08:45:30.
    const entry = anEntry({ finish: START + 2430 });
    expect([entry.getTimeTextForCalendar(), entry.dateStringForCard()]).toEqual(['08:05-08:45', '5/3/26 08:05']);
    expect([entry.getDuration(), entry.getDurationTextForCalendar()]).toEqual([40.5, 41]);
    // The extra 900 milliseconds must be cut off; rounding would give START + 1.
    entry.setStartDate(new Date(START * 1000 + 900));
    expect(entry.start).toBe(START);
  });

  test.each([
    [1, 3600, true],
    [1, 3601, false],
    [1, -9999, true],
    [2, 0, false],
  ])('with status %i that starts in %i seconds: complete? %s', (status, seconds, expected) => {
    // The clock stands 999 milliseconds into the second. An entry may start up to 3600 seconds
    // ahead, and 3601 is refused; rounding the clock up to the next second would let it through.
    vi.setSystemTime(START * 1000 + 999);
    expect(anEntry({ status, start: START + seconds }).canEntryBeComplete()).toBe(expected);
    vi.useRealTimers();
  });
});

describe('texts', () => {
  // A negative price makes a charge a discount: -30 is worded as a discount of 30.
  const discount = { studentEntry: { price: -30 } };
  // -1 means two things: a lesson reads it as having no price and answers 0, while a charge keeps
  // it as a discount of one shekel.
  const unpriced = { studentEntry: { price: -1 } };
  // The answers are functions because the table is built while tests are collected, before
  // `beforeEach` has provided the managers that the texts need.
  test.each<[string, string | number | undefined, () => unknown]>([
    [
      'a lesson in the journal',
      'נועה לוי, שיעור על 12-345-67 (פולו), (גוף מימון), 150₪, תחנה, מוקדם, משך: 40 דקות',
      () =>
        of(new Lesson(), {
          file: { sponsorId: 1 },
          studentEntry: { pickupPlaceId: 2 },
          entry: { comment: 'מוקדם' },
        }).toStringForDaily(),
    ],
    [
      'the first place is not named there',
      '5/3/26 08:05 שיעור על 12-345-67 (פולו), 150₪',
      () => of(new Lesson(), { studentEntry: { pickupPlaceId: 1 } }).toStringForCard(),
    ],
    [
      'a lesson for a sponsor',
      '5/3/26 08:05, 150₪ , שיעור על 12-345-67',
      () => of(new Lesson()).toStringForSponsorInvoice(),
    ],
    [
      'a theory lesson for one',
      '5/3/26 08:05, 150₪, תיאוריה על 12-345-67',
      () => of(new Theory()).toStringForSponsorInvoice(),
    ],
    ['a charge', 'חיוב , 150₪', () => of(new Charge()).toStringForDaily()],
    ['a discount', 'הנחה , 30₪', () => of(new Charge(), discount).toStringForDaily()],
    ['when it was given', '08:05 הנחה', () => of(new Charge(), discount).getTimeTextForCalendar()],
    ['what it takes off', 30, () => of(new Charge(), discount).getPriceTextForCalendar()],
    ['a test', 'נועה לוי, טסט על 12-345-67 (פולו), 150₪', () => of(new Test()).toStringForDaily()],
    [
      'an internal test without a student',
      'מבחן פנימי ללא תלמיד',
      () => of(new Test({ isInternal: 1 }), NO_STUDENT).toStringForDaily(),
    ],
    ['a test on the card', '5/3/26 08:05 טסט, 150₪', () => of(new Test()).toStringForCard()],
    ['no result yet', 'לא ידוע', () => new Test().getPassedAsString()],
    ['passed on condition', 'עבר על תנאי', () => new Test({ passed: Test.CONDITION }).getPassedAsString()],
    ['no such result', 'לא ידוע', () => new Test({ passed: 7 }).getPassedAsString()],
    [
      'a student who has not paid the fees',
      'נועה לוי!',
      () => of(new Lesson(), { student: { registrationFees: 0 } }).getStudentTextForCalendar(),
    ],
    ['no student', 'ללא תלמיד', () => of(new Test(), NO_STUDENT).getStudentTextForCalendar()],
    ['no student, in short', '(ללא)', () => of(new Test(), NO_STUDENT).getShortTextForCalendar()],
    [
      'a teacher who left',
      'מורה לא פעיל',
      () => of(new Lesson(), { studentEntry: { teacherId: 8 } }).getTeacherTextForCalendar(),
    ],
    ['no pickup place', '(...)', () => of(new Lesson()).getPickupPlaceTextForCalendar()],
    ['a status', 'בוטל וחוייב', () => anEntry({ status: 4 }).getStatusAsString()],
    ['a holiday', 'jewishHoliday', () => new Holiday({ type: Holiday.TYPE_JEWISH }).getClsName()],
    ['a line that is no holiday', '', () => new Holiday().getClsName()],
    [
      'a value that the item does not have',
      undefined,
      () => readDetail(of(new Theory()), { modelField: 'vehicleTextForCalendar' }),
    ],
    ['a price', 150, () => readDetail(of(new Lesson()), { modelField: 'price' })],
    ['no price', 0, () => of(new Lesson(), unpriced).getPrice()],
    [
      'no price in a line',
      '5/3/26 08:05 שיעור על 12-345-67 (פולו), 0₪',
      () => of(new Lesson(), unpriced).toStringForCard(),
    ],
    ['a discount of one shekel', -1, () => of(new Charge(), unpriced).getPrice()],
  ])('%s: %s', (_, expected, answer) => {
    // `toBe` keeps 30 apart from "30" and undefined from an empty string, which matters for cases
    // that expect no value.
    expect(answer()).toBe(expected);
  });

  test('prices stay hidden in the journal', () => {
    // The price goes together with the comma before it, so the line ends at the vehicle.
    settings.dailyHidePrices = 1;
    expect(of(new Lesson()).toStringForCard()).toBe('5/3/26 08:05 שיעור על 12-345-67 (פולו)');
  });
});

describe('what may be done', () => {
  // The current time in whole seconds, taken when the tests are collected. It lies within the hour
  // that completion allows, which the fixed START might not.
  const soon = { start: Math.floor(Date.now() / 1000) };
  // Complete, complete with its payment, cancel, cancel and charge, delete.
  test.each<[string, string, () => CalendarItem, boolean?]>([
    ['a reserved lesson', 'yes yes yes yes yes', () => of(new Lesson(), { entry: soon })],
    ['an invoiced lesson', 'yes yes no yes no', () => of(new Lesson(), { entry: soon }), true],
    ['a cancelled lesson', 'no no no yes yes', () => of(new Lesson(), { entry: { status: 3 } })],
    ['a charged theory lesson', 'no no yes no yes', () => of(new Theory(), { entry: { status: 4 } })],
    ['an invoiced charge', 'no no yes no no', () => of(new Charge(), { entry: soon }), true],
    ['a reserved test', 'yes yes yes yes yes', () => of(new Test(), { entry: soon })],
    ['a held slot', 'no no yes no yes', () => of(new Test(), { entry: soon, ...NO_STUDENT })],
    ['a held slot that is charged', 'no no no no yes', () => of(new Test(), { entry: { status: 4 }, ...NO_STUDENT })],
    ['an internal slot', 'yes yes yes yes yes', () => of(new Test({ isInternal: 1 }), { entry: soon, ...NO_STUDENT })],
    ['a meeting', 'yes no yes no yes', () => owning(new Meeting(), soon)],
    ['a cancelled lecture', 'no no no no yes', () => owning(new Lecture(), { status: 3 })],
    ['a test without its examinee', 'no no yes no yes', () => owning(new TestOtherStudents(), soon)],
    ['one with', 'yes no yes no yes', () => owning(new TestOtherStudents({ otherStudentId: 2 }), soon)],
  ])('%s: %s', async (_, expected, make, isInvoiced = false) => {
    // Set after `beforeEach` has cleared it and before the questions are asked, so it counts for
    // this case alone.
    school.isInvoiced = isInvoiced;
    const item = make();
    // The order matches the five words in the table. The questions on cancelling and deleting are
    // awaited because their answers may depend on a lookup, such as whether the student entry is
    // on an invoice.
    const answers = [
      item.canEntryBeComplete(),
      item.canEntryBeCompleteAndMoney(),
      await item.canEntryBeCancelled(),
      item.canEntryBeCancelledAndCharged(),
      await item.canEntryBeDeleted(),
    ];
    // Turning the answers into words lets a failure show all five at once.
    expect(answers.map((may) => (may ? 'yes' : 'no')).join(' ')).toBe(expected);
  });
});

describe('counts', () => {
  // The student has 500 minutes. Method 0 divides by 40 (12.5), method 1 by the row interval of 45
  // (11.11) and method 2 by the next lesson's length of 50 (10). A next length of 0 cannot divide,
  // so that case gives 12.5 again, and an unknown method gives no count.
  test.each([
    [0, 50, '(12.5)'],
    [1, 50, '(11.11)'],
    [2, 50, '(10)'],
    [2, 0, '(12.5)'],
    [9, 50, undefined],
  ])('lessons by method %i and a length of %i: %s', async (method, nextLength, expected) => {
    settings.calendarLessonCalculationMethod = method;
    school.nextLength = nextLength;
    expect(await of(new Lesson()).loadNumberOfEntriesForCalendar()).toBe(expected);
  });

  test('theory lessons, tests of either kind, and the balance', async () => {
    // By the stub's numbers, 4 shows that theory lessons include reservations, while 2 and 1 below
    // show that tests leave them out.
    expect(await of(new Theory()).loadNumberOfEntriesForCalendar()).toBe('(4)');
    expect(await of(new Test()).loadNumberOfEntriesForCalendar()).toBe('(2)');
    expect(await of(new Test({ isInternal: 1 })).loadNumberOfEntriesForCalendar()).toBe('(1)');
    expect(await of(new Lesson()).loadStudentBalance()).toBe(70);
    // Without a student the balance is undefined, which differs from a balance of 0.
    expect(await of(new Test(), NO_STUDENT).loadStudentBalance()).toBeUndefined();
  });
});

describe('details in the calendar', () => {
  test.each<[string, string, () => CalendarItem]>([
    [
      'a plain lesson',
      'Question-Mark WhatsApp-2 Clock Steering-Wheel User-Group Shekel Location scales',
      () => of(new Lesson()),
    ],
    [
      'a lesson with everything',
      'Question-Mark WhatsApp-2 Clock Steering-Wheel Driver Stethoscope None Shekel Glasses Location Comments scales Money print',
      () =>
        of(new Lesson(), {
          file: { dmvDate: 1 },
          student: { coronaVaccine: 1, glasses: 1 },
          studentEntry: { coronaSignature: PNG, studentInvoiceId: 1 },
          entry: { comment: 'x' },
        }),
    ],
    [
      'a charge',
      'Ok-2 WhatsApp-2 Money-Bag User-Group Shekel scales',
      () => of(new Charge(), { entry: { status: 2 } }),
    ],
    [
      'a complete internal test',
      'Ok-2 WhatsApp-2 Wink Clock Road User-Group Shekel Location scales Customs-Officer',
      () => of(new Test({ isInternal: 1, passed: 3 }), { entry: { status: 2 } }),
    ],
    [
      'a held slot',
      'Question-Mark WhatsApp-2 Clock Graduation-Cap Comments Identity-Theft Driver',
      () => of(new Test(), { entry: { comment: 'x' }, ...NO_STUDENT }),
    ],
    ['a meeting', 'Question-Mark Clock Tie', () => owning(new Meeting())],
    [
      'a billed lecture',
      'Question-Mark Clock Overtime Administrator Shekel scales print Money',
      () => owning(new Lecture({ incomeId: 1 })),
    ],
    [
      "a complete test of another school's student",
      'Ok-2 Phone Clock Happy Road-2 Identity-Theft Classroom Driver Shekel Location',
      () => owning(new TestOtherStudents({ passed: 1, otherStudentId: 2 }), { status: 2 }),
    ],
    [
      'one without a student',
      'Question-Mark Phone Clock Road-2 Classroom Driver',
      () => owning(new TestOtherStudents({ teacherOtherStudentId: 1 })),
    ],
  ])('%s', (_, expected, make) => {
    // The lists are compared whole, so a new detail in a panel needs its icon added at the right
    // place in the table.
    expect(icons(make().getFieldsForNewIconDetailPanel())).toBe(expected);
  });

  test('several vehicles and teachers are named', () => {
    // With one vehicle and one teacher these details are left out, as the table above shows; two
    // of each bring them in.
    Object.assign(school, { teachers: 2, vehicles: 2 });
    expect(icons(of(new Lesson()).getFieldsForNewIconDetailPanel())).toContain('Car Classroom User-Group');
    // The names are adjacent in the expected string, so this also proves that a theory lesson
    // shows no car even where there are several.
    expect(icons(of(new Theory()).getFieldsForNewIconDetailPanel())).toContain('Report-Card Classroom User-Group');
    expect(icons(owning(new Meeting()).getFieldsForNewIconDetailPanel())).toContain('Tie Classroom');
  });

  // Picks the student's detail by name, since its icon changes with the circumstances.
  const student = (details: Details) =>
    of(new Lesson(), details)
      .getFieldsForNewIconDetailPanel()
      .find(({ name }) => name === 'student');

  test('borders show what kind of student it is', () => {
    // The three marks are set together to see their borders combined. The style is compared as one
    // string, so the order of its parts counts too.
    const file = { isControlConversionOrRenewal: 1, sponsorId: 1, readonly_doesHavePassedInternalTest: 3 };
    expect(student({ file })?.style).toBe(
      'font-weight: bold;border-right: 1px solid;border-left: 1px solid;border-top: 1px solid;border-bottom: 1px solid;',
    );
  });

  test('a birthday is shown on its day, whatever the year; an unknown one never is', () => {
    // Born on 5 March 2008, and the lesson is on 5 March 2026: only day and month have to agree.
    expect(student({ student: { birthDate: new Date(2008, 2, 5).getTime() / 1000 } })?.icon).toBe('Moderator');
    // A missing birth date read as time 0 would be 1 January 1970 in time zones not behind UTC. A
    // lesson on New Year's Day shows that it is not taken for a birthday.
    const newYear = new Date(2026, 0, 1, 8).getTime() / 1000;
    expect(student({ entry: { start: newYear } })?.icon).toBe('User-Group');
  });
});

describe("details in the one-day calendar's panel", () => {
  test.each<[string, string, string, () => CalendarItem]>([
    [
      'a lesson',
      'high',
      'Steering-Wheel Driver Shekel Glasses Location Comments Money print',
      () =>
        of(new Lesson(), {
          student: { glasses: 1 },
          studentEntry: { pickupPlaceId: 1, studentInvoiceId: 1 },
          entry: { comment: 'x' },
        }),
    ],
    ['a lesson in short', 'low', 'Steering-Wheel', () => of(new Lesson())],
    [
      'a complete test',
      'high',
      'Graduation-Cap Driver Crying Shekel',
      () => of(new Test({ passed: 0 }), { entry: { status: 2 } }),
    ],
    [
      'an internal slot in short',
      'low',
      'Road Customs-Officer Question Identity-Theft Driver',
      () => of(new Test({ isInternal: 1 }), { entry: { status: 2 }, ...NO_STUDENT }),
    ],
  ])('%s, %s', (_, level, expected, make) => {
    // The level changes how much is listed: "low" reduces the plain lesson to a single icon. A
    // result appears as an icon of its own, `Crying` for 0 and `Question` where none was given.
    expect(icons(make().getFieldsForIconDetailPanel(level))).toBe(expected);
  });

  test('taps name the item and what is asked for', () => {
    const lesson = of(new Lesson({ id: 9 }));
    expect(lesson.getObjectToFireForLessonTap()).toEqual({ event: 'lessonTapped', recordId: 9 });
    // A lesson's price tap carries the time of the entry, a charge's does not. `toEqual` ignores
    // properties that are undefined, so it would not notice one present without a value.
    expect(lesson.getObjectToFireForPriceTap()).toEqual({
      event: 'priceTapped',
      studentId: 7,
      entryDateAndTime: START,
    });
    expect(of(new Charge()).getObjectToFireForPriceTap()).toEqual({ event: 'priceTapped', studentId: 7 });
    const internal = of(new Test({ id: 8, isInternal: 1 }), NO_STUDENT);
    expect(internal.getObjectToFireForResultTap()).toEqual({
      event: 'internalTestTapped',
      recordId: 8,
      jumpToResult: true,
    });
    // With no student to name, the tap hands over the item itself; `entry` here is the test, not
    // its Entry record.
    expect(internal.getObjectToFireForStudentTap()).toEqual({ event: 'noStudentTapped', entry: internal });
  });
});

describe('signatures', () => {
  test('become images, from image data only', async () => {
    const image = of(new Lesson(), { studentEntry: { coronaSignature: PNG } }).getCoronaSignatureForCalendar()!;
    // The image is returned at once and gets its source later, so the check has to wait for it.
    await vi.waitFor(() => expect(image.src).toBe(PNG));
    // The width is about 46.67 and is stored as text in the style, hence the parsing and the
    // comparison to two decimals.
    expect(Number.parseFloat(image.style.width)).toBeCloseTo(140 / 3, 2);
    const other = of(new Lesson(), { studentEntry: { coronaSignature: 'https://example.org/x.png' } });
    const unsafe = other.getCoronaSignatureForCalendar()!;
    // Lets pending promise callbacks run first, so that a source set in one of them would be seen
    // by the check below.
    await Promise.resolve();
    expect(unsafe.src).toBe('');
    // No signature gives no image at all, unlike the address above, which gives an image with an
    // empty source.
    expect(of(new Lesson()).getCoronaSignatureForCalendar()).toBeUndefined();
  });

  test("follow another school's student, whose name stays text", () => {
    const item = owning(new TestOtherStudents({ isPaid: 1, coronaSignature: PNG }));
    // Assigning the student also sets `otherStudentId`; without an id the text would be the one
    // for no student. The name contains tags on purpose.
    item.otherStudent = withPerson(new OtherStudent({ id: 2, licenseId: 3 }), '<b>דן</b>', 'כץ');
    const shown = item.getOtherStudentTextForCalendar() as HTMLElement;
    // The tags appear as text, and the single child element is the signature's image; had the name
    // been parsed as markup, there would be a second.
    expect([shown.textContent, shown.children.length]).toEqual(['<b>דן</b> כץ$', 1]);
    expect([item.getLicenseCategoryAsString(), item.getPhoneNumbersForDailyCalendar()]).toEqual([
      'C1',
      ['050-123-4567'],
    ]);
  });
});

test("a lecture shows its client's balance over all dates", async () => {
  // The stub answers 0 as soon as a date is passed, so the 300 for client 3 proves that none was.
  provide('ClientsManager', { loadBalanceByDate: async (id, date) => (date ? 0 : id * 100) });
  const lecture = owning(new Lecture());
  lecture.client = withPerson(new Client({ id: 3 }), 'דנה', 'רז');
  expect([lecture.getClientTextForCalendar(), await lecture.loadClientBalance()]).toEqual(['דנה רז', 300]);
});

test('a stored lesson fetches its signature late, and its save leaves its vehicle as others changed it', async () => {
  const db = await emptySchool();
  // Saved first and without a description, so that there is a stored vehicle for the lesson to
  // point to and a field to change later.
  const vehicle = await new Vehicle({ licensePlate: 1234567 }).save();
  // Ids of 0 make the student entry and the entry new records; the helper's usual 5 and 1 would
  // refer to rows that this database does not have.
  const lesson = of(new Lesson(), { studentEntry: { id: 0, coronaSignature: PNG }, entry: { id: 0 } });
  // Replaces the helper's made-up vehicle 4 with the stored one before anything is saved.
  lesson.studentEntry!.vehicle = vehicle;
  await lesson.saveIncludingHasOneAssociations();

  // Names the records to load along with the lesson: its student entry, and from there the entry
  // and the vehicle.
  const associations = { studentEntry: { associations: { entry: {}, vehicle: {} } } };
  const stored = (await db.loadRecordByIdAndConfig(lesson.id, Lesson, { associations }))!;
  // A loaded record has undefined here, not an empty string, which tells a signature that was not
  // fetched from one that does not exist.
  expect(stored.studentEntry!.coronaSignature).toBeUndefined();
  const image = stored.getCoronaSignatureForCalendar()!;
  await vi.waitFor(() => expect(image.src).toBe(PNG));

  // `stored` was loaded before this change and still holds the vehicle without a description.
  vehicle.description = 'פולו';
  await vehicle.save();
  stored.setStatus(Entry.STATUS_COMPLETE);
  await stored.saveIncludingHasOneAssociations();
  const again = (await db.loadRecordByIdAndConfig(lesson.id, Lesson, { associations }))!;
  // If saving the lesson had written its own outdated vehicle too, the description would be gone
  // after this reload. The status of 2 shows that the lesson's own change was saved.
  expect([again.getStatus(), again.getVehicleTextForCalendar()]).toEqual([2, 'פולו']);
});
