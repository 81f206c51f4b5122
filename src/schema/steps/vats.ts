/** The VAT rates, each from local midnight of its first day. */
const rates: [start: number, vat: number][] = [
  [1009836000, 0.17],
  [1024088400, 0.18],
  [1078092000, 0.17],
  [1125522000, 0.165],
  [1151701200, 0.155],
  [1246395600, 0.165],
  [1262296800, 0.16],
  [1346446800, 0.17],
  [1370120400, 0.18],
  [1443646800, 0.17],
];

const upToNext = (gap: number) =>
  rates.map(([start, vat], index) => {
    const next = rates[index + 1];
    return { start, finish: next ? next[0] - gap : 9999999999, vat };
  });

/** One period for each rate, up to the last second before the next one. */
export const vats = upToNext(1);

/** The periods as they were first, each with its last second in the next one too. */
export const overlappingVats = upToNext(0);
