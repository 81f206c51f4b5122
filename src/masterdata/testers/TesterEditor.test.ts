/*
 * Tests the examiner's editor by opening it through its events, without a list. One test covers
 * the refusal of missing names and a renaming, the other deletion, which depends on whether a test
 * refers to the examiner. The helper enter creates examiners through the form for both, and ask is
 * used to catch the event with which an editor answers.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { aStudent, aTest, emptySchool } from '../../../test/school';
import { acknowledge, arrives, openScreen, startScreens } from '../../../test/screens';
import { controllerEvents } from '../../core/events/controllerEvents';
import { testersManager } from '../../managers/TestersManager';
import { findField, type NavigationView } from '../../platform/ui';
import { fill, press } from '../../platform/ui/testing';
import { ask } from '../../ui/ask';

const { TesterCreated, TesterCreationRequested, TesterEdited, TesterEditionRequested } = controllerEvents;

let navigation: NavigationView;

beforeEach(async () => {
  await emptySchool();
  navigation = await startScreens();
});

async function enter(firstName: string, lastName: string): Promise<number> {
  // Not awaited yet: the promise settles when the form below has been saved, so waiting for it
  // here would block the steps that fill the form.
  const created = ask(null, new TesterCreationRequested(), TesterCreated);
  await vi.waitFor(() => expect(navigation.activeView?.title).toBe('צור בוחן'));
  fill('שם פרטי', firstName);
  fill('שם משפחה', lastName);
  press('אישור');
  // The id comes from the creation event, as the form doesn't show it.
  return (await created)!.testerId;
}

test('an examiner is a person: entered with both names, and renamed', async () => {
  const editor = await openScreen(navigation, new TesterCreationRequested());
  press('אישור');
  await acknowledge('יש להכניס שם');
  const field = findField(editor, 'firstName')!;
  // Closing the message leads back to the faulty field, but not at once, hence the wait. Marking
  // and focus both help the user find it.
  await vi.waitFor(() => expect(field.contains(document.activeElement)).toBe(true));
  expect(field.invalid).toBe(true);
  // A new value takes the mark away by itself, before the form is submitted again.
  field.value = 'דוד';
  expect(field.invalid).toBe(false);
  press('אישור');
  await acknowledge('יש להכניס שם משפחה');
  // Leaves without saving, so the picker checked at the end holds just the examiner created next.
  press('חזור');
  const testerId = await enter('דוד', 'כהן');

  await openScreen(navigation, new TesterEditionRequested({ testerId }));
  fill('שם משפחה', 'לוי');
  press('אישור');
  await vi.waitFor(() => expect(testersManager.getTestersForPicker().map(({ text }) => text)).toEqual(['דוד לוי']));
});

test('an examiner goes only when no test names them', async () => {
  const student = await aStudent();
  const [busy, idle] = [await enter('דוד', 'כהן'), await enter('רות', 'מזרחי')];
  // The test record names the first examiner, and this reference alone sets the two apart.
  await aTest({ fileId: student.files.first()!.id, start: '2026-03-01 09:00', testerId: busy });
  await openScreen(navigation, new TesterEditionRequested({ testerId: busy }));
  press('מחק');
  await acknowledge('לא ניתן למחוק בוחן זה');
  press('חזור');
  // The refused editor has to be gone before the next one opens, since both would carry the same
  // title.
  await vi.waitFor(() => expect(navigation.views).toHaveLength(1));
  const deleted = ask(null, new TesterEditionRequested({ testerId: idle }), TesterEdited);
  const editor = await arrives(navigation, 'ערוך בוחן');
  expect(findField(editor, 'firstName')?.value).toBe('רות');
  press('מחק');
  // A deletion is announced as an edit with id 0, so a listener can tell it from a renaming.
  expect(await deleted).toMatchObject({ testerId: 0 });
  expect(testersManager.getTesterById(idle)).toBeUndefined();
});
