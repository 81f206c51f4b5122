import { beforeEach, expect, test, vi } from 'vitest';
import { aCharge, aLesson, anEntry, aStudent, aVehicle, emptySchool } from '../../../test/school';
import { acknowledge, arrives, openScreen, startScreens } from '../../../test/screens';
import { useOwnVendor } from '../../../test/vendor';
import { controllerEvents } from '../../core/events/controllerEvents';
import type { Database } from '../../database/Database';
import { clientsManager } from '../../managers/ClientsManager';
import { incomesManager } from '../../managers/IncomesManager';
import { lecturesManager } from '../../managers/LecturesManager';
import { reportsManager } from '../../managers/ReportsManager';
import { settingsManager } from '../../managers/SettingsManager';
import { sponsorsManager } from '../../managers/SponsorsManager';
import { Client } from '../../model/Client';
import { Entry } from '../../model/Entry';
import { Lecture } from '../../model/Lecture';
import { Person } from '../../model/Person';
import { Sponsor } from '../../model/Sponsor';
import { addDays, today, toSeconds } from '../../platform/DateUtils';
import { formatDate } from '../../platform/formatDate';
import { CheckboxField, create, type NavigationView } from '../../platform/ui';
import { fill, press } from '../../platform/ui/testing';
import { ClientInvoiceEditor } from './ClientInvoiceEditor';

const { ClientInvoiceCreationRequested, SponsorInvoiceCreationRequested } = controllerEvents;

let db: Database;
let vendor: ReturnType<typeof useOwnVendor>;
let navigation: NavigationView;

beforeEach(async () => {
  vi.spyOn(console, 'info').mockImplementation(() => {});
  vi.spyOn(console, 'warn').mockImplementation(() => {});
  vi.spyOn(console, 'error').mockImplementation(() => {});
  vendor = useOwnVendor();
  db = await emptySchool();
  await settingsManager.init();
  await settingsManager.setUserSetting('myEmail', 'teacher@school.example');
  // The first test keeps this setting; the second turns it off and sets the business as exempt
  // instead. Both expect an invoice with isZeroVat 1.
  await settingsManager.setUserSetting('businessLocationEilat', 1);
  navigation = await startScreens();
});

/**
 * Shows the boxes of the active screen as text, in order, with a dash before those that aren't
 * ticked. One comparison thus covers what is listed and what is ticked.
 */
const boxes = () =>
  navigation.activeView!.all(CheckboxField).map(({ label, checked }) => {
    // Invisible joiners and direction marks are taken out, so that expected labels can be typed
    // plainly.
    const text = label.replaceAll(/[\u2060\u2066\u2069]/g, '');
    return checked ? text : `- ${text}`;
  });
/**
 * Picks a box by part of its label; nth counts among the boxes that match, from 0.
 */
const toggle = (text: string, nth = 0) => {
  const box = navigation.activeView!.all(CheckboxField).filter(({ label }) => label.includes(text))[nth]!;
  box.querySelector('input')!.click();
};
const [yesterday, morning] = [addDays(today(), -1), today()].map(toSeconds) as [number, number];
const day = (seconds: number) => formatDate(seconds, 'j/n/y H:i');
/**
 * Refuses all updates of the table, not just one, until the trigger is dropped by its name.
 */
const refuseNext = (table: string) =>
  db.query(`CREATE TEMP TRIGGER refuse BEFORE UPDATE ON main.${table} BEGIN SELECT RAISE(ABORT, 'x'); END`);

