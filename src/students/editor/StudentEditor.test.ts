/*
 * Drives the student editor as a user would: fields are filled and buttons pressed by their Hebrew
 * labels, boxes are answered, and what was stored is then loaded and compared. Before each test a
 * new school gets a teacher and a vehicle, and the screens are shown afresh. Checks and saves run
 * asynchronously, so the tests wait for a screen, a box or a state before they take the next step.
 */
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { hear } from '../../../test/heard';
import { aLesson, aStudent, aTeacher, at, aVehicle, emptySchool } from '../../../test/school';
import { arrives, openScreen, rowsOf, showScreens, tapRow } from '../../../test/screens';
import { controllerEvents } from '../../core/events/controllerEvents';
import { eventCentral } from '../../core/events/EventCentral';
import { chooseLanguage } from '../../core/languages/languages';
import type { database } from '../../database/Database';
import { agreementsManager } from '../../managers/AgreementsManager';
import { licensesManager } from '../../managers/LicensesManager';
import { placesManager } from '../../managers/PlacesManager';
import { settingsManager } from '../../managers/SettingsManager';
import { studentsManager } from '../../managers/StudentsManager';
import { vehiclesManager } from '../../managers/VehiclesManager';
import { Person } from '../../model/Person';
import { Place } from '../../model/Place';
import type { Vehicle } from '../../model/Vehicle';
import {
  DigitsField,
  findField,
  getFieldValue,
  type NavigationView,
  RadioField,
  SelectField,
  Tab,
  TabPanel,
} from '../../platform/ui';
import { fill, press, seen } from '../../platform/ui/testing';
import { StudentCardEntry } from '../card/StudentCardEntry';

const { ShowStudentCardRequested, StudentCreated, StudentCreationRequested, StudentEditRequested } = controllerEvents;
/**
 * Valid by its check digit: weighted 1 and 2 in turn, the digits give 1, 4, 3, 8, 5, 3, 7, 7 and
 * 2, together 40, a multiple of ten. The 123456789 refused below gives 47.
 */
const ID_NUM = '123456782';

let school: typeof database;
let navigation: NavigationView;
let vehicle: Vehicle;

beforeEach(async () => {
  school = await emptySchool();
  const { person } = await aTeacher();
  // A valid number that is already taken, for the tests that give a student the same one.
  person!.idNum = 18;
  await person!.save();
  vehicle = await aVehicle({ description: 'מאזדה' });
  await chooseLanguage('Hebrew');
  // The managers start one after the other, once the records are stored and the language is
  // chosen; the screens come last.
  const services = [settingsManager, studentsManager, vehiclesManager, placesManager, licensesManager];
  for (const service of services) await service.init();
  navigation = await showScreens();
});

/** Presses a button of the box or list that says so. */
const answers = async (expected: string, answer: string) => {
  // Looks for the expected text and not for just any box; a failed expectation makes `waitFor` try
  // again.
  const box = await vi.waitFor(() => {
    const found = seen('dialog');
    expect(found?.textContent).toContain(expected);
    return found!;
  });
  // Pressed inside the box only, as the screen behind it may have a button with the same label.
  press(answer, box);
  // The box has to be gone, or the next call could find it instead of its own.
  await vi.waitFor(() => expect(box.isConnected).toBe(false));
};
const isOpen = (tab: string) => !navigation.activeView!.get(Tab, tab).disabled;
const load = async () =>
  (
    await studentsManager.loadStudentsByConfig({
      associations: {
        person: {},
        place: { optional: true },
        studentLicense: {},
        studentFile: { associations: { studentFileAgreement: {} } },
      },
    })
  ).records;

