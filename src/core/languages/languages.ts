import type { Hebrew } from './Hebrew';

type Menu = (typeof Hebrew)['menu'];
export type Texts = Readonly<Omit<typeof Hebrew, 'menu'> & { menu: Readonly<Partial<Menu>> }>;

/** Under the names that the user setting `language` holds. */
const tables: Readonly<Record<string, () => Promise<Partial<Texts>>>> = {
  Arabic: async () => (await import('./Arabic')).Arabic,
  English: async () => (await import('./English')).English,
  Russian: async () => (await import('./Russian')).Russian,
};

let chosen: Texts | undefined;

/**
 * Fetches a language's table: at the start, and when the user has chosen another language. Screens that are open keep
 * the texts that they began with. Hebrew stands in for a language or a section that there is not.
 */
export async function chooseLanguage(name: string): Promise<void> {
  const [{ Hebrew }, table] = await Promise.all([import('./Hebrew'), tables[name]?.()]);
  chosen = { ...Hebrew, ...table };
}

/** The texts of the chosen language, to be read by section and key. */
export function texts(): Texts {
  if (!chosen) throw new Error('No language has been chosen yet');
  return chosen;
}
