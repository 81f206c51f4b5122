/*
 * Stores a dated signature for a teacher, with its text marked heavy.
 */
import { int, text } from '../data/fields';
import { record } from '../data/Model';

export class TeacherSignature extends record('TeacherSignature', 'teacherSignatures', {
  teacherId: int(),
  signatureDate: int(),
  signature: text('', { heavy: true }),
}) {}