// One message is shown at a time although more is wrong: the sex is asked for while the identity
// number and the names are missing too. Each step mends one thing and so reaches the next check.
test('a new student is refused until all is right, and is then stored with a study file', async () => {
  const heard = hear(StudentCreated);
  const editor = await openScreen(navigation, new StudentCreationRequested());
  const refuses = async (message: string) => {
    press('אישור');
    await answers(message, 'אישור');
  };
  await refuses('יש לבחור מין');
  editor.all(RadioField)[1]!.checked = true;
  fill('טלפון', '050-1234567');
  await refuses('מספרי טלפון צריכים להכיל רק ספרות');
  fill('טלפון', '0501234567');
  // Reckoned from the current year, so that the student is fourteen whenever the test runs. The
  // date may also be left out, and is then stored as 0.
  fill('לידה', new Date(new Date().getFullYear() - 14, 0, 1));
  await refuses('תאריך לידה שגוי');
  fill('לידה', null);
  for (const idNum of ['', '123456789', '212-12']) {
    fill('ת.ז*', idNum);
    await refuses('מספר תעודת זהות אינו תקין');
  }
  // The teacher's number passes the check of its digits, so the refusal moves on to the names. But
  // it is taken, and the files stay closed until another is entered.
  fill('ת.ז*', '18');
  await refuses('יש להזין שם פרטי');
  fill('שם פרטי*', 'נועה');
  await refuses('יש להזין שם משפחה');
  fill('שם משפחה*', 'כהן');
  expect(isOpen('files')).toBe(false);
  fill('ת.ז*', ID_NUM);
  await vi.waitFor(() => expect(isOpen('files')).toBe(true));
  // The blanks around the nickname are gone once it is stored.
  fill('כינוי', ' נונו ');
  press('שונות');
  fill('מאזן פתיחה:', -150);
  fill('נקודת איסוף', 'תחנת הרכבת');
  press('אישור');
  await answers('בחר הסכם', 'הסכם רגיל');
  await answers('האם ברצונך להזין תאריכים לתיק הלימוד?', 'לא');
  await arrives(navigation, 'יומן');

  const [student, ...others] = await load();
  expect(others).toEqual([]);
  expect(student).toMatchObject({ existingBalance: -150, birthDate: 0, place: { name: 'תחנת הרכבת' } });
  expect(student!.person).toMatchObject({
    firstName: 'נועה',
    nickName: 'נונו',
    gender: 1,
    idNum: 123456782,
    cellPhone: '0501234567',
  });
  const [file] = student!.files;
  // No vehicle was picked; the file has taken the one the school has.
  expect(file).toMatchObject({ active: 1, defaultVehicleId: vehicle.id });
  expect(file!.studentFileAgreements.first()).toMatchObject({ agreementId: 1, expirationDate: 9999999999 });
  expect(studentsManager.getActiveStudents().getCount()).toBe(1);
  expect(heard.map(({ event }) => event.studentId)).toEqual([student!.id]);
});

async function enterNewStudent(): Promise<void> {
  const editor = await openScreen(navigation, new StudentCreationRequested());
  editor.all(RadioField)[0]!.checked = true;
  fill('ת.ז*', ID_NUM);
  fill('שם פרטי*', 'דן');
  fill('שם משפחה*', 'לוי');
}

// Confirming the dates leads back to the personal fields, and confirming those stores the city in
// the same student. That second save is a change, so the creation is heard only once.
test('after the first save one may go on to the dates, and then still store changes', async () => {
  const heard = hear(StudentCreated);
  await enterNewStudent();
  fill('אי-מייל', 'dan@example.com');
  press('אישור');
  await answers('בחר הסכם', 'הסכם רגיל');
  // Asked because there is an e-mail address; the first test enters none and goes straight to the
  // dates.
  await answers('האם ברצונך לשלוח מכתב לתלמיד החדש?', 'לא');
  await answers('האם ברצונך להזין תאריכים לתיק הלימוד?', 'כן');
  const shows = async (name: string) => {
    // The title is the student's name in both places, so a field has to tell which of them is
    // shown.
    await vi.waitFor(() => expect(findField(navigation.activeView!, name)).toBeDefined());
    await arrives(navigation, 'דן לוי');
  };
  await shows('theoryDate');
  fill('תאוריה', new Date(2026, 4, 1));
  press('אישור');
  await shows('city');
  fill('עיר', 'חיפה');
  press('אישור');
  await arrives(navigation, 'יומן');
  const [student, ...others] = await load();
  expect(others).toEqual([]);
  expect(student!.person!.city).toBe('חיפה');
  expect(student!.files.first()!.theoryDate).toBe(at('2026-05-01'));
  expect(heard).toHaveLength(1);
});

