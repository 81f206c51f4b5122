/*
 * Writes and sends the messages a student gets about a test. After an edit, the caller hands over
 * the test with a snapshot of what was stored before, and the differences decide whether a result,
 * a new appointment, a changed time or nothing is told. The wording comes from templates whose
 * numbered parts are joined with names, dates and places. Sending is the last step and is skipped
 * when no text came out.
 */
import { sendMessage } from '../../core/Message';
import { settingsManager } from '../../managers/SettingsManager';
import type { StudentEntry } from '../../model/StudentEntry';
import { Test } from '../../model/Test';
import { formatDate } from '../../platform/formatDate';
import { ask } from '../../platform/ui/messageBox';
import { getChangeMessage } from '../changeMessage';
import { prepareMessage } from '../studentMessage';

/** What of a test was stored before it was edited. */
export interface Before {
  start: Date;
  studentId: number | undefined;
  studentFileId: number;
  passed: number;
}

/** What a student reads who was given a test. */
export function getTextForNewTest(studentEntry: StudentEntry): string {
  const { place } = studentEntry;
  const { student, teacher, part, dayOf } = prepareMessage('NewTest', studentEntry);
  const start = studentEntry.getStartDate();
  const day = dayOf(start);
  // The pieces are joined without a separator, so the blank that ends the first line is what parts
  // it from the second. A missing weekday or place adds no words.
  return [
    `${part(1)} ${student.getFormattedName()} ${part(2)} ${student.writeDate(start)} ${day && ` ${day}`}`,
    `${part(3)} ${formatDate(start, 'H:i')}, ${part(4)} ${teacher}.`,
    place ? `${part(5)}-${place.name}.` : '',
  ].join('');
}

function getTextForResult(occasion: 'PassedTest' | 'FailedTest', studentEntry: StudentEntry): string {
  const { student, teacher, part } = prepareMessage(occasion, studentEntry);
  return `${part(1)} ${student.getFormattedName()} ${part(2)} ${teacher}`;
}

export const getTextForPassedTest = (studentEntry: StudentEntry) => getTextForResult('PassedTest', studentEntry);
export const getTextForFailedTest = (studentEntry: StudentEntry) => getTextForResult('FailedTest', studentEntry);

/**
 * A result that isn't a key here is neither asked about nor told.
 */
const results = new Map([
  [Test.PASSED, { question: 'שליחת מסרון על טסט עבר לתלמיד', write: getTextForPassedTest }],
  [Test.FAILED, { question: 'שליחת מסרון על טסט נכשל לתלמיד', write: getTextForFailedTest }],
]);

async function writeResult(test: Test): Promise<string | undefined> {
  const result = results.get(test.passed);
  const isWanted =
    result &&
    (await ask({
      message: result.question,
      choices: [
        { text: 'ביטול', value: false },
        { text: 'אישור', value: true, look: 'strong' },
      ],
    }));
  return isWanted ? result.write(test.getStudentEntry()) : undefined;
}

/** What the student has to know of a test that lies ahead, if anything. */
function writeAppointment(test: Test, before: Before): string | undefined {
  const studentEntry = test.getStudentEntry();
  const student = test.getStudent()!;
  // Internal tests follow the student's setting for lessons, other tests the one for tests.
  const isWanted = test.isInternal ? student.sendSmsOnNewLesson : student.sendSmsOnNewTest;
  if (!isWanted || test.getStartDate() < new Date()) return undefined;
  // This stands before the comparison of times: a student who takes over a test at an unchanged
  // hour has still to hear of it.
  if (student.id !== before.studentId) return getTextForNewTest(studentEntry);
  // Two Date objects are never identical, so their milliseconds are compared.
  if (+test.getStartDate() === +before.start) return undefined;
  return getChangeMessage(test.isInternal ? 'ChangeInternalTest' : 'ChangeTest', before.start, studentEntry);
}

/** Tells the student of a test that was edited: the result, if the teacher wants that, or the new appointment. */
export async function tellStudent(test: Test, before: Before): Promise<void> {
  const student = test.getStudent();
  if (!student) return;
  const hasNewResult = test.getEntry().isComplete() && !test.isInternal && test.passed !== before.passed;
  // A teacher who declines to send the result sends nothing at all; the appointment isn't tried
  // instead.
  const text =
    hasNewResult && settingsManager.getUserSetting('defaultSendSmsForResultTest')
      ? await writeResult(test)
      : writeAppointment(test, before);
  if (text) await sendMessage(student.person?.getPhoneNumbersAsArray() ?? [], text, student.messageType);
}
