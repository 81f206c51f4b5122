/** The end of a period that has none. */
export const OPEN_END = 9999999999;
