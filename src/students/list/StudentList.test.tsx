/*
 * Tests the student list both as a screen and as a part placed within another component. A fresh
 * school with three active students and one inactive student is stored, and the managers are
 * started on it, before each test. The tests then type, press buttons and read the visible names
 * in order. Active students are searched in memory, so their names can be checked at once;
 * inactive ones, settings and choosers come later and are waited for.
 */
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { hear } from '../../../test/heard';
import { aStudent, aTeacher, aVehicle, emptySchool } from '../../../test/school';
import { arrives, openScreen, showScreens } from '../../../test/screens';
import { controllerEvents } from '../../core/events/controllerEvents';
import { eventCentral } from '../../core/events/EventCentral';
import { chooseLanguage } from '../../core/languages/languages';
import { settingsManager } from '../../managers/SettingsManager';
import { studentListColorRulesManager } from '../../managers/StudentListColorRulesManager';
import { studentsManager } from '../../managers/StudentsManager';
import { teachersManager } from '../../managers/TeachersManager';
import { vehiclesManager } from '../../managers/VehiclesManager';
import type { Student } from '../../model/Student';
import { StudentListColorRule } from '../../model/StudentListColorRule';
import { create, type NavigationView } from '../../platform/ui';
import { press, seen } from '../../platform/ui/testing';
import { ask } from '../../ui/ask';
import { SelectionButton } from '../../ui/SelectionButton';
import { StudentList } from './StudentList';
import { StudentListDataItem } from './StudentListDataItem';

let navigation: NavigationView;
let noa: Student;

beforeEach(async () => {
  const db = await emptySchool();
  await db.executeQuery('DELETE FROM teachers');
  await db.executeQuery('DELETE FROM vehicles');
  const [first, second] = [await aTeacher(), await aTeacher()];
  const car = await aVehicle({ description: 'מאזדה' });
  const file = { defaultTeacherId: first.id, defaultVehicleId: car.id };
  // Noa is the one with a nickname, a sponsor and a passed internal test. She has no
  // `registrationFees` here, unlike Adam and Noam, and her name is listed with an exclamation
  // mark.
  noa = await aStudent({
    file: { ...file, sponsorId: 1, didPassInternalTestInThePast: 1 },
    person: { firstName: 'נועה', lastName: 'כהן', nickName: 'נוני', cellPhone: '0521234567', gender: 1 },
  });
  await aStudent({
    file: { ...file, defaultTeacherId: second.id },
    student: { registrationFees: 1 },
    person: { firstName: 'אדם', lastName: 'לוי', idNum: 314159265 },
  });
  await aStudent({ file, student: { registrationFees: 1 }, person: { firstName: 'נועם', lastName: 'אבן כהן' } });
  // The percent sign in the name lets a later test show that it is searched for as a plain
  // character.
  await aStudent({ file: { ...file, active: 0 }, person: { firstName: 'דנה', lastName: 'כהן 100%' } });
  // Started after the students are stored, so that the managers load them.
  for (const service of [settingsManager, teachersManager, vehiclesManager, studentsManager]) await service.init();
  await studentListColorRulesManager.init();
});

async function open(): Promise<void> {
  navigation = await showScreens();
  // With 0 as the id there is no student to edit, and the list opens instead.
  await openScreen(navigation, new controllerEvents.StudentEditRequested({ studentId: 0 }));
}

const names = (): (string | null)[] =>
  navigation
    .all(StudentListDataItem)
    .filter((row) => row.checkVisibility())
    .map((row) => row.querySelector('b')!.textContent);

const lists = (...expected: string[]) => vi.waitFor(() => expect(names()).toEqual(expected));

/**
 * Setting a value from code raises no event, so the input event is sent by hand.
 */
function type(text: string): void {
  const field = navigation.activeView!.querySelector('input')!;
  field.value = text;
  field.dispatchEvent(new InputEvent('input'));
}

