/*
 * Drives the lesson editor as a user would, filling fields and pressing buttons by their Hebrew
 * labels, and checks what is stored, shown and sent. Before each test an empty school gets one
 * teacher, vehicle, student and reserved lesson; then the managers start and the screens are
 * shown. The tests reach these records through module variables. Saving and changing screens are
 * asynchronous, so small helpers wait for a value, a dialog or a closed screen before the next
 * step. Messages to the student show up as calls of window.open, which is replaced by a spy.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { hear } from '../../test/heard';
import { aLesson, anAgreement, anInvoice, aStudent, aTeacher, at, aVehicle, emptySchool } from '../../test/school';
import { arrives, openScreen, showScreens } from '../../test/screens';
import { calendarEvents } from '../core/events/calendarEvents';
import { controllerEvents } from '../core/events/controllerEvents';
import { eventCentral } from '../core/events/EventCentral';
import { managerEvents } from '../core/events/managerEvents';
import { chooseLanguage } from '../core/languages/languages';
import { database } from '../database/Database';
import { lessonsManager } from '../managers/LessonsManager';
import { licensesManager } from '../managers/LicensesManager';
import { messagesManager } from '../managers/MessagesManager';
import { placesManager } from '../managers/PlacesManager';
import { settingsManager } from '../managers/SettingsManager';
import { studentsManager } from '../managers/StudentsManager';
import { teachersManager } from '../managers/TeachersManager';
import { vehiclesManager } from '../managers/VehiclesManager';
import type { Lesson } from '../model/Lesson';
import { Place } from '../model/Place';
import type { Student } from '../model/Student';
import { StudentFile } from '../model/StudentFile';
import type { Teacher } from '../model/Teacher';
import { Vehicle } from '../model/Vehicle';
import { VehicleTeacher } from '../model/VehicleTeacher';
import { closeTopOverlay, findField, type NavigationView, SelectField } from '../platform/ui';
import { fill, press, seen } from '../platform/ui/testing';
import { PickupPlaceField } from '../ui/PickupPlaceField';
import type { Screen } from '../ui/Screen';

const { EntryEdited, EntryEditRequested, StudentSelected } = controllerEvents;
const { LessonCreated, LessonEdited } = managerEvents;
const DAY = '2031-03-02';
const BY_WHATSAPP = 2;

let navigation: NavigationView;
let teacher: Teacher;
let mazda: Vehicle;
let noa: Student;
let lesson: Lesson;
const open = vi.spyOn(window, 'open');

beforeEach(async () => {
  // The spy lives as long as the module, so its calls and any implementation a test gave it must
  // go, or "not called" would be judged by earlier tests. A returned window stands for one that
  // did open.
  open.mockReset().mockReturnValue(window);
  await chooseLanguage('Hebrew');
  await emptySchool();
  teacher = await aTeacher({ isActive: 1 });
  mazda = await aVehicle({ description: 'מאזדה', licensePlate: 1111111 });
  const { id: agreementId } = await anAgreement({ agreementType: 1, lessonDuration: 45 }, [
    { clauseType: 1, price: 120 },
  ]);
  noa = await aStudent({
    agreementId,
    student: { birthDate: at('2010-01-01'), sendSmsOnNewLesson: 1, messageType: BY_WHATSAPP },
    person: { cellPhone: '0501234567' },
    file: { defaultTeacherId: teacher.id, defaultVehicleId: mazda.id },
  });
  // The start lies 20 seconds past the minute. Expectations below carry the same + 20, so they
  // fail if an untouched start is cut to the whole minute.
  lesson = await aLesson({ ...course(noa), start: at(`${DAY} 10:00`) + 20, status: 1, price: 100 });
  // The records are in place before the managers start. Tests that link or add vehicles afterwards
  // run this again before they open the editor.
  await startServices();
  navigation = await showScreens();
});

/**
 * Takes file, teacher and vehicle from the student's first study file. Tests spread the result
 * first and put what differs after it, because later keys win.
 */
