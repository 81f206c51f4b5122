/*
 * Runs the test editor through screens opened by events and checks what is then stored, shown and
 * sent. Each test starts from an emptied school with one teacher, one vehicle, one agreement and
 * two students. The helpers open an editor, wait until it is gone and read back reasons and
 * messages. Messages are caught by a spy on `window.open`, which all tests share and which is
 * reset before each.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { hear } from '../../../test/heard';
import { anAgreement, aStudent, aTeacher, aTest, at, aVehicle, emptySchool } from '../../../test/school';
import { acknowledge, arrives, openScreen, startScreens } from '../../../test/screens';
import { controllerEvents } from '../../core/events/controllerEvents';
import { eventCentral } from '../../core/events/EventCentral';
import { UserError } from '../../core/UserError';
import { database } from '../../database/Database';
import { settingsManager } from '../../managers/SettingsManager';
import { testersManager } from '../../managers/TestersManager';
import { testsManager } from '../../managers/TestsManager';
import { Entry } from '../../model/Entry';
import { LicenseTask } from '../../model/LicenseTask';
import { Person } from '../../model/Person';
import type { Student } from '../../model/Student';
import { StudentFileLicenseChapterSignature } from '../../model/StudentFileLicenseChapterSignature';
import { StudentFileLicenseTask } from '../../model/StudentFileLicenseTask';
import { Test } from '../../model/Test';
import { Tester } from '../../model/Tester';
import { TestFailureReason } from '../../model/TestFailureReason';
import { findField, type NavigationView, Tab, TabPanel } from '../../platform/ui';
import { fill, press } from '../../platform/ui/testing';
import type { Screen } from '../../ui/Screen';

const { EntryEditRequested, StudentSelected, TestAllocatedPerStudent } = controllerEvents;
/**
 * The expected messages spell out this date and its weekday, Sunday, so a change here has to be
 * made there too.
 */
const DAY = '2031-03-02';
const BY_WHATSAPP = 2;
const DEFINITE = 3;

let navigation: NavigationView;
let noa: Student;
let dan: Student;
const open = vi.spyOn(window, 'open');

beforeEach(async () => {
  // The reset drops both the recorded calls and the return value, so the latter is set again each
  // time. `sent` thus counts from zero in every test.
  open.mockReset().mockReturnValue(window);
  await emptySchool();
  const [teacher, vehicle] = [await aTeacher({ isActive: 1 }), await aVehicle()];
  // `choose` waits for the price of 300 to appear, so that clause and the expectation there belong
  // together.
  const { id: agreementId } = await anAgreement({ agreementType: 1 }, [
    { clauseType: 2, price: 300 },
    { clauseType: 3, price: 150 },
  ]);
  const anybody = (firstName: string) =>
    aStudent({
      agreementId,
      student: { birthDate: at('2005-01-01'), sendSmsOnNewTest: 1, messageType: BY_WHATSAPP },
      person: { firstName, cellPhone: '0501234567' },
      file: { defaultTeacherId: teacher.id, defaultVehicleId: vehicle.id },
    });
  [noa, dan] = [await anybody('נועה'), await anybody('דן')];
  navigation = await startScreens();
});

const fileOf = (student: Student) => student.files.first()!.id;
const edit = ({ id: entryId }: Test, jumpToResult = false): Promise<Screen> =>
  openScreen(navigation, new EntryEditRequested({ entryId, modelName: 'Test', jumpToResult }));
/**
 * Closing comes after the asynchronous saving, hence the wait of up to ten seconds.
 */
const closes = (editor: Screen) => vi.waitFor(() => expect(editor.isDestroyed).toBe(true), 10_000);
/**
 * Decodes each opened address and keeps what follows `text=`. An address without that part yields
 * undefined.
 */
const sent = () => open.mock.calls.map(([address]) => decodeURIComponent(String(address)).split('text=')[1]);
/**
 * Rows come as arrays in the order of the selected columns: test, reason, severity.
 */
const reasonsOf = async () =>
  (await database.query('SELECT testId, failureReasonId, severity FROM testFailureReasons')).rows;

async function choose(student: Student) {
  press('בחר תלמיד');
  // The picker's own list is bypassed: once its screen has arrived, the event for a chosen student
  // is fired on it.
  (await arrives(navigation, 'בחר תלמיד')).fire(new StudentSelected({ studentId: student.id }));
  // The price is filled in some time after the choice. Waiting for it keeps the caller from
  // confirming before the editor has taken over the student.
  await vi.waitFor(() => expect(findField(navigation.activeView!, 'price')?.value).toBe(300));
}

