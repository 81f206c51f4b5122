/*
 * Runs the editor of a study file on a real store and real screens, with texts in Hebrew. Before a
 * test, a school is set up with one teacher, a retired vehicle that the file uses and an active
 * one that it could use. The tests open the editor by an event, work on its fields as a user
 * would, and then save and reload the file, or look at what the select fields offer. The later
 * tests add teachers and links between teachers and vehicles, which decide what is offered.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { aStudent, aTeacher, at, aVehicle, emptySchool } from '../../../test/school';
import { arrives, openScreen, showScreens } from '../../../test/screens';
import { controllerEvents } from '../../core/events/controllerEvents';
import { chooseLanguage } from '../../core/languages/languages';
import { licensesManager } from '../../managers/LicensesManager';
import { settingsManager } from '../../managers/SettingsManager';
import { sponsorsManager } from '../../managers/SponsorsManager';
import { studentsManager } from '../../managers/StudentsManager';
import { vehiclesManager } from '../../managers/VehiclesManager';
import { Person } from '../../model/Person';
import { Sponsor } from '../../model/Sponsor';
import type { StudentFile } from '../../model/StudentFile';
import type { Teacher } from '../../model/Teacher';
import { Vehicle } from '../../model/Vehicle';
import { VehicleTeacher } from '../../model/VehicleTeacher';
import { Field, findField, type NavigationView, type Panel, SelectField } from '../../platform/ui';
import { fill, press, seen } from '../../platform/ui/testing';

let navigation: NavigationView;
let teacher: Teacher;
let old: Vehicle;
let mazda: Vehicle;
let file: StudentFile;

beforeEach(async () => {
  const school = await emptySchool();
  // The retired vehicle gets a licence with this flag, so the editor shows the course date and
  // number for it. The other vehicle keeps the helper's default licence, for which they are
  // hidden.
  const { rows } = await school.query('SELECT rowid FROM licenses WHERE doesNeedMoreDatesForTest = 1 LIMIT 1');
  teacher = await aTeacher();
  // Being inactive keeps it out of the vehicles offered, though the file still refers to it.
  old = await aVehicle({ description: 'ישן', active: 0, licenseId: Number(rows[0]![0]) });
  mazda = await aVehicle({ description: 'מאזדה' });
  const dates = { theoryDate: at('2026-05-01'), eyeDate: at('2026-04-01'), courseNumber: 12 };
  const course = { defaultTeacherId: teacher.id, defaultVehicleId: old.id, lessonBalance: 80, locationOfForm: 2 };
  file = (await aStudent({ file: { ...course, ...dates } })).files.first()!;
  await chooseLanguage('Hebrew');
  const services = [settingsManager, studentsManager, vehiclesManager, sponsorsManager, licensesManager];
  // The managers are initialised after the records exist and before the screens open, one after
  // the other.
  for (const service of services) await service.init();
  navigation = await showScreens();
});

const edit = (jumpToCard?: 'dates') => {
  const request = { studentFileId: file.id, ...(jumpToCard && { jumpToCard }) };
  return openScreen(navigation, new controllerEvents.StudentFileEditRequested(request));
};
/**
 * Saves through the screen and reads the file back from the store, so the tests compare what was
 * persisted and not the object they hold. The wait matters: reading before the diary is back could
 * come ahead of the save.
 */
const store = async () => {
  press('אישור');
  await arrives(navigation, 'יומן');
  return (await studentsManager.loadStudentFileByIdAndConfig(file.id))!.getData();
};

test('a vehicle out of use stays until another is chosen; dates can be taken back', async () => {
  const editor = await edit();
  const vehicle = editor.get(SelectField<number>, 'defaultVehicleId');
  // The selected vehicle isn't among the options: it is shown only because the stored one is
  // chosen with its own text.
  expect([vehicle.selected?.text, vehicle.options.map(({ text }) => text)]).toEqual(['ישן', ['מאזדה']]);
  const license = () => editor.all(Field).find(({ label }) => label === 'רשיון')!.value;
  expect(license()).not.toBe('');
  press('תאריכים');
  expect(findField(editor, 'courseNumber')!.hidden).toBe(false);
  // Several fields carry a button with this text, so the press is limited to the theory date.
  press('ללא', findField(editor, 'theoryDate'));
  // Spreading the untouched file checks that saving changed nothing but the cleared date, which is
  // stored as 0.
  expect(await store()).toEqual({ ...file.getData(), theoryDate: 0 });

  await edit();
  fill('רכב ברירת מחדל', mazda.id);
  fill('פעיל?', 0);
  press('מועמד לטסט?');
  await vi.waitFor(() => expect(seen('dialog')?.textContent).toContain('התלמיד פעיל'));
  seen('dialog')!.closest<Panel>('.component')!.destroy();
  expect(await store()).toMatchObject({ defaultVehicleId: mazda.id, active: 0, eyeDate: at('2026-04-01') });
  const again = await edit('dates');
  // The stored vehicle is now the one whose licence needs no course number. Hiding the field must
  // not lose its value, so 12 is still expected after the next save.
  expect(findField(again, 'courseNumber')!.hidden).toBe(true);
  expect(await store()).toMatchObject({ defaultVehicleId: mazda.id, courseNumber: 12 });
});

