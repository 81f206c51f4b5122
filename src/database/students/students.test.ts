/*
 * Asks the database about students in a new school for each test: who they are, what may be
 * deleted, birthdays, open reservations and agreements. Helpers store the rows, and the tests then
 * change them and ask again, so the steps within a test build on each other. What a test doesn't
 * give is filled in by the helpers, such as the name נועה לוי.
 */
import { expect, test } from 'vitest';
import {
  aLesson,
  anAgreement,
  aReceipt,
  aStudent,
  aTeacher,
  aTest,
  at,
  aVehicle,
  emptySchool,
} from '../../../test/school';
import { Entry } from '../../model/Entry';
import { Invoice } from '../../model/Invoice';
import { InvoiceStudentFileAgreement } from '../../model/InvoiceStudentFileAgreement';
import { Meeting } from '../../model/Meeting';
import { Sponsor } from '../../model/Sponsor';

test('who a student is', async () => {
  const db = await emptySchool();
  const student = await aStudent({ person: { nickName: 'נונו', email: 'noa@example.com', idNum: 321 } });
  const fileId = student.files.first()!.id;
  const name = { firstName: 'נועה', lastName: 'לוי', nickName: 'נונו' };
  expect(await db.getStudentNameById(student.id)).toEqual(name);
  expect(await db.getStudentNameByStudentFileId(fileId)).toEqual(name);
  // The id after the only student's belongs to nobody, and the answer is null instead of an error.
  expect(await db.getStudentNameById(student.id + 1)).toBeNull();
  expect(await db.getStudentEmailByStudentId(student.id)).toBe('noa@example.com');
  expect(await db.loadStudentEmailByStudentFileId(fileId + 1)).toBeNull();
  // The question is put by idNum and answered with the person's id, or 0 for nobody.
  expect(await db.doesPersonExist(321)).toBe(student.personId);
  expect(await db.doesPersonExist(322)).toBe(0);
  // Once the student is deleted, the idNum counts as unknown again.
  await db.deletingStudent(student.id);
  expect(await db.doesPersonExist(321)).toBe(0);
  const teacher = await aTeacher();
  // Teachers are persons too, so an idNum is looked up among them as well.
  expect(await db.doesPersonExist(teacher.person!.idNum)).toBe(teacher.personId);
  await db.deleteTeacher(teacher.id);
  expect(await db.doesPersonExist(teacher.person!.idNum)).toBe(0);
});

test('what is referred to stays', async () => {
  const db = await emptySchool();
  const vehicle = await aVehicle();
  expect(await db.ifCanDelete(vehicle.id)).toBe(0);
  const student = await aStudent({ file: { defaultVehicleId: vehicle.id } });
  const fileId = student.files.first()!.id;
  // The answers point in different directions. The first is 1 when the student may be deleted, the
  // second 0 when the file may be, the third counts what refers to the vehicle, and the last is
  // true while there are no entries.
  const answers = async () => [
    await db.ifCanDeleteStudent(student.id),
    await db.ifCanDeleteStudentFile(fileId),
    await db.ifCanDelete(vehicle.id),
    await db.doesStudentHaveEntries(student.id),
  ];
  // The vehicle is already used once, as the default of the file.
  expect(await answers()).toEqual([1, 0, 1, true]);
  const lesson = await aLesson({ fileId, start: '2026-03-01', vehicleId: vehicle.id });
  // The lesson changes each answer: student and file have to stay, and the vehicle now has two
  // uses, the file and the lesson.
  expect(await answers()).toEqual([0, 1, 2, false]);
  // Marking the entry as deleted is enough; the lesson itself needs no mark to stop counting.
  lesson.studentEntry!.entry!.isDeleted = 1;
  await db.saveLesson(lesson);
  expect(await answers()).toEqual([1, 0, 1, true]);
  const [link] = student.files.first()!.studentFileAgreements;
  // Agreements that cost nothing go along with a sponsor's invoices.
  const billed = await new InvoiceStudentFileAgreement({ studentFileAgreementId: link!.id, sum: 0 }).save();
  expect(await answers()).toEqual([1, 0, 1, true]);
  // With a sum the link holds the student and the file back, although no entry exists and the
  // vehicle's count stays at 1.
  billed.sum = 3000;
  await billed.save();
  expect(await answers()).toEqual([0, 1, 1, true]);
  billed.isDeleted = 1;
  await billed.save();
  // The billed link is deleted by now, so the receipt alone must keep the student.
  await aReceipt({ studentId: student.id, start: '2026-03-01', sum: 1 });
  expect((await answers())[0]).toBe(0);
});

test('an active student is answered, an inactive one is not', async () => {
  const db = await emptySchool();
  const active = await aStudent();
  const inactive = await aStudent({ file: { active: 0 } });
  const config = { associations: { person: {} } };
  expect((await db.loadActiveStudentById(active.id, config))!.person!.firstName).toBe('נועה');
  // The row exists, but for an inactive student the answer is undefined.
  expect(await db.loadActiveStudentById(inactive.id, config)).toBeUndefined();
});

