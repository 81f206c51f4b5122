/*
 * Maps the finance requests to the screens that answer them. An entry pairs an event with a
 * function that loads the screen's class; `config` turns the request into the screen's settings,
 * and `before` finds the sponsor or client that a request for a new invoice or receipt left out.
 * Screens are imported inside functions, so listing the routes loads none of them. Creating and
 * editing share one editor and one `gone` event, and differ in the `recordId` that only editing
 * passes on.
 */
import { controllerEvents } from '../core/events/controllerEvents';
import { clientsManager } from '../managers/ClientsManager';
import { sponsorsManager } from '../managers/SponsorsManager';
import type { Client } from '../model/Client';
import type { Sponsor } from '../model/Sponsor';
import { alert } from '../platform/ui/messageBox';
import { chooseFromList, chooseOption } from '../platform/ui/pickers/chooseOption';
import { opens } from '../ui/router/route';
import { expenseEditor, incomeEditor } from './documentOpenings';

const events = controllerEvents;

/**
 * Undefined when there is no sponsor to choose from, after an alert that says so. Callers take
 * undefined as a sign to open nothing.
 */
async function chooseSponsor(): Promise<Sponsor | undefined> {
  const sponsors = sponsorsManager.getAllSponsorsForPicker();
  if (sponsors.length) return chooseOption(sponsors, { title: 'בחר גוף מימון' });
  await alert('שגיאה', 'אין גוף מימון במערכת');
  return undefined;
}

/**
 * As for sponsors, but the clients must be loaded first, and an empty result is known only after
 * that.
 */
async function chooseClient(): Promise<Client | undefined> {
  const clients = await clientsManager.loadActiveClientsForPicker();
  if (clients.length) return chooseFromList(clients, { title: 'בחר לקוח', height: 'fit-content' });
  await alert('שגיאה', 'אין לקוחות במערכת');
  return undefined;
}

/**
 * The module is loaded at the first call and kept by the module loader, so creating and editing
 * get the same class.
 */
const sponsorEditor = () => import('./sponsors/SponsorEditor').then((file) => file.SponsorEditor);
const clientEditor = () => import('./clients/ClientEditor').then((file) => file.ClientEditor);
const supplierEditor = () => import('./suppliers/SupplierEditor').then((file) => file.SupplierEditor);
const expenseTypeEditor = () => import('./expenseTypes/ExpenseTypeEditor').then((file) => file.ExpenseTypeEditor);

/**
 * An editor without `config` begins a new record. A new kind of editor needs both of its entries,
 * with the same `gone` event.
 */
