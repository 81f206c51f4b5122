/*
 * Checks how a student's invoices and receipts are offered, chosen and sent in one e-mail. Each
 * test gets a fresh school with one student, its own vendor server and started screens from
 * `beforeEach`, then issues documents and drives the screen through `open`. What was sent is read
 * from the requests the vendor received, not from the screen.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { anInvoice, aReceipt, aStudent, at, emptySchool } from '../../../test/school';
import { acknowledge, openScreen, startScreens } from '../../../test/screens';
import { useOwnVendor } from '../../../test/vendor';
import { controllerEvents } from '../../core/events/controllerEvents';
import type { database } from '../../database/Database';
import { settingsManager } from '../../managers/SettingsManager';
import type { Student } from '../../model/Student';
import { Connection } from '../../platform/sqlite/Connection';
import { CheckboxField, type NavigationView, SelectFieldSet } from '../../platform/ui';
import { fill, press } from '../../platform/ui/testing';

let navigation: NavigationView;
let student: Student;
let db: typeof database;
let vendor: ReturnType<typeof useOwnVendor>;

beforeEach(async () => {
  vi.spyOn(console, 'info').mockImplementation(() => {});
  vendor = useOwnVendor();
  db = await emptySchool();
  student = await aStudent({ person: { email: 'noa@mail.example' } });
  navigation = await startScreens();
  // The screen offers nothing unless the teacher has a valid address, so one is set for all tests;
  // the second test clears it again.
  await settingsManager.setUserSetting('myEmail', 'teacher@school.example');
});

const open = () =>
  openScreen(navigation, new controllerEvents.SendStudentFinancialDocumentsRequested({ studentId: student.id }));

test('what stands is offered by kind, and goes out to one address in one e-mail', async () => {
  const studentId = student.id;
  await aReceipt({ studentId, start: '2026-03-01 10:00', sum: 150.5 });
  await aReceipt({ studentId, start: '2026-03-02 10:00', sum: -50 });
  await anInvoice({ studentId, start: '2026-03-03 10:00', sum: 300 });
  const taken = await aReceipt({ studentId, start: '2026-03-04 09:00', sum: 117 });
  const invoice = await anInvoice({ studentId, start: '2026-03-04 10:00', sum: 117 });
  // Ties the receipt of 117 to the invoice of the same sum. The pair is then listed once, as an
  // invoice with receipt, and the receipt is missing from the plain receipts.
  await db.setStudentInvoiceStudentReceiptId(invoice.id, taken.id);
  // Status 3 is a cancelled entry, so this receipt must not be offered.
  await aReceipt({ studentId, start: '2026-03-05 10:00', sum: 99, status: 3 });

  const screen = await open();
  const groups = screen.all(SelectFieldSet);
  // The title runs straight into the label of the first box in `textContent`, so a colon is put
  // between them for reading. The characters around the sums are Unicode isolates, which keep sign
  // and currency in place among Hebrew words.
  expect(groups.map(({ title, textContent }) => textContent!.replace(title, `${title}: `))).toEqual([
    'חשבוניות: הכל03/03/26 10:00 | 1 | \u2066300₪\u2069',
    'חשבוניות/קבלות: הכל04/03/26 10:00 | 1 | \u2066117₪\u2069',
    'קבלות: הכל01/03/26 10:00 | 1 | \u2066150.5₪\u206902/03/26 10:00 | 2 | \u2066-50₪\u2069',
  ]);
  const boxes = screen.all(CheckboxField);
  expect(boxes.every(({ checked }) => checked)).toBe(true);

  // The first box of a group is the one for all of it, so clearing it clears the group.
  for (const group of groups) group.get(CheckboxField).checked = false;
  press('אישור');
  await acknowledge('לא נבחרו רשומות');
  for (const group of groups) group.get(CheckboxField).checked = true;
  // The last box is the credit of -50, the only document left out of the e-mail.
  boxes.at(-1)!.checked = false;
  // Cancels a chosen invoice while the screen is open. Confirming must notice this, though the
  // screen still shows the invoice; the status is put back afterwards so that the sending can go
  // on.
  await db.query('UPDATE entries SET status = 3 WHERE start = ?', [at('2026-03-03 10:00')]);
  press('אישור');
  await acknowledge('מסמך שנבחר בוטל בינתיים');
  await db.query('UPDATE entries SET status = 2 WHERE start = ?', [at('2026-03-03 10:00')]);

  fill('אי-מייל התלמיד', 'noa@');
  press('אישור');
  await acknowledge('כתובת האי-מייל לא תקינה');
  fill('אי-מייל התלמיד', 'parents@mail.example');
  // A refusal by the vendor leaves the screen open with its choice and address intact, so the next
  // confirmation can succeed without filling in anything again.
  await vendor.behave('reports/studentDocuments.php', 'refuse');
  press('אישור');
  await acknowledge('השליחה נכשלה');
  await vendor.behave('reports/studentDocuments.php', 'answer');
  press('אישור');
  await vi.waitFor(() => expect(screen.isDestroyed).toBe(true), { timeout: 5000 });

  // The refused attempt was received too, so the last request to this path is the one that counts.
  const { body } = (await vendor.received()).findLast(({ path }) => path === 'reports/studentDocuments.php')!;
  const { documents, recipients } = body as { documents: { type: string }[]; recipients: object };
  expect(documents.map(({ type }) => type)).toEqual(['חשבונית', 'חשבונית/קבלה', 'קבלה']);
  expect(recipients).toEqual({ student: 'parents@mail.example' });
});

test('without an address of the teacher’s nothing goes out; asked for again, all is there that stands now', async () => {
  await settingsManager.setUserSetting('myEmail', '');
  await aReceipt({ studentId: student.id, start: '2026-03-01 10:00', sum: 150.5 });
  const screen = await open();
  await acknowledge('לא מוגדרת כתובת אי- מייל תקינה למורה');
  // Confirming a screen that never loaded its documents does nothing, not even complain that none
  // is chosen.
  press('אישור');
  expect(screen.all(SelectFieldSet)).toEqual([]);
  await settingsManager.setUserSetting('myEmail', 'teacher@school.example');
  // Issued after the first opening, so the second one shows it only if the documents are loaded
  // anew.
  await anInvoice({ studentId: student.id, start: '2026-03-03 10:00', sum: 300 });
  expect((await open()).all(SelectFieldSet).map(({ title }) => title)).toEqual(['חשבוניות', 'קבלות']);
});

test('ten years of documents take as many statements as ten days', async () => {
  const issue = async (first: number, count: number) => {
    for (let number = first; number < first + count; number++) {
      // The documents lie 30 days apart, so 120 of them span nearly ten years.
      const document = { studentId: student.id, start: at('2016-03-01') + number * 86_400 * 30, sum: 100 };
      // The remainder by 3 picks the kind: 0 gives a receipt, 1 an invoice with receipt, 2 an
      // invoice alone. Numbers 0 to 5 thus give two of each.
      if (number % 3) await anInvoice({ ...document, withReceipt: number % 3 === 1 });
      else await aReceipt(document);
    }
  };
  const countStatements = async () => {
    // Spying on the prototype counts the statements of any connection, from opening the screen
    // until it closes after sending.
    const query = vi.spyOn(Connection.prototype, 'query');
    const screen = await open();
    press('אישור');
    await vi.waitFor(() => expect(screen.isDestroyed).toBe(true), { timeout: 10_000 });
    const count = query.mock.calls.length;
    query.mockRestore();
    return count;
  };
  await issue(0, 6);
  const few = await countStatements();
  await issue(6, 114);
  // With 120 documents instead of 6, a single query per document would already raise the count.
  expect(await countStatements()).toBe(few);
  const { body } = (await vendor.received()).at(-1)!;
  // Makes sure the equal count wasn't reached by leaving documents out.
  expect((body as { documents: [] }).documents).toHaveLength(120);
});