test('a sponsor is billed for what its students did, but for what is unticked', async () => {
  const sponsor = new Sponsor();
  sponsor.person = new Person({ firstName: 'קרן' });
  const { id: sponsorId } = await sponsorsManager.saveSponsor(sponsor);
  // The agreement brings the debt of 3000 into the list. This student is created first, and groups
  // are sorted by student id, so hers leads.
  const first = await aStudent({ file: { sponsorId }, person: { firstName: 'נועה' }, agreementId: 2 });
  const second = await aStudent({ file: { sponsorId }, person: { firstName: 'אבי', nickName: 'אבא' } });
  const [noa, avi] = [first.files.first()!.id, second.files.first()!.id];
  const { id: vehicleId } = await aVehicle({ licensePlate: 1234567 });
  // The prices are chosen to cancel out or add up: 100.2 and -100.2 make 0, while 100.1 and 100.2
  // make 200.3.
  await aLesson({ fileId: avi, start: yesterday, price: 100.1, vehicleId });
  await aLesson({ fileId: avi, start: morning, price: 100.2 });
  await aCharge({ fileId: noa, start: morning, price: -100.2 });

  const open = () => openScreen(navigation, new SponsorInvoiceCreationRequested({ sponsor }));
  await open();
  // Position 0 is the box for all students, 1 and 4 are the boxes for each student's group, and
  // the rest are items. The calls below refer to these positions.
  const all = [
    'הכל',
    'הכל',
    `${day(morning)}, -100.2₪ , הנחה על (ללא)`,
    '3000₪ , חוב בגין הסכם',
    'הכל',
    `${day(yesterday)}, 100.1₪ , שיעור על 12-345-67`,
    `${day(morning)}, 100.2₪ , שיעור על (ללא)`,
  ];
  const without = (...unticked: number[]) => all.map((text, at) => (unticked.includes(at) ? `- ${text}` : text));
  expect(boxes()).toEqual(all);
  toggle('הכל');
  expect(boxes()).toEqual(without(0, 1, 2, 3, 4, 5, 6));
  press('אישור');
  await acknowledge('אין רשומות לחיוב');
  toggle('הנחה');
  // The discount's label contains 100.2 as well and comes first, so the lesson is match number 1.
  // Ticked together they total 0.
  toggle('100.2', 1);
  press('אישור');
  await acknowledge('הסכום לא יכול להיות 0');
  toggle('חוב');
  // With her debt ticked too, the first student's group is complete and its own box ticks itself.
  // The other group still lacks the lesson of yesterday.
  expect(boxes()).toEqual(without(0, 4, 5));
  toggle('100.1');
  expect(boxes()).toEqual(all);
  fill('הצג רשומות עד', addDays(today(), -1));
  // Both entries of this morning are gone, but the debt stays, as it doesn't depend on the day.
  await vi.waitFor(() => expect(boxes()).toEqual([...all.slice(0, 2), all[3], ...all.slice(4, 6)]));
  fill('הצג רשומות עד', today());
  await vi.waitFor(() => expect(boxes()).toEqual(all));
  toggle('חוב');
  toggle('הנחה');

  fill('הערה', 'ינואר');
  // The refusal strikes where entries are linked to the invoice. That no invoice is left
  // afterwards shows that the whole save was undone.
  await db.query(`CREATE TEMP TRIGGER refuse BEFORE INSERT ON main.invoiceStudentEntries
    BEGIN SELECT RAISE(ABORT, 'x'); END`);
  press('אישור');
  await acknowledge('סה"כ: 200.3₪. האם להמשיך?', 'כן');
  await acknowledge('הנתונים לא נשמרו');
  expect(await db.number('SELECT count(*) FROM invoices')).toBe(0);
  await db.query('DROP TRIGGER refuse');
  press('אישור');
  await acknowledge('סה"כ: 200.3₪. האם להמשיך?', 'כן');
  // The mail fails after the invoice was stored; the screen must still close and the invoice
  // remain.
  await vendor.behave('reports/paymentDemand.php', 'refuse');
  await acknowledge('האם לשלוח למייל דרישה לתשלום של החשבונית?', 'כן');
  await acknowledge('ארעה בעיה בשליחת המסמך');
  await arrives(navigation, 'יומן');
  const { rows } = await db.query(
    'SELECT sum, isZeroVat, originalPrinted, status, comment FROM invoices JOIN entries ON entries.rowid = entryId',
  );
  expect(rows).toEqual([[200.3, 1, 0, 2, 'ינואר']]);
  expect(await sponsorsManager.loadSponsorBalanceById(sponsorId)).toBe(-200.3);

  await open();
  // The second student has nothing left to bill. The discount and the debt, which were unticked,
  // are offered again and ticked.
  expect(boxes()).toEqual(all.slice(0, 4));

  const mailedSums = async () => {
    await reportsManager.sendInvoiceToSponsor(1, { isDocument: true });
    const { items } = (await vendor.received()).at(-1)!.body as { items: { sum?: number }[] };
    return items.map(({ sum }) => sum);
  };
  expect((await mailedSums()).reduce((all, sum) => all! + sum!)).toBe(200.3);
  // A copy says no other prices than the original.
  await db.query('UPDATE studentEntries SET price = price + 10');
  // The entries now cost 20 more in total than the invoice says, so the items are sent without
  // sums.
  expect(new Set(await mailedSums())).toEqual(new Set([undefined]));
});