test('finds active students as one types', async () => {
  await open();
  expect(document.activeElement).toBe(navigation.activeView!.querySelector('input'));
  // Each row is a text and the names it should find. One letter is too short and finds nobody;
  // words match in whatever order and despite a double space; 4159 is found within the ID number
  // 314159265; and Dana is missing because she is inactive.
  for (const [text, ...found] of [
    ['כ'],
    ['כהן', 'נועם אבן כהן', 'נועה (נוני) כהן !'],
    ['כהן  נוע', 'נועם אבן כהן', 'נועה (נוני) כהן !'],
    ['נוני כה', 'נועה (נוני) כהן !'],
    ['דנה'],
    ['4159', 'אדם לוי'],
    ['052123', 'נועה (נוני) כהן !'],
    ['א'],
  ] as const) {
    type(text);
    expect(names()).toEqual(found);
  }
  press('הצג');
  // The list starts out by last name, where Even Cohen comes before Cohen and Levi.
  expect(names()).toEqual(['נועם אבן כהן', 'נועה (נוני) כהן !', 'אדם לוי']);
  // The button is labelled with the present order, so pressing "family" changes to first names.
  press('משפחה');
  await lists('אדם לוי', 'נועה (נוני) כהן !', 'נועם אבן כהן');
  expect(settingsManager.getUserSetting('studentListSortBy')).toBe('first');
});

test('lists hidden students only when they are searched for', async () => {
  noa.hide = 1;
  // Stored before the list is opened, so she is hidden from the start. Showing everyone leaves her
  // out, but a search by name still finds her.
  await studentsManager.saveStudentWithoutStudentFiles(noa);
  await open();
  press('הצג');
  expect(names()).toEqual(['נועם אבן כהן', 'אדם לוי']);
  type('נועה');
  expect(names()).toEqual(['נועה (נוני) כהן !']);
});

test('finds students who have finished, and keeps to the last search', async () => {
  await open();
  press('פעילים');
  expect(seen('p', navigation)?.textContent).toBe('חפש תלמיד לא פעיל באמצעות השדה לעיל');
  type('כהן');
  // Typed while the first search may still be loading; the list must end with the answer to the
  // second.
  type('0%');
  await lists('דנה כהן 100% !');
  const { id: studentId } = navigation.get(StudentListDataItem).student;
  const student = await studentsManager.loadStudentByIdAndConfig(studentId, { associations: { person: {} } });
  student!.person!.nickName = 'דנדן';
  await studentsManager.saveStudentWithoutStudentFiles(student!);
  // Inactive students are not followed by themselves, so it is this event that makes the list
  // repeat its last search.
  eventCentral.fire(null, new controllerEvents.StudentEdited({ studentId }));
  await lists('דנה (דנדן) כהן 100% !');
  // Dana's name has one percent sign and not two, so nobody is found. Taken as wildcards, the two
  // signs would match everybody.
  type('%%');
  await vi.waitFor(() => expect(seen('.list-empty')?.textContent).toBe('לא נמצאו תלמידים'));
  await vi.waitFor(() => expect(settingsManager.getUserSetting('studentListShowInactiveStudents')).toBe(1));
});

test('shows the students of some teachers only, and remembers which', async () => {
  await open();
  press('הצג');
  // The chooser appears once the teachers are loaded, so pressing it is retried.
  await vi.waitFor(() => press('כל המורים'));
  const boxes = [...seen('dialog')!.querySelectorAll('input')];
  boxes[1]!.click();
  press('אישור');
  // A new choice hides the students until they are asked for again.
  await vi.waitFor(() => expect(names()).toEqual([]));
  press('הצג');
  expect(names()).toEqual(['אדם לוי']);
  type('נועה');
  // Noa matches the text but has the other teacher, and the message says so instead of claiming
  // that she does not exist.
  expect(seen('.list-empty')?.textContent).toBe('נמצאו תלמידים רק אצל מורים או רכבים שלא נבחרו');
  await navigation.pop();
  // A new list is built here, so the narrowing it shows must come from the stored setting.
  await openScreen(navigation, new controllerEvents.StudentEditRequested({ studentId: 0 }));
  await vi.waitFor(() => expect(seen('.student-list-narrowing')?.textContent).toBe('מורה לוי'));
});

test('an open list follows the settings that were changed on top of it', async () => {
  await open();
  press('הצג');
  // Another screen covers the list, so the changes below are picked up when the user comes back to
  // it.
  await openScreen(navigation, new controllerEvents.PickupPlacesListRequested());
  await settingsManager.setUserSetting('studentsListFontSize', 150);
  const rule = new StudentListColorRule({ background: '00FF00', font: '000000' });
  await studentListColorRulesManager.saveStudentListColorRules([rule]);
  await navigation.pop();
  expect(seen('.student-list')?.style.fontSize).toBe('150%');
  expect(seen('.student-list-data-item')?.style.background).toBe('rgb(0, 255, 0)');
});

