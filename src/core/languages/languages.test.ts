/*
 * Checks the tables through the one set of texts that `chooseLanguage` keeps for the whole module,
 * so a test has to choose its language before it reads. A new choice builds a new object and
 * leaves the former as it was, which lets Hebrew and Arabic be compared side by side.
 */
import { expect, test } from 'vitest';
import { curriculumName } from './curriculumName';
import { chooseLanguage, texts } from './languages';

test('Arabic texts stand in the Hebrew order, and Hebrew ones where there is no translation', async () => {
  await chooseLanguage('Hebrew');
  const hebrew = texts();
  expect(hebrew.menu.studentDetails).toBe('פרטי תלמיד');

  await chooseLanguage('Arabic');
  const arabic = texts();
  expect([arabic.menu.studentDetails, arabic.menu.calendar]).toEqual(['معلومات الطالب', 'יומן']);
  expect(arabic.editStudent.firstName_label).toBe('שם פרטי*');
  expect(arabic.editStudentFile.studyTasks_title).toBe('مهام التعلم');
  // `toEqual` compares the order too. It matters because `curriculumName` takes the first key that
  // names an id.
  expect(Object.keys(arabic.editStudentFile)).toEqual(Object.keys(hebrew.editStudentFile));
});

test('a language without a table, or without a section, speaks Hebrew', async () => {
  await chooseLanguage('English');
  // Tables are laid over Hebrew by whole sections: a menu that lacks a title leaves it undefined,
  // while a section that is absent comes from Hebrew.
  expect([texts().menu.calendar, texts().menu.clientInvoice]).toEqual(['calendar', undefined]);
  expect(texts().settings.startHour_label).toBe('שעת התחלה');
  await chooseLanguage('Nowhere');
  expect(texts().menu.calendar).toBe('יומן');
});

test('every stage, chapter and task finds its name by its whole id', async () => {
  await chooseLanguage('Hebrew');
  const section = texts().editStudentFile;
  const find = (...ids: number[]) => ids.map((id) => curriculumName(section, 'Tasks', id));
  expect(find(1, 53, 383)).toEqual([
    'כניסה לרכב ויציאה ממנו',
    'כניסה לרכב ויציאה ממנו',
    'תחילת נסיעה, האטה ועצירה בהילוך ראשון',
  ]);
  expect(curriculumName(section, 'Stages', 15)).toEqual({ name: 'שלב ג', description: 'התנועה' });
  expect(curriculumName(section, 'Chapters', 46)).toBe('הכרת המגרש והוראות הבטיחות');

  for (const [family, last] of [
    ['Stages', 51],
    ['Chapters', 105],
    ['Tasks', 587],
  ] as const) {
    const missing = Array.from({ length: last }, (_, id) => id + 1).filter(
      (id) => !curriculumName(section, family, id),
    );
    expect(missing, family).toEqual([]);
    // The limits are exact, so a row added to the tables needs its limit raised here.
    expect(curriculumName(section, family, last + 1)).toBeUndefined();
  }
});
