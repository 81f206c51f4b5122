import type { CalendarColorRule } from '../model/CalendarColorRule';
import type { StudentListColorRule } from '../model/StudentListColorRule';

/** Six hexadecimal digits each, without "#". */
export interface Colors {
  background: string;
  font: string;
}

/**
 * The colours of the first rule that fits: `fits` are tried one after the other, and the first rule of all stands for
 * the rest. A rule without colours doesn't count.
 */
function findColors<R extends Colors>(
  rules: readonly R[],
  ...fits: readonly ((rule: R) => boolean)[]
): Colors | undefined {
  const fitting = fits.map((fit) => rules.find(fit)).find((rule) => rule?.background || rule?.font) ?? rules[0];
  return fitting && { background: fitting.background, font: fitting.font };
}

/** A rule for the item's own kind goes before one for all kinds. Vehicle 0 is an item without a vehicle. */
export function findCalendarColors(
  rules: readonly CalendarColorRule[],
  item: Pick<CalendarColorRule, 'vehicleId' | 'entryType' | 'status'>,
): Colors | undefined {
  const isFor = (entryType: string) => (rule: CalendarColorRule) =>
    rule.vehicleId === item.vehicleId && rule.status === item.status && rule.entryType === entryType;
  return findColors(rules, isFor(item.entryType), isFor(''));
}

const ALL = 0;

/** A rule for the student's own state goes before one for all. */
export function findStudentColors(
  rules: readonly StudentListColorRule[],
  student: Pick<StudentListColorRule, 'vehicleId' | 'status'>,
): Colors | undefined {
  const isFor = (status: number) => (rule: StudentListColorRule) =>
    rule.vehicleId === student.vehicleId && rule.status === status;
  return findColors(rules, isFor(student.status), isFor(ALL));
}
