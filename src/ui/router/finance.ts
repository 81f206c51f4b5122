/*
 * Maps requests about sponsors, clients, suppliers, expenses and incomes to their screens. Most
 * routes need little more than a config, which renames the request's id to the field that the
 * screen has and sets a title. Where an invoice or receipt request lacks its sponsor or client,
 * before lets the user choose one, and config then sees the completed request instead of the
 * original. Creating and editing one kind of record announce the same event through gone, which is
 * fired when the screen is destroyed, whether or not anything was stored.
 */
import { controllerEvents } from '../../core/events/controllerEvents';
import { getDataForSelectFromStore } from '../../core/selectOptions';
import { clientsManager } from '../../managers/ClientsManager';
import { sponsorsManager } from '../../managers/SponsorsManager';
import type { Client } from '../../model/Client';
import type { Sponsor } from '../../model/Sponsor';
import { alert } from '../../platform/ui/messageBox';
import { chooseFromList, chooseOption } from '../../platform/ui/pickers/chooseOption';
import { opens } from './route';

const events = controllerEvents;

/**
 * Undefined means that there was nothing to choose from or that nothing was chosen; the callers
 * open no screen in either case.
 */
async function chooseSponsor(): Promise<Sponsor | undefined> {
  const sponsors = sponsorsManager.getAllSponsorsForPicker();
  // An empty list is caught here, so the user reads a message instead of facing a picker without
  // options.
  if (sponsors.length) return chooseOption(sponsors, { title: 'בחר גוף מימון' });
  await alert('שגיאה', 'אין גוף מימון במערכת');
  return undefined;
}

async function chooseClient(): Promise<Client | undefined> {
  // Inactive clients are left out by the query itself, so a system with inactive clients alone
  // gets the same message as one with none.
  const clients = await clientsManager.loadClientsByConfig({
    associations: { person: {} },
    fields: { conditions: { isActive: { equals: 1 } } },
  });
  const options = getDataForSelectFromStore(clients, (client) => client.getFormattedName(), true);
  if (options.length) return chooseFromList(options, { title: 'בחר לקוח', height: 'fit-content' });
  await alert('שגיאה', 'אין לקוחות במערכת');
  return undefined;
}

