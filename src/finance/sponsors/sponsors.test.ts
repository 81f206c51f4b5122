import { beforeEach, expect, test, vi } from 'vitest';
import { aLesson, anEntry, aStudent, at, emptySchool } from '../../../test/school';
import { acknowledge, arrives, openScreen, rowsOf, startScreens, tapRow } from '../../../test/screens';
import { useOwnVendor } from '../../../test/vendor';
import { controllerEvents } from '../../core/events/controllerEvents';
import type { Database } from '../../database/Database';
import { settingsManager } from '../../managers/SettingsManager';
import { sponsorsManager } from '../../managers/SponsorsManager';
import { Invoice } from '../../model/Invoice';
import { Person } from '../../model/Person';
import { Receipt } from '../../model/Receipt';
import { Sponsor } from '../../model/Sponsor';
import { SponsorInvoice } from '../../model/SponsorInvoice';
import { SponsorReceipt } from '../../model/SponsorReceipt';
import { findField, type NavigationView } from '../../platform/ui';
import { fill, press, seen } from '../../platform/ui/testing';

const { SponsorEditRequested, SponsorsListScreenRequested } = controllerEvents;

let db: Database;
let vendor: ReturnType<typeof useOwnVendor>;
let navigation: NavigationView;

// Each test gets its own vendor, database and screens, so nothing carries over. The vendor and the
// database are in place before the screens start.
beforeEach(async () => {
  vi.spyOn(console, 'info').mockImplementation(() => {});
  vendor = useOwnVendor();
  db = await emptySchool();
  navigation = await startScreens();
});

async function aSponsor(firstName: string, existingBalance = 0): Promise<Sponsor> {
  const sponsor = new Sponsor({ existingBalance });
  sponsor.person = new Person({ firstName, email: 'fund@mail.example' });
  return sponsorsManager.saveSponsor(sponsor);
}

/**
 * Waits until the rows match exactly, order included, because the list is refreshed some time
 * after a press.
 */
const listed = (...rows: string[]) => vi.waitFor(() => expect(rowsOf(navigation.activeView!)).toEqual(rows));
/**
 * Keeps only the requests under `reports/`, so other traffic to the vendor doesn't upset the
 * counts.
 */
const sentReports = async () => (await vendor.received()).filter(({ path }) => path.startsWith('reports/'));

test('a sponsor is entered with what it owed before, and may be chosen at once', async () => {
  await openScreen(navigation, new SponsorsListScreenRequested());
  press('הוסף');
  await arrives(navigation, 'צור גוף מימון');
  // Each wrong value is put right only after its own message, which pins the order of the checks:
  // the number, then the name, then the phones.
  fill('ח.פ', 123);
  press('אישור');
  await acknowledge('מספר ח.פ אינו תקין');
  fill('ח.פ', 18);
  press('אישור');
  await acknowledge('יש להזין שם');
  // Markup in the name must come out as plain text. If it were taken as HTML, the expected row
  // would lack the tags.
  fill('שם', '<b>קרן</b>');
  fill('פקס', '03-1');
  press('אישור');
  await acknowledge('מספרי טלפון צריכים להכיל רק ספרות');
  fill('פקס', '031');
  fill('איש קשר', 'רותי');
  fill('מאזן פתיחה:', 500);
  press('אישור');
  // Debt is the preset side, so the 500 typed above is stored and listed as -500.
  await listed('<b>קרן</b> -500');
  expect(sponsorsManager.getAllSponsorsForPicker().map(({ text }) => text)).toEqual(['<b>קרן</b>']);

  press('הוסף');
  await arrives(navigation, 'צור גוף מימון');
  // The number already belongs to the first sponsor and is refused. Emptied, it passes, since the
  // number may be left out.
  fill('ח.פ', 18);
  fill('שם', 'אחרת');
  press('אישור');
  await acknowledge('ח.פ קיים במערכת');
  fill('ח.פ', null);
  press('אישור');
  await listed('<b>קרן</b> -500', 'אחרת 0');

  await tapRow(navigation, 'קרן');
  press('ערוך');
  const editor = await arrives(navigation, '<b>קרן</b> ');
  // The field shows the amount without its sign. The row still reading -500 after saving proves
  // that the switch kept the debt.
  expect(findField(editor, 'existingBalance')!.value).toBe(500);
  fill('מספר ספק', '77');
  press('אישור');
  await listed('<b>קרן</b> -500', 'אחרת 0');
  const stored = await sponsorsManager.loadSponsorsByConfig({ associations: { person: {} } });
  // Fields that weren't touched in the second edit must survive it, along with the new reference
  // number.
  expect(stored.records[0]).toMatchObject({
    existingBalance: -500,
    contactPerson: 'רותי',
    referenceNumber: '77',
    person: { idNum: 18, faxPhone: '031' },
  });
});

