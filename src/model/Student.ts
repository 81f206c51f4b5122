/*
 * Models a student as a role of a person, with the student's own settings and the files of the
 * courses taken. What depends on a course, such as the teacher, the vehicle, the agreement or the
 * theory date, is not kept here: those getters go through `getActualStudentFile`, so they speak of
 * the same file. They need the files, and what hangs on them, to be loaded, and answer undefined
 * where a link is missing.
 */
import { getHebrewDateText } from '../core/hebrewDate';
import { hasMany, hasOne } from '../data/associations';
import { float, int } from '../data/fields';
import { record } from '../data/Model';
import { formatDate } from '../platform/formatDate';
import type { RecordStore } from '../platform/RecordStore';
import { PersonRole } from './kinds/PersonRole';
import { Person } from './Person';
import { Place } from './Place';
import { StudentFile } from './StudentFile';
import { StudentLicense } from './StudentLicense';

export class Student extends record(
  'Student',
  'students',
  {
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
  },
  PersonRole,
) {
  /**
   * Files and licences point to the student by `studentId`, whereas the person and the place are
   * found by ids kept here.
   */
  static readonly associations = {
    person: hasOne(() => Person, 'personId'),
    place: hasOne(() => Place, 'pickupPlaceId', { shared: true }),
    studentFile: hasMany(() => StudentFile, 'studentId', { property: 'files' }),
    studentLicense: hasMany(() => StudentLicense, 'studentId', { property: 'studentLicenses' }),
  };
  declare place?: Place;
  declare files: RecordStore<StudentFile>;
  declare studentLicenses: RecordStore<StudentLicense>;

  /** The file of the course that the student takes now: the first active one, else the first. */
  getActualStudentFile(): StudentFile | undefined {
    // With A inactive and B and C active the result is B; with an inactive A alone it is A. An
    // empty store is logged and gives undefined, which the getters below pass on.
    const file = this.files.records.find(({ active }) => active) ?? this.files.first();
    if (!file) console.error(`Student ${this.id} has no file`);
    return file;
  }

  getDefaultTeacher(): string | undefined {
    return this.getActualStudentFile()?.teacher?.getFormattedName();
  }

  getLicense(): string | undefined {
    // Read through the file's vehicle, so without a vehicle there is no name here, whatever
    // `studentLicenses` holds.
    return this.getActualStudentFile()?.vehicle?.license?.name;
  }

  getVehicle(): string | undefined {
    return this.getActualStudentFile()?.vehicle?.toStringDescriptionOrLicensePlate();
  }

  getCurrentAgreementDescription(): string | undefined {
    return this.getActualStudentFile()?.getCurrentAgreement()?.description;
  }

  getTheoryDate(): number | undefined {
    return this.getActualStudentFile()?.theoryDate;
  }

  getEyeDate(): number | undefined {
    return this.getActualStudentFile()?.eyeDate;
  }

  getDmvDate(): number | undefined {
    return this.getActualStudentFile()?.dmvDate;
  }

  getPhysicalDate(): number | undefined {
    return this.getActualStudentFile()?.physicalDate;
  }

  getCourseDate(): number | undefined {
    return this.getActualStudentFile()?.courseDate;
  }

  getCourseNumber(): number | undefined {
    return this.getActualStudentFile()?.courseNumber;
  }

  doesStudentHaveFilesWithDefaultTeacherId(teacherIds: readonly number[]): boolean {
    // Looks through the files whether active or not, unlike the getters above. An empty list of
    // ids matches nothing.
    return this.files.records.some(({ defaultTeacherId }) => teacherIds.includes(defaultTeacherId));
  }

  doesStudentHaveFilesWithDefaultVehicleId(vehicleIds: readonly number[]): boolean {
    return this.files.records.some(({ defaultVehicleId }) => vehicleIds.includes(defaultVehicleId));
  }

  /** A date as messages to the student write it. */
  writeDate(date: Date): string {
    // The Hebrew date is appended without a separator, so any space between the two has to come
    // from `getHebrewDateText`.
    return formatDate(date, 'd-m-Y') + (this.showHebrewDate ? getHebrewDateText(date) : '');
  }

  /** The mark stands while the registration fees are open. */
  getTextForCalendar(): string {
    return `${this.getFormattedName()}${this.registrationFees ? '' : '!'}`;
  }
}
