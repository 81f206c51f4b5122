import { belongsTo, hasOne } from '../data/associations';
import { float, int, text } from '../data/fields';
import { record } from '../data/Model';
import { Entry } from './Entry';
import { Place } from './Place';
import { StudentFile } from './StudentFile';
import { StudentInvoice } from './StudentInvoice';
import { Teacher } from './Teacher';
import { Vehicle } from './Vehicle';

/** What a lesson, a test, a theory lesson and a charge have in common. */
export class StudentEntry extends record('StudentEntry', 'studentEntries', {
  entryId: int(),
  studentFileId: int(),
  vehicleId: int(),
  price: float(-1),
  pickupPlaceId: int(),
  teacherId: int(),
  studentInvoiceId: int(),
  coronaSignature: text('', { heavy: true }),
}) {
  static readonly associations = {
    studentFile: belongsTo(() => StudentFile, 'studentFileId'),
    vehicle: hasOne(() => Vehicle, 'vehicleId', { shared: true }),
    place: hasOne(() => Place, 'pickupPlaceId', { shared: true }),
    entry: hasOne(() => Entry, 'entryId'),
    teacher: hasOne(() => Teacher, 'teacherId', { shared: true }),
    studentInvoice: hasOne(() => StudentInvoice, 'studentInvoiceId', { shared: true }),
  };
  declare studentFile?: StudentFile;
  declare vehicle?: Vehicle;
  declare place?: Place;
  declare entry?: Entry;
  declare teacher?: Teacher;
  declare studentInvoice?: StudentInvoice;
}
