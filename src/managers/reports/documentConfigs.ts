/*
 * Describes what has to be loaded with a receipt, an invoice or an income before it can be printed
 * or mailed. The configurations for students, sponsors and incomes are put together from the
 * shared pieces for person, receipt and invoice, so a change to one of these reaches every
 * document built on it.
 */
import type { AssociatedConfig, LoadConfig } from '../../data/loadConfig';
import type { Income } from '../../model/Income';
import type { Invoice } from '../../model/Invoice';
import { Receipt } from '../../model/Receipt';
import type { SponsorInvoice } from '../../model/SponsorInvoice';
import type { SponsorReceipt } from '../../model/SponsorReceipt';
import type { StudentInvoice } from '../../model/StudentInvoice';
import type { StudentReceipt } from '../../model/StudentReceipt';

/**
 * Nested under a student, sponsor or client; the e-mail address of the party is read from this
 * person.
 */
const person = { associations: { person: {} } };

/** All that a printed or e-mailed document shows. */
export const receipt: AssociatedConfig<typeof Receipt> = {
  associations: { entry: {}, ...Receipt.WITH_PAYMENTS },
  custom: { loadReceiptNumber: true },
};
/**
 * The receipt is optional, so an unpaid invoice loads too. It brings its payments, but neither its
 * own entry nor its number, unlike a receipt loaded by the configuration above.
 */
export const invoice: AssociatedConfig<typeof Invoice> = {
  associations: { entry: {}, receipt: { optional: true, associations: Receipt.WITH_PAYMENTS } },
  custom: { loadInvoiceNumber: true, loadVat: true },
};
/** The same with the receipt's own entry, for whoever changes both. */
export const editedInvoice: AssociatedConfig<typeof Invoice> = {
  ...invoice,
  associations: { entry: {}, receipt: { ...receipt, optional: true } },
};

export const studentInvoice: LoadConfig<typeof StudentInvoice> = { associations: { student: person, invoice } };
export const studentReceipt: LoadConfig<typeof StudentReceipt> = { associations: { student: person, receipt } };
export const sponsorInvoice: LoadConfig<typeof SponsorInvoice> = { associations: { sponsor: person, invoice } };
export const sponsorReceipt: LoadConfig<typeof SponsorReceipt> = { associations: { sponsor: person, receipt } };
/**
 * An income reaches its document through a link of its own, so invoice and receipt sit one level
 * deeper here.
 */
export const income: LoadConfig<typeof Income> = {
  associations: {
    entry: {},
    client: person,
    incomeInvoice: { associations: { invoice } },
    incomeReceipt: { associations: { receipt } },
  },
};
