import { belongsTo, hasOne } from '../data/associations';
import { int } from '../data/fields';
import { record } from '../data/Model';
import { Receipt } from './Receipt';
import { Student } from './Student';
import { Teacher } from './Teacher';
import { Vehicle } from './Vehicle';

export class StudentReceipt extends record('StudentReceipt', 'studentReceipts', {
  receiptId: int(),
  studentId: int(),
  vehicleId: int(),
  teacherId: int(),
}) {
  static readonly associations = {
    student: belongsTo(() => Student, 'studentId'),
    vehicle: hasOne(() => Vehicle, 'vehicleId', { shared: true }),
    receipt: hasOne(() => Receipt, 'receiptId'),
    teacher: hasOne(() => Teacher, 'teacherId', { shared: true }),
  };
  declare student?: Student;
  declare vehicle?: Vehicle;
  declare receipt?: Receipt;
  declare teacher?: Teacher;
}
