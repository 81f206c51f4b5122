import type { Option } from '../platform/ui/pickers/options';

/** A choice of a select field or of a prompt; most stand for an id. */
export type SelectOption<V = number> = Option<V>;

type TextOf<R> = (record: R) => string | number | undefined;

/**
 * The records of a store as choices, sorted by their text. A choice's value is the record's id, or the record itself
 * when `wholeRecord` is set.
 */
export function getDataForSelectFromStore<R extends { id: number }>(
  records: Iterable<R>,
  textOf: TextOf<R>,
): SelectOption[];
export function getDataForSelectFromStore<R extends { id: number }>(
  records: Iterable<R>,
  textOf: TextOf<R>,
  wholeRecord: true,
): SelectOption<R>[];
export function getDataForSelectFromStore<R extends { id: number }>(
  records: Iterable<R>,
  textOf: TextOf<R>,
  wholeRecord = false,
): SelectOption<number | R>[] {
  return [...records]
    .map((record) => ({ text: String(textOf(record) ?? ''), value: wholeRecord ? record : record.id }))
    .sort((a, b) => (a.text < b.text ? -1 : Number(a.text > b.text)));
}
