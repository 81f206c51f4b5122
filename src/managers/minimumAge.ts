import { type Age, dateOfAge } from '../model/ages';
import type { License } from '../model/License';
import type { Student } from '../model/Student';
import type { StudentFile } from '../model/StudentFile';
import { fromSeconds } from '../platform/DateUtils';

export function isOldEnough(student: Student, age: Age, date: Date): boolean {
  return date >= dateOfAge(student.birthDate, age);
}

/** Nothing when the student is old enough, else why not; `consequence` ends the sentence. */
export function refusalByAge(student: Student, age: Age, time: Date | number, consequence: string): string | undefined {
  if (isOldEnough(student, age, typeof time === 'number' ? fromSeconds(time) : time)) return undefined;
  const months = age.months ? `ו${age.months} חודשים ` : '';
  return `לתלמיד טרם מלאו ${age.years} שנים ${months} ${consequence}`;
}

/** The licence that a student file leads to is that of its vehicle. */
export async function licenseOf(studentFile: StudentFile): Promise<License | undefined> {
  const vehicle = await studentFile.fetch('vehicle');
  return vehicle?.fetch('license');
}
