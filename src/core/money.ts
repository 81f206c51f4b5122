/** The nearest whole number of cents. */
export const toCents = (amount: number): number => Math.round(amount * 100);

/** An amount without anything below a cent. */
export const roundToCents = (amount: number): number => toCents(amount) / 100;