export const financeRoutes = [
  // Sponsors
  opens(events.SponsorsListScreenRequested),
  opens(events.SponsorCreationRequested),
  opens(events.SponsorEditRequested, {
    // The id changes its name on the way: sponsorId in the request is existingSponsorId on the
    // screen.
    config: ({ sponsorId, jumpToCard }) => ({ existingSponsorId: sponsorId, jumpToCard }),
  }),
  opens(events.SponsorInvoiceCreationRequested, {
    // A sponsor in the request skips the picker. While the picker is open this opening counts as
    // under way, and further requests for it are dropped.
    before: async (request) => {
      const sponsor = request.sponsor ?? (await chooseSponsor());
      // Wrapped in an object because config reads it as a request; undefined stays undefined and
      // stops the opening.
      return sponsor && { sponsor };
    },
    config: ({ sponsor }) => ({ sponsor }),
  }),
  opens(events.SponsorReceiptCreationRequested, {
    before: async (request) => {
      // The id is enough here, so a chosen sponsor is reduced to it.
      const sponsorId = request.sponsorId ?? (await chooseSponsor())?.id;
      // An id of 0 opens nothing either.
      return sponsorId ? { sponsorId } : undefined;
    },
    config: ({ sponsorId }) => ({ sponsorId }),
  }),

  // Clients
  opens(events.ClientsListRequested),
  opens(events.ClientCreationRequested, {
    // The request is ignored: a new client has nothing to carry over but the title.
    config: () => ({ title: 'צור לקוח' }),
    gone: events.ClientEditViewDestroyed,
  }),
  opens(events.ClientEditionRequested, {
    // The id tells the screen which client to edit; creation differs by leaving it out.
    config: ({ clientId }) => ({ existingClientId: clientId, title: 'ערוך לקוח' }),
    once: ({ clientId }) => clientId,
    gone: events.ClientEditViewDestroyed,
  }),
  opens(events.ClientInvoiceCreationRequested, {
    before: async (request) => {
      // The picker loads the clients from storage, so it runs only when the request brings none.
      const client = request.client ?? (await chooseClient());
      return client && { client };
    },
    // The router compares records by model name and id, so a client loaded anew still matches the
    // screen that is open for it.
    config: ({ client }) => ({ client }),
  }),
  opens(events.ClientCardFileRequested, { config: ({ clientId }) => ({ clientId }) }),

  // Suppliers
  opens(events.SuppliersListRequested),
  opens(events.SupplierCreationRequested, {
    config: () => ({ title: 'צור ספק' }),
    gone: events.SupplierEditViewDestroyed,
  }),
  opens(events.SupplierEditionRequested, {
    // As with clients, the presence of the existing id is what sets editing apart from creation.
    config: ({ supplierId }) => ({ existingSupplierId: supplierId, title: 'ערוך ספק' }),
    once: ({ supplierId }) => supplierId,
    gone: events.SupplierEditViewDestroyed,
  }),
  opens(events.SupplierCardFileRequested, { config: ({ supplierId }) => ({ supplierId }) }),

  // Expenses and their types
  opens(events.ExpenseTypesListRequested),
  opens(events.ExpenseTypeCreationRequested, {
    config: () => ({ title: 'צור סוג הוצאה' }),
    gone: events.ExpenseTypeEditViewDestroyed,
  }),
  opens(events.ExpenseTypeEditRequested, {
    config: ({ expenseTypeId }) => ({ existingExpenseTypeId: expenseTypeId, title: 'ערוך סוג הוצאה' }),
    once: ({ expenseTypeId }) => expenseTypeId,
    gone: events.ExpenseTypeEditViewDestroyed,
  }),
  opens(events.ExpenseTypeCardFileRequested, { config: ({ expenseTypeId }) => ({ expenseTypeId }) }),
  opens(events.ExpenseListRequested),
  opens(events.ExpenseCreationRequested, {
    config: () => ({ title: 'הוצאה חדשה' }),
    gone: events.ExpenseEditDestroyed,
  }),
  opens(events.ExpenseEditionRequested, {
    // Ends with the same event as creation, so a listener needn't know which of the two was open.
    config: ({ expenseId }) => ({ existingExpenseId: expenseId, title: 'ערוך הוצאה' }),
    gone: events.ExpenseEditDestroyed,
  }),

  // Incomes
  opens(events.IncomesListRequested),
  opens(events.IncomeCreationRequested, {
    config: () => ({ title: 'הכנסה חדשה' }),
    gone: events.IncomeEditDestroyed,
  }),
  opens(events.IncomeEditionRequested, {
    config: ({ incomeId }) => ({ existingIncomeId: incomeId, title: 'ערוך הכנסה' }),
    gone: events.IncomeEditDestroyed,
  }),
  opens(events.InternalTestIncomeRequested, {
    // The flag is the one difference from an ordinary new income.
    config: () => ({ internalTestIncome: true, title: 'הכנסה חדשה' }),
    gone: events.IncomeEditDestroyed,
  }),
  opens(events.TestOtherStudentIncomeRequested, {
    // Serves creation and editing alike: with an incomeId of 7 the title is that of editing, and
    // without one, or with 0, that of a new income.
    config: ({ testOtherStudentsId, incomeId }) => ({
      isTestOtherStudentIncome: true,
      testOtherStudentsId,
      existingIncomeId: incomeId,
      title: incomeId ? 'ערוך הכנסה' : 'הכנסה חדשה',
    }),
    gone: events.IncomeEditDestroyed,
  }),
  opens(events.TaxPercentagesEditRequested),
];
