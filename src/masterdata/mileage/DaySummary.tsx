/*
 * Sums up a vehicle's day as a list of labelled figures. Lesson minutes are turned into lessons,
 * the rides are added up by type, and the work kilometres are divided by the number of lessons and
 * tests. It is computed from what it is given when rendered, so DailyMileage makes a new one with
 * each load.
 */
import { userSettingDefaults } from '../../core/userSettings';
import { settingsManager } from '../../managers/SettingsManager';
import type { VehicleMileageEntry } from '../../model/VehicleMileageEntry';
import { lengthOf, PRIVATE, WORK } from './MileageRow';
import './DaySummary.css';

interface Day {
  rides: readonly VehicleMileageEntry[];
  internalTests: number;
  tests: number;
  lessonMinutes: number;
}

/** What a vehicle did in a day, and how far it drove for each lesson or test. */
export function DaySummary({ rides, internalTests, tests, lessonMinutes }: Day) {
  // With || a setting of 0 falls back to the default too, instead of becoming the divisor below.
  const length = settingsManager.getUserSetting('legalLessonDuration') || userSettingDefaults.legalLessonDuration;
  // May be a fraction: 100 minutes at a length of 40 are 2.5 lessons.
  const lessons = lessonMinutes / length;
  const activities = internalTests + tests + lessons;
  const drive = (type: number) =>
    rides.filter((ride) => ride.type === type).reduce((total, ride) => total + lengthOf(ride), 0);
  const [work, personal] = [drive(WORK), drive(PRIVATE)];
  // The average leaves out private rides: 70 km over 1 internal test and 2.5 lessons give 20.00.
  // Without activities or work kilometres it is 0, which avoids dividing by zero.
  const lines: [string, string | number][] = [
    ['שיעורים', Number(lessons.toFixed(2))],
    ['סה"כ פרטי', personal],
    ['מ.פ', internalTests],
    ['סה"כ עבודה', work],
    ['טסטים', tests],
    ['סה"כ ק"מ', work + personal],
    ['ממוצע ק"מ לרשומה', activities && work ? (work / activities).toFixed(2) : 0],
  ];
  return (
    <dl class="day-summary">
      {lines.map(([label, value]) => (
        <div>
          <dt>{label}</dt>
          <dd>{value}</dd>
        </div>
      ))}
    </dl>
  );
}