export const financeRoutes = [
  // Sponsors
  opens(events.SponsorsListScreenRequested, {
    screen: () => import('./sponsors/SponsorsList').then((file) => file.SponsorsList),
  }),
  opens(events.SponsorCreationRequested, {
    screen: sponsorEditor,
    gone: events.SponsorEditDestroyed,
  }),
  opens(events.SponsorEditRequested, {
    screen: sponsorEditor,
    gone: events.SponsorEditDestroyed,
    // The editors know their record as `recordId`, whatever the request calls it, so each edit
    // route renames its id.
    config: ({ sponsorId, jumpToCard }) => ({ recordId: sponsorId, jumpToCard }),
  }),
  opens(events.SponsorInvoiceCreationRequested, {
    screen: () => import('./billing/SponsorInvoiceEditor').then((file) => file.SponsorInvoiceEditor),
    before: async (request) => {
      // The picker appears only when the request brings no sponsor. Without a choice the result is
      // undefined rather than an object with an empty sponsor.
      const sponsor = request.sponsor ?? (await chooseSponsor());
      return sponsor && { sponsor };
    },
    // Reads the name under which `before` returns the sponsor, so the two must change together.
    config: ({ sponsor }) => ({ sponsor }),
  }),
  opens(events.SponsorReceiptCreationRequested, {
    screen: () => import('./documents/SponsorReceiptEditor').then((file) => file.SponsorReceiptEditor),
    before: async (request) => {
      // The receipt wants just the id, so a chosen sponsor is reduced to it; `?.` covers the case
      // that none was chosen.
      const sponsorId = request.sponsorId ?? (await chooseSponsor())?.id;
      // An id of 0 counts as none here, though `??` above lets it pass without asking.
      return sponsorId ? { sponsorId } : undefined;
    },
    config: ({ sponsorId }) => ({ sponsorId }),
  }),

  // Clients
  opens(events.ClientsListRequested, {
    screen: () => import('./clients/ClientsList').then((file) => file.ClientsList),
  }),
  opens(events.ClientCreationRequested, {
    screen: clientEditor,
    gone: events.ClientEditViewDestroyed,
  }),
  opens(events.ClientEditionRequested, {
    screen: clientEditor,
    config: ({ clientId }) => ({ recordId: clientId }),
    gone: events.ClientEditViewDestroyed,
  }),
  opens(events.ClientInvoiceCreationRequested, {
    screen: () => import('./billing/ClientInvoiceEditor').then((file) => file.ClientInvoiceEditor),
    before: async (request) => {
      // The clients are loaded only if the request has none, so a request from a known client
      // costs no query here.
      const client = request.client ?? (await chooseClient());
      return client && { client };
    },
    config: ({ client }) => ({ client }),
  }),
  opens(events.ClientCardFileRequested, {
    screen: () => import('./cardFiles/ClientCardFile').then((file) => file.ClientCardFile),
    // Card files take the id under its own name, not as `recordId`: they are not editors of that
    // record.
    config: ({ clientId }) => ({ clientId }),
  }),

  // Suppliers
  opens(events.SuppliersListRequested, {
    screen: () => import('./suppliers/SuppliersList').then((file) => file.SuppliersList),
  }),
  opens(events.SupplierCreationRequested, {
    screen: supplierEditor,
    gone: events.SupplierEditViewDestroyed,
  }),
  opens(events.SupplierEditionRequested, {
    screen: supplierEditor,
    config: ({ supplierId }) => ({ recordId: supplierId }),
    gone: events.SupplierEditViewDestroyed,
  }),
  opens(events.SupplierCardFileRequested, {
    screen: () => import('./cardFiles/SupplierCardFile').then((file) => file.SupplierCardFile),
    config: ({ supplierId }) => ({ supplierId }),
  }),

  // Expenses and their types
  opens(events.ExpenseTypesListRequested, {
    screen: () => import('./expenseTypes/ExpenseTypesList').then((file) => file.ExpenseTypesList),
  }),
  opens(events.ExpenseTypeCreationRequested, {
    screen: expenseTypeEditor,
    gone: events.ExpenseTypeEditViewDestroyed,
  }),
  opens(events.ExpenseTypeEditRequested, {
    screen: expenseTypeEditor,
    config: ({ expenseTypeId }) => ({ recordId: expenseTypeId }),
    gone: events.ExpenseTypeEditViewDestroyed,
  }),
  opens(events.ExpenseTypeCardFileRequested, {
    screen: () => import('./cardFiles/ExpenseTypeCardFile').then((file) => file.ExpenseTypeCardFile),
    config: ({ expenseTypeId }) => ({ expenseTypeId }),
  }),
  opens(events.ExpenseListRequested, {
    screen: () => import('./expenses/ExpensesList').then((file) => file.ExpensesList),
  }),
  opens(events.ExpenseCreationRequested, {
    screen: expenseEditor,
    gone: events.ExpenseEditDestroyed,
  }),
  opens(events.ExpenseEditionRequested, {
    screen: expenseEditor,
    // `expenseEditor` and `incomeEditor` come from documentOpenings instead of being defined
    // above, but are used like the other loaders.
    config: ({ expenseId }) => ({ recordId: expenseId }),
    gone: events.ExpenseEditDestroyed,
  }),

  // Incomes
  opens(events.IncomesListRequested, {
    screen: () => import('./incomes/IncomesList').then((file) => file.IncomesList),
  }),
  opens(events.IncomeCreationRequested, {
    screen: incomeEditor,
    gone: events.IncomeEditDestroyed,
  }),
  opens(events.IncomeEditionRequested, {
    screen: incomeEditor,
    config: ({ incomeId }) => ({ recordId: incomeId }),
    gone: events.IncomeEditDestroyed,
  }),
  opens(events.InternalTestIncomeRequested, {
    screen: incomeEditor,
    // Nothing is taken from the request: the flag alone tells the editor what kind of income to
    // begin, and without `recordId` it is a new one.
    config: () => ({ internalTestIncome: true }),
    gone: events.IncomeEditDestroyed,
  }),
  opens(events.TestOtherStudentIncomeRequested, {
    screen: incomeEditor,
    // Two ids travel here and must not be swapped: `incomeId` becomes the record to open, while
    // `testOtherStudentsId` keeps its name. The flag sets this apart from the plain editing of an
    // income, which passes only `recordId`.
    config: ({ testOtherStudentsId, incomeId }) => ({
      isTestOtherStudentIncome: true,
      testOtherStudentsId,
      recordId: incomeId,
    }),
    gone: events.IncomeEditDestroyed,
  }),
];
