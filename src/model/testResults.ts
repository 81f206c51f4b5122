/** The results that tests share: of the school's own students and of others. */
export const FAILED = 0;
export const PASSED = 1;
export const UNKNOWN = 2;
export const CONDITION = 3;

const RESULTS: Readonly<Record<number, { text: string; icon: string }>> = {
  [FAILED]: { text: 'נכשל', icon: 'Crying' },
  [PASSED]: { text: 'עבר', icon: 'Happy' },
  [CONDITION]: { text: 'עבר על תנאי', icon: 'Wink' },
};

/** Any value that is no result reads as unknown. */
export function resultOf(passed: number): { text: string; icon: string } {
  return RESULTS[passed] ?? { text: 'לא ידוע', icon: 'Question' };
}
