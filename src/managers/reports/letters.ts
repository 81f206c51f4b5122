/*
 * Sends letters and the driving agreement by e-mail, each through `isSent`, which gets the
 * report's name and a callback for its content and recipients. The two letters are made of what
 * the caller and the settings give, while the agreement is loaded from the database inside its
 * callback.
 */
import { database } from '../../database/Database';
import type { Student } from '../../model/Student';
import { settingsManager } from '../SettingsManager';
import { dataOf } from './gathering';
import { isSent, teacherAnd } from './send';

/**
 * Any other `gender`, a missing one included, gets the male wording.
 */
const FEMALE = 1;

export const letters = {
  /** The welcome letter, which greets the student by name, to the address in the record. */
  sendingMessageForNewStudent(student: Student): Promise<boolean> {
    const { firstName = '', lastName = '', gender, email = '' } = student.person ?? {};
    // The name follows the first paragraph with no space between, so the setting must end with its
    // own: 'Hello ' gives 'Hello Dana Levi'.
    const [greeting, ...paragraphs] = settingsManager.getNewStudentLetter(gender === FEMALE ? 'female' : 'male');
    return isSent('newStudentLetter', () => ({
      student: dataOf(student),
      letter: [`${greeting}${firstName} ${lastName}`, ...paragraphs],
      recipients: { student: email },
    }));
  },

  /** The paragraphs that the teacher has seen, to the address given. */
  sendingMessageForStudentLeaving(letter: readonly string[], address: string): Promise<boolean> {
    return isSent('leavingLetter', () => ({ letter, recipients: { student: address } }));
  },

  /** A copy for the student goes to `email`, or else to the stored address. */
  sendDrivingAgreement(
    studentFileId: number,
    { sendToStudent = false, email }: { sendToStudent?: boolean; email?: string } = {},
  ): Promise<boolean> {
    return isSent('drivingAgreement', async () => {
      const file = await database.loadStudentFileByIdAndConfig(studentFileId, {
        associations: {
          student: { associations: { person: {} } },
          teacher: { optional: true, associations: { person: {} } },
          vehicle: { optional: true, associations: { license: { optional: true } } },
          studentFileAgreement: { associations: { agreement: { associations: { agreementDateRange: {} } } } },
        },
      });
      // Without a file no signature is loaded. `student` is false when no copy is wanted. Since
      // `??` passes over null and undefined alone, an empty `email` is kept and doesn't fall back
      // to the stored address.
      return (
        file && {
          file: dataOf(file),
          studentSignature: await database.loadStudentFileSignatureByStudentFileId(studentFileId),
          teacherSignature: await database.loadTeacherSignatureByStudentFileId(file.defaultTeacherId),
          recipients: teacherAnd({ student: sendToStudent && (email ?? file.student?.person?.email ?? '') }),
        }
      );
    });
  },
};