test('birthdays, of whoever was born before 1970 too', async () => {
  const db = await emptySchool();
  // A birth before 1970 is stored as negative seconds, which the search by day and month has to
  // cope with. The empty last name leaves just one letter to compare.
  const born = (firstName: string, date: string, active = 1) =>
    aStudent({ student: { birthDate: at(date) }, person: { firstName, lastName: '' }, file: { active } });
  await born('א', '2005-03-27');
  await born('ב', '1961-03-27', 0);
  await born('ג', '2004-02-29');
  await born('ד', '2005-03-28');
  const names = async (day: Date, active: boolean, inactive: boolean) =>
    (await db.loadBirthdays(day, active, inactive)).map(({ studentName }) => studentName).join('');
  // The hour is there to show that only the day matters.
  const day = new Date(2026, 2, 27, 15);
  expect(await names(day, true, true)).toBe('אב');
  expect(await names(day, true, false)).toBe('א');
  expect(await names(day, false, true)).toBe('ב');
  // In a year without 29 February, whoever was born on it isn't moved to 1 March.
  expect(await names(new Date(2026, 2, 1), true, true)).toBe('');
  expect(await names(new Date(2028, 1, 29), true, true)).toBe('ג');

  // The clocks move on this day, which has 23 hours.
  const from = at('2026-03-27');
  // On a day of 23 hours, 86,400 seconds reach one hour into 28 March. The student born on the
  // 28th must still not be found.
  const found = await db.loadStudentsBirthDate(from, from + 86_400, 2);
  expect(found.map(({ name, isActive }) => [name, isActive])).toEqual([
    ['א', 1],
    ['ב', 0],
  ]);

  // In a leap year, 28 February keeps its birthdays.
  await born('ה', '2007-02-28');
  const onDay = async (day: string) =>
    (await db.loadStudentsBirthDate(at(day), at(day) + 86_400, 2)).map(({ name }) => name);
  // Each of the two days finds only its own student, so nobody is congratulated twice in a leap
  // year.
  expect([await onDay('2028-02-28'), await onDay('2028-02-29')]).toEqual([['ה'], ['ג']]);
});

test('what is still reserved, each kind by its name', async () => {
  const db = await emptySchool();
  const fileId = (await aStudent()).files.first()!.id;
  const lesson = await aLesson({ fileId, start: '2026-03-01 08:00', status: 1 });
  // Made without status 1, this lesson isn't among the expected rows.
  await aLesson({ fileId, start: '2026-03-01 09:00' });
  const internal = await aTest({ fileId, start: '2026-03-01 10:00', isInternal: 1 });
  const meeting = new Meeting();
  // A meeting has no student, so its comment is expected in the place of the first name.
  meeting.entry = new Entry({ start: at('2026-03-01 11:00'), status: 1, comment: 'רואה חשבון' });
  await db.saveMeeting(meeting);
  await aTest({ fileId, start: '2026-03-02 10:00' });
  // One second before midnight, so the whole of 1 March is included and the test on the 2nd is
  // not.
  const found = await db.loadEventsDataToDateReservationStatus(at('2026-03-02') - 1);
  // The ids are those of the lesson, the test and the meeting, not of their entries, and the rows
  // come in the order of time.
  expect(found.map(({ rowid, entryType, firstName }) => [rowid, entryType, firstName])).toEqual([
    [lesson.id, 'שיעור', 'נועה'],
    [internal.id, 'מבחן פנימי', 'נועה'],
    [meeting.id, 'פגישה', 'רואה חשבון'],
  ]);
});

test('agreements of files, and what sponsors still owe for them', async () => {
  const db = await emptySchool();
  const sponsor = await new Sponsor().save();
  const { id: agreementId } = await anAgreement({ agreementPrice: 3000, agreementType: 2 });
  const file = { sponsorId: sponsor.id };
  // The first student has the agreement for 3000, the second what the helper assigns by itself,
  // and the third none, because of the 0.
  const [paid, free, without] = [
    await aStudent({ file, agreementId }),
    await aStudent({ file }),
    await aStudent({ agreementId: 0 }),
  ];
  const linkOf = (student: typeof paid) => student.files.first()!.studentFileAgreements.first()!.id;
  const invoice = new Invoice({ sum: 1000 });
  invoice.entry = new Entry({ start: at('2026-03-01'), status: 2 });
  await invoice.saveIncludingHasOneAssociations();
  const covered = { invoiceId: invoice.id, studentFileAgreementId: linkOf(paid) };
  await new InvoiceStudentFileAgreement({ ...covered, sum: 1000 }).save();

  const { debts, coveredLinks } = await db.loadStudentFileAgreementsBySponsor(sponsor.id);
  // Of the price of 3000 the invoice has covered 1000, so 2000 are still owed. The student without
  // an agreement has no sponsor either and doesn't appear.
  expect(debts.map(({ studentId, price }) => [studentId, price])).toEqual([[paid.id, 2000]]);
  // Nothing is owed for this agreement, so its link is listed here and not among the debts.
  expect(coveredLinks).toEqual([linkOf(free)]);
  // A second line on the same invoice brings the sum to 1000 + 2000 = 3000, and the debt
  // disappears.
  await new InvoiceStudentFileAgreement({ ...covered, sum: 2000 }).save();
  expect((await db.loadStudentFileAgreementsBySponsor(sponsor.id)).debts).toEqual([]);

  const files = await db.loadStudentsFileWithoutAgreement();
  expect(files).toEqual([without.files.first()!.id]);
  await db.assignStudentsFileToAgreement(files, agreementId);
  expect(await db.loadStudentsFileWithoutAgreement()).toEqual([]);
  // The two are the student who had this agreement from the start and the one who has just been
  // given it.
  expect(await db.loadStudentAssignedToAgreement(agreementId)).toHaveLength(2);
  expect(await db.isStudentAssignedToAgreement(3)).toBe(false);
  expect((await db.loadStudentFileAgreementsByStudentId(paid.id)).first()!.id).toBe(linkOf(paid));

  expect(await db.loadDefaultAgreementId()).toBe(1);
  // No agreement has the id 0, so no exception applies and none is left as the default.
  await db.setAllAgreementsAsNotDefaultExcept(0);
  expect(await db.loadDefaultAgreementId()).toBeNull();
});
