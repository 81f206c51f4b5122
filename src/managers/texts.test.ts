/*
 * Checks the texts a school keeps for writing to students: message templates by language and
 * occasion, the choice of a template's key, and the picker's quick texts. An empty school is
 * opened anew for each test. What was stored is read back through a second manager, since the
 * first could answer from memory.
 */
import { beforeEach, expect, test } from 'vitest';
import { emptySchool } from '../../test/school';
import type { Database } from '../database/Database';
import { InstantText } from '../model/InstantText';
import { instantTextsManager } from './InstantTextsManager';
import { MessagesManager, messageKey } from './MessagesManager';

let db: Database;
beforeEach(async () => {
  db = await emptySchool();
});

test('a new school has a template for every occasion and language, and keeps its own texts', async () => {
  const messages = new MessagesManager();
  await messages.init();
  expect(messages.getMessagesKeys()).toHaveLength(36);
  expect(messages.getMessage('hebrewDebt')).toBe(
    '{"part1":"היי","part2":"נכון ליום","part3":"הנך חייב","part4":"שקלים. תודה על ההיענות"}',
  );
  expect(messages.getMessage('hebrewDebt')).toBe(messages.defaultMessages.debt);
  const changed = JSON.parse(messages.getMessage('arabicChangeTest')!);
  expect(Object.values(changed)).toEqual(['', '', '', '', '', '']);

  await messages.setMessage('hebrewDebt', '{"part1":"שלום"}');
  expect(messages.getMessages().hebrewDebt).toBe('{"part1":"שלום"}');
  // A key outside the known ones is ignored rather than stored: the call resolves to undefined,
  // and the count below stays 36.
  expect(await messages.setMessage('latinDebt' as never, 'salve')).toBeUndefined();
  const later = new MessagesManager();
  await later.init();
  expect(later.getMessage('hebrewDebt')).toBe('{"part1":"שלום"}');
  expect(later.getMessagesKeys()).toHaveLength(36);

  // With the table gone the write fails, and the text in memory must still be the last one stored,
  // not the rejected one.
  await db.query('DROP TABLE messages');
  await expect(later.setMessage('hebrewDebt', 'אבד')).rejects.toThrow();
  expect(later.getMessage('hebrewDebt')).toBe('{"part1":"שלום"}');
});

test('a student is written to in his or her language, and in Hebrew when it is unknown', () => {
  expect([1, 2, 3, 0].map((language) => messageKey(language, 'NewLesson'))).toEqual([
    'hebrewNewLesson',
    'arabicNewLesson',
    'russianNewLesson',
    'hebrewNewLesson',
  ]);
});

test('quick texts are offered in the order asked for', async () => {
  await db.query('DELETE FROM instantText');
  // By orderIndex the active texts would come as ג, א, ב; the expected order shows that the text
  // decides instead. The fourth is inactive and is filtered out.
  for (const [index, text] of ['ג', 'א', 'ב', 'ד'].entries()) {
    await new InstantText({ text, orderIndex: index, isActive: Number(text !== 'ד') }).save();
  }
  const options = await instantTextsManager.loadInstantTextsForPicker({
    fields: { conditions: { isActive: { equals: 1 } }, order: { text: 'ASC' } },
  });
  expect(options.map(({ text }) => text)).toEqual(['א', 'ב', 'ג']);
});