test('an open list offers a teacher who has just come', async () => {
  await open();
  await vi.waitFor(() => expect(seen('.student-list-narrowing')?.textContent).toBe('כל המורים'));
  const teacher = await aTeacher();
  eventCentral.fire(null, new controllerEvents.TeacherCreated({ teacher }));
  // The event makes the list load its choosers again, which takes a moment.
  await vi.waitFor(() => {
    expect(navigation.activeView!.get(SelectionButton).records.map(({ id }) => id)).toContain(teacher.id);
  });
  // The new button must replace the old one and not join it. There is just one vehicle, hence no
  // second chooser.
  expect(navigation.activeView!.all(SelectionButton)).toHaveLength(1);
});

test('all teachers are also those who have come since, or have gone', async () => {
  await settingsManager.setUserSetting('studentListSelectedTeachers', '[0,1]');
  // No teacher is made with the id 99, so this student would vanish if "all teachers" were taken
  // as a list of known ids.
  await aStudent({ file: { defaultTeacherId: 99 }, person: { firstName: 'גיל', lastName: 'תמיר' } });
  // Started again to take in the student added after the common setup.
  await studentsManager.init();
  await open();
  await vi.waitFor(() => expect(seen('.student-list-narrowing')?.textContent).toBe('כל המורים'));
  press('הצג');
  await lists('נועם אבן כהן', 'נועה (נוני) כהן !', 'אדם לוי', 'גיל תמיר !');
});

test('a list that chooses for another screen is not taken for the one that leads to the students', async () => {
  await chooseLanguage('Hebrew');
  navigation = await showScreens();
  const chosen = ask(null, new controllerEvents.StudentSelectionRequested());
  await vi.waitFor(() => expect(navigation.views).toHaveLength(2));
  type('נו');
  // A list is already open, but it waits for a choice on behalf of another screen, so a second one
  // must open on top.
  await openScreen(navigation, new controllerEvents.StudentEditRequested());
  press('הצג');
  navigation.activeView!.get(StudentListDataItem).click();
  await arrives(navigation, 'נועם אבן כהן');
  // The first view, the choosing list, the second list and the student.
  expect(navigation.views).toHaveLength(4);
  await navigation.pop(3);
  // Choosing in the second list must not answer the question behind the first, which ends without
  // a choice when it is closed.
  expect(await chosen).toBe(false);
});

test('within another component, rows are selected and lead on to the student', async () => {
  const heard = hear(controllerEvents.StudentSelected, controllerEvents.StudentFileEditRequested);
  const told: unknown[] = [];
  // The teachers are given by the owner, and the chooser is turned off so that a stored choice
  // does not replace them. Noa and Noam share the teacher, which makes two rows.
  const list = create(StudentList, {
    style: 'block-size: 800px',
    enableChooseTeacher: false,
    teacherIdsToFilterBy: [noa.files.first()!.defaultTeacherId],
    onStudentSelected: (id) => told.push(['selected', id]),
    onStudentDeselected: (id) => told.push(['deselected', id]),
  });
  document.body.append(list);
  onTestFinished(() => list.destroy());
  press('הצג', list);
  const rows = () => list.all(StudentListDataItem);
  expect(rows()).toHaveLength(2);
  const [noam, first] = rows();
  expect(first!.querySelector('b')!.className).toBe('student-name sponsored passed-internal-test');

  press('תאריכים', first);
  // A button within a row leads straight to a card of the student's file and does not select the
  // row.
  expect(heard).toMatchObject([{ event: { studentFileId: noa.files.first()!.id, jumpToCard: 'dates' } }]);
  expect(told).toEqual([]);

  first!.click();
  expect(heard.at(-1)).toMatchObject({ name: 'StudentSelected', event: { studentId: noa.id } });
  noam!.click();
  noam!.click();
  const { id } = noam!.student;
  // Going from Noa to Noam tells of the new selection without deselecting Noa; clicking Noam again
  // deselects him.
  expect(told).toEqual([
    ['selected', noa.id],
    ['selected', id],
    ['deselected', id],
  ]);

  // An empty choice differs from the previous one, so the rows are hidden at once.
  list.teacherIdsToFilterBy = [];
  expect(seen('.student-list-data-item')).toBeUndefined();
});

test('what changes in a student shows at once', async () => {
  await open();
  press('הצג');
  noa.person!.lastName = 'תמיר';
  noa.registrationFees = 1;
  await studentsManager.saveStudentWithoutStudentFiles(noa);
  // No event is fired here: saving alone moves her to the end, behind Levi, and with the fees set
  // her exclamation mark is gone.
  expect(names()).toEqual(['נועם אבן כהן', 'אדם לוי', 'נועה (נוני) תמיר']);
  await studentsManager.deletingStudent(noa.id);
  expect(names()).toEqual(['נועם אבן כהן', 'אדם לוי']);
});
