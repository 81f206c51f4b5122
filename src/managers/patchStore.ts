import type { Identified, RecordStore } from '../platform/RecordStore';

/** Brings a shared store in step with one record as it is stored now; nothing when it no longer belongs there. */
export function patchStore<R extends Identified>(store: RecordStore<R>, id: number, stored: R | undefined): void {
  const known = store.getById(id);
  if (stored) store.add(stored);
  else if (known) store.remove(known);
}
