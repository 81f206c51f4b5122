/*
 * Stores one dated summary for a student file with two separate signatures, the student's and the
 * professional's, both marked heavy.
 */
import { int, text } from '../data/fields';
import { record } from '../data/Model';

export class StudyTasksSummarySignature extends record('StudyTasksSummarySignature', 'studyTasksSummarySignatures', {
  studentFileId: int(),
  professionalId: int(),
  date: int(),
  studentSignature: text('', { heavy: true }),
  professionalSignature: text('', { heavy: true }),
}) {}