const course = (student: Student) => {
  const { id: fileId, defaultTeacherId: teacherId, defaultVehicleId: vehicleId } = student.files.first()!;
  return { fileId, teacherId, vehicleId };
};

async function startServices() {
  const services = [settingsManager, vehiclesManager, teachersManager, licensesManager, placesManager, messagesManager];
  for (const service of [...services, studentsManager]) await service.init();
}

/**
 * Needs no more than an id, so a test can open a lesson it never loaded, such as the successor
 * that a move has stored.
 */
const edit = ({ id: entryId } = lesson): Promise<Screen> =>
  openScreen(navigation, new EntryEditRequested({ entryId, modelName: 'Lesson' }));
/**
 * A check is repeated every 10 ms until it no longer throws, and its last error fails the test
 * after 10 seconds.
 */
const waitFor = <T>(check: () => T) => vi.waitFor(check, { timeout: 10_000, interval: 10 });
/**
 * Reads from the view on top, not from a given editor. A missing field throws, which inside
 * waitFor just means another try.
 */
const shown = (name: string) => findField(navigation.activeView!, name)!.value;
/**
 * Without a dialog the text counts as empty, so the check fails and is repeated until the dialog
 * is there.
 */
const says = (text: string) => waitFor(() => expect(seen('dialog')?.textContent ?? '').toContain(text));
/** Waits until what is shown above the screen has gone, after doing what closes it. */
async function leave(close: () => void) {
  // The element is remembered before it is closed. Waiting for "no dialog" instead would hang
  // where one question directly follows another.
  const dialog = seen('dialog')!;
  close();
  await waitFor(() => expect(dialog.isConnected).toBe(false));
}
const answer = (choice: string) => leave(() => press(choice));
const closes = (editor: Screen) => waitFor(() => expect(editor.isDestroyed).toBe(true));
const time = (clock: string, day = DAY) => new Date(`${day} ${clock}`);

/** Opens the lesson's editor and chooses another study file of its student there, not confirmed yet. */
async function chooseSecondFile(): Promise<StudentFile> {
  // Id 0 makes the copy a new record with the same teacher, vehicle and other data as the first
  // file.
  const second = await new StudentFile({ ...noa.files.first()!.getData(), id: 0 }).save();
  const files = (await edit()).get(SelectField<StudentFile>, 'studentFile');
  // The value is taken from the field's own options, found by id, since the field holds its own
  // object for the file and not the one just saved.
  files.value = files.options.find(({ value }) => value.id === second.id)!.value;
  return second;
}

/** All lessons as they are stored, in their order. */
async function stored() {
  // Rows come in order of creation: the lesson of beforeEach is row 0 and the successor of a moved
  // lesson comes last. The length is computed from finish and start, which are in seconds, so 2400
  // becomes 40 minutes.
  const { rows } = await database.query(`
    SELECT entries.status, entries.start, entries.finish - entries.start, entries.comment, price, teacherId, vehicleId
    FROM lessons JOIN studentEntries ON studentEntries.rowid = studentEntryId
    JOIN entries ON entries.rowid = entryId ORDER BY lessons.rowid`);
  return rows.map(([status, start, seconds, comment, price, teacherId, vehicleId]) => {
    return { status, start, minutes: Number(seconds) / 60, comment, price, teacherId, vehicleId };
  });
}

