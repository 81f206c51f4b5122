import { Entry } from '../../model/Entry';
import type { FinancialDocument } from '../../model/FinancialDocument';

/** A document with its entry: issuing it completes it. */
export function newDocument<D extends FinancialDocument>(type: new () => D): D {
  const document = new type();
  document.entry = new Entry({ status: Entry.STATUS_COMPLETE });
  return document;
}
