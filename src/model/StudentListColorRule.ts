/*
 * Gives a background and a font to a combination of vehicle and status. The validations require
 * each field to be present, and isDeleted must also pass as a flag.
 */
import { int, text } from '../data/fields';
import { record } from '../data/Model';
import { flag, presence } from '../data/validation';

export class StudentListColorRule extends record('StudentListColorRule', 'studentListColorRule', {
  vehicleId: int(),
  status: int(),
  background: text(),
  font: text(),
  isDeleted: int(),
}) {
  static readonly validations = [
    presence('id'),
    presence('vehicleId'),
    presence('status'),
    presence('background'),
    presence('font'),
    presence('isDeleted'),
    flag('isDeleted'),
  ];
}
