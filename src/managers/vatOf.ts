import { database } from '../database/Database';
import type { Invoice } from '../model/Invoice';

/** The VAT rate of an invoice as a fraction; asks for it only where the invoice was loaded without. */
export async function vatOf(invoice: Invoice): Promise<number> {
  if (invoice.isZeroVat) return 0;
  return invoice.vat ?? (await database.loadVatForDate(invoice.getEntry().start));
}
