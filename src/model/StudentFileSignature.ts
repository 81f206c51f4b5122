/*
 * Stores a dated signature for a student file, with the signature text marked heavy.
 */
import { int, text } from '../data/fields';
import { record } from '../data/Model';

export class StudentFileSignature extends record('StudentFileSignature', 'studentFileSignatures', {
  studentFileId: int(),
  signatureDate: int(),
  signature: text('', { heavy: true }),
}) {}
