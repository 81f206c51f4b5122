import { AGREEMENT_END } from '../fragments';
import { STANDARD_LESSON } from '../prices/priceRules';

/** The minutes that a lesson of the course has now. */
const lessonLength = (file: string) => `coalesce((
  SELECT nullif(lessonDuration, 0) FROM studentFileAgreements AS links
  JOIN agreements ON agreements.rowid = links.agreementId
  WHERE links.studentFileId = ${file}.rowid AND links.isDeleted IS NOT 1
    AND ${AGREEMENT_END} > unixepoch()
  ORDER BY ${AGREEMENT_END}, links.rowid LIMIT 1), ${STANDARD_LESSON})`;

type Counted = 'lessons' | 'tests' | 'internalTests';

/**
 * How many a student had already when the school entered the course: they count with those that are kept here. `file`
 * names a row of `studentFiles`.
 */
export const broughtInFile = (kind: Counted, file = 'studentFiles') =>
  ({
    lessons: `iif(${file}.lessonBalance != 0, round(1.0 * ${file}.lessonBalance / ${lessonLength(file)}, 1), 0)`,
    tests: `coalesce(${file}.testBalance, 0)`,
    internalTests: `coalesce(${file}.internalTestBalance, 0)`,
  })[kind];

/** The same for all courses of the student whose id this is. */
export const broughtBy = (student: string, kind: Counted) => `(
  SELECT round(coalesce(sum(${broughtInFile(kind, 'brought')}), 0), 1) FROM studentFiles AS brought
  WHERE brought.studentId = ${student} AND brought.isDeleted IS NOT 1)`;
