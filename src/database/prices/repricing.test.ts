/*
 * Saves entries and reprices whole files in a new school for each test, then reads the stored
 * prices back in the order of time. Rows start with a price that the agreement would not give,
 * such as 7, so a value that stays shows a row left alone, and a new one shows a row that was
 * priced. The first group follows what a single save sets off, the last what a changed agreement
 * does to its files.
 */
import { describe, expect, test } from 'vitest';
import { aLesson, anAgreement, aStudent, aTest, at, emptySchool } from '../../../test/school';
import { Entry } from '../../model/Entry';
import { Lesson } from '../../model/Lesson';
import { StudentEntry } from '../../model/StudentEntry';
import type { Database } from '../Database';

/** Two lessons and a test in the package, then 100 and 300. */
const aPackage = () =>
  anAgreement({ agreementType: 2 }, [
    { clauseType: 1, amount: 2, price: 0, priceAfter: 100 },
    { clauseType: 2, amount: 1, price: 0, priceAfter: 300 },
  ]);

async function aFile(agreementId: number, file = {}) {
  return (await aStudent({ agreementId, file })).files.first()!.id;
}

/**
 * Deleted entries are listed too, and a moved entry changes its position in the result, since the
 * rows are sorted by start.
 */
const pricesOf = (db: Database, fileId: number) =>
  db.values<number | null>(
    'SELECT price FROM studentEntries JOIN entries ON entries.rowid = entryId WHERE studentFileId = ? ORDER BY start',
    [fileId],
  );

describe('saving an entry under a package', () => {
  test('only what changes its place in the package moves the later prices', async () => {
    const db = await emptySchool();
    const fileId = await aFile((await aPackage()).id);
    const lessons = [];
    for (const day of [1, 2, 3, 4]) {
      lessons.push(await aLesson({ fileId, start: `2026-03-0${day} 10:00`, price: 7 }));
    }
    const [first, , third, last] = lessons as [(typeof lessons)[0], unknown, (typeof lessons)[0], (typeof lessons)[0]];

    // A remark is not among the start, finish, status and deletion that checkRepricingNeeded
    // compares, so no price moves.
    third.studentEntry!.entry!.comment = 'מאחר';
    await db.saveLesson(third);
    expect(await pricesOf(db, fileId)).toEqual([7, 7, 7, 7]);

    // Repricing begins at the changed entry, so the two lessons before it keep their 7. The record
    // in memory learns its new price as well.
    third.studentEntry!.entry!.status = 4;
    await db.saveLesson(third);
    expect(await pricesOf(db, fileId)).toEqual([7, 7, 100, 100]);
    expect(third.studentEntry!.price).toBe(100);

    // With this status the first lesson no longer uses up the package, so the third moves inside
    // it, and only the fourth has two used lessons before it.
    first.studentEntry!.entry!.status = 3;
    await db.saveLesson(first);
    expect(await pricesOf(db, fileId)).toEqual([0, 0, 0, 100]);

    // The lesson moves ahead of all others, and its 80 minutes fill the package alone. Prices are
    // renewed from the earlier of its old and new start, so the other three now cost 100.
    last.studentEntry!.entry!.start = at('2026-02-01 10:00');
    last.studentEntry!.entry!.finish = at('2026-02-01 11:20');
    await db.saveLesson(last);
    expect(await pricesOf(db, fileId)).toEqual([0, 100, 100, 100]);

    // Deleting it gives the 80 minutes back. Its own row still comes first in the list, with the 0
    // it already had.
    last.studentEntry!.entry!.isDeleted = 1;
    await db.saveLesson(last);
    expect(await pricesOf(db, fileId)).toEqual([0, 0, 0, 0]);
  });

  test('a new lesson leaves the others; one that moves to another file changes both', async () => {
    const db = await emptySchool();
    const { id } = await aPackage();
    const [from, to] = [await aFile(id), await aFile(id)];
    for (const fileId of [from, to]) {
      for (const day of [2, 3]) await aLesson({ fileId, start: `2026-03-0${day} 10:00`, price: 7 });
    }
    // An entry that was not stored before sets off no repricing, so it keeps the 5 it was given,
    // although it now stands before the two others in the package.
    const moved = new Lesson();
    moved.studentEntry = new StudentEntry({ studentFileId: from, price: 5 });
    const start = at('2026-03-01 10:00');
    moved.studentEntry.entry = new Entry({ start, finish: start + 2400, status: Entry.STATUS_RESERVATION });
    await db.saveLesson(moved);
    expect(await pricesOf(db, from)).toEqual([5, 7, 7]);

    // Both files are priced: the old one from the stored start, the new one from the current
    // start, where the third lesson falls out of the package.
    moved.studentEntry!.studentFileId = to;
    await db.saveLesson(moved);
    expect([await pricesOf(db, from), await pricesOf(db, to)]).toEqual([
      [0, 0],
      [0, 0, 100],
    ]);
  });

  // The internal test becomes 0 because this agreement has no clause for its kind. Saving the
  // first driving test then renews tests and lessons, as the price of a lesson can depend on the
  // number of tests; the second test lies beyond the amount of 1 and costs 300.
  test('a test moves tests and lessons, an internal one only its kind, and a simple agreement nothing', async () => {
    const db = await emptySchool();
    const fileId = await aFile((await aPackage()).id);
    const driving = await aTest({ fileId, start: '2026-03-01 08:00', passed: 0, price: 7 });
    await aLesson({ fileId, start: '2026-03-02 08:00', price: 7 });
    await aTest({ fileId, start: '2026-03-03 08:00', passed: 0, price: 7 });
    const internal = await aTest({ fileId, start: '2026-03-04 08:00', passed: 0, isInternal: 1, price: 7 });
    internal.studentEntry!.entry!.status = 4;
    await db.saveTest(internal);
    expect(await pricesOf(db, fileId)).toEqual([7, 7, 7, 0]);
    driving.studentEntry!.entry!.status = 4;
    await db.saveTest(driving);
    expect(await pricesOf(db, fileId)).toEqual([0, 0, 300, 0]);

    const simple = await aFile(1);
    const lesson = await aLesson({ fileId: simple, start: '2026-03-01 10:00', price: 7 });
    lesson.studentEntry!.entry!.start += 3600;
    await db.saveLesson(lesson);
    expect(await pricesOf(db, simple)).toEqual([7]);
  });
});

