import { capitalize } from '../core/text';
import type { Model } from '../data/Model';
import type { DetailSource, DetailValue } from './CalendarItem';

/** What a detail shows: the item's field of that name, else what its member answers, else nothing. */
export function detailValue(item: Model, source: DetailSource): DetailValue {
  if (item.doesHaveField(source)) return item.get(source) as DetailValue;
  const member = (item as unknown as Record<string, unknown>)[`get${capitalize(source)}`];
  return typeof member === 'function' ? member.call(item) : undefined;
}
