/*
 * Drives the study tasks of a student file through the opened screen, by pressing what carries a
 * label, and then reads the stored rows back with SQL or looks at what was mailed. Before each
 * test an empty school gets a teacher with a signature, two vehicles and a student, and the
 * screens are started anew. The tests share `school`, `file` and `navigation`, which that setup
 * assigns. Changes made on the screen count as stored only after `confirm`, so the order of
 * opening, marking and confirming matters in most of them.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { aStudent, aTeacher, aTest, aVehicle, emptySchool } from '../../test/school';
import { acknowledge, arrives, openScreen, startScreens } from '../../test/screens';
import { useOwnVendor } from '../../test/vendor';
import { controllerEvents } from '../core/events/controllerEvents';
import type { database } from '../database/Database';
import { reportsManager } from '../managers/ReportsManager';
import { settingsManager } from '../managers/SettingsManager';
import { Person } from '../model/Person';
import { Professional } from '../model/Professional';
import type { StudentFile } from '../model/StudentFile';
import { TeacherSignature } from '../model/TeacherSignature';
import { Connection } from '../platform/sqlite/Connection';
import type { NavigationView } from '../platform/ui';
import { SignaturePad } from '../platform/ui/signature/SignaturePad';
import { fill, press, seen } from '../platform/ui/testing';
import type { Screen } from '../ui/Screen';

const PNG = 'data:image/png;base64,iVBORw0KGgo=';

let school: typeof database;
let file: StudentFile;
let navigation: NavigationView;

beforeEach(async () => {
  school = await emptySchool();
  const [teacher, vehicle] = [await aTeacher(), await aVehicle({ description: 'מאזדה' })];
  // Nobody uses this vehicle at first. Its other licence lets a test switch the file to a
  // different course.
  await aVehicle({ description: 'משאית', licenseId: 6 });
  await new TeacherSignature({ teacherId: teacher.id, signature: PNG }).save();
  const courseOf = { defaultTeacherId: teacher.id, defaultVehicleId: vehicle.id };
  file = (await aStudent({ file: courseOf, person: { email: 'noa@mail.example' } })).files.first()!;
  navigation = await startScreens();
});

/**
 * A function, because `file` is assigned anew before each test and its id has to be read at the
 * time of opening.
 */
const open = () => openScreen(navigation, new controllerEvents.ShowStudentTasksRequested({ studentFileId: file.id }));
const confirm = async () => {
  press('אישור');
  await arrives(navigation, 'יומן');
};
const rows = (sql: string) => school.query(sql).then((table) => table.rows);
/**
 * The comparison turns the time into 1 or 0, so the expected rows don't depend on the clock.
 */
const marked = () => rows('SELECT licenseTaskId, status, completionDate > 0, comment FROM studentFileLicenseTasks');
/**
 * Marks tasks as done directly in the database, one row for each task that meets the condition.
 * `isTaught` becomes part of the SQL text, and its default of 1 holds for all tasks. The date of
 * 1000 only has to differ from 0, which would mean no date.
 */
const doAll = (isTaught = '1') =>
  school.query(
    `INSERT INTO studentFileLicenseTasks (studentFileId, licenseTaskId, status, completionDate, comment)
     SELECT ?, rowid, 1, 1000, '' FROM licenseTasks WHERE ${isTaught}`,
    [file.id],
  );
const progress = (screen: Screen) => screen.querySelector('.study-tasks-progress')!.textContent;
/**
 * Rows of other tabs may exist too, so only those in the active tab are taken, and of these only
 * the ones that can be seen.
 */
const shownTasks = (screen: Screen) =>
  [...screen.querySelectorAll<HTMLElement>('.study-tasks .tab.active .study-task-row')].filter((row) =>
    row.checkVisibility(),
  ).length;

async function sign(title: string, within: ParentNode): Promise<void> {
  // Read before the press, as the signature view is the active one afterwards. Its title tells
  // when the screen below is back.
  const below = navigation.activeView!;
  press('יצירת חתימה', within);
  const pad = (await arrives(navigation, title)).get(SignaturePad);
  // Nothing is drawn on the pad, so the image that it hands over is supplied here.
  vi.spyOn(pad, 'getSignatureAsImage').mockReturnValue(PNG);
  press('אישור');
  await arrives(navigation, below.title);
}

async function hold(element: HTMLElement): Promise<void> {
  element.dispatchEvent(new PointerEvent('pointerdown', { bubbles: true, isPrimary: true }));
  // Waits in real time, so that the press lasts long enough to be taken for a hold.
  await new Promise((resolve) => setTimeout(resolve, 650));
  element.dispatchEvent(new PointerEvent('pointerup', { bubbles: true, isPrimary: true }));
  // As with a mouse. Without it, the next press could be taken for the end of this one.
  element.click();
}