test("a client's lectures are billed together or not at all, and only once", async () => {
  await settingsManager.setUserSetting('businessLocationEilat', 0);
  await settingsManager.setUserSetting('exemptBusiness', 1);
  const client = new Client();
  client.person = new Person({ firstName: 'אורט', lastName: 'חולון' });
  await client.saveIncludingHasOneAssociations();
  const lecture = async (sum: number, start: number, subject: string) => {
    const made = new Lecture({ clientId: client.id, sum, subject });
    made.entry = anEntry({ start });
    await made.saveIncludingHasOneAssociations();
  };
  await lecture(300.1, yesterday, '<i>זהירות</i>');
  await lecture(0.2, morning, 'ערנות');
  // One second later than the lecture before it, which fixes their order in the list though both
  // show the same minute.
  await lecture(0, morning + 1, 'חינם');
  // Lies past the limit, so it is missing from the lists below.
  await lecture(500, toSeconds(addDays(today(), 1)), 'מחר');
  // This screen stays open beneath the next one. It is used again at the end, to see how it copes
  // with lectures billed elsewhere.
  const below = create(ClientInvoiceEditor, { client });
  await navigation.push(below);
  fill('הערה', 'סדנה');
  // One box for the group and three for lectures.
  await vi.waitFor(() => expect(boxes()).toHaveLength(4));
  toggle('חינם');
  await openScreen(navigation, new ClientInvoiceCreationRequested({ client }));
  const all = [
    'הכל',
    `${day(yesterday)}, 300.1₪, <i>זהירות</i>`,
    `${day(morning)}, 0.2₪, ערנות`,
    `${day(morning)}, 0₪, חינם`,
  ];
  expect(boxes()).toEqual(all);
  press('אישור');
  await acknowledge('יש לכתוב הערה');
  fill('הערה', 'סדנה');
  fill('תאור', 'הרצאות ינואר');
  fill('מספר אסמכתא ידני', '55');
  fill('תאריך', addDays(today(), 1));
  press('אישור');
  await acknowledge('אין לבחור תאריך עתידי');
  fill('תאריך', new Date());
  // Only the free lecture stays ticked, which makes the total 0.
  toggle('זהירות');
  toggle('ערנות');
  press('אישור');
  await acknowledge('הסכום לא יכול להיות 0');
  toggle('זהירות');
  toggle('ערנות');
  toggle('חינם');

  // Neither id nor price changes, so the user isn't stopped, and the new subject has to survive
  // the save.
  await db.query("UPDATE lectures SET subject = 'ערנות בדרך' WHERE subject = 'ערנות'");
  // Lectures are updated after the income is saved, so this failure comes late enough to show that
  // the income is rolled back.
  await refuseNext('lectures');
  press('אישור');
  await acknowledge('הנך עומד/ת להוציא חשבונית ללקוח אורט חולון על סך 300.3ש"ח. האם להמשיך?', 'כן');
  await acknowledge('הנתונים לא נשמרו');
  expect(await db.number('SELECT count(*) FROM incomes')).toBe(0);
  await db.query('DROP TRIGGER refuse');
  press('אישור');
  await acknowledge('האם להמשיך?', 'כן');
  await acknowledge('האם לשלוח למייל את החשבונית?', 'כן');
  await acknowledge('המסמך נשלח');

  const { records } = await incomesManager.loadIncomesByConfig({
    associations: { entry: {}, incomeInvoice: { associations: { invoice: { associations: { entry: {} } } } } },
  });
  expect(records).toHaveLength(1);
  const [income] = records;
  const entry = { status: Entry.STATUS_COMPLETE, comment: 'סדנה' };
  expect(income).toMatchObject({ amount: 1, clientId: client.id, description: 'הרצאות ינואר', entry });
  const { invoice } = income!.incomeInvoices.first()!;
  expect(invoice).toMatchObject({ sum: 300.3, isZeroVat: 1, manualNumber: '55', originalPrinted: 1, entry });
  expect(await clientsManager.loadBalanceByDate(client.id)).toBe(-300.3);
  // The free lecture was unticked and must not carry the income's id.
  const billed = await db.values('SELECT subject FROM lectures WHERE incomeId = ? ORDER BY rowid', [income!.id]);
  expect(billed).toEqual(['<i>זהירות</i>', 'ערנות בדרך']);
  // The invoice still says what it is for, and when that was, once a lecture is deleted.
  const [last] = await lecturesManager.loadEntries({
    associations: { entry: {} },
    fields: { conditions: { subject: { equals: 'ערנות בדרך' } } },
  });
  await lecturesManager.deleteEntry(last!);
  await reportsManager.sendInvoiceToClient(income!.id);
  const { body } = (await vendor.received()).at(-1)!;
  const { items } = body as { items: object[] };
  expect(items).toEqual([
    { text: '<i>זהירות</i>', sum: 300.1, date: yesterday },
    { text: 'ערנות בדרך', sum: 0.2, date: morning },
  ]);

  // Another screen, which was open all the while, offers what is left and what has been done since.
  await vi.waitFor(() => expect(boxes()).toEqual(['- הכל', `- ${all[3]}`]));
  await openScreen(navigation, new controllerEvents.AboutRequested());
  await lecture(70, morning + 2, 'חורף');
  press('חזור');
  // Returning from another screen renews the list; a lecture that wasn't there before comes in
  // ticked.
  await vi.waitFor(() => expect(boxes()).toEqual(['- הכל', `- ${all[3]}`, `${day(morning + 2)}, 70₪, חורף`]));
  // The price changes behind the open screen. Confirming compares 70 with 80, refuses, and shows
  // the new price.
  await db.query("UPDATE lectures SET sum = 80 WHERE subject = 'חורף'");
  press('אישור');
  await acknowledge('חלק מהרשומות השתנו או חויבו בינתיים');
  expect(boxes()).toEqual(['- הכל', `- ${all[3]}`, `${day(morning + 2)}, 80₪, חורף`]);
  toggle('חורף');
  press('אישור');
  await acknowledge('אין רשומות לחיוב');
  await incomesManager.changeStatus(income!, Entry.STATUS_CANCELLED);
  fill('הצג רשומות עד', addDays(today(), -1));
  // Cancelling the income makes its lectures billable again; with the limit at yesterday, one of
  // them is listed.
  await vi.waitFor(() => expect(boxes()).toEqual(all.slice(0, 2)));
});