test('the students of a sponsor are shown and sent; a sponsor with students stays', async () => {
  const { id: sponsorId } = await aSponsor('קרן');
  await aSponsor('אחרת');
  // One active and one inactive student, so that each setting of the filter gives a different
  // list.
  await aStudent({ file: { sponsorId, active: 1 }, person: { firstName: 'דנה', idNum: 11 } });
  await aStudent({ file: { sponsorId, active: 0 }, person: { firstName: 'גיל', idNum: 12 } });
  await openScreen(navigation, new SponsorsListScreenRequested());
  await tapRow(navigation, 'קרן');
  press('תלמידים');
  const students = () => [...(seen('dialog')?.querySelectorAll('li') ?? [])].map(({ textContent }) => textContent);
  await vi.waitFor(() => expect(students()).toEqual(['12   גיל לוי', '11   דנה לוי']));
  press('הדפסת רשימת תלמידים');
  // No address has been set yet, so the first attempt must stop before reaching the vendor; the
  // single report counted below confirms it.
  await acknowledge('כתובת האי-מייל לא תקינה');
  await settingsManager.setUserSetting('myEmail', 'teacher@school.example');
  press('לא פעיל');
  expect(students()).toEqual(['12   גיל לוי']);
  press('הדפסת רשימת תלמידים');
  await vi.waitFor(async () => expect(await sentReports()).toHaveLength(1));
  // The caption and the rows must both follow the filter that is pressed.
  expect((await sentReports())[0]!.body).toMatchObject({ caption: 'תלמידים לא פעילים', rows: [{ idNum: 12 }] });
  // From here on the vendor turns requests down, and the user has to be told.
  await vendor.behave('*', 'refuse');
  press('הדפסת רשימת תלמידים');
  await acknowledge('ארעה בעיה בשליחת המסמך');
  document.dispatchEvent(new KeyboardEvent('keydown', { key: 'Escape', bubbles: true }));
  await vi.waitFor(() => expect(seen('dialog')).toBeUndefined());

  // The first sponsor still has students and is refused at once. The other has none, so the
  // question comes and the deletion goes through, for the picker too.
  await tapRow(navigation, 'קרן');
  press('מחק');
  await acknowledge('לא ניתן למחוק גוף מימון זה');
  await tapRow(navigation, 'אחרת');
  press('מחק');
  await acknowledge('האם אתה בטוח שברצונך למחוק?', 'כן');
  await listed('קרן 0');
  expect(sponsorsManager.getAllSponsorsForPicker()).toHaveLength(1);
});

/** Holds a cell of the card until something has come of it. */
async function hold(row: string, column: string): Promise<void> {
  const rows = [...seen('.sponsor-card')!.querySelectorAll('[data-row]')];
  // Takes the first row whose text contains the given string, so it must be a sum that doesn't
  // occur in a row above.
  const found = rows.find(({ textContent }) => textContent!.includes(row))!;
  const cell = found.querySelector<HTMLElement>(`[data-column="${column}"]`)!;
  const pointer = { bubbles: true, isPrimary: true };
  cell.dispatchEvent(new PointerEvent('pointerdown', pointer));
  // The pointer stays down until a dialog appears, since the hold has to last for some time. A
  // dialog that is just closing, marked `leaving`, doesn't count.
  await vi.waitFor(() => expect(seen('dialog:not(.leaving)')).toBeDefined());
  cell.dispatchEvent(new PointerEvent('pointerup', pointer));
  // A browser sends a click after the release, so one follows here too.
  cell.click();
}