test('a test without a student keeps its changes, then finds its student, who is told; a move is told too', async () => {
  const heard = hear(TestAllocatedPerStudent);
  // A file id of 0 means that no student has the test yet.
  const slot = await aTest({ fileId: 0, start: `${DAY} 10:00`, minutes: 30 });
  // Reads the whole table, which holds a single row here, so the result is a list of one teacher
  // id.
  const teacherOf = () => database.values('SELECT teacherId FROM studentEntries');
  const unused = await edit(slot);
  // The entry is not complete, so the editor has opened no result and the tab for it cannot be
  // used.
  expect(unused.get(Tab, 'test').disabled).toBe(true);
  fill('נקודת איסוף', 'הקניון');
  press('אישור');
  await closes(unused);
  // Without a student the file stays 0, so no allocation is announced and no teacher is entered.
  expect([heard, await teacherOf()]).toEqual([[], [0]]);

  const given = await edit(slot);
  expect(findField(given, 'pickupPlace')!.value).toBe('הקניון');
  await choose(dan);
  press('אישור');
  await closes(given);
  // The message is sent while the editor concludes, which may end after the screen is gone, so it
  // is waited for separately.
  await vi.waitFor(() => expect(sent()).toHaveLength(1));
  expect(sent()[0]).toBe(
    'שלום לך דן לוי ברצוני להזכירך כי בתאריך 02-03-2031  יום ראשון בשעה 10:00, קבענו טסט, נתראה מורה לוי.',
  );
  expect(heard).toMatchObject([{ event: { testId: slot.id } }]);
  // The teacher comes from the defaults of the file that was chosen.
  expect(await teacherOf()).toEqual([dan.files.first()!.defaultTeacherId]);

  const moved = await edit(slot);
  fill('התחלה', new Date(`${DAY} 11:30`));
  press('אישור');
  await closes(moved);
  await vi.waitFor(() => expect(sent()).toHaveLength(2));
  expect(sent()[1]).toContain(
    'מועד הטסט שנקבע ב 02-03-2031 יום ראשון 10:00, השתנה לתאריך 02-03-2031 יום ראשון בשעה 11:30',
  );
  expect(await database.values('SELECT start FROM entries')).toEqual([at(`${DAY} 11:30`)]);
  // Moving the test leaves its file as it was, so the count of allocations stays at one although a
  // second message went out.
  expect(heard).toHaveLength(1);
});

test('a test that nobody has yet is moved from the calendar without getting a teacher', async () => {
  const { id: entryId } = await aTest({ fileId: 0, teacherId: 0, start: `${DAY} 10:00` });
  const moveTo = new Date(`${DAY} 11:30`);
  // No button is pressed in this test: with `moveTo` the request itself has to lead to a saved
  // entry and back to the calendar.
  eventCentral.fire(null, new EntryEditRequested({ entryId, modelName: 'Test', moveTo }));
  await vi.waitFor(async () =>
    expect(await database.values('SELECT start FROM entries')).toEqual([at(`${DAY} 11:30`)]),
  );
  expect(await database.values('SELECT teacherId FROM studentEntries')).toEqual([0]);
  await arrives(navigation, 'יומן');
});

test('who is too young is refused; a driving test is booked all the same where the school wants no check', async () => {
  // Born in 2020, she is 11 on the day of the test in 2031.
  noa.birthDate = at('2020-01-01');
  await noa.save();
  const driving = await aTest({ fileId: fileOf(noa), start: `${DAY} 10:00` });
  const internal = await aTest({ fileId: fileOf(noa), start: `${DAY} 12:00`, isInternal: 1 });
  const editor = await edit(driving);
  press('אישור');
  await acknowledge('אינך רשאי לשבצו לטסט');
  await settingsManager.setUserSetting('checkTestDates', 0);
  // The same editor is confirmed again. The setting is read at each validation, so the change
  // takes effect without reopening.
  press('אישור');
  await closes(editor);
  const other = await edit(internal);
  expect([other.title, findField(other, 'licenseCategory')!.checkVisibility()]).toEqual(['ערוך מבחן פנימי', false]);
  press('אישור');
  // The check of dates is still switched off here, yet the internal test is refused, because that
  // setting is consulted for driving tests only.
  await acknowledge('אינך רשאי לשבצו למ.פ');
  press('חזור');
});

