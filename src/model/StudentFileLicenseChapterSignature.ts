/*
 * Stores a dated signature for one license chapter of a student file. The chapter can be followed
 * as a record, while the file is known here only by its id.
 */
import { belongsTo } from '../data/associations';
import { int, text } from '../data/fields';
import { record } from '../data/Model';
import { LicenseChapter } from './LicenseChapter';

export class StudentFileLicenseChapterSignature extends record(
  'StudentFileLicenseChapterSignature',
  'studentFileLicenseChapterSignatures',
  {
    studentFileId: int(),
    signatureDate: int(),
    licenseChapterId: int(),
    signature: text('', { heavy: true }),
  },
) {
  static readonly associations = {
    licenseChapter: belongsTo(() => LicenseChapter, 'licenseChapterId'),
  };
  declare licenseChapter?: LicenseChapter;
}
