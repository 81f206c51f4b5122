/*
 * Issues three receipts for one sponsor through the real screens, with a vendor of the test's own
 * receiving the mail. The first is issued without a teacher's address, the second is mailed, and
 * the third meets a vendor that refuses. The messages, the sent body and the printed marks in the
 * database are compared.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { emptySchool } from '../../../test/school';
import { acknowledge, arrives, openScreen, startScreens } from '../../../test/screens';
import { useOwnVendor } from '../../../test/vendor';
import { controllerEvents } from '../../core/events/controllerEvents';
import type { Database } from '../../database/Database';
import { settingsManager } from '../../managers/SettingsManager';
import { sponsorsManager } from '../../managers/SponsorsManager';
import { Person } from '../../model/Person';
import { Sponsor } from '../../model/Sponsor';
import { findField, type NavigationView } from '../../platform/ui';
import { fill, press } from '../../platform/ui/testing';

let db: Database;
let vendor: ReturnType<typeof useOwnVendor>;
let navigation: NavigationView;
let sponsorId: number;

beforeEach(async () => {
  // Keeps information messages out of the test's output.
  vi.spyOn(console, 'info').mockImplementation(() => {});
  vendor = useOwnVendor();
  db = await emptySchool();
  navigation = await startScreens();
  const sponsor = new Sponsor();
  sponsor.person = new Person({ firstName: 'קרן הדרך', email: 'fund@mail.example' });
  sponsorId = (await sponsorsManager.saveSponsor(sponsor)).id;
});

const issue = async () => {
  const editor = await openScreen(navigation, new controllerEvents.SponsorReceiptCreationRequested({ sponsorId }));
  // Read before the form is confirmed: for a new receipt this field shows the latest number so
  // far, not its own.
  const previous = findField(editor, 'documentNumber')!.value;
  fill('סכום', 1200);
  press('אישור');
  await acknowledge('סה"כ: 1200₪', 'כן');
  return previous;
};

test("a sponsor's receipt is mailed once it is stored, and a failure is told", async () => {
  // Dashes mean that no receipt exists yet. With no address set, the editor goes to the calendar
  // without asking about mail.
  expect(await issue()).toBe('---');
  await arrives(navigation, 'יומן');
  await settingsManager.setUserSetting('myEmail', 'teacher@school.example');
  // Dates are whole seconds, and the next receipt needs a later one.
  await db.query('UPDATE entries SET start = start - 60');

  // The second receipt shows 1 as its predecessor, and is itself sent as number 2.
  expect(await issue()).toBe('1');
  await acknowledge('האם לשלוח למייל את הקבלה?', 'כן');
  await acknowledge('עותק אלקטרוני לגוף המימון?', 'כן');
  await acknowledge('המסמך נשלח');
  await arrives(navigation, 'יומן');
  // The vendor may receive other requests, so only those to the reports path count.
  const [sent] = (await vendor.received()).filter(({ path }) => path.startsWith('reports/'));
  expect(sent!.body).toMatchObject({
    recipients: { teacher: 'teacher@school.example', sponsor: 'fund@mail.example' },
    document: { number: '2', readonly_sum: 1200 },
  });
  await db.query('UPDATE entries SET start = start - 60');

  // Every path refuses from here on, so the receipt is stored but its mailing fails.
  await vendor.behave('*', 'refuse');
  await issue();
  await acknowledge('האם לשלוח למייל את הקבלה?', 'כן');
  await acknowledge('עותק אלקטרוני לגוף המימון?', 'לא');
  await acknowledge('ארעה בעיה בשליחת המסמך');
  await arrives(navigation, 'יומן');
  // Only the second receipt was sent, so it alone is marked; the failed one stays at 0.
  expect(await db.values('SELECT originalPrinted FROM receipts')).toEqual([0, 1, 0]);
});