test('a failed test is stored with its reasons and its examiner; what is stored already is seen in short', async () => {
  await settingsManager.setUserSetting('defaultSendSmsForResultTest', 1);
  const taken = await aTest({ fileId: fileOf(noa), start: '2026-03-01 10:00', passed: Test.UNKNOWN });
  const editor = await edit(taken, true);
  // With the result open, the title is the student's name instead of the general one.
  expect(editor.title).toBe('נועה לוי');
  fill('עבר טסט?', Test.FAILED);
  press('אישור');
  // Going back makes `prepare` return false, so nothing is saved and the editor stays open with
  // what was entered.
  await acknowledge('לא הוזנה סיבת כישלון', 'חזור');
  // The names of the reasons are read from the screen, so the test depends on there being two of
  // them, not on what they are called.
  const [first, second] = [...editor.querySelectorAll('.failure-reasons .field-label')].map(
    (label) => label.textContent!,
  );
  fill(first!, DEFINITE);
  fill('שם פרטי', 'רות');
  fill('שם משפחה', 'מזרחי');
  fill('הערות הבוחן', '<b>עצרה</b> באמצע');
  press('אישור');
  await closes(editor);
  await acknowledge('שליחת מסרון על טסט נכשל לתלמיד');
  await vi.waitFor(() => expect(sent()[0]).toMatch(/^שלום נועה לוי אמנם לא הצלחנו/));
  const [[testId, reasonId, severity]] = (await reasonsOf()) as [number[]];
  expect([testId, severity]).toEqual([taken.id, DEFINITE]);

  // Opened again, the stored reasons are summed up in one line and the full list of fields is
  // hidden.
  const again = await edit(taken, true);
  const reasons = again.querySelector<HTMLElement>('.failure-reasons')!;
  expect([again.querySelector('.test-faults')!.textContent, reasons.checkVisibility()]).toEqual([
    expect.stringContaining(`${first} (הפקעת שליטה),`),
    false,
  ]);
  expect(findField(again, 'testerLastName')!.value).toBe('מזרחי');
  // The reasons are changed while the result is unknown. Back at failed, the summary has to show
  // the new choice and not the stored one.
  fill('עבר טסט?', Test.UNKNOWN);
  fill(first!, 0);
  fill(second!, 1);
  fill('עבר טסט?', Test.FAILED);
  expect(again.querySelector('.test-faults')!.textContent).toContain(`${second} (תקין חלקית),`);
  press('אישור');
  await closes(again);
  // A reason that is taken back keeps its row with severity 0, and the new one is added as a
  // second row with severity 1.
  expect(await reasonsOf()).toEqual([
    [taken.id, reasonId, 0],
    [taken.id, expect.any(Number), 1],
  ]);
  // The examiner's names were not changed, so the second save must reuse the stored examiner
  // instead of adding another.
  expect(await database.number('SELECT count(*) FROM testers')).toBe(1);
});

// Trailing spaces and a missing last name are stored as they are. Saving the untouched names must
// still lead to the same examiner and not to a new or an empty one.
test.each([
  ['רות ', 'מזרחי '],
  ['רות', ''],
])('an examiner called "%s" "%s" stays on a test whose comment is changed', async (firstName, lastName) => {
  const tester = new Tester();
  tester.person = new Person({ firstName, lastName });
  await testersManager.saveTester(tester);
  const data = { fileId: fileOf(noa), start: '2026-03-01 10:00', passed: Test.PASSED, testerId: tester.id };
  const editor = await edit(await aTest(data), true);
  fill('הערות הבוחן', 'יפה');
  press('אישור');
  await closes(editor);
  expect(await database.values('SELECT testerId FROM tests')).toEqual([tester.id]);
});

test('when a reason cannot be stored, neither is the result', async () => {
  const taken = await aTest({ fileId: fileOf(noa), start: '2026-03-01 10:00', passed: Test.UNKNOWN });
  const editor = await edit(taken, true);
  fill('עבר טסט?', Test.FAILED);
  fill(editor.querySelector('.failure-reasons .field-label')!.textContent!, 1);
  // The reasons are saved after the test within one transaction. A failure at this point therefore
  // shows whether the result already written is rolled back with them.
  const save = vi
    .spyOn(TestFailureReason.prototype, 'saveIncludingHasOneAssociations')
    .mockRejectedValue(new UserError('המכשיר מלא'));
  press('אישור');
  await acknowledge('המכשיר מלא');
  // With the original method back, the still open editor can be confirmed again and stores both
  // the result and its one reason.
  save.mockRestore();
  expect(await database.values('SELECT passed FROM tests')).toEqual([Test.UNKNOWN]);
  press('אישור');
  await closes(editor);
  expect([await database.values('SELECT passed FROM tests'), (await reasonsOf()).length]).toEqual([[Test.FAILED], 1]);
});

