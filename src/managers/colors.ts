/** Six hexadecimal digits each, without "#". */
export interface Colors {
  background: string;
  font: string;
}

/**
 * The colours of the first rule that fits: `fits` are tried one after the other, and the first rule of all stands for
 * the rest. A rule without colours doesn't count.
 */
export function findColors<R extends Colors>(
  rules: readonly R[],
  ...fits: readonly ((rule: R) => boolean)[]
): Colors | undefined {
  const fitting = fits.map((fit) => rules.find(fit)).find((rule) => rule?.background || rule?.font) ?? rules[0];
  return fitting && { background: fitting.background, font: fitting.font };
}
