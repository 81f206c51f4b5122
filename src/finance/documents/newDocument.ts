import { settingsManager } from '../../managers/SettingsManager';
import type { Client } from '../../model/Client';
import { Entry } from '../../model/Entry';
import { Invoice } from '../../model/Invoice';
import type { FinancialDocument } from '../../model/kinds/FinancialDocument';

/** A document with its entry: issuing it completes it. */
export function newDocument<D extends FinancialDocument>(type: new () => D): D {
  const document = new type();
  document.entry = new Entry({ status: Entry.STATUS_COMPLETE });
  return document;
}

/** An invoice with or without VAT, as the school's place and its business have it, and the client that it is for. */
export function newInvoice(client?: Client): Invoice {
  const invoice = newDocument(Invoice);
  invoice.isZeroVat =
    client?.exemptFromVat ||
    settingsManager.getUserSetting('businessLocationEilat') ||
    settingsManager.getUserSetting('exemptBusiness');
  return invoice;
}
