/*
 * Builds the licence rows by joining the first licences with four rule values each, matched by
 * position alone. The minibus licence has no counterpart in that list and is written out in full,
 * but passes through the same helper, so its columns are the same four.
 */
import { licenses as firstLicenses } from '../steps/licenses';

type Rules = readonly [overlap: number, internalTest: number, category: number, moreDates: number];

const withRules = <License extends object>(license: License, [overlap, internalTest, category, moreDates]: Rules) => ({
  ...license,
  warningOverlap: overlap,
  doesNeedInternalTest: internalTest,
  licenseCategory: category,
  doesNeedMoreDatesForTest: moreDates,
});

/**
 * The index plus 1 is the row id, so the order must stay. Ids 3 and 5, for example, share category
 * 3.
 */
const rules: readonly Rules[] = [
  [1, 1, 1, 0],
  [1, 1, 1, 0],
  [1, 1, 3, 1],
  [1, 1, 1, 0],
  [1, 1, 3, 1],
  [1, 0, 5, 0],
  [1, 1, 4, 1],
  [1, 0, 1, 0],
  [1, 0, 1, 1],
  [0, 0, 2, 0],
  [0, 0, 2, 0],
  [0, 0, 2, 0],
];

/** The licence categories under the row ids 1 to 12; licences of one category share their tests. */
export const licenses = rules.map((rule, index) => {
  // The cast hides a missing entry: with fewer first licences than rules, reading the remarks
  // would throw on import.
  const license = firstLicenses[index] as (typeof firstLicenses)[number];
  return withRules({ ...license, remarks: license.remarks.trim() }, rule);
});

export const minibusLicense = withRules(
  {
    name: 'D2',
    description: 'אוטובוס זעיר ציבורי',
    minAgePracticalTest: 0,
    minAgeTheoreticalTest: 0,
    minAgeLearning: 0,
    minAgeForLicense: 0,
    minAmountLessons: 0,
    specificMinAmountLessons: 0,
    waitingDaysBetweenTests: 21,
    remarks: 'וותק של שנתיים לפחות בדרגה B קורס לאוטובוס זעיר ציבורי מבחן שליטה על רכב מסוג M2 במשקל כולל 2.4 עד 5 טון',
  },
  [1, 0, 1, 1],
);