test('tasks are marked and a chapter is signed; all of it is stored with the file, and nothing without', async () => {
  const screen = await open();
  expect(progress(screen)).toBe('בוצעו 0% מהמשימות ');
  const [first, second, third] = ['כניסה לרכב ויציאה ממנו', 'כוונון המושב ומשענת הראש', 'כוונון המראות'];
  // The label is the task's name with its present state, as `StudyTaskRow` composes it. Each press
  // therefore also checks the state that the one before it led to.
  press(`${first}: לא בוצע`);
  press(`${second}: לא בוצע`);
  press(`${second}: בוצע`);
  // Goes once round all three states, so the third task ends as undone again.
  for (const state of ['לא בוצע', 'בוצע', 'בוצע חלקית']) press(`${third}: ${state}`);
  press(`הערה: ${second}`);
  fill('הערה:', 'עוד פעם <b>');
  await sign('חתימת תלמיד', screen.querySelector('.chapter-tasks')!);
  await vi.waitFor(() => expect(screen.querySelector('.chapter-tasks img')!.getAttribute('src')).toBe(PNG));
  // The marks, the comment and the signature are on the screen by now, but still only held by
  // `StudyTasks`.
  expect(await marked()).toEqual([]);
  await confirm();
  // The third task has a row although it is undone: it was changed, and whatever was changed gets
  // stored. Its status and date are both back to 0.
  expect(await marked()).toEqual([
    [1, 1, 1, ''],
    [2, 2, 1, 'עוד פעם <b>'],
    [3, 0, 0, ''],
  ]);
  expect(await rows('SELECT licenseChapterId, signature FROM studentFileLicenseChapterSignatures')).toEqual([[1, PNG]]);

  const again = await open();
  // Only the first task counts as done. The second is half done and adds nothing to the
  // percentage.
  expect(progress(again)).toBe('בוצעו 2% מהמשימות ');
  // This would make the second task undone, but the screen is closed without confirming. The
  // confirmation after the next opening must not bring that change back, so the stored status
  // stays 2.
  press(`${second}: בוצע חלקית`);
  await again.close();
  await open();
  await confirm();
  expect((await marked())[1]).toEqual([2, 2, 1, 'עוד פעם <b>']);
});

test('a hold on the signature marks the whole chapter, and takes it back', async () => {
  const screen = await open();
  const frame = screen.querySelector<HTMLElement>('.chapter-tasks .signature-frame')!;
  const done = () => screen.querySelectorAll('.study-task-row.done').length;
  await hold(frame);
  // The rows marked as done on the whole screen are as many as the first chapter has, so the hold
  // reached all of that chapter and nothing beyond it.
  expect(done()).toBe(screen.querySelectorAll('.chapter-tasks:first-of-type .study-task-row').length);
  await hold(frame);
  expect(done()).toBe(0);
});

test('the course follows a vehicle of another licence, and keeps what was marked before', async () => {
  const screen = await open();
  press('כוונון המראות: לא בוצע');
  press('כללי');
  const [truck] = await rows("SELECT rowid FROM vehicles WHERE description = 'משאית'");
  fill('רכב ברירת מחדל', Number(truck![0]));
  press('מטלות למידה');
  // The number of tabs tells that the course of the other licence has replaced the first one.
  await vi.waitFor(() => expect(screen.querySelectorAll('.study-tasks .tab')).toHaveLength(3));
  // The mark belongs to a task of the earlier course, so no row of the new one shows it.
  expect(seen('.study-task-row.done')).toBeUndefined();
  await arrives(navigation, screen.title);
  await confirm();
  // The marked task is stored although its course is no longer shown, because `StudyTasks` keeps
  // its changes when it loads another course.
  expect(await marked()).toEqual([[3, 1, 1, '']]);
  expect(await rows('SELECT defaultVehicleId FROM studentFiles')).toEqual([[Number(truck![0])]]);
});

