/** The nearest whole number of cents. */
export const toCents = (amount: number): number => Math.round(amount * 100);

/** An amount without anything below a cent. */
export const roundToCents = (amount: number): number => toCents(amount) / 100;

/** A fraction in percent, without the dust of binary fractions. */
export const toPercent = (fraction: number): number => Number((fraction * 100).toFixed(6));

/** An amount as short as it can be written. */
export const writeAmount = (amount: number): string => String(roundToCents(amount) || 0);

/** The same with its currency, as one piece within a Hebrew text. */
export const writePrice = (amount: number): string => `\u2066${writeAmount(amount)}₪\u2069`;