test('a comment changes nothing else, though teacher and vehicle are out of use; only its own save closes the editor', async () => {
  const [other, bus] = [await aTeacher({ isActive: 0 }), await aVehicle({ active: 0 })];
  // With the usual 40 minutes this lesson ends after midnight, so the comparison below also covers
  // a finish on the next day.
  const old = await aLesson({
    ...course(noa),
    start: `${DAY} 23:50`,
    teacherId: other.id,
    vehicleId: bus.id,
    price: 80,
  });
  const [, before] = await stored();
  const editor = await edit(old);
  expect(findField(editor, 'chooseStudent')!.disabled).toBe(true);
  // Saves a different lesson while the editor is open. The short pause gives an editor that
  // wrongly reacts to it the time to close.
  await lessonsManager.saveLesson(lesson);
  await new Promise((resolve) => setTimeout(resolve, 20));
  expect(navigation.activeView).toBe(editor);
  fill('הערה', 'שכחה תיק');
  press('אישור');
  // A second press straight after the first, before the save can have finished, must do no harm.
  press('אישור');
  await closes(editor);
  expect((await stored())[1]).toEqual({ ...before, comment: 'שכחה תיק' });
  expect(open).not.toHaveBeenCalled();
});

test('where the agreement sets no price, a lesson costs nothing, and its editor says so', async () => {
  const { id: agreementId } = await anAgreement({ agreementType: 2 }, [{ clauseType: 1, amount: 0, price: 100 }]);
  await database.query('UPDATE studentFileAgreements SET agreementId = ?', [agreementId]);
  // The agreement was exchanged directly in the table, so prices have to be calculated again
  // before the editor reads them.
  await database.calculatingRetroactiveForStudent(noa.id);
  await edit();
  // The two differ on purpose: the stored price is null, while the field shows 0.
  expect([(await stored())[0]?.price, shown('price')]).toEqual([null, 0]);
});

test('a moved lesson stays as a cancelled one; the student hears of the new one once it is stored', async () => {
  const heard = hear(EntryEdited, LessonEdited, LessonCreated);
  const editor = await edit();
  fill('התחלה', time('11:00'));
  fill('משך', 60);
  fill('נקודת איסוף', 'הקניון');
  let isDone = false;
  // Notes at the very moment of sending whether the editor has already been left. A message sent
  // before the lesson was stored would find the editor still active.
  open.mockImplementation(() => {
    isDone = navigation.activeView !== editor;
    return window;
  });
  press('אישור');
  await waitFor(() => expect(open).toHaveBeenCalled());
  expect(isDone).toBe(true);
  const values = { comment: '', teacherId: teacher.id, vehicleId: mazda.id };
  // The old row keeps its time, length and price and changes its status to 3. The new one costs
  // 160, because 45 minutes cost 120 and 120 × 60 / 45 = 160.
  expect(await stored()).toEqual([
    { ...values, status: 3, start: at(`${DAY} 10:00`) + 20, minutes: 40, price: 100 },
    { ...values, status: 1, start: at(`${DAY} 11:00`), minutes: 60, price: 160 },
  ]);
  await waitFor(() => expect(heard.map(({ name }) => name)).toEqual(['EntryEdited', 'LessonEdited', 'LessonCreated']));
  // The text is part of an encoded address, so it is decoded first. The pattern is tied to the end
  // alone, as the address precedes the message; it names the old time, the new time and the pickup
  // place.
  expect(decodeURIComponent(String(open.mock.calls[0]![0]))).toMatch(
    /שלום לך נועה לוי ברצוני להזכירך כי מועד השיעור שנקבע ב 02-03-2031 יום ראשון 10:00, השתנה לתאריך 02-03-2031 יום ראשון בשעה 11:00, נתראה מורה לוי\.נקודת איסוף-הקניון\.$/,
  );
});

