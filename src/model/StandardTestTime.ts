import { int } from '../data/fields';
import { record } from '../data/Model';

/** A slot of the school's weekly test timetable; day 0 is Sunday. */
export class StandardTestTime extends record('StandardTestTime', 'standardTestTimes', {
  day: int(),
  timeInMinutes: int(),
  numTests: int(),
}) {}
