/*
 * Links one agreement to one student file with an expiry of its own, and answers as an entry on
 * the student's card. The label and the balance effect are fixed, while the price is read from the
 * linked agreement.
 */
import { belongsTo, hasOne } from '../data/associations';
import { int } from '../data/fields';
import { record } from '../data/Model';
import { Agreement } from './Agreement';
import { OPEN_END } from './periods';
import { StudentFile } from './StudentFile';

export class StudentFileAgreement extends record('StudentFileAgreement', 'studentFileAgreements', {
  studentFileId: int(),
  agreementId: int(),
  expirationDate: int(OPEN_END),
  isDeleted: int(),
}) {
  static readonly associations = {
    studentFile: belongsTo(() => StudentFile, 'studentFileId', { dataName: 'studentFileId' }),
    agreement: hasOne(() => Agreement, 'agreementId', { shared: true }),
  };
  declare studentFile?: StudentFile;
  declare agreement?: Agreement;

  getEntryTypeStringForStudentCard(): string {
    return 'הסכם';
  }

  getEntryTypeString(): string {
    return this.getEntryTypeStringForStudentCard();
  }

  /**
   * A price of 0 can mean a free agreement or one that is not attached, so 0 alone does not prove
   * that it is free.
   */
  getPrice(): number {
    return this.agreement?.agreementPrice ?? 0;
  }

  getImpactOnBalance(): -1 {
    return -1;
  }

  getStatus(): undefined {
    return undefined;
  }
}
