/*
 * Tests the professionals' list and editor through the screens, on a school without professionals.
 * The first test enters one against a row of refusals and then takes them out of use; the second
 * edits one who shares a teacher's person and checks in the database that the two are separated.
 * The manager's count of other students' teachers is compared along the way.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { aTeacher, emptySchool } from '../../../test/school';
import { acknowledge, arrives, openScreen, rowsOf, startScreens, tapRow } from '../../../test/screens';
import { controllerEvents } from '../../core/events/controllerEvents';
import { professionalManager } from '../../managers/ProfessionalManager';
import { teachersManager } from '../../managers/TeachersManager';
import { Professional } from '../../model/Professional';
import type { NavigationView } from '../../platform/ui';
import { fill, press } from '../../platform/ui/testing';

let navigation: NavigationView;

beforeEach(async () => {
  const school = await emptySchool();
  await school.query('DELETE FROM professionals');
  navigation = await startScreens();
});

const lists = async (...expected: string[]) => {
  const list = await arrives(navigation, 'מ. מקצועי/מורה');
  await vi.waitFor(() => expect(rowsOf(list)).toEqual(expected));
};

test('the teacher of another school’s students is entered, counts at once, and goes out of use', async () => {
  await openScreen(navigation, new controllerEvents.ProfessionalsListScreenRequested());
  press('הוסף');
  await arrives(navigation, 'צור מ. מקצועי/מורה');
  // The bad phone number stays in the form through all the rounds below. It is refused last, which
  // shows that the ID number and the names are checked before it.
  fill('טלפון', '050-1');
  const refusals = [
    ['ת.ז.', '123456789', 'מספר ת.ז. אינו תקין'],
    ['ת.ז.', '12345678-2', 'מספר ת.ז. אינו תקין'],
    ['ת.ז.', '0', 'יש להזין שם פרטי'],
    ['שם פרטי', 'יעל', 'יש להזין שם משפחה'],
    ['שם משפחה', 'רז', 'מספרי טלפון צריכים להכיל רק ספרות'],
  ] as const;
  // Each round fills one field and meets the next refusal. 123456789 fails on its check digit,
  // 12345678-2 on its hyphen although the digits alone would pass, and 0 gets through to the
  // missing first name.
  for (const [label, value, refusal] of refusals) {
    fill(label, value);
    press('אישור');
    await acknowledge(refusal);
  }
  fill('טלפון', '0501234567');
  // Picks the second radio button, so the row reads מורה and the count below rises to 1.
  fill('מורה לתלמיד לא שלי', true);
  press('אישור');
  await lists('יעל רז050-123-4567מורהפעיל');
  expect(professionalManager.getNumberOfTeachersOtherStudent()).toBe(1);
  await tapRow(navigation, 'יעל');
  press('קבע כלא פעיל');
  // The list leaves out those out of use until its filter is switched to לא פעיל further down.
  await lists();
  expect(professionalManager.getNumberOfTeachersOtherStudent()).toBe(0);
  press('לא פעיל');
  await lists('יעל רז050-123-4567מורהלא פעיל');
});

test('one who shared a teacher’s person gets their own; the teacher’s stays', async () => {
  const teacher = await aTeacher();
  // Points to the teacher and to the same person, the state that makes the editor replace the
  // person on loading. The balance is there to show that other fields survive the save.
  const shared = new Professional({ teacherId: teacher.id, personId: teacher.personId, existingBalance: 70 });
  await shared.save();
  const { ProfessionalEditRequested } = controllerEvents;
  await openScreen(navigation, new ProfessionalEditRequested({ professionalId: shared.id }));
  // The title still gives the shared name, though the form behind it already holds an empty
  // person.
  expect(navigation.activeView?.title).toBe('מורה לוי');
  press('אישור');
  await acknowledge('יש להזין שם פרטי');
  fill('שם פרטי', 'משה');
  fill('שם משפחה', 'כהן');
  press('אישור');
  await arrives(navigation, 'יומן');
  const stored = await professionalManager.loadProfessionalByIdAndConfig(shared.id, { associations: { person: {} } });
  expect(stored).toMatchObject({ teacherId: 0, existingBalance: 70, person: { firstName: 'משה' } });
  // Loaded anew from storage, as a name written to the shared person would show up here.
  const unchanged = await teachersManager.loadTeacherByIdAndConfig(teacher.id, { associations: { person: {} } });
  expect(unchanged?.getFormattedName()).toBe('מורה לוי');
});
