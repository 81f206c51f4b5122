/*
 * Writes the farewell letter as right-to-left paragraph elements, for a caller that holds the
 * student and one study file. Minutes, failed tests, the last internal test and the signature are
 * loaded side by side, then woven into a fixed run of lines. Lines with nothing to tell are left
 * as false or undefined and dropped at the end. The student's person must already be loaded, as
 * the name and ID number are read from it directly.
 */
import { roundToCents } from '../../core/money';
import { studentsManager } from '../../managers/StudentsManager';
import { teachersManager } from '../../managers/TeachersManager';
import { testsManager } from '../../managers/TestsManager';
import { Entry } from '../../model/Entry';
import { LESSON_MINUTES } from '../../model/Lesson';
import type { Student } from '../../model/Student';
import type { StudentFile } from '../../model/StudentFile';
import { Test } from '../../model/Test';
import { fromSeconds } from '../../platform/DateUtils';
import { formatDate } from '../../platform/formatDate';

const FEMALE = 1;

const dayOf = (seconds: number) => formatDate(fromSeconds(seconds), 'j/n/y');

/**
 * Narrows a query to tests whose calendar entry is complete. It is shared so that the internal
 * test and the failures are judged by the same rule.
 */
const isDone = { entry: { fields: { conditions: { status: { equals: Entry.STATUS_COMPLETE } } } } } as const;

/** The last internal test that was held in the file, if any. */
async function loadLastInternalTest(studentFileId: number): Promise<Test | undefined> {
  // First the id, then the test with what the letter reads from it: the entry's start and the
  // professional's name. The professional is optional, since the letter can do without that line.
  const id = await testsManager.loadLastInternalTestIdByStudentFileId(studentFileId);
  return testsManager.loadEntryById(id, {
    associations: {
      studentEntry: { associations: isDone },
      professional: { optional: true, associations: { person: {} } },
    },
  });
}

async function countFailedTests(studentId: number): Promise<number> {
  // Counts by student, not by file, so failures from the student's other files are included;
  // internal tests are left out.
  const tests = await testsManager.loadTestsByConfig({
    fields: { conditions: { isInternal: { equals: 0 }, passed: { equals: Test.FAILED } } },
    associations: {
      studentEntry: {
        associations: { ...isDone, studentFile: { fields: { conditions: { studentId: { equals: studentId } } } } },
      },
    },
  });
  return tests.getCount();
}

/** What a student who leaves takes along to the next teacher, a paragraph each. */
export async function writeLeavingLetter(student: Student, file: StudentFile): Promise<HTMLElement[]> {
  // The names on the left follow the order of the loads. If one load fails, no letter is written.
  const [minutes, failed, internal, signature] = await Promise.all([
    studentsManager.loadNumberOfLessonMinutesForStudent(student.id),
    countFailedTests(student.id),
    loadLastInternalTest(file.id),
    teachersManager.loadTeacherSignatureByStudentFileId(file.defaultTeacherId),
  ]);
  const { firstName, lastName, idNum, gender } = student.person!;
  const teacher = file.teacher?.getFormattedName() ?? '';
  const professional = internal?.professional;
  const paragraphs = [
    'לְכָל מַאן דְּבָעֵי',
    '',
    `   אני ${teacher}`,
    'מאשר/ת בזאת   ',
    `   כי  ${firstName} ${lastName} ת.ז ${idNum}`,
    `   ${gender === FEMALE ? 'קיבלה:' : 'קיבל:'}`,
    `   ${roundToCents(minutes / LESSON_MINUTES)} שיעורי נהיגה (לפי 40 דקות)`,
    internal && `   מבחן פנימי אחרון ביום ${dayOf(internal.studentEntry!.entry!.start)}`,
    professional && `   אצל מנהל מקצועי ${professional.getFormattedName()}`,
    failed > 0 && `   נכשל ב ${failed}${failed > 1 ? ' טסטים ' : ' טסט '}`,
    file.dmvDate > 0 && ` הוזן בברוש בתאריך   ${dayOf(file.dmvDate)}`,
    '   בברכה',
    `   ${teacher} ${file.teacher?.person?.getFormattedCellPhone() ?? ''}`,
    signature !== '' && <img src={signature} alt="חתימה" width="50" height="20" />,
  ];
  // An empty string stays as a blank paragraph, while false and undefined fall out: with no failed
  // tests, `failed > 0` yields false and the line is gone.
  return paragraphs
    .filter((content) => content === '' || Boolean(content))
    .map((content) => (<p dir="RTL">{content}</p>) as HTMLElement);
}
