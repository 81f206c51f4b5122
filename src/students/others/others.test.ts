/*
 * Plays one long scenario through the real screens: refused entries, creation, renaming, searching
 * and deactivation of a student from another school. Each step builds on what the previous one
 * left in the form or the list, so the order of the steps matters. The setup supplies a school
 * with one student of its own and one teacher for students of other schools.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { aStudent, emptySchool } from '../../../test/school';
import { acknowledge, arrives, openScreen, rowsOf, startScreens, tapRow } from '../../../test/screens';
import { controllerEvents } from '../../core/events/controllerEvents';
import { otherStudentsManager } from '../../managers/OtherStudentsManager';
import { Person } from '../../model/Person';
import { Professional } from '../../model/Professional';
import { type NavigationView, SearchField } from '../../platform/ui';
import { fill, press } from '../../platform/ui/testing';

/**
 * Already belongs to the school's own student, so entering it provokes the complaint about a taken
 * number; one more is free.
 */
const OWN_STUDENT = 212000001;

let navigation: NavigationView;
let teacher: Professional;

beforeEach(async () => {
  await emptySchool();
  await aStudent({ person: { idNum: OWN_STUDENT } });
  teacher = new Professional({ type: Professional.TYPE_TEACHER_OTHER_STUDENT });
  teacher.person = new Person({ firstName: 'רון', lastName: 'כץ' });
  await teacher.saveIncludingHasOneAssociations();
  navigation = await startScreens();
  await openScreen(navigation, new controllerEvents.OtherStudentsListRequested());
});

/**
 * Waits until the rows match exactly, since the list refreshes asynchronously; called without
 * arguments, it expects an empty list.
 */
const lists = async (...expected: string[]) => {
  const list = await arrives(navigation, 'תלמידים לא שלי');
  await vi.waitFor(() => expect(rowsOf(list)).toEqual(expected));
};
const refuses = async (message: string) => {
  press('אישור');
  await acknowledge(message);
};

test('a student of another school needs a number of their own, a name, a teacher and a licence', async () => {
  press('הוסף');
  await arrives(navigation, 'צור תלמיד לא שלי');
  await refuses('מספר תעודת זהות אינו תקין');
  fill('ת.ז', OWN_STUDENT);
  await refuses('יש להזין שם פרטי');
  fill('שם פרטי', 'דן');
  await refuses('יש להזין שם משפחה');
  // Markup in a name has to appear as plain text, which the expected row and title below confirm.
  fill('שם משפחה', '<b>לב</b>');
  await refuses('יש לבחור מורה');
  fill('מורה לתלמיד לא שלי', teacher.id);
  await refuses('ת.ז. קיימת במערכת');
  fill('ת.ז', OWN_STUDENT + 1);
  fill('טלפון', '0501234567');
  press('אישור');
  await lists('דן <b>לב</b>050-123-4567פעיל');
  // Licence and gender were never filled in, so 1 and 0 are what the form had preselected.
  expect(otherStudentsManager.getOtherStudents().first()).toMatchObject({
    teacherOtherStudentId: teacher.id,
    licenseId: 1,
    person: { idNum: OWN_STUDENT + 1, gender: 0 },
  });

  await tapRow(navigation, 'דן');
  press('ערוך');
  await arrives(navigation, 'דן <b>לב</b>');
  fill('שם משפחה', 'לב (הצפון)');
  press('אישור');
  await lists('דן לב (הצפון)050-123-4567פעיל');
  // An unclosed parenthesis would be an invalid regular expression; the search has to take it
  // literally.
  navigation.activeView!.get(SearchField).value = '(ה';
  await lists('דן לב (הצפון)050-123-4567פעיל');

  await tapRow(navigation, 'דן');
  press('קבע כלא פעיל');
  await lists();
  expect(otherStudentsManager.getOtherStudents().getCount()).toBe(0);
  // This text is not in the name, yet the row appears after the switch to inactive students, so
  // the old search must not carry over.
  navigation.activeView!.get(SearchField).value = 'גיל';
  press('לא פעיל');
  await lists('דן לב (הצפון)050-123-4567לא פעיל');
});