test('a sponsor and a vehicle that are entered while the file is open can be chosen there', async () => {
  const editor = await edit();
  // An entry that isn't saved yet. It has to survive the return to the editor, which renews the
  // options but must not fill the form again.
  fill('יתרת טסטים', 3);
  // Another screen on top puts the editor in the background; going back from it is what makes the
  // editor renew its options.
  await openScreen(navigation, new controllerEvents.AboutRequested());
  await vehiclesManager.saveVehicle(new Vehicle({ description: 'טנדר', active: 1 }));
  const sponsor = new Sponsor();
  sponsor.person = new Person({ firstName: 'קרן' });
  await sponsorsManager.saveSponsor(sponsor);
  press('חזור');
  const offered = (name: string) => editor.get(SelectField<number>, name).options.map(({ text }) => text.trim());
  // The renewal runs in the background after the press, hence the wait.
  await vi.waitFor(() => expect(offered('sponsorId')).toEqual(['(ללא)', 'קרן']));
  expect([offered('defaultVehicleId'), findField(editor, 'testBalance')!.value]).toEqual([['טנדר', 'מאזדה'], 3]);
});

test('a file without a teacher offers all teachers and vehicles, also those entered meanwhile', async () => {
  await aTeacher();
  // With two teachers in the school, the number of teachers no longer keeps the vehicles
  // unfiltered; here it is the missing choice of a teacher that does.
  file.defaultTeacherId = 0;
  await file.save();
  const editor = await edit();
  await openScreen(navigation, new controllerEvents.AboutRequested());
  await vehiclesManager.saveVehicle(new Vehicle({ description: 'טנדר', active: 1 }));
  await aTeacher();
  press('חזור');
  const vehicle = editor.get(SelectField<number>, 'defaultVehicleId');
  await vi.waitFor(() => expect(vehicle.options.map(({ text }) => text)).toEqual(['טנדר', 'מאזדה']));
  // One teacher from the setup, one from before the editor opened and one entered meanwhile.
  expect(editor.get(SelectField<number>, 'defaultTeacherId').options).toHaveLength(3);
  expect(seen('dialog')).toBeUndefined();
});

test('a teacher brings along the vehicles that he may teach on', async () => {
  const other = await aTeacher();
  // This teacher gets no link to a vehicle, which leads to the warning below.
  const without = await aTeacher();
  const hyundai = await aVehicle({ description: 'יונדאי' });
  for (const [teacherId, vehicleId] of [
    [teacher.id, mazda.id],
    [other.id, hyundai.id],
  ] as const) {
    await new VehicleTeacher({ teacherId, vehicleId }).save();
  }
  const editor = await edit();
  const vehicle = editor.get(SelectField<number>, 'defaultVehicleId');
  const offered = () => [vehicle.selected?.text, vehicle.options.map(({ text }) => text)];
  const shows = (...expected: unknown[]) => vi.waitFor(() => expect(offered()).toEqual(expected));
  // The teacher may use only the active vehicle, yet the stored one stays selected because the
  // stored teacher is chosen.
  await shows('ישן', ['מאזדה']);
  fill('מורה ברירת מחדל', other.id);
  // The retired vehicle isn't open to this teacher, so the first one that is takes its place.
  await shows('יונדאי', ['יונדאי']);
  fill('מורה ברירת מחדל', without.id);
  await vi.waitFor(() => expect(seen('dialog')?.textContent).toContain('אין למורה רכבים שמורשה ללמד עליהם'));
  press('אישור');
  // A teacher without vehicles leaves both the options and the selection of the teacher before.
  await shows('יונדאי', ['יונדאי']);
  fill('מורה ברירת מחדל', teacher.id);
  await shows('ישן', ['מאזדה']);
  // What was chosen comes back with its teacher, who may use the other car too.
  await new VehicleTeacher({ teacherId: teacher.id, vehicleId: hyundai.id }).save();
  fill('רכב ברירת מחדל', mazda.id);
  fill('מורה ברירת מחדל', other.id);
  await shows('יונדאי', ['יונדאי']);
  fill('מורה ברירת מחדל', teacher.id);
  await shows('מאזדה', ['יונדאי', 'מאזדה']);
  // A car that both may use stays, and with it the licence that is learned for.
  await new VehicleTeacher({ teacherId: other.id, vehicleId: mazda.id }).save();
  fill('מורה ברירת מחדל', other.id);
  await shows('מאזדה', ['יונדאי', 'מאזדה']);

  // The editor is closed before the file changes underneath it, so the next one loads the new
  // state.
  await editor.close();
  file.defaultVehicleId = 0;
  await file.save();
  await edit();
  // The teacher has vehicles to offer, but a file stored without one must not get the first of
  // them merely by being opened and saved.
  expect(await store()).toMatchObject({ defaultTeacherId: teacher.id, defaultVehicleId: 0 });
  file.defaultTeacherId = without.id;
  await file.save();
  // On the dates tab the teacher field is out of sight, so the same lack of vehicles must pass
  // without a warning.
  await edit('dates');
  expect(seen('dialog')).toBeUndefined();
});
