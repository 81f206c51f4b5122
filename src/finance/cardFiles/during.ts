import type { TimeSpan } from '../../core/TimeSpan';
import type { AssociatedConfig } from '../../data/loadConfig';
import type { Entry } from '../../model/Entry';
import { toSeconds } from '../../platform/DateUtils';
import { newestFirst } from '../partners/newestFirst';

/** The entries of a period, newest first; of one status where it is given. */
export const during = (span: TimeSpan | undefined, status?: number): AssociatedConfig<typeof Entry> => ({
  fields: {
    conditions: {
      ...(span && { start: { between: [toSeconds(span.start), toSeconds(span.finish)] } }),
      ...(status && { status: { equals: status } }),
    },
    order: newestFirst,
  },
});