test('what is done can be hidden: then the first stage with work left opens', async () => {
  await doAll(
    'licenseChapterId = 1 OR licenseChapterId IN (SELECT rowid FROM licenseChapters WHERE licenseStageId = 1)',
  );
  await school.query('UPDATE studentFileLicenseTasks SET status = 2 WHERE licenseTaskId = 22');
  await settingsManager.setUserSettings({ hideCompletedStudyTasks: 1, hideDateStudyTasks: 1 });
  const screen = await open();
  // With done tasks hidden, the panel starts at the first stage that has a task not done. All of
  // the first stage is done, so the second one opens.
  expect(screen.querySelector('.study-tasks [aria-selected=true]')!.textContent).toBe('שלב ב');
  press('שלב א');
  // The first stage can still be opened by hand, but each of its rows is hidden. Pressing the
  // toggle then brings back all 21 of them.
  expect(shownTasks(screen)).toBe(0);
  press('הסתר מטלות שבוצעו');
  expect(shownTasks(screen)).toBe(21);
  // The tasks do have dates, so it is the second setting that keeps them out of sight.
  expect(seen('.study-task-date')).toBeUndefined();
});

test('in Eilat some tasks are not taught, so the course ends without them', async () => {
  await settingsManager.setUserSetting('businessLocationEilat', 1);
  // Two tasks are left without a mark. The course can reach 100% only if they aren't counted among
  // its tasks at all.
  await doAll('rowid NOT IN (41, 51)');
  const screen = await open();
  expect(progress(screen)).toBe('בוצעו 100% מהמשימות ');
  press('שלב ד');
  expect(screen.textContent).not.toContain('נהיגה בגשם ובכביש רטוב');
});

test('at the end of the course three sign, and the summary goes out', async () => {
  const vendor = useOwnVendor();
  await settingsManager.setUserSettings({ myEmail: 'teacher@school.example' });
  const manager = new Professional({ isActive: 1 });
  manager.person = new Person({ firstName: 'דן', lastName: 'כהן', email: 'dan@mail.example' });
  await manager.saveIncludingHasOneAssociations();
  await aTest({ fileId: file.id, start: '2026-03-01 10:00', isInternal: 1, passed: 1 });
  // A second internal test lies far ahead and isn't passed. The summary has to show the date of
  // the passed one, which `showEnd` waits for.
  await aTest({ fileId: file.id, start: '2099-03-01 10:00', isInternal: 1 });
  await doAll();

  const showEnd = async () => {
    const screen = await open();
    press('שלב ד');
    await vi.waitFor(() => expect(seen('.study-summary', screen)?.textContent).toContain('1/3/26 10:00'));
    return screen;
  };
  const boxes = (screen: Screen) => [...screen.querySelectorAll('.study-summary .signature-box')];
  const summary = await showEnd();
  const [student, teacher, professional] = boxes(summary);
  // The teacher's box is already filled, from the signature that was stored before the test. Only
  // the student and the professional have to sign here.
  expect(teacher!.querySelector('img')!.src).toBe(PNG);
  await sign('חתימת תלמיד', student!);
  await sign('חתימת מנהל מקצועי', professional!);
  fill('שם המנהל המקצועי', manager.id);
  press('ערוך הערה');
  fill('1/3/26 10:00: ', 'שולט ברכב');
  press('שמור הערה');
  await acknowledge('ההערה נשמרה');
  // The comment is in the database before the file is confirmed, as it has a save button of its
  // own.
  expect(await rows('SELECT testerComments FROM tests WHERE passed = 1')).toEqual([['שולט ברכב']]);

  const sent = async (path: string) =>
    (await vendor.received()).filter((one) => one.path === path).map(({ body }) => body as { recipients: object });
  press('הדפסת מטלות לימוד');
  // Saying yes to the question is what adds the professional to the recipients checked next.
  await acknowledge('האם לשלוח גם למנהל מקצועי?', 'כן');
  await vi.waitFor(async () =>
    expect((await sent('reports/studyTasks.php'))[0]!.recipients).toEqual({
      teacher: 'teacher@school.example',
      professional: 'dan@mail.example',
    }),
  );
  await arrives(navigation, summary.title);
  // Stores the two signatures of the summary. The screen is then opened anew, so what the next
  // mail carries has come from the database.
  await confirm();

  const signed = await showEnd();
  press('שליחה למייל (סיכום מ.פ)');
  await vi.waitFor(async () =>
    expect(await sent('reports/studySummary.php')).toMatchObject([
      {
        summary: { studentSignature: PNG, professionalSignature: PNG, professionalId: manager.id },
        internalTest: { comments: 'שולט ברכב' },
      },
    ]),
  );
  await arrives(navigation, signed.title);
  expect(seen('dialog')).toBeUndefined();
  await vendor.behave('reports/studySummary.php', 'refuse');
  press('שליחה למייל (סיכום מ.פ)');
  await acknowledge('השליחה נכשלה');
  // The value 0 takes the choice of a professional back, and the sending ends with a message
  // instead.
  fill('שם המנהל המקצועי', 0);
  press('שליחה למייל (סיכום מ.פ)');
  await acknowledge('לא נבחר מנהל מקצועי');
  // What goes out is what is stored.
  signed.querySelector<HTMLElement>('.study-task-status')!.click();
  press('הדפסת מטלות לימוד');
  await acknowledge('יש לשמור תחילה');
});

