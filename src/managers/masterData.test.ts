/*
 * Runs the managers of students of other schools, places, examiners, professionals and agreements
 * against the database that is emptied before each test. Records go in through a manager's save or
 * create method and are then looked up in its pickers, by name or by id, so the tests cover both
 * what is stored and what the manager keeps at hand. The last test also drives a dialog on the
 * page, where the manager's promise waits for a button.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { anAgreement, aStudent, emptySchool } from '../../test/school';
import { database } from '../database/Database';
import { OtherStudent } from '../model/OtherStudent';
import { Person } from '../model/Person';
import { Place } from '../model/Place';
import { Professional } from '../model/Professional';
import { Tester } from '../model/Tester';
import { press, seen } from '../platform/ui/testing';
import { AgreementsManager } from './AgreementsManager';
import { OtherStudentsManager } from './OtherStudentsManager';
import { peopleManager } from './PeopleManager';
import { PlacesManager } from './PlacesManager';
import { ProfessionalManager } from './ProfessionalManager';
import { TestersManager } from './TestersManager';

beforeEach(emptySchool);

const texts = (options: readonly { text: string }[]) => options.map(({ text }) => text);
/**
 * Gives a record a fresh person and returns the same object, so it can be wrapped around a
 * constructor call. The identity number is 123 for every record, which the lookup of persons
 * relies on.
 */
const named = <R extends { person?: Person }>(record: R, firstName: string, lastName = 'לוי'): R => {
  record.person = new Person({ firstName, lastName, idNum: 123 });
  return record;
};

test('other schools’ students stay at hand while they are active', async () => {
  const manager = new OtherStudentsManager();
  await manager.init();
  expect(texts(manager.getOtherStudentsForPicker())).toEqual(['ללא תלמיד']);
  const student = await manager.saveOtherStudent(named(new OtherStudent({ teacherOtherStudentId: 7 }), 'תמר'));
  await manager.saveOtherStudent(named(new OtherStudent(), 'אבי'));
  // The students were saved with תמר first, yet אבי leads: the picker sorts by name. The entry for
  // no student also has a shorter text than it had in the empty list.
  expect(texts(manager.getOtherStudentsForPicker())).toEqual(['ללא', 'אבי לוי', 'תמר לוי']);
  expect(manager.getOtherStudentByName('תמר לוי')).toBe(student);
  expect(manager.getTeacherOtherStudentIdByOtherStudentId(student.id)).toBe(7);
  student.isActive = 0;
  await manager.saveOtherStudent(student);
  expect(manager.getOtherStudentById(student.id)).toBeUndefined();
  expect(await manager.loadOtherStudentsForSelectField()).toMatchObject([
    { text: '(ללא)', value: '' },
    { text: 'אבי לוי' },
  ]);
  // Both students carry the number 123, and the person of the first one saved is expected. That
  // student is inactive by now, so a person is found whether or not the student is still offered.
  expect(await peopleManager.doesPersonExist(123)).toBe(student.personId);
  expect(await peopleManager.doesPersonExist(124)).toBeFalsy();
});

test('pickup places', async () => {
  // The expected lists below name every place, so the table has to be empty before the manager
  // reads it.
  await database.query('DELETE FROM places');
  const manager = new PlacesManager();
  await manager.init();
  const place = await manager.createPlace(new Place({ name: 'הקניון' }));
  // A name may occur twice. Both places are listed, and a lookup by name gives the one created
  // first.
  await manager.createPlace(new Place({ name: 'הקניון' }));
  expect(texts(manager.getPlacesForPicker())).toEqual(['ללא', 'הקניון', 'הקניון']);
  expect(manager.getPlaceByName('הקניון')).toBe(place);
  place.name = 'התחנה';
  await manager.savePlace(place);
  expect(manager.getPlaceById(place.id)?.name).toBe('התחנה');
  expect(await manager.deletingPickupPlace(place.id)).toBe(place);
  expect(texts(manager.getPlacesForPicker())).toEqual(['ללא', 'הקניון']);
  // A second manager starts from what is stored, so its count of one shows that the deletion
  // reached the database and not just the first manager's list.
  const later = new PlacesManager();
  await later.init();
  expect(later.getPlaces().getCount()).toBe(1);
});

test('examiners', async () => {
  const manager = new TestersManager();
  await manager.init();
  const tester = await manager.createTester(named(new Tester(), 'רות', 'כהן'));
  await manager.createTester(named(new Tester(), 'דוד', 'כהן'));
  expect(texts(manager.getTestersForPicker())).toEqual(['דוד כהן', 'רות כהן']);
  expect(manager.getTesterByName('רות', 'כהן')).toBe(tester);
  // Both parts of the name must match; an empty last name doesn't stand for any last name.
  expect(manager.getTesterByName('רות', '')).toBeUndefined();
  // The new name changes the order: as רות the examiner stood after דוד, as אסתר before him.
  // Saving therefore has to bring the sorted list up to date as well.
  tester.person!.firstName = 'אסתר';
  await manager.saveTester(tester);
  expect(texts(manager.getTestersForPicker())).toEqual(['אסתר כהן', 'דוד כהן']);
  await manager.deletingTester(tester.id);
  expect(manager.getTesters().getCount()).toBe(1);
});

