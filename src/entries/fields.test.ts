/*
 * Tests the parts that entry editors are made of: the rule for the dates of documents, the fields
 * for a time and the fields for another school's student. The rule is called directly, while the
 * fields are placed in the page and worked by their labels as a user would. The last test also
 * needs the database and the manager of other students, which it fills before the fields are
 * created.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { emptySchool } from '../../test/school';
import { database } from '../database/Database';
import { otherStudentsManager } from '../managers/OtherStudentsManager';
import { Entry } from '../model/Entry';
import { OtherStudent } from '../model/OtherStudent';
import { Person } from '../model/Person';
import { Professional } from '../model/Professional';
import { TestOtherStudents } from '../model/TestOtherStudents';
import { type Component, create, findField } from '../platform/ui';
import { fill, press, seen } from '../platform/ui/testing';
import { type Neighbours, refuseDocumentDate } from './documentDate';
import { OtherStudentFields } from './OtherStudentFields';
import { TimeFields } from './TimeFields';

/**
 * Takes a single digit for the day. These dates have to be in the past by the clock, since the
 * rule refuses a future date before it looks at the neighbours.
 */
const day = (date: number, time = '12:00') => new Date(`2026-03-0${date} ${time}`);

test.each<[Date, Neighbours, string | undefined]>([
  [day(3), {}, undefined],
  [new Date(Date.now() + 60_000), { latest: day(3) }, 'אין לבחור תאריך עתידי'],
  [day(3), { latest: day(3) }, 'כבר קיים מסמך מאוחר מתאריך זה, יש לבחור תאריך אחרי: 12:00 03/03/2026'],
  [day(3), { before: day(3), after: day(3) }, undefined],
  [day(2), { before: day(3) }, 'כבר קיים מסמך מאוחר מתאריך זה, יש לבחור תאריך אחרי: 12:00 03/03/2026'],
  [
    day(5),
    { before: day(1), after: day(4) },
    'לא ניתן לעדכן לתאריך זה, יש לבחור תאריך בין: 12:00 01/03/2026\n12:00 04/03/2026',
  ],
])('the date of a document follows those of its series: %#', (date, neighbours, refusal) => {
  // The comparison is exact, so it also shows that no remark about the clock is added where the
  // neighbour lies in the past. A date equal to `latest` is refused, while one equal to both
  // `before` and `after` is allowed.
  expect(refuseDocumentDate(date, neighbours)).toBe(refusal);
});

test('where the latest document lies ahead, the clock is to blame', () => {
  // The latest document lies one minute ahead and the proposed date two. The proposal is refused
  // as a future date, and the remark about the clock comes from the latest one.
  const [latest, proposed] = [60_000, 120_000].map((ahead) => new Date(Date.now() + ahead));
  expect(refuseDocumentDate(proposed!, { latest })).toContain('בדוק את השעון במכשיר');
});

const place = <C extends Component>(component: C): C => {
  // Replaces what an earlier test has left in the page, so that a label finds only the fields of
  // this one.
  document.body.replaceChildren(component);
  return component;
};

test('the length of a meeting follows its finish, on whichever day, unless that is half a day off', async () => {
  const times = place(create(TimeFields, { finishEditable: true }));
  times.setTime(day(1, '22:00'), 60);
  fill('תאריך', day(2));
  // Only the hour of the finish counts, not its day: from 2 March 22:00 to the next 00:30 is 150
  // minutes, although the value given is of 1 March.
  fill('סיום', day(1, '00:30'));
  expect([times.minutes, times.end]).toEqual([150, day(3, '00:30')]);
  // 21:00 is an hour before the start or 23 hours after it, and either way outside 0 to 720
  // minutes.
  fill('סיום', day(1, '21:00'));
  await vi.waitFor(() => expect(seen('dialog')?.textContent).toContain('יש להקיש ערך גבוה מ-0 עד 720'));
  press('אישור');
  await vi.waitFor(() => expect(document.querySelector('dialog')).toBeNull());
  expect([times.minutes, times.end]).toEqual([150, day(3, '00:30')]);
  // The refused hour must not stay in the finish field, which goes back to the end that still
  // holds.
  expect(findField(times, 'entryFinishTime')?.value).toEqual(times.end);
});

test('a charge has a moment', () => {
  const times = place(create(TimeFields, { hasDuration: false }));
  times.setTime(day(1, '22:00'));
  fill('תאריך', day(2));
  fill('שעה', day(1, '08:15'));
  // Without a duration the end is the start itself; the day comes from one field and the hour from
  // the other.
  expect([times.start, times.end]).toEqual([day(2, '08:15'), day(2, '08:15')]);
});

// Runs before the tests above as well, since a hook at the top level covers the whole file. `void`
// drops the result of `emptySchool`, because vitest would take a returned function for a cleanup.
beforeEach(async () => void (await emptySchool()));

test("another school's student comes with the teacher there; those who have passed are offered on demand", async () => {
  const teacher = new Professional({ type: Professional.TYPE_TEACHER_OTHER_STUDENT });
  teacher.person = new Person({ firstName: 'רון', lastName: 'כץ' });
  await teacher.saveIncludingHasOneAssociations();
  const [dan, gil] = ['דן', 'גיל'].map((firstName) => {
    const student = new OtherStudent({ teacherOtherStudentId: teacher.id });
    student.person = new Person({ firstName, lastName: 'לב' });
    return student;
  });
  for (const student of [dan!, gil!]) await student.saveIncludingHasOneAssociations();
  // A passed test takes this student off the usual list, while the other one, of the same teacher,
  // stays on it.
  const passed = new TestOtherStudents({ otherStudentId: gil!.id, passed: TestOtherStudents.PASSED });
  passed.entry = new Entry({ start: 1, finish: 2 });
  await database.saveTestOtherStudents(passed);
  await otherStudentsManager.init();

  const fields = place(create(OtherStudentFields));
  await fields.assign(undefined, 0);
  // Picks a name from the list and returns all the options that were shown, so that one call
  // checks both the offer and the choice. It waits for the name because the options may appear
  // after the dialog does.
  const choose = async (name: string) => {
    press('בחר מרשימה...');
    const offered = await vi.waitFor(() => {
      const options = [...document.querySelectorAll('dialog [role=option]')].map(({ textContent }) => textContent);
      expect(options).toContain(name);
      return options;
    });
    press(name);
    await vi.waitFor(() => expect(document.querySelector('dialog')).toBeNull());
    return offered;
  };
  expect(await choose('דן לב')).toEqual(['ללא תלמיד', 'דן לב']);
  expect([fields.student?.id, fields.teacherId]).toEqual([dan!.id, teacher.id]);
  // The teacher follows from the chosen student, so the field is locked until there is no student
  // again.
  expect(findField(fields, 'teacherOtherStudentId')?.disabled).toBe(true);
  // Who only looks at the list changes nothing.
  press('בחר מרשימה...');
  await vi.waitFor(() => press('אישור'));
  await vi.waitFor(() => expect(document.querySelector('dialog')).toBeNull());
  expect(fields.student?.id).toBe(dan!.id);
  fill('כולם', 1);
  expect(await choose('ללא תלמיד')).toContain('גיל לב');
  // Choosing nobody clears the teacher along with the student, and the teacher can then be chosen
  // freely.
  expect([fields.student, fields.teacherId]).toEqual([undefined, 0]);
  expect(findField(fields, 'teacherOtherStudentId')?.disabled).toBe(false);
});
