import type { LicenseStage } from '../model/LicenseStage';
import type { RecordStore } from '../platform/RecordStore';
import { forwarding } from './forwarding';
import { licenseStages, type StageDefinition, storeLicenseStages } from './licenseStages';
import { Manager } from './Manager';

/** What a licence category has its students learn, and how far each student's file has come. */
export class StudentTasksManager extends forwarding(
  Manager,
  'areStudentTasksDoneForStudentEntry',
  'countStudyTasksForLicense',
  'countStudyTasksForLicenseByStudentFileId',
  'countStudyTasksForStudentFile',
  'countUndoneStudentStudyTasksForStage',
  'loadLicenseChapters',
  'loadStudentFileLicenseChapterSignaturesByConfig',
  'loadStudentFileLicenseTasksByConfig',
  'loadStudyCourse',
  'loadStudyTasksSummarySignaturesByConfig',
  'loadTasksByStudentFileIdAndStageId',
  'saveStudentFileLicenseChapterSignatures',
  'saveStudentFileLicenseTasks',
  'saveStudyTasksSummarySignature',
) {
  /** The curriculum that a new database begins with. */
  static get LICENSESTAGES(): readonly StageDefinition[] {
    return licenseStages();
  }

  /** Stores the built-in curriculum in a database that has none. */
  async initLicenseTaskData(): Promise<void> {
    if (!(await this.db.loadNumberOfLicenseStages())) {
      await this.db.transaction((db) => storeLicenseStages(db, StudentTasksManager.LICENSESTAGES));
    }
    this.fireManagerReadyEvent();
  }

  /** Without a licence, the stages are those of the file's own. */
  loadStagesByLicenseId(licenseId: number | undefined, studentFileId?: number): Promise<RecordStore<LicenseStage>> {
    return this.db.loadLicenseStagesForLicenseId(licenseId, {}, studentFileId);
  }
}

export const studentTasksManager = new StudentTasksManager();