test('a stored student stays in the one editor: the next new student gets another, and the card opens where it is', async () => {
  await enterNewStudent();
  const first = navigation.activeView;
  press('אישור');
  await answers('בחר הסכם', 'הסכם רגיל');
  await answers('האם ברצונך להזין תאריכים לתיק הלימוד?', 'כן');
  await vi.waitFor(() => expect(findField(navigation.activeView!, 'theoryDate')).toBeDefined());
  await arrives(navigation, 'דן לוי');

  const next = await openScreen(navigation, new StudentCreationRequested());
  expect([next === first, getFieldValue(next, 'firstName')]).toEqual([false, '']);
  const [student] = await load();
  const below = navigation.views.length;
  eventCentral.fire(null, new ShowStudentCardRequested({ studentId: student!.id }));
  // The first editor lies below the new one. It comes forward instead of being opened again, so
  // the number of views stays the same.
  await vi.waitFor(() => expect(navigation.activeView).toBe(first));
  expect(navigation.views).toHaveLength(below);
  expect(navigation.activeView!.get(TabPanel).activeTab?.name).toBe('card');
  await arrives(navigation, 'דן לוי');

  // Covers the card while a lesson is stored. Once the view above is popped, the card has to show
  // that lesson without being asked for again.
  await openScreen(navigation, new StudentCreationRequested());
  expect(first!.all(StudentCardEntry)).toEqual([]);
  await aLesson({ fileId: student!.files.first()!.id, start: '2026-03-01 09:00' });
  await navigation.pop();
  await vi.waitFor(() => expect(first!.all(StudentCardEntry)).toHaveLength(1));
});

test('who leaves while the save begins is asked nothing more', async () => {
  // The spy still calls the real method and only tells when the save has come as far as the
  // agreements. The manager is shared between tests, so the spy is taken off even after a failure.
  const loadAgreements = vi.spyOn(agreementsManager, 'loadActiveAgreementsForPicker');
  onTestFinished(() => loadAgreements.mockRestore());
  await enterNewStudent();
  press('אישור');
  // Pressed without waiting, while the save is still under way.
  press('חזור');
  await vi.waitFor(() => expect(loadAgreements).toHaveResolved());
  // Gives a box one turn of the event loop to appear; without it the next check could pass too
  // early.
  await new Promise((resolve) => setTimeout(resolve));
  expect(seen('dialog')).toBeUndefined();
  expect(await load()).toEqual([]);
});

test('a student that is stored as it was shown stays the same, and an identity number belongs to one person', async () => {
  const person = { firstName: 'דנה', lastName: 'בר', idNum: 123456782, gender: 1, cellPhone: '0500000001', zipCode: 3 };
  const details = { existingBalance: 80, birthDate: at('2008-02-03'), obligo: 2, messageType: 2, glasses: 1 };
  // As a professional, who may be entered with anybody's number.
  await new Person({ idNum: person.idNum }).save();
  const student = await aStudent({ person, student: details, file: { defaultVehicleId: vehicle.id } });
  const before = await load();
  await openScreen(navigation, new StudentEditRequested({ studentId: student.id }));
  await vi.waitFor(() => expect([isOpen('files'), isOpen('licenses')]).toEqual([true, true]));
  // The teacher's number closes the files and is refused on saving. Once the old number is typed
  // again, saving must leave every value as it was loaded before.
  fill('ת.ז*', '18');
  await vi.waitFor(() => expect(isOpen('files')).toBe(false));
  press('אישור');
  await answers('ת.ז. קיימת במערכת', 'אישור');
  fill('ת.ז*', '123456782');
  press('אישור');
  await arrives(navigation, 'יומן');
  const data = (students: typeof before) => students.map((one) => one.getData(true));
  expect(data(await load())).toEqual(data(before));
});