// A full repricing doesn't ask whether there is a package, so it also reaches files under a simple
// agreement, where saving a single entry would leave the prices alone.
test('a student is priced over all files; where the agreement sets no price, none is stored', async () => {
  const db = await emptySchool();
  const { id: agreementId } = await anAgreement({ agreementType: 1 }, [{ clauseType: 1 }, { clauseType: 2, price: 9 }]);
  const student = await aStudent({ agreementId });
  const fileId = student.files.first()!.id;
  await aLesson({ fileId, start: '2026-03-01 10:00', price: 7 });
  await aTest({ fileId, start: '2026-03-02 10:00', price: 7 });
  await db.calculatingRetroactiveForStudent(student.id);
  expect(await pricesOf(db, fileId)).toEqual([null, 9]);
});

describe('an agreement that changed', () => {
  const changed = (db: Database) => db.values('SELECT didAgreementChange FROM studentFiles ORDER BY rowid');

  // Three of the four files are active, so the whole percentages are 33, 66 and 100. The inactive
  // one keeps its old price and its mark until it is priced by itself. The fifth file has another
  // agreement and is never marked.
  test('its active files are priced one by one, the others before their next booking', async () => {
    const db = await emptySchool();
    const { id } = await aPackage();
    const files = [await aFile(id), await aFile(id, { active: 0 }), await aFile(id), await aFile(id)];
    await aFile(1);
    for (const fileId of files) await aLesson({ fileId, start: '2026-03-01 10:00', price: 7 });
    const percent: number[] = [];
    await db.retroactiveCalculatureForAgreementId(id, { progress: (done) => percent.push(done) });
    expect(percent).toEqual([33, 66, 100]);
    expect(await changed(db)).toEqual([0, 1, 0, 0, 0]);
    expect(await Promise.all(files.map((fileId) => pricesOf(db, fileId)))).toEqual([[0], [7], [0], [0]]);

    await db.retroactiveCalculatureForStudentFileId(files[1]!);
    expect(await changed(db)).toEqual([0, 0, 0, 0, 0]);
  });

  test('cut short, it leaves whole files, and the rest marked', async () => {
    const db = await emptySchool();
    const { id } = await aPackage();
    const files = [await aFile(id), await aFile(id), await aFile(id)];
    for (const fileId of files) {
      // The replacement pads the hour 8 to 08; the hours 10 and 12 stay as they are.
      for (const hour of [8, 10, 12]) await aLesson({ fileId, start: `2026-03-01 ${hour}:00`.replace(' 8', ' 08') });
    }
    const stop = new AbortController();
    // The signal is read before each file, and progress is told after one is done, so the abort
    // comes when the first file is complete. The other two keep their stored -1 and their mark.
    await db.retroactiveCalculatureForAgreementId(id, { progress: () => stop.abort(), signal: stop.signal });
    expect(await Promise.all(files.map((fileId) => pricesOf(db, fileId)))).toEqual([
      [0, 0, 100],
      [-1, -1, -1],
      [-1, -1, -1],
    ]);
    expect(await changed(db)).toEqual([0, 1, 1]);
  });
});
