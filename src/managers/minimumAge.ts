import { addMonths, fromSeconds } from '../core/DateUtils';
import type { License } from '../model/License';
import type { Student } from '../model/Student';
import type { StudentFile } from '../model/StudentFile';

interface Age {
  years: number;
  months: number;
}

export const learningAge = (license: License): Age => ({
  years: Math.trunc(license.minAgeLearning),
  months: license.getMinAgeLearningMonths(),
});

export const practicalTestAge = (license: License): Age => ({
  years: Math.trunc(license.minAgePracticalTest),
  months: license.getMinAgePracticalTestMonths(),
});

/** The moment from which the student has an age. */
function dateOfAge({ birthDate }: Student, { years, months }: Age): Date {
  const date = fromSeconds(birthDate);
  date.setFullYear(date.getFullYear() + years);
  return addMonths(date, months);
}

export function isOldEnough(student: Student, age: Age, date: Date): boolean {
  return date >= dateOfAge(student, age);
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
