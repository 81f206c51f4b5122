import { toPercent } from '../../core/money';
import { settingsManager } from '../../managers/SettingsManager';
import { today, toSeconds } from '../../platform/DateUtils';

/** The share of the income that is paid in advance until a day, which the next range begins with. */
export interface TaxRange {
  /** A fraction: 0.1 is 10 %. */
  percentage: number;
  /** In seconds; that of the last range, which is open, has no meaning. */
  finish: number;
}

export function readTaxRanges(): readonly TaxRange[] {
  const ranges = JSON.parse(settingsManager.getUserSetting('taxPercentages')) as TaxRange[];
  return ranges.length ? ranges : [{ percentage: 0.1, finish: 9999999999 }];
}

/** The percentage in force today. */
export function getCurrentTaxPercent(): number {
  const ranges = readTaxRanges();
  const now = toSeconds(today());
  const current = ranges.slice(0, -1).find(({ finish }) => finish > now) ?? ranges.at(-1)!;
  return toPercent(current.percentage);
}
