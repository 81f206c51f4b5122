import { belongsTo, hasMany, hasOne } from '../data/associations';
import { int } from '../data/fields';
import { record } from '../data/Model';
import type { RecordStore } from '../platform/RecordStore';
import { Sponsor } from './Sponsor';
import { Student } from './Student';
import { StudentFileAgreement } from './StudentFileAgreement';
import { Teacher } from './Teacher';
import { Vehicle } from './Vehicle';

export class StudentFile extends record('StudentFile', 'studentFiles', {
  studentId: int(),
  active: int(1, { whenChanged: true }),
  defaultTeacherId: int(),
  defaultVehicleId: int(),
  lessonBalance: int(),
  internalTestBalance: int(),
  testBalance: int(),
  eyeDate: int(),
  theoryDate: int(),
  dmvDate: int(),
  dmvInputDate: int(),
  physicalDate: int(),
  courseDate: int(),
  courseNumber: int(),
  locationOfForm: int(),
  sponsorId: int(),
  formManualNumber: int(),
  isDeleted: int(),
  didAgreementChange: int(),
  isControlConversionOrRenewal: int(),
  didPassInternalTestInThePast: int(),
  readonly_doesHavePassedInternalTest: int(0, { readonly: true }),
  minimumNumberOfLessons: int(),
}) {
  static readonly associations = {
    student: belongsTo(() => Student, 'studentId'),
    studentFileAgreement: hasMany(() => StudentFileAgreement, 'studentFileId', { property: 'studentFileAgreements' }),
    teacher: hasOne(() => Teacher, 'defaultTeacherId', { dataName: 'defaultTeacher', shared: true }),
    vehicle: hasOne(() => Vehicle, 'defaultVehicleId', { dataName: 'defaultVehicle', shared: true }),
    sponsor: hasOne(() => Sponsor, 'sponsorId', { shared: true }),
  };
  declare student?: Student;
  declare studentFileAgreements: RecordStore<StudentFileAgreement>;
  declare teacher?: Teacher;
  declare vehicle?: Vehicle;
  declare sponsor?: Sponsor;
}