test('a test that was cancelled meanwhile gets no result from its open editor', async () => {
  const taken = await aTest({ fileId: fileOf(noa), start: '2026-03-01 10:00', passed: Test.UNKNOWN });
  const editor = await edit(taken, true);
  fill('עבר טסט?', Test.PASSED);
  // The entry is cancelled behind the open editor, which still shows it as it was loaded.
  await testsManager.changeStatus(taken, Entry.STATUS_CANCELLED);
  press('אישור');
  await acknowledge('הרשומה בוטלה בינתיים');
  // The first press was answered with a notice. The second closes the editor, and the result
  // entered before the notice must not turn up in the database.
  press('אישור');
  await closes(editor);
  expect(await database.values('SELECT passed FROM tests')).toEqual([Test.UNKNOWN]);
});

test('a result is not entered for the student to whom the test went meanwhile, unless it is confirmed for him', async () => {
  const taken = await aTest({ fileId: fileOf(noa), start: '2026-03-01 10:00', passed: Test.UNKNOWN });
  const stored = () => database.values('SELECT passed FROM tests');
  const editor = await edit(taken);
  // The tab is opened by hand here, not by the request. `fill` notes that it is active, so the
  // result is shown again after the reload.
  editor.get(TabPanel).activate('test');
  fill('עבר טסט?', Test.PASSED);
  // Gives the test to the other student directly in the database, so the editor learns of it only
  // when it is confirmed.
  await database.query('UPDATE studentEntries SET studentFileId = ?', [fileOf(dan)]);
  press('אישור');
  await acknowledge('הרשומה עודכנה בינתיים');
  expect([editor.title, await stored()]).toEqual(['דן לוי', [Test.UNKNOWN]]);
  // Reloading has discarded the pass entered for the former student, so it is entered again, now
  // under the new name.
  fill('עבר טסט?', Test.PASSED);
  press('אישור');
  await closes(editor);
  expect(await stored()).toEqual([Test.PASSED]);
});

test('a pass on condition stays one; a pass with all tasks done leaves the first signature', async () => {
  const fileId = fileOf(noa);
  // A single task remains, so one finished record is enough to have all tasks done.
  await database.query('DELETE FROM licenseTasks WHERE rowid > 1');
  // Ties the vehicle to the licence that the remaining task belongs to, found by way of its
  // chapter and stage.
  await database.query(
    'UPDATE vehicles SET licenseId = (SELECT licenseId FROM licenseStages JOIN licenseChapters ON licenseStages.rowid = licenseStageId JOIN licenseTasks ON licenseChapters.rowid = licenseChapterId)',
  );
  const task = (await database.loadRecordsByConfig(LicenseTask, {})).first()!;
  await new StudentFileLicenseTask({ studentFileId: fileId, licenseTaskId: task.id, status: 1 }).save();
  for (const signature of ['', 'first', 'second']) {
    await new StudentFileLicenseChapterSignature({ studentFileId: fileId, signature }).save();
  }
  const signatures = () => database.values('SELECT signature FROM studentFileLicenseChapterSignatures');
  const taken = await aTest({ fileId, start: '2026-03-01 10:00', passed: Test.CONDITION });
  const editor = await edit(taken, true);
  fill('הערות הבוחן', 'בסדר');
  press('אישור');
  await closes(editor);
  // The result is still a pass on condition, for which `save` clears nothing, although all tasks
  // are done.
  expect([await database.values('SELECT passed FROM tests'), await signatures()]).toEqual([
    [Test.CONDITION],
    ['', 'first', 'second'],
  ]);
  const again = await edit(taken, true);
  fill('עבר טסט?', Test.PASSED);
  press('אישור');
  await closes(again);
  // Of the three signatures, '', 'first' and 'second', the first one that is not empty stays and
  // the later one is emptied. No row is deleted.
  expect(await signatures()).toEqual(['', 'first', '']);
});