test('what was done elsewhere stays where it is, though its open editor was to lengthen it', async () => {
  const editor = await edit();
  fill('משך', 60);
  fill('הערה', 'חניה');
  const place = await placesManager.createPlace(new Place({ name: 'רכבת' }));
  // Changes the test's own copy of the lesson and stores it, so the open editor still holds the
  // earlier state when it is confirmed.
  lesson.getEntry().status = 2;
  await lessonsManager.save(lesson);
  press('אישור');
  await says('הרשומה עודכנה בינתיים');
  await answer('אישור');
  // After the notice the editor shows the lesson as done, with its start locked, yet the comment
  // typed before is not lost.
  expect([findField(editor, 'entryStartTime')?.disabled, shown('comment')]).toEqual([true, 'חניה']);
  // A place is the same one under another name, and nobody enters it twice.
  editor.get(PickupPlaceField).place = place;
  await placesManager.savePlace(Object.assign(place, { name: 'מרכז' }));
  press('אישור');
  await closes(editor);
  // Still a single row with its old start: the comment was saved, but the lesson was not moved.
  expect(await stored()).toMatchObject([{ status: 2, start: at(`${DAY} 10:00`) + 20, comment: 'חניה' }]);
  expect(await database.values('SELECT name FROM places')).not.toContain('רכבת');
});

test('what was done elsewhere keeps its study file, though another one was chosen in its open editor', async () => {
  const second = await chooseSecondFile();
  await lessonsManager.markAsDone(lesson);
  press('אישור');
  await says('הרשומה עודכנה בינתיים');
  expect(await database.values('SELECT studentFileId FROM studentEntries')).not.toContain(second.id);
  await answer('אישור');
});

test('a student or a study file that was deleted meanwhile gets no lesson', async () => {
  const { id: studentId } = await aStudent({ file: { defaultTeacherId: teacher.id, defaultVehicleId: mazda.id } });
  await openScreen(navigation, new calendarEvents.LessonTimesCreationRequested({ dateAndTime: time('12:00') }));
  press('בחר תלמיד');
  // The choice is fired as an event on the list screen once that has arrived, which spares finding
  // and tapping a row.
  (await arrives(navigation, 'בחר תלמיד')).fire(new StudentSelected({ studentId }));
  // The student has to be loaded into the editor before the deletion, or the test would not reach
  // the check made on confirming.
  await waitFor(() => expect(shown('studentFile')).toBeTruthy());
  await database.deletingStudent(studentId);
  press('אישור');
  await says('הרשומה כבר אינה קיימת: תלמיד');
  expect(await stored()).toHaveLength(1);
  await answer('אישור');

  const second = await chooseSecondFile();
  await database.deletingStudentFile(second.id);
  press('אישור');
  await says('הרשומה כבר אינה קיימת: תיק לימוד');
  await answer('אישור');

  const { id } = await aStudent({ file: { defaultTeacherId: teacher.id, defaultVehicleId: mazda.id } });
  press('נועה לוי');
  (await arrives(navigation, 'בחר תלמיד')).fire(new StudentSelected({ studentId: id }));
  // Here the lesson exists already and is to change hands. Again the field must show the other
  // student before he is deleted.
  await waitFor(() => expect(shown('chooseStudent')).toMatchObject({ id }));
  await database.deletingStudent(id);
  press('אישור');
  await says('הרשומה כבר אינה קיימת: תלמיד');
  // Covers the three attempts together: the one student entry there is still belongs to the first
  // file.
  expect(await database.values('SELECT studentFileId FROM studentEntries')).toEqual([noa.files.first()!.id]);
});

test('under a package, a moved lesson and those around it are priced by its new place', async () => {
  const { id: agreementId } = await anAgreement({ agreementType: 2 }, [
    { clauseType: 1, amount: 2, price: 0, priceAfter: 100 },
  ]);
  const dan = await aStudent({ agreementId, student: { birthDate: at('2010-01-01') } });
  for (const day of [3, 4, 5]) {
    await aLesson({ ...course(dan), start: `2031-03-0${day} 10:00`, status: 1, price: day < 5 ? 0 : 100 });
  }
  const prices = () =>
    database.values(`
      SELECT price FROM studentEntries JOIN entries ON entries.rowid = entryId
      WHERE status = 1 AND studentFileId = ${dan.files.first()!.id} ORDER BY start`);
  const move = async (id: number, day: string) => {
    const editor = await edit({ id } as Lesson);
    fill('תאריך', time('10:00', day));
    press('אישור');
    await closes(editor);
  };
  // Now the order is 4th, 5th, 7th: the lesson of the 5th moves up into the package and becomes
  // free, while the moved one is third and costs 100.
  await move(lesson.id + 1, '2031-03-07');
  expect(await prices()).toEqual([0, 0, 100]);
  // The three lessons above have the ids +1 to +3, so +4 is the successor from the first move.
  // Brought to the 2nd, it becomes free, and the lesson of the 5th costs 100 again.
  await move(lesson.id + 4, '2031-03-02');
  expect(await prices()).toEqual([0, 0, 100]);
});

