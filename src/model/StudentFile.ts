import { service } from '../core/services';
import { capitalize } from '../core/text';
import { belongsTo, hasMany, hasOne } from '../data/associations';
import { int } from '../data/fields';
import { record } from '../data/Model';
import { addMonths, countDays, fromSeconds, today, toSeconds } from '../platform/DateUtils';
import type { RecordStore } from '../platform/RecordStore';
import type { Agreement } from './Agreement';
import { Sponsor } from './Sponsor';
import { Student } from './Student';
import { StudentFileAgreement } from './StudentFileAgreement';
import { Teacher } from './Teacher';
import { CONDITION, PASSED } from './testResults';
import { Vehicle } from './Vehicle';

/** The lessons that the law asks for where the file says nothing else. */
export const LEGAL_MINIMUM_OF_LESSONS = 28;

/** One document of a student's course; without dates when it was never handed in. */
export interface ExpiredDate {
  name: 'dmv' | 'theory' | 'eye' | 'physical' | 'teoreticalCourse' | 'honesty' | 'medical';
  date?: Date;
  expiryDate?: Date;
  /** Days left until it expires; negative when it has expired. */
  diff?: number;
}

export class StudentFile extends record('StudentFile', 'studentFiles', {
  studentId: int(),
  active: int(1),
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
  /** The states by which lists of students are filtered. */
  static getStatuses(): { code: number; text: string }[] {
    return [
      { code: 0, text: 'הכל' },
      { code: 1, text: 'פעיל' },
      { code: 2, text: 'לא פעיל' },
    ];
  }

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

  /** What tells a student's files apart. */
  getTitle(): string {
    return `תיק לימוד ${this.vehicle?.toStringDescriptionOrLicensePlate() ?? ''} ${this.active ? 'פעיל' : 'לא פעיל'}`;
  }

  /** Here, on condition or not, or before the school kept its tests here. */
  hasPassedInternalTest(): boolean {
    const result = this.readonly_doesHavePassedInternalTest;
    return result === PASSED || result === CONDITION || this.didPassInternalTestInThePast === 1;
  }

  /** The documents of the course that expire soon, have expired or were never handed in. */
  getExpiredDates(): ExpiredDate[] {
    const settings = service('SettingsManager');
    const expired: ExpiredDate[] = [];
    for (const [name, seconds] of this.#getDocumentDates()) {
      const notice = settings.getUserSetting(`notify${capitalize(name)}ExpiredInDays`);
      if (notice <= 0) continue;
      if (!seconds) {
        expired.push({ name });
        continue;
      }
      const date = fromSeconds(seconds);
      const expiryDate = addMonths(date, settings.getUserSetting(`${name}ValidityInMonths`));
      const diff = countDays(new Date(), expiryDate);
      if (diff <= notice) expired.push({ name, date, expiryDate, diff });
    }
    return expired;
  }

  #getDocumentDates(): [ExpiredDate['name'], number][] {
    const dates: [ExpiredDate['name'], number][] = [
      ['dmv', this.dmvDate],
      ['theory', this.theoryDate],
      ['eye', this.eyeDate],
    ];
    if (!this.vehicle?.license?.doesNeedMoreDatesForTest) return [...dates, ['physical', this.physicalDate]];
    return [
      ...dates,
      ['teoreticalCourse', this.courseDate],
      ['honesty', this.student?.honestyDate ?? 0],
      ['medical', this.student?.medicalDate ?? 0],
    ];
  }

  /** The agreement in force: the one that ends next, or the last one when all have ended. */
  getCurrentAgreement(): Agreement | undefined {
    const held = this.studentFileAgreements;
    // A filter set anew would call those who listen, who may be asking just this.
    if (held.records.some(({ isDeleted }) => isDeleted)) held.filterBy(({ isDeleted }) => !isDeleted);
    const agreements = held.records.toSorted((a, b) => a.expirationDate - b.expirationDate);
    if (!agreements.length) {
      console.error(`Student file ${this.id} has no agreement`);
      return undefined;
    }
    const midnight = toSeconds(today());
    const current = agreements.find(({ expirationDate }) => expirationDate > midnight) ?? agreements.at(-1);
    return current?.agreement;
  }
}
