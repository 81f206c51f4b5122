/*
 * Runs the cards of a client and of a supplier as whole screens against a database that is set up
 * anew for each test. Helpers save incomes and expenses with their documents; the tests then press
 * buttons, fill fields and compare the text of the visible rows. As the screens load
 * asynchronously, the rows are awaited after each step, before the next one relies on them.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { anEntry, at, emptySchool } from '../../../test/school';
import { acknowledge, arrives, openScreen, startScreens } from '../../../test/screens';
import { controllerEvents } from '../../core/events/controllerEvents';
import type { Database } from '../../database/Database';
import { settingsManager } from '../../managers/SettingsManager';
import { suppliersManager } from '../../managers/SuppliersManager';
import { Client } from '../../model/Client';
import { Expense } from '../../model/Expense';
import { ExpenseInvoice } from '../../model/ExpenseInvoice';
import { ExpenseReceipt } from '../../model/ExpenseReceipt';
import { Income } from '../../model/Income';
import { IncomeInvoice } from '../../model/IncomeInvoice';
import { IncomeReceipt } from '../../model/IncomeReceipt';
import { Invoice } from '../../model/Invoice';
import { Person } from '../../model/Person';
import { Receipt } from '../../model/Receipt';
import { Supplier } from '../../model/Supplier';
import type { NavigationView } from '../../platform/ui';
import { fill, press } from '../../platform/ui/testing';

const events = controllerEvents;

let db: Database;
let navigation: NavigationView;

const invoiceOf = (sum: number, start: string) => Object.assign(new Invoice({ sum }), { entry: anEntry({ start }) });
const receiptOf = (sum: number, start: string) =>
  Object.assign(new Receipt({ readonly_sum: sum }), { entry: anEntry({ start }) });

/**
 * The document decides which association is filled. An income with the default status 2 appears on
 * the card, one with 3 doesn't.
 */
async function anIncome(clientId: number, description: string, start: string, document: Invoice | Receipt, status = 2) {
  const income = new Income({ clientId, description });
  income.entry = anEntry({ start, status });
  if (document instanceof Invoice) income.incomeInvoices.add(Object.assign(new IncomeInvoice(), { invoice: document }));
  else income.incomeReceipts.add(Object.assign(new IncomeReceipt(), { receipt: document }));
  await db.saveIncome(income);
}

async function anExpense(supplierId: number, start: string, document: Invoice | Receipt) {
  const expense = new Expense({ supplierId, expenseTypeId: 4 });
  expense.entry = anEntry({ start });
  if (document instanceof Invoice)
    expense.expenseInvoices.add(Object.assign(new ExpenseInvoice(), { invoice: document }));
  else expense.expenseReceipts.add(Object.assign(new ExpenseReceipt(), { receipt: document }));
  await db.saveExpense(expense);
}

beforeEach(async () => {
  db = await emptySchool();
  // With this rate, an invoice of 117 includes 117 * 0.17 / 1.17 = 17 of VAT, the figure expected
  // on the supplier's card.
  await db.query('UPDATE vats SET vat = 0.17');
  navigation = await startScreens();
});

/** The cells of the card's rows, but for the heading. */
const cells = () =>
  [...navigation.activeView!.querySelectorAll('.row-list .general-card-entry')]
    .filter((row) => row.checkVisibility())
    .map((row) => [...row.children].map((cell) => cell.textContent));
/**
 * Tries again until the rows match, since a press returns before the loading is done.
 */
const shows = (...rows: string[][]) => vi.waitFor(() => expect(cells()).toEqual(rows));

