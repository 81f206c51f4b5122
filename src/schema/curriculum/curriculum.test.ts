/*
 * Checks the built-in curriculum through SQL on an empty school's database: which licences' tasks
 * carry a description, what form it has, and which tasks stand outside all chapters.
 */
import { expect, test } from 'vitest';
import { emptySchool } from '../../../test/school';

test('a task is explained in every licence that has it', async () => {
  const db = await emptySchool();
  const { rows } = await db.query(
    `SELECT licenseId, count(*) FROM licenseTasks
     JOIN licenseChapters ON licenseChapters._ROWID_ = licenseChapterId
     JOIN licenseStages ON licenseStages._ROWID_ = licenseStageId
     WHERE descriptionHtml != '' GROUP BY licenseId`,
  );
  // Licence 1 has 21 + 12 + 10 + 9 = 52 tasks, so all are explained. Licence 6 yields no group and
  // so no key.
  const explained = { 1: 52, 2: 42, 3: 10, 4: 10, 5: 10, 7: 5, 8: 5, 9: 5, 10: 20, 11: 20, 12: 20, 13: 5 };
  expect(Object.fromEntries(rows)).toEqual(explained);

  const texts = await db.values<string>(
    "SELECT DISTINCT descriptionHtml FROM licenseTasks WHERE descriptionHtml != ''",
  );
  expect(texts).toHaveLength(52);
  for (const text of texts) {
    expect(text).toMatch(
      /^(<h3 style="text-align:center">[^<]+<\/h3>)(<h4>[^<]+<\/h4>)?(<dl .+<\/dl>)?(<ol .+<\/ol>)?$/,
    );
  }
});

test('the automatic licence learns no changing of gears', async () => {
  const db = await emptySchool();
  // Chapter ids start at 1, so chapter 0 detaches a task from every licence.
  expect(await db.values('SELECT name FROM licenseTasks WHERE licenseChapterId = 0')).toEqual([
    'העלאת הילוכים',
    'עצירת הרכב בכל ומכל הילוך',
    'הורדה מהילוך 2 להילוך 1 בעת נסיעה',
  ]);
});
