/*
 * Tests the supplier list and editor through the screen: moving, adding, deactivating, deleting
 * and calling. Each test starts from the same four suppliers, stored without a place of their own,
 * with the one out of use at the end.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { anEntry, emptySchool } from '../../../test/school';
import { acknowledge, arrives, openScreen, rowsOf, showScreens, tapRow } from '../../../test/screens';
import { controllerEvents } from '../../core/events/controllerEvents';
import type { Database } from '../../database/Database';
import { Expense } from '../../model/Expense';
import { Person } from '../../model/Person';
import { Supplier } from '../../model/Supplier';
import * as handOff from '../../platform/phone/handOff';
import { closeTopOverlay, type NavigationView } from '../../platform/ui';
import { fill, press } from '../../platform/ui/testing';

// With `spy` the module keeps its real functions but records the calls, so a single test can
// replace `dial` and leave the others alone.
vi.mock('../../platform/phone/handOff', { spy: true });

let db: Database;
let navigation: NavigationView;

/**
 * Saves through the model and not through the manager or the editor, so nothing on the way gives
 * the supplier a place in the order.
 */
async function aSupplier(firstName: string, data: ConstructorParameters<typeof Supplier>[0] = {}): Promise<Supplier> {
  const supplier = new Supplier(data);
  supplier.person = new Person({ firstName, cellPhone: '0501234567' });
  return supplier.saveIncludingHasOneAssociations();
}

beforeEach(async () => {
  db = await emptySchool();
  // Clears the suppliers that a new school starts with, so the lists hold just those added here.
  await db.query('DELETE FROM supplier');
  // As older versions stored them: all at one place.
  await aSupplier('מוסך');
  await aSupplier('דלק');
  // Built-in suppliers are recognised by first name alone, so this one counts as built in although
  // the test stored it.
  await aSupplier('מס הכנסה');
  await aSupplier('ביטוח', { isActive: 0 });
  navigation = await showScreens();
  await openScreen(navigation, new controllerEvents.SuppliersListRequested());
  await lists('מוסך', 'דלק', 'מס הכנסה', 'ביטוח');
});

/**
 * Every supplier here has a number beginning with 050, so cutting the row there leaves just the
 * name. The function is called only when `beforeEach` runs, after this constant has been set.
 */
const lists = (...names: string[]) =>
  vi.waitFor(() => expect(rowsOf(navigation.activeView!).map((row) => row.split(' 050')[0])).toEqual(names));

test('suppliers that shared a place are moved, a new one comes last, and the order is kept', async () => {
  await tapRow(navigation, 'מס הכנסה');
  press('הזז למעלה');
  press('הזז למעלה');
  // Two moves bring the third supplier to the top; the extra press must do nothing.
  press('הזז למעלה');
  await lists('מס הכנסה', 'מוסך', 'דלק', 'ביטוח');
  closeTopOverlay();
  // Confirming the screen is what stores the order; reopening the list below shows that it was
  // kept.
  press('אישור');
  await arrives(navigation, 'יומן');

  await openScreen(navigation, new controllerEvents.SuppliersListRequested());
  press('הוסף');
  await arrives(navigation, 'צור ספק');
  press('אישור');
  await acknowledge('יש להכניס שם');
  fill('שם', 'חניון');
  fill('טלפון נייד', '0501234567');
  fill('יתרת פתיחה', -12.5);
  press('אישור');
  await arrives(navigation, 'ספקים');
  // The new supplier comes last among those in use, yet ahead of the inactive one.
  await lists('מס הכנסה', 'מוסך', 'דלק', 'חניון', 'ביטוח');
  const stored = await db.loadSuppliersByConfig({ associations: { person: {} } });
  expect(stored.allRecords.at(-1)).toMatchObject({ existingBalance: -12.5, person: { cellPhone: '0501234567' } });
});

test('the last supplier in use has nowhere to go: those out of use keep their places behind', async () => {
  await tapRow(navigation, 'מוסך');
  press('ערוך');
  await arrives(navigation, 'ערוך ספק');
  fill('פעיל', false);
  press('אישור');
  await arrives(navigation, 'ספקים');
  // Once out of use, the garage drops behind both active suppliers but keeps its place ahead of
  // the insurance.
  await lists('דלק', 'מס הכנסה', 'מוסך', 'ביטוח');
  await tapRow(navigation, 'מס הכנסה');
  press('הזז למטה');
  // The next row down belongs to the inactive group, so the move leaves the list as it was.
  await lists('דלק', 'מס הכנסה', 'מוסך', 'ביטוח');
});

test('a supplier whom an expense names stays, and the built-in ones stay as they are', async () => {
  // The table was emptied and the garage stored first, so the first row is the garage.
  const [garage] = await db.values('SELECT rowid FROM supplier LIMIT 1');
  const expense = new Expense({ supplierId: garage! });
  expense.entry = anEntry();
  await expense.saveIncludingHasOneAssociations();
  // The two messages tell the reasons apart: the garage is refused because an expense names it,
  // the tax office because it is built in, whether it is deleted or edited.
  for (const [name, action, answer] of [
    ['מוסך', 'מחק', 'לא ניתן למחוק ספק זה, אשר יש לו תנועות'],
    ['מס הכנסה', 'מחק', 'לא ניתן לערוך ספק זה'],
    ['מס הכנסה', 'ערוך', 'לא ניתן לערוך ספק זה'],
  ] as const) {
    await tapRow(navigation, name);
    press(action);
    await acknowledge(answer);
  }
  await tapRow(navigation, 'דלק');
  press('ערוך');
  await arrives(navigation, 'ערוך ספק');
  // Nothing refers to this supplier, so deleting it from the editor succeeds and leads back to the
  // list.
  press('מחק');
  await arrives(navigation, 'ספקים');
  await lists('מוסך', 'מס הכנסה', 'ביטוח');
});

test('the only number of a supplier is called at once', async () => {
  const dial = vi.mocked(handOff.dial).mockResolvedValue(true);
  await tapRow(navigation, 'דלק');
  press('התקשר');
  // The number is stored as plain digits and dialled with dashes. With just one number, the call
  // is made without a choice in between.
  await vi.waitFor(() => expect(dial).toHaveBeenCalledExactlyOnceWith('050-123-4567'));
});
