import type { RecordStore } from '../platform/RecordStore';
import type { Model } from './Model';

/**
 * Puts these records in the place of those that an owner holds. Stored ones that have gone stay with it, marked as
 * deleted, so that its save writes that.
 */
export function replaceOwned<R extends Model & { isDeleted: number }>(
  owned: RecordStore<R>,
  shown: readonly R[],
): void {
  const stored = owned.allRecords.filter(({ phantom }) => !phantom);
  for (const record of stored) record.isDeleted = shown.includes(record) ? 0 : 1;
  owned.setRecords([...stored, ...shown.filter((record) => !stored.includes(record))]);
}
