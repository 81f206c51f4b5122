/*
 * Drives the client list and editor through the running screens, over a school database refilled
 * before each test with three clients: two active, one inactive and without a phone. The tests
 * press buttons and fill fields by their Hebrew labels, then compare the list's row texts in
 * order. They cover searching, sorting, creating, editing, deleting and calling.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { anEntry, emptySchool } from '../../../test/school';
import { acknowledge, arrives, openScreen, rowsOf, showScreens, tapRow } from '../../../test/screens';
import { controllerEvents } from '../../core/events/controllerEvents';
import { clientsManager } from '../../managers/ClientsManager';
import { Client } from '../../model/Client';
import { Lecture } from '../../model/Lecture';
import { Person } from '../../model/Person';
import * as handOff from '../../platform/phone/handOff';
import { type NavigationView, SearchField } from '../../platform/ui';
import { fill, press, seen } from '../../platform/ui/testing';

// With `spy`, the module keeps its real functions but records their calls, so a single test can
// replace `dial` alone.
vi.mock('../../platform/phone/handOff', { spy: true });

let navigation: NavigationView;

async function aClient(person: ConstructorParameters<typeof Person>[0], isActive = 1): Promise<Client> {
  const client = new Client({ isActive });
  client.person = new Person(person);
  return client.saveIncludingHasOneAssociations();
}

// The clients table is emptied first, so that the rows seen are exactly the three made here. Dana
// is stored first, which the deletion test relies on.
beforeEach(async () => {
  const school = await emptySchool();
  await school.query('DELETE FROM clients');
  await aClient({ firstName: 'דנה', lastName: 'רז', nickName: 'דדה', cellPhone: '0501234567', homePhone: '031234567' });
  await aClient({ firstName: 'אורט', lastName: 'רמת גן' }, 0);
  await aClient({ firstName: 'עיריית', lastName: 'חולון', cellPhone: '0527654321' });
  navigation = await showScreens();
  await openScreen(navigation, new controllerEvents.ClientsListRequested());
});

/**
 * A row's text is its cells run together: name with the nickname in brackets, phone with dashes,
 * status.
 */
const dana = 'דנה (דדה) רז050-123-4567פעיל';
const holon = 'עיריית חולון052-765-4321פעיל';
const ort = 'אורט רמת גןלא פעיל';
/**
 * Waits for the list screen and then for its rows, since both searching and saving may update them
 * later.
 */
const lists = async (...expected: string[]) => {
  const list = await arrives(navigation, 'לקוחות');
  await vi.waitFor(() => expect(rowsOf(list)).toEqual(expected));
};
const search = (text: string) => {
  navigation.activeView!.get(SearchField).value = text;
};

test('clients are found by name, number as stored, and status', async () => {
  await lists(dana, holon, ort);
  // Each case is a search text followed by the rows it must find; no rows means nothing may match.
  // The word for active finds all three, because it is also part of the words for inactive.
  for (const [text, ...found] of [
    ['רז דדה', dana],
    ['רז דנה'],
    ['0527', holon],
    ['052-7'],
    ['לא פעיל', ort],
    ['פעיל', dana, holon, ort],
  ] as const) {
    search(text);
    await lists(...found);
  }
  search('');
  // One press sorts by name from the last letter down. Ort comes last here because its name begins
  // with alef, not because it is inactive.
  press('שם');
  await lists(holon, dana, ort);
});

test('a new client is listed whatever was searched; names and numbers are checked, the sorting stays', async () => {
  // Two presses put the inactive clients first. Later checks expect this same order after saving,
  // which shows that the sorting was kept.
  press('סטטוס');
  press('סטטוס');
  await lists(ort, dana, holon);
  search('חולון');
  press('הוסף');
  await arrives(navigation, 'צור לקוח');
  press('אישור');
  await acknowledge('יש להכניס שם');
  fill('שם פרטי', 'משה');
  // A dash is enough for the number to be refused; the digits alone pass further down.
  fill('פקס', '03-1');
  press('אישור');
  await acknowledge('מספרי טלפון צריכים להכיל רק ספרות');
  fill('פקס', '031');
  fill('ת.ז.', 12);
  fill('פעיל', false);
  press('אישור');
  // The search for another client is gone, and the new inactive one stands after Ort by name,
  // before the active ones.
  await lists(ort, 'משה לא פעיל', dana, holon);
  // The last loaded record is taken to be the one just created.
  const [moshe] = (await clientsManager.loadClientsByConfig({ associations: { person: {} } })).records.slice(-1);
  expect(moshe).toMatchObject({
    isActive: 0,
    exemptFromVat: 0,
    person: { firstName: 'משה', idNum: 12, faxPhone: '031' },
  });

  await tapRow(navigation, 'משה');
  press('ערוך');
  await arrives(navigation, 'ערוך לקוח');
  fill('שם משפחה', 'כהן');
  fill('פטור ממע"מ', true);
  press('אישור');
  await lists(ort, 'משה כהןלא פעיל', dana, holon);
});

test('a client with a lecture stays; others go, from the list and from the editor', async () => {
  const { records } = await clientsManager.loadClientsByConfig();
  // The first record is Dana, so the lecture makes her the client who can't be deleted.
  const lecture = new Lecture({ clientId: records[0]!.id });
  lecture.entry = anEntry();
  await lecture.saveIncludingHasOneAssociations();
  await tapRow(navigation, 'דנה');
  press('מחק');
  await acknowledge('לא ניתן למחוק לקוח זה');
  await tapRow(navigation, 'אורט');
  press('מחק');
  await lists(dana, holon);
  await tapRow(navigation, 'חולון');
  press('ערוך');
  await arrives(navigation, 'ערוך לקוח');
  press('מחק');
  await lists(dana);
  expect((await clientsManager.loadClientsByConfig()).getCount()).toBe(1);
});

test('a client is called on the number that is picked, though it be the only one', async () => {
  // The replaced `dial` answers success without calling anyone.
  const dial = vi.mocked(handOff.dial).mockResolvedValue(true);
  await tapRow(navigation, 'אורט');
  press('התקשר');
  await tapRow(navigation, 'חולון');
  press('התקשר');
  await vi.waitFor(() => expect(seen('dialog:not(.leaving)')?.textContent).toContain('052-765-4321'));
  // Showing the number must not dial yet; that waits for the press on it.
  expect(dial).not.toHaveBeenCalled();
  press('052-765-4321');
  await vi.waitFor(() => expect(dial).toHaveBeenCalledExactlyOnceWith('052-765-4321'));
});