test('what speaks against a new time is asked first, and no lesson is stored when the teacher goes back', async () => {
  // Taken before the next two lessons are added, so it holds one row and is later compared with
  // the first row alone.
  const before = await stored();
  await aLesson({ ...course(noa), start: '2031-03-03 08:00', status: 1 });
  // Without this teacher, the overlap found later comes from the shared vehicle.
  await aLesson({ ...course(noa), start: '2031-03-04 18:20', status: 1, teacherId: 0 });
  // Without this setting the editor stops after the question about the same day and does not look
  // for overlaps.
  await database.executeQuery('UPDATE licenses SET warningOverlap = 1');
  const editor = await edit();
  fill('תאריך', time('10:00', '2031-03-03'));
  fill('נקודת איסוף', 'הקניון');
  press('אישור');
  await says('שים לב לתלמיד יש כבר שיעור היום בשעה 08:00');
  await answer('בטל');
  // A place typed by name is stored before the questions are asked, and it stays when the teacher
  // goes back.
  expect(placesManager.getPlaceByName('הקניון')).toBeDefined();
  // On this date the student, born on 2010-01-01, would be ten. This is a refusal and not a
  // question, so it can merely be acknowledged.
  fill('תאריך', time('00:00', '2020-01-01'));
  press('אישור');
  await says('אינך רשאי לשבץ שיעורים');
  await answer('אישור');
  fill('תאריך', time('18:00', '2031-03-04'));
  fill('התחלה', time('18:00'));
  press('אישור');
  await says('שים לב לתלמיד יש כבר שיעור היום בשעה 18:20');
  await answer('אשר');
  await says('יש חפיפה בזמני שיעור עם אותו רכב ב  18:00 - 18:40');
  // The first question has been accepted and the second is still open: nothing may have been
  // stored in between.
  expect((await stored()).slice(0, 1)).toEqual(before);
  await answer('המשך');
  await closes(editor);
  // The old lesson is cancelled, the two others are untouched, and the successor comes last.
  expect((await stored()).map(({ status }) => status)).toEqual([3, 1, 1, 1]);
});

test('the finish follows, and a length out of bounds is taken back', async () => {
  await edit();
  fill('משך', 721);
  await says('יש להקיש ערך גבוה מ-0 עד 720');
  await answer('אישור');
  expect(shown('duration')).toBe(40);
  // Half minutes count: 23:30 plus 40 minutes 30 seconds gives 00:10:30 on the next day, and the
  // price is 120 × 40.5 / 45 = 108.
  fill('משך', 40.5);
  fill('התחלה', time('23:30'));
  expect(shown('entryFinishTime')).toEqual(new Date('2031-03-03 00:10:30'));
  await waitFor(() => expect(shown('price')).toBe(108));
  fill('משך', null);
  press('אישור');
  await says('משך לא יכול להיות ריק');
  await answer('אישור');
});

