/*
 * Holds the background and font values for one combination of vehicle, entry type and status; the
 * validations require each field to be present and put isDeleted through the flag check as well.
 */
import { int, text } from '../data/fields';
import { record } from '../data/Model';
import { flag, presence } from '../data/validation';

export class CalendarColorRule extends record('CalendarColorRule', 'calendarColorRules', {
  vehicleId: int(),
  entryType: text(),
  status: int(),
  background: text(),
  font: text(),
  isDeleted: int(),
}) {
  static readonly validations = [
    presence('id'),
    presence('vehicleId'),
    presence('entryType'),
    presence('status'),
    presence('background'),
    presence('font'),
    presence('isDeleted'),
    flag('isDeleted'),
  ];
}
