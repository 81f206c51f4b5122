/*
 * Drives the agreements page of a study file through the real screens and then checks the
 * database. Each test starts with an empty school, links agreements to one file, opens the page by
 * an event and confirms it with `store`, which returns the links that are left. The first test
 * covers order, ends and defaults, the second the last remaining agreement and repeated signing.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { anAgreement, aStudent, aTeacher, at, aVehicle, emptySchool } from '../../../test/school';
import { acknowledge, arrives, openScreen, startScreens } from '../../../test/screens';
import { controllerEvents } from '../../core/events/controllerEvents';
import type { Database } from '../../database/Database';
import { OPEN_END } from '../../model/periods';
import { StudentFileAgreement } from '../../model/StudentFileAgreement';
import { fromSeconds } from '../../platform/DateUtils';
import { DateTimePickerField, type NavigationView, SelectField, SignaturePad } from '../../platform/ui';
import { fill, press } from '../../platform/ui/testing';
import { AgreementLine } from './AgreementLine';

/**
 * Agreements without a price are not offered, so those that should be get this clause.
 */
const price = [{ clauseType: 1, price: 90 }];

let school: Database;
let navigation: NavigationView;
let fileId: number;

beforeEach(async () => {
  school = await emptySchool();
  const file = { defaultTeacherId: (await aTeacher()).id, defaultVehicleId: (await aVehicle()).id };
  fileId = (await aStudent({ agreementId: 0, file })).files.first()!.id;
});

/**
 * Callers await these one by one, so the row ids follow the order of the calls, by which `store`
 * sorts.
 */
const link = (agreementId: number, expirationDate = OPEN_END) =>
  new StudentFileAgreement({ studentFileId: fileId, agreementId, expirationDate }).save();
const open = () => {
  const request = { studentFileId: fileId, jumpToCard: 'agreements' as const };
  return openScreen(navigation, new controllerEvents.StudentFileEditRequested(request));
};
const store = async () => {
  // The bar's buttons wait until the last one's work has ended.
  await new Promise((resolve) => setTimeout(resolve));
  press('אישור');
  await arrives(navigation, 'יומן');
  const { rows } = await school.query(
    'SELECT agreementId, expirationDate FROM studentFileAgreements WHERE studentFileId = ? AND isDeleted = 0 ORDER BY rowid',
    [fileId],
  );
  return rows;
};
const lines = () => navigation.activeView!.all(AgreementLine);
/**
 * Label and chosen text of each line, from top to bottom; equal descriptions can't be told apart
 * here, only by the ids in the database.
 */
const shown = () => lines().map((line) => [line.get(SelectField).label, line.get(SelectField).selected?.text]);

test('lines keep their own agreements and their order; a new one has the default', async () => {
  navigation = await startScreens();
  const same = { description: 'כפול', agreementType: 1 };
  const [, second] = [await anAgreement(same, price), await anAgreement(same, price)];
  const bare = await anAgreement({ description: 'ללא מחירים' });
  await anAgreement({ description: 'של אף אחד' });
  const [march, june] = [at('2026-03-01'), at('2126-06-01')];
  await link(second.id, march);
  await link(bare.id, june);
  await link(2);
  await open();
  expect(shown()).toEqual([
    ['הסכם', 'כפול'],
    ['הסכם נוכחי', 'ללא מחירים - לא פעיל'],
    ['הסכם', 'הסכם מורכב 28 שיעורים 1 טסט 1 מ.פ'],
  ]);
  // Confirming without a change must write back the same ids and ends, and leave the file's change
  // mark at 0.
  const before = [
    [second.id, march],
    [bare.id, june],
    [2, OPEN_END],
  ];
  expect(await store()).toEqual(before);
  const marks = 'SELECT didAgreementChange FROM studentFiles WHERE rowid = ?';
  expect(await school.number(marks, [fileId])).toBe(0);

  await open();
  press('הוסף');
  // Now is before the line above ends, so that one's end is taken.
  expect(lines().map(({ end }) => end)).toEqual([march, june, june, OPEN_END]);
  // No hour is shown, so the whole day belongs to the next agreement.
  fill('עד תאריך', fromSeconds(at('2026-05-01 14:30')), lines()[1]);
  // The day lies between the ends of its neighbours, so only the hour is cut off.
  expect(lines()[1]!.end).toBe(at('2026-05-01'));
  fill('עד תאריך', fromSeconds(at('2026-01-01')), lines()[1]);
  // January is before the end of the line above, so the end is moved up to that one.
  expect(lines()[1]!.end).toBe(march);
  press('הסר הסכם', lines()[2]);
  // The removed link is marked as deleted and so not selected; the added line, where nothing was
  // chosen, took agreement 1 as the default.
  expect(await store()).toEqual([
    [second.id, march],
    [bare.id, march],
    [1, OPEN_END],
  ]);
  expect(await school.number(marks, [fileId])).toBe(1);
});

test('the only agreement stays; the student signs once', async () => {
  navigation = await startScreens();
  await link(1);
  await open();
  press('הסר הסכם');
  await acknowledge('אי אפשר למחוק את ההסכם היחיד');
  press('הוסף');
  press('הסר הסכם', lines()[1]);
  // Removing the last line makes the one above open-ended again, which hides its date.
  expect(lines()[0]!.get(DateTimePickerField).hidden).toBe(true);
  for (let time = 0; time < 2; time++) {
    press('יצירת חתימה');
    const pad = await arrives(navigation, 'הסכמים-חתימת תלמיד');
    vi.spyOn(pad.get(SignaturePad), 'getSignatureAsImage').mockReturnValue(`data:image/png;base64,${time}`);
    press('אישור');
    await vi.waitFor(() => expect(navigation.activeView).not.toBe(pad));
  }
  expect(await store()).toEqual([[1, OPEN_END]]);
  const signatures = await school.values<string>(
    'SELECT signature FROM studentFileSignatures WHERE studentFileId = ?',
    [fileId],
  );
  // The second signing reuses the first signature's record: one row, holding the later image.
  expect(signatures).toEqual(['data:image/png;base64,1']);
});