test('a lesson that is sent to another hour moves at once; what else was typed waits for the user', async () => {
  // Unlike edit(), this fires the request centrally and with a target time, as when a lesson is
  // sent to another hour from outside the editor.
  const move = (clock: string, entryId = lesson.id) =>
    eventCentral.fire(null, new EntryEditRequested({ entryId, modelName: 'Lesson', moveTo: time(clock) }));
  move('11:00');
  await waitFor(() => expect(open).toHaveBeenCalled());
  const starts = async () => (await stored()).map(({ status, start }) => [status, start]);
  const moved = [
    [3, at(`${DAY} 10:00`) + 20],
    [1, at(`${DAY} 11:00`)],
  ];
  expect(await starts()).toEqual(moved);

  const successor = (await lessonsManager.loadEntryById(lesson.id + 1))!;
  const calendar = navigation.activeView;
  // A second lesson on that day makes the next move raise a question, so it cannot go through
  // unasked.
  const evening = await aLesson({ ...course(noa), start: `${DAY} 19:00`, status: 1 });
  move('12:00', successor.id);
  await says('כבר שיעור היום');
  await answer('בטל');
  await waitFor(() => expect(navigation.activeView).toBe(calendar));
  // Takes the extra lesson out of what stored() lists, so the same two expected rows can be
  // compared again.
  await database.query('DELETE FROM lessons WHERE rowid = ?', [evening.id]);
  expect(await starts()).toEqual(moved);

  const editor = await edit(successor);
  fill('הערה', 'שכחה תיק');
  move('12:00', successor.id);
  await waitFor(() => expect(shown('entryStartTime')).toEqual(time('12:00')));
  // With a comment typed, the move changes the start field alone: the editor stays open and the
  // stored rows are as before.
  expect([navigation.activeView, await starts()]).toEqual([editor, moved]);
});

test('another student brings another file, teacher, vehicle, length and price', async () => {
  const tender = await aVehicle({ description: 'טנדר' });
  const dan = await aStudent({
    person: { firstName: 'דן' },
    file: { defaultVehicleId: tender.id, didAgreementChange: 1 },
  });
  await startServices();
  const editor = await edit();
  press('נועה לוי');
  const list = await arrives(navigation, 'בחר תלמיד');
  // Leaving the list without a choice must keep the present student, whose name is pressed again
  // below.
  press('חזור');
  await closes(list);
  const choose = async () => {
    press('נועה לוי');
    (await arrives(navigation, 'בחר תלמיד')).fire(new StudentSelected({ studentId: dan.id }));
    await says('קביעת רשומה לדן לוי');
  };
  await choose();
  await answer('לא');
  await choose();
  press('כן');
  await waitFor(() => expect(shown('vehicleId')).toBe(tender.id));
  press('אישור');
  await closes(editor);
  // One row with the other student's file: the lesson was handed over, not copied.
  expect(await database.values('SELECT studentFileId FROM studentEntries')).toEqual([dan.files.first()!.id]);
});

test('another student signs for a lesson anew, and gets none that is on an invoice', async () => {
  const dan = await aStudent({ person: { firstName: 'דן' } });
  const giveToDan = async () => {
    press('נועה לוי');
    (await arrives(navigation, 'בחר תלמיד')).fire(new StudentSelected({ studentId: dan.id }));
    await waitFor(() => expect(navigation.activeView!.textContent).toContain('דן לוי'));
    press('אישור');
  };
  const studentEntry = lesson.getStudentEntry();
  const invoice = await anInvoice({ studentId: noa.id, start: `${DAY} 10:00`, sum: 100, withReceipt: true });
  // The signature shows later whether the entry was signed anew, and the invoice is what blocks
  // the first attempt.
  studentEntry.setData({ coronaSignature: 'data:image/png;base64,AA', studentInvoiceId: invoice.id });
  await studentEntry.save();
  const refused = await edit();
  await giveToDan();
  await says('הרשומה מופיעה בחשבונית');
  await answer('אישור');
  press('חזור');
  await closes(refused);

  studentEntry.studentInvoiceId = 0;
  await studentEntry.save();
  const owners = async () => (await database.query('SELECT studentFileId, coronaSignature FROM studentEntries')).rows;
  const before = await owners();
  const given = await edit();
  // Lets the next save fail once. The editor stays open, and the student can be changed back and
  // confirmed again.
  vi.spyOn(lessonsManager, 'save').mockRejectedValueOnce(new Error('full'));
  await giveToDan();
  await says('הנתונים לא נשמרו');
  await answer('אישור');
  press('דן לוי');
  (await arrives(navigation, 'בחר תלמיד')).fire(new StudentSelected({ studentId: noa.id }));
  await waitFor(() => expect(given.textContent).toContain('נועה לוי'));
  press('אישור');
  await closes(given);
  // The failed attempt must not have cost the signature, because the lesson ends with the student
  // who gave it.
  expect(await owners()).toEqual(before);

  const editor = await edit();
  await giveToDan();
  await closes(editor);
  // A handover that succeeds empties the signature, as it came from the previous student.
  expect(await owners()).toEqual([[dan.files.first()!.id, '']]);
});

