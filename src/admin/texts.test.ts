/*
 * Runs the lists of quick texts and message templates through the screens a user sees, on a fresh
 * school for each test. The tests of quick texts start from the same four seeded texts, two in use
 * and two not, and wait for the list to show exactly the expected rows before the next step. The
 * test of the templates compares the stored messages before and after a confirmation. Each test
 * starts the screens only after its own data is in place or where it needs none.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { hear } from '../../test/heard';
import { emptySchool } from '../../test/school';
import { acknowledge, arrives, openScreen, rowsOf, startScreens, tapRow } from '../../test/screens';
import { controllerEvents } from '../core/events/controllerEvents';
import type { Database } from '../database/Database';
import { instantTextsManager } from '../managers/InstantTextsManager';
import { messagesManager } from '../managers/MessagesManager';
import { InstantText } from '../model/InstantText';
import type { NavigationView, TextAreaField } from '../platform/ui';
import { fill, press, seen } from '../platform/ui/testing';

let db: Database;
let navigation: NavigationView;

beforeEach(async () => {
  db = await emptySchool();
});

const quickTexts = async () => {
  // Texts that the school already has would show up in the lists and disturb the order, so they go
  // first.
  await db.query('DELETE FROM instantText');
  for (const [index, [text, isActive]] of (
    [
      ['בדרך', 1],
      ['ישן', 0],
      ['אחזור', 1],
      ['נושן', 0],
    ] as const
  ).entries()) {
    await new InstantText({ text, isActive, orderIndex: index + 1 }).save();
  }
  navigation = await startScreens();
  await openScreen(navigation, new controllerEvents.InstantTextListRequested());
};
/**
 * Compares the whole list in its order and tries again until it matches, since the rows change
 * some time after a press.
 */
const lists = (...texts: string[]) =>
  vi.waitFor(async () => expect(rowsOf(await arrives(navigation, 'מסרונים כללי'))).toEqual(texts));
const offered = async () => {
  // Asks for the texts in use by alphabet, the way a picker would, whatever their places in the
  // list.
  const config = { fields: { conditions: { isActive: { equals: 1 } }, order: { text: 'asc' } } } as const;
  return (await instantTextsManager.loadInstantTextsForPicker(config)).map(({ text }) => text);
};

test('quick texts are moved among those on show, and keep their places when the list is confirmed', async () => {
  await quickTexts();
  await lists('בדרך', 'אחזור');
  press('לא פעיל');
  await lists('ישן', 'נושן');
  await tapRow(navigation, 'נושן');
  press('הזז למעלה');
  // The text is already at the top of the visible ones after the first press, so this one must
  // change nothing.
  press('הזז למעלה');
  await lists('נושן', 'ישן');
  seen('dialog')!.dispatchEvent(new KeyboardEvent('keydown', { key: 'Escape', bubbles: true }));
  await vi.waitFor(() => expect(document.querySelector('dialog')).toBeNull());
  press('הכל');
  // The places were בדרך, ישן, אחזור, נושן. Moving within the inactive texts swaps the second and
  // the fourth, while the two that were hidden at the time stay where they were.
  await lists('בדרך', 'נושן', 'אחזור', 'ישן');
  press('אישור');
  await arrives(navigation, 'יומן');
  expect(await db.values('SELECT text FROM instantText ORDER BY orderIndex')).toEqual(['בדרך', 'נושן', 'אחזור', 'ישן']);
});

test('quick texts are written, edited and deleted; the pickers offer those in use', async () => {
  await quickTexts();
  press('הוסף');
  await arrives(navigation, 'צור הודעה מיידית');
  fill('תוכן', 'מחכה למטה');
  press('אישור');
  await lists('בדרך', 'אחזור', 'מחכה למטה');
  await tapRow(navigation, 'בדרך');
  press('ערוך');
  await arrives(navigation, 'ערוך הודעה מיידית');
  // Switches the text off, so it leaves the list, which shows those in use.
  press('פעיל', navigation.activeView);
  press('אישור');
  await lists('אחזור', 'מחכה למטה');
  await tapRow(navigation, 'אחזור');
  press('מחק');
  await acknowledge('האם ברצונך למחוק את המסרון?', 'כן');
  await lists('מחכה למטה');
  // Leaves the list without confirming it; the edits and the deletion were stored when they were
  // made.
  press('חזור');
  await arrives(navigation, 'יומן');
  expect(await offered()).toEqual(['מחכה למטה']);
});

test('a reworded template is stored whole, and no other', async () => {
  navigation = await startScreens();
  // This is no valid JSON, so the template can not be split into its parts; the screen has to cope
  // with it.
  await messagesManager.setMessage('arabicDebt', 'קלקול');
  const before = messagesManager.getMessages();
  const heard = hear(controllerEvents.MessagesChanged);
  const screen = await openScreen(navigation, new controllerEvents.MessagesRequested());
  press('כללי');
  const parts = (title: string) => {
    const template = [...screen.querySelectorAll<HTMLElement>('.tab.active .field-set')].find(
      (one) => one.title === title,
    )!;
    return [...template.querySelectorAll<TextAreaField>('.text-area-field')];
  };
  // The broken template shows empty parts, with the standard wording merely as placeholders.
  expect(parts('ערבית').map(({ value, placeholder }) => [value, placeholder])).toEqual([
    ['', 'היי'],
    ['', 'נכון ליום'],
    ['', 'הנך חייב'],
    ['', 'שקלים. תודה על ההיענות'],
  ]);
  parts('עברית')[0]!.value = 'שלום רב';
  // An emptied part is stored as empty and does not fall back to its standard wording.
  parts('עברית')[1]!.value = '';
  press('אישור');
  await arrives(navigation, 'יומן');
  expect(heard).toHaveLength(1);
  // The Hebrew template is stored with all four parts, the two untouched ones included. The broken
  // Arabic one is replaced by valid JSON with empty parts, and the rest stays as it was.
  expect(messagesManager.getMessages()).toEqual({
    ...before,
    hebrewDebt: '{"part1":"שלום רב","part2":"","part3":"הנך חייב","part4":"שקלים. תודה על ההיענות"}',
    arabicDebt: '{"part1":"","part2":"","part3":"","part4":""}',
  });

  await openScreen(navigation, new controllerEvents.MessagesRequested());
  // Nothing was changed this time, so there is a notice instead of an event, and the screen stays
  // open.
  press('אישור');
  await vi.waitFor(() => expect(seen('.toast')?.textContent).toBe('לא היו שינויים'));
  expect(heard).toHaveLength(1);
  expect(navigation.activeView?.title).toBe('מסרונים');
});
