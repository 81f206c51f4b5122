import type { SelectOption } from '../core/selectOptions';
import type { LoadConfig } from '../data/loadConfig';
import type { Agreement } from '../model/Agreement';
import type { StudentFileAgreement } from '../model/StudentFileAgreement';
import type { RecordStore } from '../platform/RecordStore';
import { confirmRecalculation } from './confirmRecalculation';
import { forwarding } from './forwarding';
import { Manager } from './Manager';

/** What students pay: price agreements with their periods. */
export class AgreementsManager extends forwarding(
  Manager,
  'countAgreements',
  'deleteAgreement',
  'deleteAgreementsWithoutPrices',
  'getMaxAgreementOrderIndex',
  'loadAgreementByIDAndConfig',
  'loadAnyActiveAgreement',
  'loadDefaultAgreementId',
  'loadIdAndDescriptionOfActiveAgreements',
  'retroactiveCalculatureForAgreementId',
  'saveAgreement',
  'saveAgreementDateRanges',
  'saveAgreementWithoutAssociations',
  'saveAllAgreements',
  'saveAllAgreementsWithoutAssociations',
  'setAllAgreementsAsNotDefaultExcept',
) {
  /** One agreement at most is the default: the first one marked so stays, and the others are put right on the side. */
  async loadAgreementsByConfig(config?: LoadConfig<typeof Agreement>): Promise<RecordStore<Agreement>> {
    const agreements = await this.db.loadAgreementsByConfig(config);
    const [, ...surplus] = agreements.records.filter(({ isDefault }) => isDefault);
    for (const agreement of surplus) {
      agreement.isDefault = 0;
      this.db
        .saveAgreementWithoutAssociations(agreement)
        .catch((error: unknown) =>
          this.logger.error('An agreement stayed marked as default', error, 'AgreementsManager'),
        );
    }
    return agreements;
  }

  /** Stores an agreement's own values. A new one comes last; one that becomes the default takes the mark from all others. */
  async confirmAgreement(agreement: Agreement): Promise<void> {
    const isNewDefault = agreement.isDefault === 1 && agreement.isChanged('isDefault');
    await this.db.transaction(async (db) => {
      if (agreement.orderIndex < 0) agreement.orderIndex = Math.max(0, await db.getMaxAgreementOrderIndex()) + 1;
      await db.saveAgreementWithoutAssociations(agreement);
      if (isNewDefault) await db.setAllAgreementsAsNotDefaultExcept(agreement.id);
    });
  }

  isInUse(agreementId: number): Promise<boolean> {
    return this.db.isStudentAssignedToAgreement(agreementId);
  }

  async loadActiveAgreementsForPicker(): Promise<SelectOption[]> {
    const agreements = await this.loadAgreementsByConfig({
      fields: { conditions: { isActive: { equals: 1 } }, order: { orderIndex: 'asc' } },
    });
    return agreements.records.map(({ id, description }) => ({ text: description, value: id }));
  }

  /** Asks before an agreement's change prices the entries of its students again; false when the user says no. */
  async forceRetroactiveCalculature(agreementId: number, description: string): Promise<boolean> {
    const students = await this.db.loadStudentsAssignedToAgreementForForceRetroactiveCalculature(agreementId);
    return !students.length || confirmRecalculation(description, students);
  }

  /** The agreements of a student's files. */
  loadEntriesByStudentId(
    studentId: number,
    config?: LoadConfig<typeof StudentFileAgreement>,
  ): Promise<RecordStore<StudentFileAgreement>> {
    return this.db.loadStudentFileAgreementsByStudentId(studentId, config);
  }
}

export const agreementsManager = new AgreementsManager();