test('who confirms at once still gets a vehicle of the teacher just chosen', async () => {
  const [other, hyundai] = [await aTeacher(), await aVehicle({ description: 'יונדאי' })];
  await new VehicleTeacher({ teacherId: other.id, vehicleId: hyundai.id }).save();
  await new VehicleTeacher({ teacherId: teacher.id, vehicleId: mazda.id }).save();
  await startServices();
  const editor = await edit();
  await waitFor(() => expect(shown('vehicleId')).toBe(mazda.id));
  fill('מורה', other.id);
  // Confirms without waiting for the vehicle to follow the teacher, so saving has to wait for that
  // itself.
  press('אישור');
  await closes(editor);
  expect(await stored()).toMatchObject([{ teacherId: other.id, vehicleId: hyundai.id }]);
});

test('a lesson has its vehicle again when its teacher is chosen again', async () => {
  const [other, hyundai] = [await aTeacher(), await aVehicle({ description: 'יונדאי' })];
  for (const [teacherId, vehicleId] of [
    [other.id, hyundai.id],
    [teacher.id, hyundai.id],
    [teacher.id, mazda.id],
  ] as const) {
    await new VehicleTeacher({ teacherId, vehicleId }).save();
  }
  await startServices();
  const editor = await edit();
  fill('מורה', other.id);
  await waitFor(() => expect(shown('vehicleId')).toBe(hyundai.id));
  fill('מורה', teacher.id);
  press('אישור');
  await closes(editor);
  expect(await stored()).toMatchObject([{ teacherId: teacher.id, vehicleId: mazda.id }]);
});

test('a vehicle that was entered while the editor was open can be chosen', async () => {
  const editor = await edit();
  await openScreen(navigation, new controllerEvents.AboutRequested());
  // The vehicle is saved while another screen covers the editor, which must offer it on return
  // without changing the chosen one.
  await vehiclesManager.saveVehicle(new Vehicle({ description: 'טנדר', active: 1 }));
  press('חזור');
  const vehicle = editor.get(SelectField<number>, 'vehicleId');
  await waitFor(() => expect(vehicle.options.map(({ text }) => text)).toContain('טנדר'));
  expect(vehicle.value).toBe(mazda.id);
});

test('the study file tells what would change, also for a lesson without a vehicle, and brings the fields in line', async () => {
  const bare = await aLesson({ ...course(noa), start: `${DAY} 12:00`, vehicleId: 0, status: 1, price: 100 });
  const editor = await edit(bare);
  const changes = async () => {
    press('השדות שישתנו');
    await waitFor(() => expect(seen('dialog')).toBeDefined());
    const lines = [...seen('dialog')!.querySelectorAll('p')].map(({ textContent }) => textContent);
    await leave(closeTopOverlay);
    return lines;
  };
  // The lesson has 40 minutes, price 100 and no vehicle; the file stands for 45 minutes, 120 and
  // its default vehicle, so three lines are expected.
  expect(await changes()).toEqual(['המחיר ישתנה מ100 ל120', 'הרכב ישתנה מללא ל1111111', 'משך ישתנה מ-40ל-45']);
  press('עדכן שדות');
  await waitFor(() => expect(shown('price')).toBe(120));
  expect(await changes()).toEqual(['אין שדות לעדכון']);
  press('אישור');
  await closes(editor);
  expect((await stored())[1]).toMatchObject({ price: 120, minutes: 45, vehicleId: mazda.id });
});