test('a client’s balances go by date, whatever is sought and however it is sorted', async () => {
  const client = new Client();
  client.person = new Person({ firstName: 'אורט' });
  await client.saveIncludingHasOneAssociations();
  const year = new Date().getFullYear();
  // Lies a day before the period the card opens with, so it counts only in the opening row.
  await anIncome(client.id, 'ישן (1)', `${year - 1}-12-31 10:00`, invoiceOf(250, `${year - 1}-12-31 10:00`));
  await anIncome(client.id, 'בית ספר', `${year}-01-01 09:05`, invoiceOf(500, `${year}-01-01 09:05`));
  await anIncome(client.id, 'זיכוי', `${year}-01-01 09:06`, invoiceOf(-100.1, `${year}-01-01 09:06`));
  await anIncome(client.id, 'תשלום', `${year}-01-01 09:07`, receiptOf(300, `${year}-01-01 09:07`));
  await anIncome(client.id, 'בוטל', `${year}-01-01 09:08`, invoiceOf(70, `${year}-01-01 09:08`), 3);
  const short = String(year).slice(2);
  // The balances run up from the opening: -250 - 500 = -750, then + 100.1 = -649.9 for the credit,
  // then + 300 = -349.9.
  const paid = [`1/1/${short} 09:07`, '.קב', 'תשלום', '300', '-349.9'];
  const credit = [`1/1/${short} 09:06`, '.חש ז.', 'זיכוי', '-100.1', '-649.9'];
  const school = [`1/1/${short} 09:05`, '.חש', 'בית ספר', '500', '-750'];
  const opening = ['', 'פתיחה', '', '-250', '-250'];

  const card = await openScreen(navigation, new events.ClientCardFileRequested({ clientId: client.id }));
  expect(card.title).toBe('כרטסת ללקוח: אורט ');
  await shows(paid, credit, school, opening);
  expect(card.textContent).toContain('יתרה נוכחית: -349.9מספר תנועות: 3סך הכל תשלומים שהתקבלו: 300');
  press('סדר עולה');
  // The rows change places but keep their balances, and the opening row stays last, as it is added
  // after sorting.
  await shows(school, credit, paid, opening);
  fill('', 'זיכוי', card.querySelector('.card-file-search')!);
  await shows(credit, opening);
  press('הכל');
  fill('', '(1)', card.querySelector('.card-file-search')!);
  // With all movements loaded the opening is 0, so its row is gone. The sorting and the search
  // still apply to the newly loaded rows.
  await shows([`31/12/${Number(short) - 1} 10:00`, '.חש', 'ישן (1)', '250', '-250']);
});

test('all movements of a supplier leave his opening balance; a period can be chosen, and an empty one isn’t sent', async () => {
  const supplier = new Supplier({ existingBalance: 40 });
  supplier.person = new Person({ firstName: 'מוסך' });
  await supplier.saveIncludingHasOneAssociations();
  // Entered while its type was still exempt.
  await anExpense(supplier.id, '2025-03-01 10:00', Object.assign(invoiceOf(117, '2025-03-01 10:00'), { isZeroVat: 1 }));
  // Has the same time as the invoice; the card is expected to show it above that one.
  await anExpense(supplier.id, '2025-03-01 10:00', receiptOf(30, '2025-03-01 10:00'));
  await openScreen(navigation, new events.SupplierCardFileRequested({ supplierId: supplier.id }));
  // Both documents precede the period, so they are contained in the opening: 40 - 117 + 30 = -47.
  await shows(['', 'פתיחה', '', '', '', '-47', '-47']);
  await settingsManager.setUserSetting('myEmail', 'noa@school.example');
  // Now the opening is the existing balance of 40 alone; the invoice brings it to -77 and the
  // receipt to -47.
  press('הכל');
  await shows(
    ['1/3/25 10:00', '.קב', 'דלק', 'כל הרכבים', '0', '30', '-47'],
    ['1/3/25 10:00', '.חש', 'דלק', 'כל הרכבים', '17', '117', '-77'],
    ['', 'פתיחה', '', '', '', '40', '40'],
  );
  press('שינוי');
  await arrives(navigation, 'בחר תאריכים');
  // The helper gives seconds while Date takes milliseconds.
  fill('תאריך התחלה', new Date(at('2025-02-01') * 1000));
  fill('תאריך סיום', new Date(at('2025-02-28') * 1000));
  press('אישור');
  await arrives(navigation, 'כרטסת לספק: מוסך ');
  // February ends before the first document, so just the 40 remains, as the opening row. That row
  // isn't a loaded item, which is why sending still reports that there are no movements.
  await shows(['', 'פתיחה', '', '', '', '40', '40']);
  expect(navigation.activeView!.textContent).toContain('מ1/2/2025 עד 28/2/2025');
  press('שלח');
  await acknowledge('אין תנועות');

  // The balance is the first thing loaded, so its failure stops the change before any field or
  // text of the card is replaced.
  vi.spyOn(suppliersManager, 'loadBalanceByDate').mockRejectedValueOnce(new Error('closed'));
  press('הכל');
  await acknowledge('הפעולה נכשלה');
  // The dates of the last successful loading still stand, not the text for all movements.
  expect(navigation.activeView!.textContent).toContain('מ1/2/2025 עד 28/2/2025');
});
