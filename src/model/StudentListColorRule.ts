import { int, text } from '../data/fields';
import { record } from '../data/Model';

export class StudentListColorRule extends record('StudentListColorRule', 'studentListColorRule', {
  vehicleId: int(),
  status: int(),
  background: text(),
  font: text(),
  isDeleted: int(),
}) {}
