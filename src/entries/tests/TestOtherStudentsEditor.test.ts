/*
 * Follows tests of another school's student through screens, database and mailed form. The first
 * test takes one entry from creation to its stored result. The other two settle what must survive
 * a correction of the student and what must go when the student is exchanged. Each begins with an
 * emptied school, and in the last two the test is saved directly before the editor opens.
 */
import { expect, test, vi } from 'vitest';
import { anEntry, aTeacher, at, emptySchool } from '../../../test/school';
import { acknowledge, arrives, openScreen, startScreens } from '../../../test/screens';
import { useOwnVendor } from '../../../test/vendor';
import { calendarEvents } from '../../core/events/calendarEvents';
import { controllerEvents } from '../../core/events/controllerEvents';
import { database } from '../../database/Database';
import { otherStudentsManager } from '../../managers/OtherStudentsManager';
import { professionalManager } from '../../managers/ProfessionalManager';
import { settingsManager } from '../../managers/SettingsManager';
import { testsOtherStudentsManager } from '../../managers/TestsOtherStudentsManager';
import { OtherStudent } from '../../model/OtherStudent';
import { Person } from '../../model/Person';
import { Professional } from '../../model/Professional';
import { TestOtherStudents } from '../../model/TestOtherStudents';
import { isMasked } from '../../platform/ui/Mask';
import { fill, press, seen } from '../../platform/ui/testing';

test('a test of another school’s student is priced, given, and told of to those who are to know', async () => {
  await emptySchool();
  await aTeacher({ isActive: 1 });
  const navigation = await startScreens();
  // Price and duration are set here so that the stored row can be traced back to the settings, and
  // the address so that the form has a teacher to go to.
  for (const [key, value] of [
    ['testOtherStudentsSum', 180],
    ['testOtherStudentsDuration', 50],
    ['myEmail', 'teacher@school.example'],
  ] as const) {
    await settingsManager.setUserSetting(key, value);
  }
  const professional = new Professional({ type: Professional.TYPE_TEACHER_OTHER_STUDENT });
  professional.person = new Person({ firstName: 'גיל', lastName: 'כהן', email: 'gil@other.example' });
  // Saved before the student, whose record needs this id.
  await professionalManager.saveProfessional(professional);
  const student = new OtherStudent({ teacherOtherStudentId: professional.id });
  // The markup belongs to the name. It has to show up as plain text in the list and in the title.
  student.person = new Person({ firstName: '<i>דנה</i>', lastName: 'רז' });
  await otherStudentsManager.saveOtherStudent(student);

  const entryDateAndTime = new Date('2026-03-01 10:00');
  const request = new calendarEvents.EntryCreationRequested({ entryType: 'testOtherStudents', entryDateAndTime });
  const created = await openScreen(navigation, request);
  // Neither student nor teacher is chosen yet, so the editor refuses and stays open for the steps
  // below.
  press('אישור');
  await acknowledge('לא נבחר מורה.');
  press('בחר מרשימה...', created.querySelector('.other-student-fields')!);
  // Pressing is repeated until the dialog is there and lists the name.
  await vi.waitFor(() => press('<i>דנה</i> רז', seen('dialog')));
  // If the choice has not closed the dialog by itself, it is confirmed.
  if (seen('dialog')) press('אישור');
  fill('נקודת איסוף', 'התחנה');
  // The teacher was not entered by hand: his name follows from the chosen student and takes a
  // moment to appear.
  await vi.waitFor(() => expect(created.textContent).toContain('גיל כהן'));
  press('אישור');
  await vi.waitFor(() => expect(created.isDestroyed).toBe(true));
  const stored = await database.query(`
    SELECT price, finish - start, teacherOtherStudentId, otherStudentId, places.name FROM testsOtherStudents
    JOIN entries ON entries.rowid = entryId JOIN places ON places.rowid = pickupPlaceId`);
  // The times are in seconds, so the 50 minutes from the settings come to 3000.
  expect(stored.rows).toEqual([[180, 50 * 60, professional.id, student.id, 'התחנה']]);

  const [item] = await testsOtherStudentsManager.loadEntries({ associations: { entry: {} } });
  await testsOtherStudentsManager.changeStatus(item!, 2);
  // The form still goes to who taught the student, though no longer in use.
  await professionalManager.saveProfessional(Object.assign(professional, { isActive: 0 }));
  // Collects what is sent, so the form can be examined further down.
  const vendor = useOwnVendor();
  const { EntryEditRequested } = controllerEvents;
  const open = { entryId: item!.id, modelName: 'TestOtherStudents', jumpToResult: true };
  // With the changed status the entry opens with its result, which is why the title is now the
  // student's name.
  const editor = await openScreen(navigation, new EntryEditRequested(open));
  expect(editor.title).toBe('<i>דנה</i> רז');
  expect(editor.textContent).toContain('גיל כהן');
  fill('עבר מבחן פנימי?', 1);
  const [reason] = [...editor.querySelectorAll('.failure-reasons .field-label')].map(({ textContent }) => textContent!);
  // Reasons can be noted for a passed test as well, and they have to be both sent and stored.
  fill(reason!, 2);
  press('שלח טופס');
  await vi.waitFor(() => expect(seen('dialog')?.textContent).toContain('האם לשלוח גם למורה?'), 10_000);
  press('כן');
  await acknowledge('טופס הטסט נוצר ונשלח בהצלחה');
  const form = (await vendor.received()).find(({ path }) => path.startsWith('reports/'))!;
  // The form carries the severity in words, while the database keeps the number 2. The
  // professional is among the recipients because his copy was agreed to in the dialog.
  expect(form.body).toMatchObject({
    test: { passed: 1 },
    failureReasons: [{ name: reason, severity: 'לא תקין' }],
    recipients: { teacher: 'teacher@school.example', professional: 'gil@other.example' },
  });
  // What was sent isn't stored yet.
  expect(await database.values('SELECT severity FROM testFailureReasons')).toEqual([]);
  // Confirming stores result and reason together, and the start has to remain where it was.
  press('אישור');
  await arrives(navigation, 'יומן');
  expect(
    (await database.query('SELECT passed, start FROM testsOtherStudents JOIN entries ON entries.rowid = entryId')).rows,
  ).toEqual([[1, at('2026-03-01 10:00')]]);
  expect(await database.values('SELECT severity FROM testFailureReasons')).toEqual([2]);
});