// An empty number is refused for a new student, but not for one stored with 0: the field shows
// that as empty, and it stays 0 after saving.
test('who came without an identity number, from an older school, can still be changed', async () => {
  const student = await aStudent({ person: { idNum: 0 }, file: { defaultVehicleId: vehicle.id } });
  const editor = await openScreen(navigation, new StudentEditRequested({ studentId: student.id }));
  await vi.waitFor(() => expect(editor.get(DigitsField, 'idNum').value).toBe(''));
  fill('עיר', 'עכו');
  press('אישור');
  await arrives(navigation, 'יומן');
  expect((await load())[0]!.person).toMatchObject({ idNum: 0, city: 'עכו' });
});

test('a student holds no licence twice; those removed are only marked', async () => {
  const student = await aStudent({ person: { idNum: 123456782 }, file: { defaultVehicleId: vehicle.id } });
  const editLicenses = async () => {
    const editor = await openScreen(navigation, new StudentEditRequested({ studentId: student.id }));
    await vi.waitFor(() => expect(isOpen('licenses')).toBe(true));
    press('דרגות רשיון');
    // Looks the lines up anew at each call, as they come and go during the test.
    return () => editor.all(SelectField<number>).filter(({ name }) => name === 'licenseSelectfield');
  };
  let lines = await editLicenses();
  for (const count of [1, 2, 3]) {
    press('הוסף');
    await new Promise((resolve) => setTimeout(resolve));
    expect(lines()).toHaveLength(count);
  }
  lines()[0]!.value = 2;
  lines()[1]!.value = 2;
  await answers('לא ניתן ליצור רשומות כפולות', 'אישור');
  // The second line falls back to the empty choice it had before.
  expect(lines().map(({ value }) => value)).toEqual([2, 0, 0]);
  lines()[1]!.value = 4;
  press('אישור');
  await arrives(navigation, 'יומן');

  lines = await editLicenses();
  press('הסר רשיון', lines()[0]);
  // With the first line gone, index 0 is the one that held 4. It may take 2, since the line that
  // held it was removed.
  lines()[0]!.value = 2;
  press('אישור');
  await arrives(navigation, 'יומן');
  const stored = await school.query('SELECT licenseId, isDeleted FROM studentLicense ORDER BY rowid');
  // The line left empty was never stored. The removed record is kept and marked, and the other has
  // changed from 4 to 2.
  expect(stored.rows).toEqual([
    [2, 1],
    [2, 0],
  ]);
});

test('study files are added with the dates of the last one, and deleted but for the only one', async () => {
  const file = { defaultVehicleId: vehicle.id, theoryDate: at('2026-05-01'), courseNumber: 7 };
  const student = await aStudent({ person: { idNum: 123456782 }, file });
  const editor = await openScreen(navigation, new StudentEditRequested({ studentId: student.id }));
  await vi.waitFor(() => expect(isOpen('files')).toBe(true));
  press('תיקי לימוד');
  const remove = async () => {
    await tapRow(editor, 'תיק לימוד מאזדה פעיל');
    press('מחק', seen('dialog'));
  };
  await remove();
  // Refused while there is a single file. The same steps succeed after a second one is added,
  // although the file that remains is inactive.
  await answers('לא ניתן למחוק תיק לימוד יחיד', 'אישור');
  press('הוסף');
  await answers('בחר הסכם', 'הסכם רגיל');
  await answers('האם ברצונך להעתיק תאריכים מתיק לימוד קודם?', 'כן');
  await vi.waitFor(() => expect(navigation.views).toHaveLength(3));
  await arrives(navigation, student.getFormattedName());
  fill('פעיל?', 0);
  press('אישור');
  await vi.waitFor(() => expect(navigation.activeView).toBe(editor));
  await vi.waitFor(() => expect(rowsOf(editor)).toEqual(['תיק לימוד מאזדה פעיל', 'תיק לימוד מאזדה לא פעיל']));
  const [, added] = (await load())[0]!.files;
  // Only the dates are copied: the course number 7 of the first file is not.
  expect(added).toMatchObject({ theoryDate: at('2026-05-01'), courseNumber: 0, active: 0 });
  await remove();
  await vi.waitFor(() => expect(rowsOf(editor)).toEqual(['תיק לימוד מאזדה לא פעיל']));
});

