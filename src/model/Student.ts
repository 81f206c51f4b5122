import { hasMany, hasOne } from '../data/associations';
import { float, int } from '../data/fields';
import { record } from '../data/Model';
import type { RecordStore } from '../platform/RecordStore';
import { Person } from './Person';
import { Place } from './Place';
import { StudentFile } from './StudentFile';
import { StudentLicense } from './StudentLicense';

export class Student extends record('Student', 'students', {
  personId: int(),
  existingBalance: float(),
  birthDate: int(),
  registrationFees: int(),
  glasses: int(),
  honestyDate: int(),
  medicalDate: int(),
  creationDate: int(),
  isDeleted: int(),
  pickupPlaceId: int(),
  sendSmsOnNewLesson: int(),
  sendSmsOnNewTest: int(),
  messageLanguage: int(1),
  obligo: int(),
  obligoSum: int(),
  showHebrewDate: int(),
  hide: int(),
  messageType: int(1),
  coronaVaccine: int(),
}) {
  static readonly associations = {
    person: hasOne(() => Person, 'personId'),
    place: hasOne(() => Place, 'pickupPlaceId', { shared: true }),
    studentFile: hasMany(() => StudentFile, 'studentId', { property: 'files' }),
    studentLicense: hasMany(() => StudentLicense, 'studentId', { property: 'studentLicenses' }),
  };
  declare person?: Person;
  declare place?: Place;
  declare files: RecordStore<StudentFile>;
  declare studentLicenses: RecordStore<StudentLicense>;
}
