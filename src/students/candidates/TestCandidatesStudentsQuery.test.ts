/*
 * Runs the list of test candidates through its real screen, from the request for a student to the
 * answer the asker receives. On the way it holds back one load so that a later one overtakes it,
 * and checks that the late answer doesn't replace the newer list.
 */
import { expect, test, vi } from 'vitest';
import { aStudent, aTest, at, aVehicle, emptySchool } from '../../../test/school';
import { arrives, rowsOf, startScreens, tapRow } from '../../../test/screens';
import { controllerEvents } from '../../core/events/controllerEvents';
import { database } from '../../database/Database';
import { studentsManager } from '../../managers/StudentsManager';
import { press, seen } from '../../platform/ui/testing';
import { ask } from '../../ui/ask';
import { SelectionButton } from '../../ui/SelectionButton';

const { StudentSelected, StudentSelectionRequested } = controllerEvents;

test('who is ready on the day of a test is listed by vehicle and agreement, and a tap gives it to them', async () => {
  await emptySchool();
  // None of the students below gets an internal test, so the licences must not ask for one.
  await database.query('UPDATE licenses SET doesNeedInternalTest = 0');
  const [mazda, tender] = [await aVehicle({ description: 'מאזדה' }), await aVehicle({ description: 'טנדר' })];
  const old = await aVehicle({ description: 'ישנה', active: 0 });
  // Phone number and theory date are the same for all learners, so the check of the first row
  // further down holds whoever comes first.
  const learner = (firstName: string, { id: defaultVehicleId }: { id: number }, birthDate = '2005-01-01') =>
    aStudent({
      person: { firstName, cellPhone: '0501234567' },
      student: { birthDate: at(birthDate) },
      file: { defaultVehicleId, theoryDate: at('2030-05-01') },
    });
  const noa = await learner('נועה', mazda);
  await learner('דן', tender);
  await learner('רות', old);
  // Eleven years old on the day of the test, so she must be missing from the three rows expected.
  await learner('קטנה', mazda, '2020-01-01');
  const slot = await aTest({ fileId: 0, start: '2031-03-02 14:30' });
  const navigation = await startScreens();
  const chosen = ask(
    null,
    new StudentSelectionRequested({ testCandidatesRequested: true, testId: slot.id }),
    StudentSelected,
  );
  const screen = await arrives(navigation, 'מועמדים לטסט');
  // Vehicles out of use count as long as all are asked for.
  await vi.waitFor(() => expect(rowsOf(screen)).toHaveLength(3));
  expect(rowsOf(screen)[0]).toMatch(/\(1\)050-123-4567.*תאוריה: 01\/05\/30/);

  // Bound before the spy takes the method's place; otherwise the delayed version would call the
  // spy instead of the real load.
  const load = studentsManager.loadTestCandidatesStudents.bind(studentsManager);
  const slow = Promise.withResolvers<void>();
  // Only the next load waits for `slow`; those after it run as usual.
  const loading = vi
    .spyOn(studentsManager, 'loadTestCandidatesStudents')
    .mockImplementationOnce(async (...question) => {
      await slow.promise;
      return load(...question);
    });
  const [vehicles, agreements] = screen.all(SelectionButton);
  // Selecting the unchanged agreements starts the load that is held back, still asking for all
  // vehicles.
  agreements!.emit('select', agreements!.ids);
  press('כל הרכבים');
  await vi.waitFor(() => expect(seen('dialog')?.textContent).toContain('טנדר'));
  expect(seen('dialog')!.textContent).not.toContain('ישנה');
  // All vehicles start out chosen, so this tap takes the second one out and leaves the first.
  press('טנדר', seen('dialog'));
  press('אישור');
  await vi.waitFor(() => expect([vehicles!.text, rowsOf(screen).length]).toEqual(['מאזדה', 1]));
  // Lets the overtaken answer, with its three students, arrive last. The short wait gives the
  // screen time to act on it, so that one remaining row means it was ignored.
  slow.resolve();
  await loading.mock.results[0]!.value;
  await new Promise((resolve) => setTimeout(resolve, 20));
  expect(rowsOf(screen)).toHaveLength(1);
  await tapRow(screen, 'נועה');
  expect(await chosen).toMatchObject({ studentId: noa.id });
});
