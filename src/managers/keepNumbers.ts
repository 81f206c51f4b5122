import { UserError } from '../core/UserError';
import type { Database } from '../database/Database';
import { Invoice } from '../model/Invoice';
import type { Receipt } from '../model/Receipt';

type Document = Receipt | Invoice;

const numberOf = (db: Database, document: Document) =>
  document instanceof Invoice
    ? db.getInvoiceNumberByInvoiceId(document.id)
    : db.getReceiptNumberByReceiptId(document.id);

function latestNumber(db: Database, document: Document): Promise<number> {
  if (!(document instanceof Invoice)) return db.loadLatestReceiptNumber();
  const hasReceipt = document.receipt !== undefined || document.isInvoiceAndReceipt();
  return hasReceipt ? db.loadLatestInvoiceAndReceiptNumber() : db.loadLatestInvoiceNumber(document.sum <= 0);
}

/**
 * Stores a document, unless that gave it another number than it has, or a new one any but the next. A number is a
 * document's place among the dates of its series, so only the save itself can tell: others may have come in between.
 */
export function keepNumbers<T>(db: Database, document: Document, save: (db: Database) => Promise<T>): Promise<T> {
  return db.transaction(async (inside) => {
    const isNew = document.phantom;
    const number = isNew ? (await latestNumber(inside, document)) + 1 : await numberOf(inside, document);
    const saved = await save(inside);
    if ((await numberOf(inside, document)) === number) return saved;
    throw new UserError('בתאריך הזה היו משתנים מספרים של מסמכים שכבר הופקו. יש לבחור תאריך אחר');
  });
}
