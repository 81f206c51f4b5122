import type { Model } from '../data/Model';

/** What records hold, to see later whether the user has changed anything. */
export const contentsOf = (records: readonly Model[]): string =>
  JSON.stringify(records.map((record) => record.getData()));
