import { belongsTo, hasOne } from '../data/associations';
import { int } from '../data/fields';
import { record } from '../data/Model';
import { Invoice } from './Invoice';
import { Student } from './Student';
import { Teacher } from './Teacher';
import { Vehicle } from './Vehicle';

export class StudentInvoice extends record('StudentInvoice', 'studentInvoices', {
  invoiceId: int(),
  studentId: int(),
  vehicleId: int(),
  teacherId: int(),
}) {
  static readonly associations = {
    student: belongsTo(() => Student, 'studentId'),
    vehicle: hasOne(() => Vehicle, 'vehicleId', { shared: true }),
    invoice: hasOne(() => Invoice, 'invoiceId'),
    teacher: hasOne(() => Teacher, 'teacherId', { shared: true }),
  };
  declare student?: Student;
  declare vehicle?: Vehicle;
  declare invoice?: Invoice;
  declare teacher?: Teacher;
}