test('a pickup place is entered, renamed and deleted from the field that names it', async () => {
  // A place that has the name already. The one entered below is a record of its own, so renaming
  // and deleting it must leave this one as it is.
  const namesake = await placesManager.savePlace(new Place({ name: 'גן' }));
  const student = await aStudent({ person: { idNum: 123456782 }, file: { defaultVehicleId: vehicle.id } });
  const editor = await openScreen(navigation, new StudentEditRequested({ studentId: student.id }));
  press('שונות');
  const shows = (text: string) =>
    vi.waitFor(() => expect([navigation.activeView, findField(editor, 'pickupPlace')!.value]).toEqual([editor, text]));
  await shows('');
  press('נקודת איסוף חדשה');
  await arrives(navigation, 'צור נקודת איסוף');
  fill('שם', 'גן');
  press('אישור');
  await shows('גן');
  press('ערוך נקודת איסוף');
  await arrives(navigation, 'ערוך נקודת איסוף');
  fill('שם', 'גן העיר');
  press('אישור');
  await shows('גן העיר');
  press('ערוך נקודת איסוף');
  await arrives(navigation, 'ערוך נקודת איסוף');
  press('מחק');
  await shows('');
  press('בחר מרשימה...');
  await answers('קניון', 'קניון');
  press('אישור');
  await arrives(navigation, 'יומן');
  expect((await load())[0]!.place?.name).toBe('קניון');
  expect(placesManager.getPlaceById(namesake.id)?.name).toBe('גן');
});

test('a pickup place whose name a phone completed with a blank stays the same one', async () => {
  const student = await aStudent({ person: { idNum: 123456782 }, file: { defaultVehicleId: vehicle.id } });
  const place = await placesManager.savePlace(new Place({ name: 'גן ' }));
  await openScreen(navigation, new StudentEditRequested({ studentId: student.id }));
  press('שונות');
  press('בחר מרשימה...');
  await answers('גן', 'גן');
  press('אישור');
  await arrives(navigation, 'יומן');
  // The ids are compared, as a second place made without the blank would look much the same by
  // name.
  expect((await load())[0]!.pickupPlaceId).toBe(place.id);
});

test('only a student without entries can be deleted', async () => {
  const student = await aStudent({ person: { idNum: 123456782 }, file: { defaultVehicleId: vehicle.id } });
  const lesson = await aLesson({ fileId: student.files.first()!.id, start: '2026-03-01 09:00' });
  await openScreen(navigation, new StudentEditRequested({ studentId: student.id }));
  press('מחק');
  await answers('לא ניתן למחוק תלמיד זה', 'אישור');
  // The entry is marked and not taken out of the table; that is enough for it to stand in the way
  // no longer.
  lesson.studentEntry!.entry!.isDeleted = 1;
  await lesson.studentEntry!.entry!.save();
  press('מחק');
  await answers('הינך עומד למחוק תלמיד  נועה לוי', 'אישור');
  await arrives(navigation, 'יומן');
  expect(await load()).toEqual([]);
});
