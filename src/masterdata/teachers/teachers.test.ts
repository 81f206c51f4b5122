/*
 * Tests the teachers' list, editor, signature and vehicle assignment through the screens. Each
 * test starts with one vehicle, an active teacher and an inactive one, and no vehicle assigned to
 * anybody. Results are checked on screen and, where the screen can't tell, in the managers, the
 * events heard or the database.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { hear } from '../../../test/heard';
import { aTeacher, aVehicle, emptySchool } from '../../../test/school';
import { acknowledge, arrives, holdRow, openScreen, rowsOf, startScreens, tapRow } from '../../../test/screens';
import { controllerEvents } from '../../core/events/controllerEvents';
import { database } from '../../database/Database';
import { settingsManager } from '../../managers/SettingsManager';
import { teachersManager } from '../../managers/TeachersManager';
import type { Teacher } from '../../model/Teacher';
import { findField, type NavigationView, SignaturePad } from '../../platform/ui';
import { fill, press } from '../../platform/ui/testing';

const { TeacherEdited, TeachersListRequested } = controllerEvents;

let navigation: NavigationView;
let noa: Teacher;

/**
 * The name belongs to the person, so the teacher is saved along with its associations; saving the
 * teacher alone isn't meant to carry the new first name.
 */
const named = async (firstName: string, isActive = 1): Promise<Teacher> => {
  const teacher = await aTeacher({ isActive });
  teacher.person!.firstName = firstName;
  return teacher.saveIncludingHasOneAssociations();
};

beforeEach(async () => {
  const school = await emptySchool();
  await school.query('DELETE FROM teachers');
  await aVehicle({ description: 'מאזדה' });
  // Her id has to equal Teacher.OWNER_ID for the last test, since the editor copies a changed
  // address to the settings for that teacher alone.
  noa = await named('נועה');
  await named('אבי', 0);
  navigation = await startScreens();
  await openScreen(navigation, new TeachersListRequested());
});

const lists = async (...expected: string[]) => {
  const list = await arrives(navigation, 'מורים');
  await vi.waitFor(() => expect(rowsOf(list)).toEqual(expected));
};
/**
 * Reads the table directly and skips rows marked as deleted, which remain in it.
 */
const assigned = () => database.values('SELECT teacherId FROM vehiclesTeachers WHERE isDeleted = 0 ORDER BY teacherId');

test('a second teacher is entered as the first one was and given vehicles; the first one keeps all', async () => {
  await lists('נועה לויאיןפעיל');
  press('הוסף');
  const editor = await arrives(navigation, 'צור מורה');
  const refusals = [
    ['ת.ז.', '123456789', 'מספר תעודת זהות אינו תקין'],
    ['ת.ז.', '123456782', 'יש להזין שם פרטי'],
    ['שם פרטי', 'רון', 'יש להזין שם משפחה'],
    ['שם משפחה', 'אלון', undefined],
    ['טלפון נייד', '050-1', 'מספרי טלפון צריכים להכיל רק ספרות'],
  ] as const;
  // Values stay in the form from round to round, so each one uncovers the next refusal. 123456782
  // passes the check digit that 123456789 fails.
  for (const [label, value, refusal] of refusals) {
    fill(label, value);
    // The last name is filled in without a press, because the form would be complete by then and
    // would be saved before the bad phone number could be tried.
    if (!refusal) continue;
    press('אישור');
    await acknowledge(refusal);
  }
  expect(editor.isDestroyed).toBe(false);
  fill('טלפון נייד', '0501234567');
  press('אישור');
  // Saving a second active teacher leads straight to this screen. נועה isn't asked about, as she
  // was given the vehicle without a question.
  await arrives(navigation, 'רכבים לרון אלון');
  fill('מאזדה', true);
  press('אישור');
  await acknowledge('שיוך הרכבים התבצע בהצלחה');
  await lists('נועה לויאיןפעיל', 'רון אלון050-123-4567איןפעיל');
  // נועה is at index 0 among the active teachers, and the inactive אבי isn't among them.
  const ron = (await teachersManager.loadActiveTeachers()).records[1]!;
  // One row each: hers was written when nobody had a vehicle yet, his by ticking מאזדה.
  expect(await assigned()).toEqual([noa.id, ron.id]);
});

test('a teacher’s activity is told to all, and stays as it was where it can’t be stored', async () => {
  const heard = hear(TeacherEdited);
  // Fails the first call only. The spy is in place before the press and is restored before the
  // second attempt, which then reaches the database.
  const save = vi.spyOn(database, 'saveTeacher').mockRejectedValueOnce(new Error('disk full'));
  await tapRow(navigation, 'נועה');
  press('קבע כלא פעיל');
  await acknowledge('שגיאה');
  await lists('נועה לויאיןפעיל');
  // Nothing was announced and the manager still counts her as active, so the failed change left no
  // trace outside the dialog.
  expect([heard, teachersManager.getNumberOfActiveTeachers()]).toEqual([[], 1]);
  save.mockRestore();
  await tapRow(navigation, 'נועה');
  press('קבע כלא פעיל');
  await lists();
  expect(heard).toMatchObject([{ event: { teacherId: noa.id } }]);
  expect(teachersManager.getNumberOfActiveTeachers()).toBe(0);
  // Switches the filter, as the list shows active teachers by default and is empty by now.
  press('הכל');
  await lists('נועה לויאיןלא פעיל', 'אבי לויאיןלא פעיל');
});

test('a hold takes a signature, which the list shows; a renamed teacher keeps it', async () => {
  const pad = (await holdRow(navigation, 'נועה', 'חתימת מורה-נועה לוי')).get(SignaturePad);
  // Nothing is drawn on the pad in the test, so the image it would give is supplied here.
  vi.spyOn(pad, 'getSignatureAsImage').mockReturnValue('data:image/png;base64,iVBORw0KGgo=');
  press('אישור');
  // The word אין is gone from the row: a signature is shown as an image, which adds no text.
  await lists('נועה לויפעיל');
  await tapRow(navigation, 'נועה');
  press('ערוך');
  const editor = await arrives(navigation, 'ערוך מורה');
  expect(findField(editor, 'teacherLicense')?.value).toBeNull();
  fill('ת.ז.', '123456782');
  fill('כינוי', 'נוני');
  fill('אי-מייל', 'noa@example.com');
  press('אישור');
  // The nickname appears in brackets between the names. The missing אין shows that the signature
  // outlasted the renaming.
  await lists('נועה (נוני) לויפעיל');
  expect(navigation.querySelector<HTMLImageElement>('.teacher-signature')?.alt).toBe('חתום');
  // She owns the school: reports go to her new address.
  expect(settingsManager.getUserSetting('myEmail')).toBe('noa@example.com');
});
