import { int, text } from '../data/fields';
import { record } from '../data/Model';

export class CalendarColorRule extends record('CalendarColorRule', 'calendarColorRules', {
  vehicleId: int(),
  entryType: text(),
  status: int(),
  background: text(),
  font: text(),
  isDeleted: int(),
}) {}