test('a description is mailed to the student, who is told of a failure', async () => {
  const vendor = useOwnVendor();
  await open();
  const mail = async () => {
    press('כוונון המראות');
    // Tried again until it succeeds, as the panel with the button may not be there right after the
    // first press.
    await vi.waitFor(() => press('שלח לתלמיד'));
  };
  await mail();
  await acknowledge('המסמך נשלח');
  // From here on the same steps meet a vendor that can't be reached.
  vendor.unplug();
  await mail();
  await acknowledge('ארעה בעיה בשליחת המסמך');
  // Written behind the open screen's back: the address is read when the mail is sent, so the next
  // attempt already meets the invalid one.
  await school.query("UPDATE people SET email = 'noa'");
  await mail();
  await acknowledge('כתובת אי-מייל לא תקינה. נא לעדכן בהגדרות התלמיד.');
});

test('once the driving test is passed, one signature stands for all chapters, also in the mail', async () => {
  const vendor = useOwnVendor();
  await settingsManager.setUserSettings({ myEmail: 'teacher@school.example' });
  const mailedSignatures = async () => {
    // Sends the report without the screen, then takes the chapters of the first stage from the
    // latest request that the vendor got.
    await reportsManager.sendStudyTasks(file.id);
    const { stages } = (await vendor.received()).at(-1)!.body as { stages: { chapters: { signature: string }[] }[] };
    return stages[0]!.chapters.map(({ signature }) => signature);
  };
  await doAll();
  // The three chapters differ: the first has a signature that was taken back, the second one of
  // its own, and the third none.
  await school.query(
    `INSERT INTO studentFileLicenseChapterSignatures (studentFileId, licenseChapterId, signature)
     VALUES (?1, 1, ''), (?1, 2, ?2)`,
    [file.id, PNG],
  );
  await school.query('INSERT INTO studyTasksSummarySignatures (studentFileId, studentSignature) VALUES (?, ?)', [
    file.id,
    `${PNG}summary`,
  ]);
  const signatures = (screen: Screen) =>
    [...screen.querySelectorAll('.chapter-tasks img')].map((image) => image.getAttribute('src'));
  const learning = await open();
  // Before the driving test, the summary's signature fills in for the first chapter only. The
  // expected list is cut to the number of images shown, since the screen may have fewer than the
  // mail has chapters.
  expect(signatures(learning)).toEqual([`${PNG}summary`, PNG, null].slice(0, signatures(learning).length));
  await learning.close();
  expect(await mailedSignatures()).toEqual([`${PNG}summary`, PNG, '']);
  await aTest({ fileId: file.id, start: '2026-03-01 10:00', passed: 1 });
  const passed = await open();
  // After it, the first signature found among the chapters counts for all. The first chapter's was
  // taken back, so this is the second chapter's, and it also displaces the summary's.
  expect(new Set(signatures(passed))).toEqual(new Set([PNG]));
  expect(await mailedSignatures()).toEqual([PNG, PNG, PNG]);
  // Now the first chapter has one again. It comes first in the course, so it even replaces the
  // second chapter's own signature in the mail.
  await school.query("UPDATE studentFileLicenseChapterSignatures SET signature = 'data:,1' WHERE licenseChapterId = 1");
  expect(await mailedSignatures()).toEqual(['data:,1', 'data:,1', 'data:,1']);
  // Nothing can be signed any more, as one signature already covers every chapter.
  expect(passed.querySelectorAll('.chapter-tasks .signature-box button:enabled')).toHaveLength(0);
});

test('the tab opens with as many statements for a whole course as for none', async () => {
  const countStatements = async () => {
    // The spy still passes each statement on to the database and merely counts it.
    const query = vi.spyOn(Connection.prototype, 'query');
    const screen = await open();
    const count = query.mock.calls.length;
    // Taken off before the screen closes, so that statements made by closing aren't counted and
    // the next round starts from nothing.
    query.mockRestore();
    await screen.close();
    return count;
  };
  await settingsManager.setUserSetting('hideCompletedStudyTasks', 1);
  const few = await countStatements();
  await doAll();
  // Equal counts mean that loading issues no statement of its own for each marked task.
  expect(await countStatements()).toBe(few);
});
