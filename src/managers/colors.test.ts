/*
 * Checks which colour rule wins for calendar items and for students. Calendar rules are saved
 * through a manager and looked up there, while the student rules are passed in directly. Each
 * background names its rule, so a wrong choice shows in the failure.
 */
import { beforeEach, expect, test } from 'vitest';
import { emptySchool } from '../../test/school';
import { CalendarColorRule } from '../model/CalendarColorRule';
import { Entry } from '../model/Entry';
import { Lesson } from '../model/Lesson';
import { Meeting } from '../model/Meeting';
import { Student } from '../model/Student';
import { StudentEntry } from '../model/StudentEntry';
import { StudentFile } from '../model/StudentFile';
import { StudentListColorRule } from '../model/StudentListColorRule';
import { RecordStore } from '../platform/RecordStore';
import { CalendarColorRulesManager } from './CalendarColorRulesManager';
import { studentListColorRulesManager } from './StudentListColorRulesManager';

beforeEach(emptySchool);

/** The background names the rule. */
const rule = (background: string, vehicleId: number, status: number, entryType = '', font = '') =>
  new CalendarColorRule({ vehicleId, status, entryType, background, font });

/**
 * Vehicle and status are what the rules compare; they sit in the student entry and in the entry
 * below it.
 */
function aLesson(vehicleId: number, status: number): Lesson {
  const lesson = new Lesson();
  lesson.studentEntry = new StudentEntry({ vehicleId });
  lesson.studentEntry.entry = new Entry({ status });
  return lesson;
}

test('an item has the colours of the rule that fits it best', async () => {
  const manager = new CalendarColorRulesManager();
  await manager.init();
  // With no rules there is no first one to fall back on either, so the answer is undefined.
  expect(manager.getRuleForEntry(aLesson(7, 2))).toBeUndefined();
  await manager.saveCalendarColorRules([
    rule('general', 0, 0),
    rule('all of 7', 7, 2),
    rule('lessons of 7', 7, 2, 'lesson'),
    rule('', 7, 3, 'lesson'),
    rule('', 7, 3, '', 'font only'),
    rule('no vehicle', 0, 1),
  ]);
  const backgroundOf = (vehicleId: number, status: number) =>
    manager.getRuleForEntry(aLesson(vehicleId, status))?.background;
  // Both rules for vehicle 7 and status 2 fit, and the one for lessons wins although it stands
  // later. Vehicle 8 fits none and gets the first rule of all.
  expect(backgroundOf(7, 2)).toBe('lessons of 7');
  expect(backgroundOf(8, 2)).toBe('general');
  // The lesson rule for status 3 has no colours and is passed over. A font alone is enough for the
  // next one to count.
  expect(manager.getRuleForEntry(aLesson(7, 3))).toEqual({ background: '', font: 'font only' });
  const meeting = new Meeting();
  meeting.entry = new Entry({ status: 1 });
  // A meeting has no vehicle, so it is matched as vehicle 0.
  expect(manager.getRuleForEntry(meeting)?.background).toBe('no vehicle');
});

// One active file among closed ones makes the student active. Vehicle 4 has no rule, so the first
// one applies although it is for vehicle 9.
test.each([
  ['active', [0, 1], 3, 'active of 3'],
  ['closed', [0, 0], 3, 'all of 3'],
  ['of another vehicle', [1], 4, 'first'],
])('a student who is %s', (_, files, defaultVehicleId, background) => {
  const rules = new RecordStore(
    [
      { background: 'first', vehicleId: 9, status: 1 },
      { background: 'all of 3', vehicleId: 3, status: 0 },
      { background: 'active of 3', vehicleId: 3, status: 1 },
    ].map((data) => new StudentListColorRule(data)),
  );
  const student = new Student();
  for (const active of files) student.files.add(new StudentFile({ active, defaultVehicleId }));
  expect(studentListColorRulesManager.getRuleForStudent(student, rules)?.background).toBe(background);
  expect(studentListColorRulesManager.getRuleForStudent(student, new RecordStore())).toBeUndefined();
});
