import { Hebrew } from './Hebrew';

const { clientInvoice: _, ...titles } = Hebrew.menu;

/** The menu of a language that the settings don't offer yet: each title is its key. */
export const untranslatedMenu = {
  ...(Object.fromEntries(Object.keys(titles).map((key) => [key, key])) as typeof titles),
  incomesExpenses: 'incomesexpenses',
};
