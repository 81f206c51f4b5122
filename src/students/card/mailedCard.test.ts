import { expect, test } from 'vitest';
import { anInvoice, aReceipt, aStudent, emptySchool } from '../../../test/school';
import { assembleStudentCards } from '../../managers/reports/studentCards';
import { settingsManager } from '../../managers/SettingsManager';
import { loadCard } from './loadCard';

/** The student as the mailed card tells of them, and a column of one of its lists. */
async function mail(studentId: number) {
  const { columns, cards } = await assembleStudentCards([studentId], true);
  const card = cards[0] as { student: object } & Record<string, unknown[][]>;
  const list = (kind: string, column: string) => {
    const place = (columns as Record<string, string[]>)[kind]!.indexOf(column);
    return card[kind]!.map((row) => row[place]);
  };
  return { student: card.student, list };
}

test('credit documents from before the series are mailed under the number that the card shows', async () => {
  const db = await emptySchool();
  await settingsManager.init();
  const { id: studentId } = await aStudent();
  await aReceipt({ studentId, start: '2026-01-01', sum: 100 });
  const { receiptId } = await aReceipt({ studentId, start: '2026-01-02', sum: -40 });
  await anInvoice({ studentId, start: '2026-01-01', sum: 100, withReceipt: true });
  const { invoiceId } = await anInvoice({ studentId, start: '2026-01-02', sum: -40, withReceipt: true });
  await db.query("UPDATE receipts SET legacy_receiptNumber = '9/1' WHERE rowid = ?", [receiptId]);
  await db.query("UPDATE invoices SET legacy_invoiceAndReceiptNumber = '9/2' WHERE rowid = ?", [invoiceId]);

  const { studentReceipts, studentInvoices } = (await loadCard(studentId)).stores;
  const shown = [...studentReceipts, ...studentInvoices].map((link) => link.getDocument().getDocumentNumber());
  const { list } = await mail(studentId);
  expect([...list('receipts', 'number'), ...list('invoices', 'number')].map(String)).toEqual(shown);
  expect(shown).toEqual(['1', '9/1', '1', '9/2']);
});
