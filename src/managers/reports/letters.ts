import type { Student } from '../../model/Student';
import { notYet } from './notYet';

export const letters = {
  /** The welcome letter, to the address in the record. */
  sendingMessageForNewStudent: notYet<[student: Student], boolean>(),
  sendingMessageForStudentLeaving: notYet<[letter: readonly string[], address: string], boolean>(),
  sendDrivingAgreement: notYet<[studentFileId: number, options?: { sendToStudent?: boolean }], boolean>(),
};
