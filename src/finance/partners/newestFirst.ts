/** The order of entries: those of one day mostly have one hour, and then what was entered later is the newer. */
export const newestFirst = [{ start: 'desc' }, { id: 'desc' }] as const;
