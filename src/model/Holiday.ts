import { int, text } from '../data/fields';
import { record } from '../data/Model';
import { OPEN_END } from './periods';

const CLASS_NAMES: Readonly<Record<number, string>> = {
  1: 'jewishHoliday',
  2: 'israeliHoliday',
  3: 'muslimHoliday',
  4: 'christianHoliday',
  5: 'allSchoolHoliday',
  6: 'highSchoolHoliday',
};

/** A named day or span above the calendar's days. */
export class Holiday extends record('Holiday', 'holidays', {
  name: text(),
  start: int(),
  finish: int(OPEN_END),
  type: int(),
}) {
  static readonly TYPE_JEWISH = 1;
  static readonly TYPE_ISRAELI = 2;
  static readonly TYPE_MUSLIM = 3;
  static readonly TYPE_CHRISTIAN = 4;
  static readonly TYPE_ALL_SCHOOL = 5;
  static readonly TYPE_HIGH_SCHOOL = 6;

  /** The style class that gives the holiday's label its colour. */
  getClsName(): string {
    return CLASS_NAMES[this.type] ?? '';
  }
}