test('a new lesson begins at the time that was tapped and needs a student', async () => {
  const dateAndTime = time('14:00', '2031-03-04');
  const editor = await openScreen(navigation, new calendarEvents.LessonTimesCreationRequested({ dateAndTime }));
  press('אישור');
  await says('יש לבחור תלמיד');
  await answer('אישור');
  press('בחר תלמיד');
  (await arrives(navigation, 'בחר תלמיד')).fire(new StudentSelected({ studentId: noa.id }));
  await waitFor(() => expect(shown('price')).toBe(120));
  fill('התחלה', time('15:00'));
  press('אישור');
  await closes(editor);
  // The notice about expired dates comes after the editor has closed, when the lesson is already
  // stored.
  await says('פגי תוקף');
  await answer('אישור');
  expect((await stored())[1]).toMatchObject({ status: 1, start: at('2031-03-04 15:00'), minutes: 45, price: 120 });
  expect(open).not.toHaveBeenCalled();
});

test('a credit limit reckons with the whole length of a new lesson', async () => {
  // What is reserved already costs 100: there is room for a usual lesson, but for none of twice the length.
  await database.query('UPDATE students SET obligo = 2, obligoSum = 250 WHERE rowid = ?', [noa.id]);
  const dateAndTime = time('12:00');
  await openScreen(navigation, new calendarEvents.LessonTimesCreationRequested({ dateAndTime }));
  press('בחר תלמיד');
  (await arrives(navigation, 'בחר תלמיד')).fire(new StudentSelected({ studentId: noa.id }));
  // The usual length and price must have arrived first, so that the 90 minutes are typed over
  // settled values.
  await waitFor(() => expect(shown('price')).toBe(120));
  fill('משך', 90);
  await waitFor(() => expect(shown('price')).toBe(240));
  press('אישור');
  // 90 minutes cost 240, and with the 100 already reserved that makes 340, which is 90 over the
  // limit of 250. The characters around the amount are Unicode direction isolates, which keep it
  // in order within Hebrew text.
  await says('התלמיד יחרוג ב-\u206690₪\u2069 מסכום האובליגו');
  await answer('אישור');
  expect(await stored()).toHaveLength(1);
});

test('only whom a lesson comes to is asked about his credit limit', async () => {
  const dan = await aStudent({ student: { birthDate: at('2010-01-01') }, file: { defaultVehicleId: mazda.id } });
  await studentsManager.init();
  // Applies to both students, so the first one's edits below pass although a limit is set for him
  // too.
  await database.query('UPDATE students SET obligo = 2');
  const edited = await edit();
  fill('הערה', 'שכחה תיק');
  press('אישור');
  await closes(edited);
  const moved = await edit();
  fill('התחלה', time('11:00'));
  press('אישור');
  await closes(moved);

  const given = await edit({ id: lesson.id + 1 } as Lesson);
  press('נועה לוי');
  (await arrives(navigation, 'בחר תלמיד')).fire(new StudentSelected({ studentId: dan.id }));
  await waitFor(() => expect(navigation.activeView).toBe(given));
  press('אישור');
  await says('לא ניתן לקבוע: התלמיד יחרוג');
  await answer('אישור');
  // The comment and the move went through, the handover did not: one cancelled lesson and its
  // successor.
  expect((await stored()).map(({ status }) => status)).toEqual([3, 1]);
});