test('professionals of both types share one store', async () => {
  const manager = new ProfessionalManager();
  await manager.init();
  const { TYPE_PROFESSIONAL, TYPE_TEACHER_OTHER_STUDENT } = Professional;
  const owner = await manager.saveProfessional(named(new Professional({ type: TYPE_PROFESSIONAL }), 'משה'));
  const teacher = await manager.saveProfessional(named(new Professional({ type: TYPE_TEACHER_OTHER_STUDENT }), 'יעל'));
  const shown = manager.getProfessionals();
  // Going through the store yields the professional alone, while its count below is two, since the
  // teacher is held there too. Code that needs the number shown can't take it from `getCount()`.
  expect([...shown]).toEqual([owner]);
  expect(manager.getNumberOfTeachersOtherStudent()).toBe(1);
  expect(shown.getCount()).toBe(2);
  expect(texts(await manager.loadProfessionalsForSelectField())).toEqual(['(ללא)', 'משה לוי']);
  expect(texts(await manager.loadTeachersOtherStudentForSelectField())).toEqual(['(ללא)', 'יעל לוי']);
  teacher.isActive = 0;
  await manager.saveProfessional(teacher);
  expect(manager.getProfessionalById(teacher.id)).toBeUndefined();
});

test('one agreement is the default', async () => {
  const manager = new AgreementsManager();
  // Takes the default from agreements that are there already, so that only those made below
  // compete for it.
  await manager.setAllAgreementsAsNotDefaultExcept(0);
  const made = [];
  // `made.length` is read before the push, so the order indexes are 100, 101 and 102. The second
  // and the third are both stored as default, a conflict that loading has to settle.
  for (const isDefault of [0, 1, 1]) made.push(await anAgreement({ orderIndex: 100 + made.length, isDefault }));
  const [, second, third] = made;
  const agreements = await manager.loadAgreementsByConfig();
  // Of the two defaults the first in order keeps its place in the loaded records.
  expect(agreements.records.filter(({ isDefault }) => isDefault).map(({ id }) => id)).toEqual([second!.id]);
  // The load doesn't wait until the third agreement is corrected in the database, so the stored
  // value is polled until it is 0.
  await vi.waitFor(async () => expect((await manager.loadAgreementByIDAndConfig(third!.id))?.isDefault).toBe(0));
  const options = await manager.loadActiveAgreementsForPicker();
  expect(options.at(-1)?.value).toBe(third!.id);

  // An editor that was opened before another agreement became the default takes nothing back.
  const open = agreements.getById(second!.id)!;
  // A separate copy from the database, while `open` still holds what was loaded earlier, with its
  // default flag set.
  const next = (await manager.loadAgreementByIDAndConfig(third!.id))!;
  next.isDefault = 1;
  await manager.confirmAgreement(next);
  open.description = 'חורף';
  await manager.confirmAgreement(open);
  expect(await manager.loadDefaultAgreementId()).toBe(third!.id);
});

test('before entries are priced again the teacher sees whose they are, and may say no', async () => {
  const manager = new AgreementsManager();
  const agreement = await anAgreement({ description: 'הסכם <קיץ>' });
  // No student has this agreement yet, so the answer is yes without a dialog; nothing here presses
  // a button.
  expect(await manager.forceRetroactiveCalculature(agreement.id, agreement.description)).toBe(true);
  const person = { firstName: 'נועה', lastName: 'לוי', idNum: 77 };
  await aStudent({ agreementId: agreement.id, person });
  // The same name and number again, but with a nickname and an inactive file, to tell the two
  // lines of the dialog apart.
  await aStudent({ agreementId: agreement.id, person: { ...person, nickName: 'נוני' }, file: { active: 0 } });
  for (const answer of [true, false]) {
    // Not awaited here: the promise settles only after a button is pressed further down, so
    // awaiting it now would hang the test.
    const asked = manager.forceRetroactiveCalculature(agreement.id, agreement.description);
    await vi.waitFor(() => expect(seen('dialog')).toBeDefined());
    // The angle brackets come back as text, which shows that the description wasn't read as
    // markup.
    expect(seen('dialog h2')?.textContent).toBe('תלמידים המשוייכים להסכם הסכם <קיץ>');
    const lines = [...seen('dialog')!.querySelectorAll('li')].map((line) => [line.textContent, line.className]);
    // Sorted, so the order in the dialog isn't tested. The nickname's line comes first because "("
    // sorts before Hebrew letters.
    expect(lines.toSorted()).toEqual([
      ['77   נועה (נוני) לוי', 'inactive'],
      ['77   נועה לוי', 'active'],
    ]);
    press(answer ? 'אישור' : 'ביטול');
    expect(await asked).toBe(answer);
  }
});