test("a sponsor's card shows what stands, and what each document left; documents go out or are cancelled", async () => {
  const { id: sponsorId } = await aSponsor('קרן', 50);
  // Documents have status 2 unless told otherwise; those given 3 below must not reach the card.
  const bill = async (sum: number, start: string, status = 2, studentEntryIds: number[] = []) => {
    const link = new SponsorInvoice({ sponsorId });
    link.invoice = new Invoice({ sum });
    link.invoice.entry = anEntry({ start, status });
    return db.createAndSaveSponsorInvoice(link, studentEntryIds, []);
  };
  const pay = async (sum: number, start: string, status = 2) => {
    const link = new SponsorReceipt({ sponsorId });
    link.receipt = new Receipt({ readonly_sum: sum });
    link.receipt.entry = anEntry({ start, status });
    return link.saveIncludingHasOneAssociations();
  };
  const student = await aStudent({ file: { sponsorId } });
  // The lesson costs 100.1, the sum of the invoice that is tied to it below and cancelled later.
  const lesson = await aLesson({ fileId: student.files.first()!.id, start: '2026-01-01 10:00', price: 100.1 });
  await bill(200.2, '2026-01-01 09:05');
  await bill(-20, '2026-01-02');
  await pay(30.3, '2026-01-03');
  await pay(999, '2026-01-03', 3);
  await bill(999, '2026-01-03', 3);
  await bill(100.1, '2026-01-03', 2, [lesson.studentEntryId]);
  // Once, a sponsor could be given both in one.
  const [{ invoiceId }, { receiptId }] = [await bill(70, '2026-01-02 10:00'), await pay(70, '2026-01-02 10:00')];
  // Ties the receipt to its invoice, so the two appear as one row and leave the balance as it was.
  await db.query('UPDATE invoices SET receiptId = ? WHERE rowid = ?', [receiptId, invoiceId]);

  await openScreen(navigation, new SponsorEditRequested({ sponsorId, jumpToCard: true }));
  // Read from the bottom: 50 less 200.2 is -150.2, the credit of 20 makes it -130.2, the paid
  // invoice of 70 changes nothing, the receipt of 30.3 gives -99.9, and the last 100.1 brings it
  // to -200. The invoice and receipt of 3 January share one time, so the invoice comes first.
  const rows = [
    '-200 100.1 חשבונית 3/1/26 00:00',
    '-99.9 30.3 קבלה 3/1/26 00:00',
    '-130.2 70 חשבונית 2/1/26 10:00',
    '-130.2 -20 חשבונית זיכוי 2/1/26 00:00',
    '-150.2 200.2 חשבונית 1/1/26 09:05',
    '50 50 יתרת פתיחה ',
  ];
  const shown = () =>
    [...seen('.sponsor-card')!.querySelectorAll('[data-row]')].map((row) =>
      [...row.querySelectorAll('[data-column]')].map(({ textContent }) => textContent).join(' '),
    );
  await vi.waitFor(() => expect(shown()).toEqual(rows));
  expect(seen('.sponsor-card')!.textContent).toContain('יתרה נוכחית: -200');
  // The manager's balance must agree with the newest row of the card.
  expect(await sponsorsManager.loadSponsorBalanceById(sponsorId)).toBe(-200);

  await hold('200.2', 'type');
  press('ביטול המסמך');
  await acknowledge('לא ניתן לבטל חשבונית זו');
  await hold('100.1', 'type');
  press('ביטול המסמך');
  // Cancelling the newest document removes its row, and the balances beneath stay as they were.
  await vi.waitFor(() => expect(shown()).toEqual(rows.slice(1)));
  await hold('70', 'type');
  press('ביטול המסמך');
  // The invoice of 70 had no effect on the balance, so the receipt above it still shows -99.9
  // after it is gone.
  await vi.waitFor(() => expect(shown()).toEqual([rows[1], ...rows.slice(3)]));
  // With its invoice cancelled, the lesson is loaded for the sponsor again. `at` gives seconds and
  // `Date` takes milliseconds, hence the factor.
  expect(await db.loadStudentEntriesBySponsorUpToDate(sponsorId, new Date(at('2026-01-02') * 1000))).toHaveLength(1);

  await settingsManager.setUserSetting('myEmail', 'teacher@school.example');
  // A hold on the sum asks for the original, and the one on the type further down does not; the
  // two request bodies at the end show the difference.
  await hold('200.2', 'price');
  press('שליחת מסמך כספי');
  await acknowledge('האם לשלוח מסמך אלקטרוני לגוף מימון?', 'כן');
  await acknowledge('המסמך נשלח');
  await hold('30.3', 'type');
  await acknowledge('האם לשלוח למייל את הקבלה?', 'כן');
  // The vendor is switched to refusing while the second question is still open, so the receipt's
  // request meets the refusal. It is recorded all the same and can be examined below.
  await vendor.behave('*', 'refuse');
  await acknowledge('האם לשלוח מסמך אלקטרוני לגוף מימון?', 'לא');
  await acknowledge('ארעה בעיה בשליחת המסמך');
  const [invoice, receipt] = await sentReports();
  expect(invoice!.body).toMatchObject({
    asOriginal: true,
    recipients: { teacher: 'teacher@school.example', sponsor: 'fund@mail.example' },
  });
  expect(receipt!.body).toMatchObject({ asOriginal: false });
  // In the order of billing, only the invoice of 200.2 went out as an original. The cancelled ones
  // are still in the table, which makes five values.
  expect(await db.values('SELECT originalPrinted FROM invoices')).toEqual([1, 0, 0, 0, 0]);
});
