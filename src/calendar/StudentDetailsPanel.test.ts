/*
 * Opens the student panel over a lesson with a given price and checks what it shows, which file it
 * picks and whether a debt reminder goes out. The school and both managers are set up afresh for
 * each test, while the spy on `window.open` is shared and only cleared.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { hear } from '../../test/heard';
import { aLesson, aStudent, aTeacher, emptySchool } from '../../test/school';
import { controllerEvents } from '../core/events/controllerEvents';
import { getChatAddress } from '../core/Message';
import { messagesManager } from '../managers/MessagesManager';
import { settingsManager } from '../managers/SettingsManager';
import type { Student } from '../model/Student';
import { StudentFile } from '../model/StudentFile';
import { press, seen } from '../platform/ui/testing';
import { showStudentDetails } from './studentDetails';

/**
 * Stands in for the real call, so that no window opens and the requested address can be read.
 */
const open = vi.spyOn(window, 'open').mockReturnValue(window);

beforeEach(async () => {
  await emptySchool();
  await settingsManager.init();
  await messagesManager.init();
  open.mockClear();
});

/**
 * The lesson's price makes the debt: 150 shows as a balance of -150.00.
 */
async function show(student: Student, price: number) {
  const lesson = await aLesson({ fileId: student.files.first()!.id, start: '2026-03-02 09:00', price });
  await showStudentDetails(student.id, lesson);
}

/**
 * Waits, since the panel does not have to be gone as soon as a button is pressed.
 */
const leaves = () => vi.waitFor(() => expect(seen('dialog')).toBeUndefined());

// With `active` 0 no file is active, so the panel has to fall back on the first one.
test.each([
  ['a student', 1],
  ['someone who has left', 0],
])('tells who %s is and owes, and reminds of the debt by the preferred way', async (_, active) => {
  const { id: defaultTeacherId } = await aTeacher();
  const student = await aStudent({
    person: { city: 'ערד', cellPhone: '0501234567' },
    student: { messageType: 2 },
    file: { active, defaultTeacherId },
  });
  // The first course counts.
  const { id: otherTeacherId, person } = await aTeacher();
  // A different first name tells the two teachers apart, so the reminder's text shows whose course
  // was used.
  await Object.assign(person!, { firstName: 'רון' }).save();
  await new StudentFile({ active, studentId: student.id, defaultTeacherId: otherTeacherId }).save();
  await show(student, 150);
  const lines = [...seen('dialog')!.querySelectorAll('p')].map((line) => line.textContent);
  expect(lines).toEqual(['נועה לוי', 'ערד', '050-123-4567', 'יתרה: -150.00']);

  press('חוב');
  await vi.waitFor(() => expect(seen('dialog')?.textContent).toContain('שליחת מסרון על החוב לתלמיד'));
  press('אישור');
  await vi.waitFor(() => expect(open).toHaveBeenCalled());
  // Turns a date such as 02/03/2026 into 02-03-2026, the form the reminder uses.
  const [today] = new Date().toLocaleDateString('en-GB').replaceAll('/', '-').split(' ');
  const text = `היי נועה לוי נכון ליום ${today} הנך חייב 150 שקלים. תודה על ההיענות מורה לוי`;
  expect(open.mock.lastCall![0]).toBe(getChatAddress('050-123-4567', text));

  const heard = hear(controllerEvents.StudentFileEditRequested);
  // The panel is still open here, because the reminder does not close it.
  press('הסכמים');
  await leaves();
  expect(heard[0]!.event).toMatchObject({ studentFileId: student.files.first()!.id, jumpToCard: 'agreements' });
});

test('who owes nothing is not reminded', async () => {
  const student = await aStudent();
  await show(student, 0);
  // Only name and balance remain; lines without a value get no paragraph.
  expect(seen('dialog')!.querySelectorAll('p')).toHaveLength(2);
  press('חוב');
  press('תלמיד');
  // Once the panel has closed, the debt button pressed before it must have opened nothing.
  await leaves();
  expect(open).not.toHaveBeenCalled();
});
