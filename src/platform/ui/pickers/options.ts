import { isSource, type Records } from '../lists/RecordList';

/** Something to choose: what it is called, what it stands for, and more style classes for it. */
export interface Option<V = unknown> {
  text: string;
  value: V;
  class?: string;
}

/** Offers records by their ids, in their order. */
export function toOptions<R extends { id: number | string }>(
  records: Records<R>,
  textOf: (record: R) => string,
  classOf?: (record: R) => string,
): Option<R['id']>[] {
  const items = isSource(records) ? records.records : records;
  return items.map((record) => ({ value: record.id, text: textOf(record), class: classOf?.(record) ?? '' }));
}
