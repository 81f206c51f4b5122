import type { VehicleMileageEntry } from '../../model/VehicleMileageEntry';

/** What is odd about a reading, and where it stands. */
export interface Finding {
  ride: VehicleMileageEntry;
  reading: 'startKm' | 'endKm';
  message: string;
}

/**
 * Looks through a day's rides in their order: a ride that ends before it began is an error, one that begins before the
 * reading ahead of it may be meant so. A reading of 0 wasn't entered.
 */
export function checkReadings(
  rides: readonly VehicleMileageEntry[],
  lastKm: number,
): { error?: Finding; warning?: Finding } {
  let warning: Finding | undefined;
  let previous = lastKm;
  for (const ride of rides) {
    const { startKm, endKm } = ride;
    if (endKm && endKm < startKm) {
      return { error: { ride, reading: 'endKm', message: 'סוף לא יכול להיות נמוך מהתחלה' } };
    }
    const first = startKm || endKm;
    if (!first) continue;
    if (first < previous) {
      warning ??= { ride, reading: startKm ? 'startKm' : 'endKm', message: 'התחלה נמוכה מיום קודם' };
    }
    previous = first;
  }
  return warning ? { warning } : {};
}