test('a test keeps its student and teacher when a telephone number is corrected from it', async () => {
  await emptySchool();
  const navigation = await startScreens();
  // Two teachers with the same first name, to be told apart by id alone.
  const [former, present] = [1, 2].map(() => new Professional({ type: Professional.TYPE_TEACHER_OTHER_STUDENT }));
  for (const professional of [former!, present!]) {
    professional.person = new Person({ firstName: 'גיל' });
    await professionalManager.saveProfessional(professional);
  }
  // The student now belongs to the second teacher and is no longer active, so neither a list of
  // active students nor his present teacher would give back what the test holds.
  const student = new OtherStudent({ teacherOtherStudentId: present!.id, licenseId: 1, isActive: 0 });
  student.person = new Person({ firstName: 'דנה', lastName: 'רז', idNum: 123456782 });
  await otherStudentsManager.saveOtherStudent(student);
  // The test was given under the first teacher, so its teacher differs from the student's on
  // purpose.
  const taken = new TestOtherStudents({ otherStudentId: student.id, teacherOtherStudentId: former!.id });
  taken.entry = anEntry();
  const { id: entryId } = await taken.saveIncludingHasOneAssociations();

  const request = new controllerEvents.EntryEditRequested({ entryId, modelName: 'TestOtherStudents' });
  const editor = await openScreen(navigation, request);
  press('ערוך תלמיד');
  await arrives(navigation, 'דנה רז');
  fill('טלפון', '0501234567');
  press('אישור');
  // The editor that was left must come back as the same object and not as a new one.
  await vi.waitFor(() => expect(navigation.activeView).toBe(editor));
  // The editor may still be masked on its return, so confirming waits until the mask is gone.
  await vi.waitFor(() => expect(isMasked()).toBe(false));
  press('אישור');
  await arrives(navigation, 'יומן');
  const { rows } = await database.query('SELECT otherStudentId, teacherOtherStudentId FROM testsOtherStudents');
  // The corrected student must not bring his present teacher into the test.
  expect(rows).toEqual([[student.id, former!.id]]);
});

test('a test that goes to another student leaves the health declaration of the former one behind', async () => {
  await emptySchool();
  const navigation = await startScreens();
  const [former, next] = ['דנה', 'גל'].map((firstName) => {
    const student = new OtherStudent();
    student.person = new Person({ firstName });
    return student;
  });
  // Saving gives the students the ids that the test and the final check refer to.
  for (const student of [former!, next!]) await otherStudentsManager.saveOtherStudent(student);
  const signed = new TestOtherStudents({ otherStudentId: former!.id, coronaSignature: 'data:image/png;base64,' });
  signed.entry = anEntry();
  const { id: entryId } = await signed.saveIncludingHasOneAssociations();
  const signature = () => database.values('SELECT coronaSignature FROM testsOtherStudents');

  const request = new controllerEvents.EntryEditRequested({ entryId, modelName: 'TestOtherStudents' });
  // Picks a student by name and confirms the editor once the dialog is gone.
  const choose = async (name: string) => {
    press('בחר מרשימה...', seen('.other-student-fields')!);
    await vi.waitFor(() => press(name, seen('dialog')));
    await vi.waitFor(() => expect(seen('dialog')).toBeUndefined());
    press('אישור');
  };
  await openScreen(navigation, request);
  // Makes every update of the table fail, so the change of student is read into the test but
  // cannot be stored.
  await database.query(
    `CREATE TEMP TRIGGER refuse BEFORE UPDATE ON main.testsOtherStudents BEGIN SELECT RAISE(ABORT, 'x'); END`,
  );
  await choose('גל');
  await acknowledge('הנתונים לא נשמרו');
  await database.query('DROP TRIGGER refuse');
  // Back with the former student after the failed attempt, the declaration must still be there: it
  // may not be lost before a save succeeds.
  await choose('דנה');
  await arrives(navigation, 'יומן');
  expect(await signature()).toEqual(['data:image/png;base64,']);
  await openScreen(navigation, request);
  await choose('גל');
  await arrives(navigation, 'יומן');
  expect(await database.values('SELECT otherStudentId FROM testsOtherStudents')).toEqual([next!.id]);
  // This time the change is stored, and the declaration is emptied along with it.
  expect(await signature()).toEqual(['']);
});
