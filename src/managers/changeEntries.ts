import type { Entry } from '../model/Entry';

/** Changes these entries in memory and lets `store` write them; where it can't, they are as they were. */
export async function changeEntries<T>(
  entries: readonly (Entry | undefined)[],
  change: Partial<Pick<Entry, 'status' | 'isDeleted'>>,
  store: () => Promise<T>,
): Promise<T> {
  const changed = entries.filter((entry) => entry !== undefined);
  const before = changed.map(({ status, isDeleted }) => ({ status, isDeleted }));
  for (const entry of changed) Object.assign(entry, change);
  try {
    return await store();
  } catch (error) {
    for (const [index, entry] of changed.entries()) Object.assign(entry, before[index]);
    throw error;
  }
}
