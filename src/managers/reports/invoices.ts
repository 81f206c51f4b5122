/*
 * Gathers the receipts and invoices of a period and hands them to `report`, as a document, a
 * spreadsheet or one of two reports for the accountant. Each sending method passes a callback that
 * runs `gather`, which calls `loadDocuments` for the school's kinds and, on request, for the
 * sponsors'. `loadDocuments` takes its queries from `loadsOf` and runs them one after another.
 * Where no list has a document, `gather` gives undefined and `refusals` supplies the words for the
 * teacher. `loadDocuments` and the two lists of kinds also serve the open format in the money
 * reports.
 */
import type { TimeSpan } from '../../core/TimeSpan';
import type { AssociatedConfig } from '../../data/loadConfig';
import type { Model } from '../../data/Model';
import { database } from '../../database/Database';
import { Entry } from '../../model/Entry';
import type { Invoice } from '../../model/Invoice';
import type { Receipt } from '../../model/Receipt';
import { settingsManager } from '../SettingsManager';
import * as configs from './documentConfigs';
import { allDataOf, among, type Selection } from './gathering';
import { type NotSent, type ReportResult, report } from './send';

/**
 * `gather` uses both ends as they come and doesn't widen them to whole days, so the caller has to
 * set them to the day's edges.
 */
export interface InvoicesRequest extends Selection {
  includeSponsorDocuments: boolean;
  /** The first moment of the first day. */
  from: Date;
  /** The last moment of the last day. */
  to: Date;
}

const person = { associations: { person: {} } };
const party = { ...person, optional: true };

/** Loads the documents of a period that stand, by the kind of their party. Only some parties have a teacher and a vehicle. */
function loadsOf(period: TimeSpan, { teacherIds, vehicleIds }: Selection) {
  // A document belongs to the period by the start of its entry, and counts only while that entry
  // is complete. Both configs below share this condition.
  const entry = {
    fields: {
      conditions: {
        start: { between: [period.start, period.finish] as const },
        status: { equals: Entry.STATUS_COMPLETE },
      },
      order: { start: 'asc' as const },
    },
  };
  // A new object, because writing `entry` into the shared config would carry this period over into
  // other users of it.
  const invoice: AssociatedConfig<typeof Invoice> = {
    ...configs.invoice,
    associations: { ...configs.invoice.associations, entry },
  };
  const receipt: AssociatedConfig<typeof Receipt> = {
    ...configs.receipt,
    associations: { ...configs.receipt.associations, entry },
  };
  // Used for students and incomes alone, so the documents of clients and sponsors come whatever
  // teachers and vehicles are selected.
  const fields = { conditions: { teacherId: among(teacherIds), vehicleId: among(vehicleIds) } };
  // Older versions left the documents of a cancelled income valid.
  const ownEntry = { fields: { conditions: { status: { equals: Entry.STATUS_COMPLETE } } } };
  const income = { fields, associations: { client: party, entry: ownEntry } };
  // Functions, not promises: building this object starts no query, and `loadDocuments` runs just
  // the kinds it was asked for.
  return {
    studentInvoices: () => database.loadStudentInvoicesByConfig({ fields, associations: { student: party, invoice } }),
    studentReceipts: () => database.loadStudentReceiptsByConfig({ fields, associations: { student: party, receipt } }),
    incomeInvoices: () => database.loadIncomeInvoicesByConfig({ associations: { income, invoice } }),
    incomeReceipts: () => database.loadIncomeReceiptsByConfig({ associations: { income, receipt } }),
    clientInvoices: () => database.loadClientInvoicesByConfig({ associations: { client: party, invoice } }),
    sponsorInvoices: () => database.loadSponsorInvoicesByConfig({ associations: { sponsor: party, invoice } }),
    sponsorReceipts: () => database.loadSponsorReceiptsByConfig({ associations: { sponsor: party, receipt } }),
  };
}
type DocumentKind = keyof ReturnType<typeof loadsOf>;

/**
 * Gives each requested kind its key, with an empty list where nothing was found, so callers can
 * read `length` without a check.
 */
export async function loadDocuments<K extends DocumentKind>(
  kinds: readonly K[],
  period: TimeSpan,
  selection: Selection,
): Promise<Record<K, object[]>> {
  const loads = loadsOf(period, selection);
  const documents = {} as Record<K, object[]>;
  for (const kind of kinds) {
    // The filter below keeps a document without a `receipt` member, and one whose receipt has,
    // say, number 17. It drops one whose receipt has an undefined number.
    const loaded = [...((await loads[kind]()) as Iterable<Model & { receipt?: Receipt }>)];
    // A receipt that an invoice carries has no number of its own, and is in the report with the invoice.
    documents[kind] = allDataOf(loaded.filter(({ receipt }) => !receipt || receipt.receiptNumber !== undefined));
  }
  return documents;
}

/**
 * `as const` keeps the names literal, so that the result of `loadDocuments` has exactly these
 * keys. The protocol requires all five in an invoices report.
 */
export const OF_SCHOOL = [
  'studentInvoices',
  'studentReceipts',
  'incomeInvoices',
  'incomeReceipts',
  'clientInvoices',
] as const;
export const OF_SPONSORS = ['sponsorInvoices', 'sponsorReceipts'] as const;

/** The documents of a period, or nothing where there is none. The ends keep their fractions of a second. */
async function gather({ includeSponsorDocuments, from, to, ...selection }: InvoicesRequest) {
  const period = { start: from, finish: to };
  // Spreading `false` adds nothing, so without sponsor documents their two members are missing,
  // not empty. The protocol marks them as optional.
  const documents = {
    ...(await loadDocuments(OF_SCHOOL, period, selection)),
    ...(includeSponsorDocuments && (await loadDocuments(OF_SPONSORS, period, selection))),
  };
  if (!Object.values(documents).some(({ length }) => length)) return undefined;
  return { ...documents, from: from.getTime() / 1000, to: to.getTime() / 1000, teacherIds: selection.teacherIds };
}

const refusals: { nothing: NotSent } = { nothing: { title: 'שגיאה', message: 'אין רשומות בטווח המבוקש' } };

export const invoices = {
  // Takes the same content as the spreadsheet below; the name alone decides what the server makes
  // of it.
  sendInvoicesReport: (request: InvoicesRequest): Promise<ReportResult> =>
    report('invoicesReport', () => gather(request), refusals),

  sendInvoicesExcelReport: (request: InvoicesRequest): Promise<ReportResult> =>
    report('invoicesSpreadsheet', () => gather(request), refusals),

  /** To the setting `accountantEmail`. */
  sendInvoicesReportToAccountant({
    isDetailed,
    ...request
  }: InvoicesRequest & { isDetailed: boolean }): Promise<ReportResult> {
    return report(
      isDetailed ? 'accountantDetails' : 'accountantReport',
      async () => {
        // Undefined has to stay undefined here. Spreading it would leave an object with nothing
        // but recipients, and an empty period would no longer be refused.
        const gathered = await gather(request);
        return (
          gathered && { ...gathered, recipients: { accountant: settingsManager.getUserSetting('accountantEmail') } }
        );
      },
      refusals,
    );
  },
};
