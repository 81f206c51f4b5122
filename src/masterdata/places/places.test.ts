/*
 * Drives the pickup places list and its editor through the screens, from a database that holds one
 * place at the start. The test checks both the rows on screen and the manager's picker texts, so a
 * change that reaches just one of them fails.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { emptySchool } from '../../../test/school';
import { arrives, openScreen, rowsOf, showScreens, tapRow } from '../../../test/screens';
import { controllerEvents } from '../../core/events/controllerEvents';
import { placesManager } from '../../managers/PlacesManager';
import { Place } from '../../model/Place';
import { findField, type NavigationView } from '../../platform/ui';
import { fill, press, seen } from '../../platform/ui/testing';

let navigation: NavigationView;

beforeEach(async () => {
  const school = await emptySchool();
  await school.query('DELETE FROM places');
  await new Place({ name: 'רכבת', address: 'הנמל 1' }).save();
  // Comes after the rows were replaced directly in the database, so that the manager starts from
  // the one place stored above.
  await placesManager.init();
  navigation = await showScreens();
  await openScreen(navigation, new controllerEvents.PickupPlacesListRequested());
});

/**
 * A row reads as its cells joined without a space: רכבת with the address הנמל 1 becomes רכבתהנמל
 * 1. The wait covers the list's asynchronous loading.
 */
const lists = async (...expected: string[]) => {
  const list = await arrives(navigation, 'נקודות איסוף');
  await vi.waitFor(() => expect(rowsOf(list)).toEqual(expected));
};
const offered = () => placesManager.getPlacesForPicker().map(({ text }) => text);

test('places are added, renamed and deleted; one without a name is refused', async () => {
  press('הוסף');
  const editor = await arrives(navigation, 'צור נקודת איסוף');
  press('אישור');
  await vi.waitFor(() => expect(seen('dialog')?.textContent).toContain('יש להכניס שם למקום האיסוף'));
  expect(findField(editor, 'name')!.invalid).toBe(true);
  // Answers the dialog and not the form, which is why the dialog has to vanish before the name is
  // filled in.
  press('אישור');
  await vi.waitFor(() => expect(document.querySelector('dialog')).toBeNull());
  fill('שם', 'בית');
  press('אישור');
  await lists('בית', 'רכבתהנמל 1');

  await tapRow(navigation, 'רכבת');
  press('ערוך');
  await arrives(navigation, 'ערוך נקודת איסוף');
  fill('שם', 'אוטובוס');
  press('אישור');
  // The renamed place moves to the front, because א sorts before ב.
  await lists('אוטובוסהנמל 1', 'בית');
  expect(offered()).toEqual(['ללא', 'אוטובוס', 'בית']);

  await tapRow(navigation, 'בית');
  press('מחק');
  await lists('אוטובוסהנמל 1');
  await tapRow(navigation, 'אוטובוס');
  press('ערוך');
  await arrives(navigation, 'ערוך נקודת איסוף');
  press('מחק');
  await lists();
  expect(navigation.activeView!.textContent).toContain('הרשימה ריקה. כדי להוסיף, יש להקיש על +');
  expect(offered()).toEqual(['ללא']);
});
