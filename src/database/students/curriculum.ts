import type { LoadConfig } from '../../data/loadConfig';
import { LicenseChapter } from '../../model/LicenseChapter';
import { LicenseStage } from '../../model/LicenseStage';
import { LicenseTask } from '../../model/LicenseTask';
import type { StudentFileLicenseChapterSignature } from '../../model/StudentFileLicenseChapterSignature';
import { StudentFileLicenseTask } from '../../model/StudentFileLicenseTask';
import type { StudyTasksSummarySignature } from '../../model/StudyTasksSummarySignature';
import type { RecordStore } from '../../platform/RecordStore';
import type { Database } from '../Database';
import { among } from '../loads';

/** A course belongs to the licence category of the file's vehicle. */
const LICENSE_OF_FILE = `(
  SELECT vehicles.licenseId FROM studentFiles JOIN vehicles ON vehicles.rowid = studentFiles.defaultVehicleId
  WHERE studentFiles.rowid = ?1)`;

/** What is not taught in Eilat, such as driving in the rain. */
const NOT_IN_EILAT = [41, 51, 93, 103, 462, 471, 480, 488, 496, 504, 573, 574, 575];

const IS_TAUGHT = `(licenseTasks.rowid NOT IN (${NOT_IN_EILAT}) OR NOT EXISTS (
  SELECT 1 FROM userSettings WHERE key = 'businessLocationEilat' AND value = '1'))`;

const TASKS_OF_LICENSE = (license: string) => `
  FROM licenseStages
  JOIN licenseChapters ON licenseChapters.licenseStageId = licenseStages.rowid
  JOIN licenseTasks ON licenseTasks.licenseChapterId = licenseChapters.rowid
  WHERE licenseStages.licenseId = ${license} AND ${IS_TAUGHT}`;

/** Whether the file has done a task; half done is not done. */
const IS_DONE = `EXISTS (
  SELECT 1 FROM studentFileLicenseTasks AS done
  WHERE done.studentFileId = ?1 AND done.licenseTaskId = licenseTasks.rowid AND done.status = 1)`;

const TASKS_OF_STAGE = `
  FROM licenseChapters JOIN licenseTasks ON licenseTasks.licenseChapterId = licenseChapters.rowid
  WHERE licenseChapters.licenseStageId = ?2`;

/** A chapter as a student file has come through it. */
export interface ChapterProgress {
  chapter: LicenseChapter;
  /** A task that was never marked has a new record. */
  tasks: StudentFileLicenseTask[];
  signature: StudentFileLicenseChapterSignature | undefined;
}

export interface StageProgress {
  stage: LicenseStage;
  chapters: ChapterProgress[];
}

export const curriculum = {
  /** All that is taught for a licence category, the file's own unless another is named, with what the file has done. */
  async loadStudyCourse(this: Database, studentFileId: number, licenseId?: number): Promise<StageProgress[]> {
    const ofFile = { studentFileId: { equals: studentFileId } };
    const stages = [...(await this.loadLicenseStagesForLicenseId(licenseId, {}, studentFileId))];
    const taught = await this.values(`SELECT licenseTasks.rowid ${TASKS_OF_LICENSE('?1')}`, [
      stages[0]?.licenseId ?? 0,
    ]);
    const chapters = await this.loadLicenseChapters({
      fields: { conditions: { licenseStageId: { containedIn: stages.map(({ id }) => id) } } },
    });
    const tasks = await this.loadRecordsByConfig(
      LicenseTask,
      among({ fields: { order: { orderIndex: 'asc' } } }, taught),
    );
    const marked = await this.loadStudentFileLicenseTasksByConfig({ fields: { conditions: ofFile } });
    const signatures = await this.loadStudentFileLicenseChapterSignaturesByConfig({
      fields: { conditions: ofFile, heavy: ['signature'] },
    });

    const markedOf = new Map(Array.from(marked, (task) => [task.licenseTaskId, task]));
    const progressOf = (licenseTask: LicenseTask) => {
      const task = markedOf.get(licenseTask.id) ?? new StudentFileLicenseTask({ studentFileId });
      task.licenseTask = licenseTask;
      return task;
    };
    const tasksOf = Map.groupBy(tasks, ({ licenseChapterId }) => licenseChapterId);
    const chaptersOf = Map.groupBy(chapters, ({ licenseStageId }) => licenseStageId);
    return stages.map((stage) => ({
      stage,
      chapters: (chaptersOf.get(stage.id) ?? []).map((chapter) => ({
        chapter,
        tasks: (tasksOf.get(chapter.id) ?? []).map(progressOf),
        signature: [...signatures].find(({ licenseChapterId }) => licenseChapterId === chapter.id),
      })),
    }));
  },

  /** The stages of a licence category in their order; without one, those of the file's category. */
  async loadLicenseStagesForLicenseId(
    this: Database,
    licenseId: number | undefined,
    config: LoadConfig<typeof LicenseStage> = {},
    studentFileId = 0,
  ): Promise<RecordStore<LicenseStage>> {
    const license = licenseId || (await this.number(`SELECT ${LICENSE_OF_FILE}`, [studentFileId]));
    const conditions = { ...config.fields?.conditions, licenseId: { equals: license } };
    const order = config.fields?.order ?? { orderIndex: 'asc' };
    return this.loadRecordsByConfig(LicenseStage, { ...config, fields: { ...config.fields, conditions, order } });
  },

  loadLicenseChapters(
    this: Database,
    config: LoadConfig<typeof LicenseChapter> = {},
  ): Promise<RecordStore<LicenseChapter>> {
    const order = config.fields?.order ?? { orderIndex: 'asc' };
    return this.loadRecordsByConfig(LicenseChapter, { ...config, fields: { ...config.fields, order } });
  },

  /** The tasks of a stage that the file has no record of yet. */
  async loadTasksByStudentFileIdAndStageId(
    this: Database,
    studentFileId: number,
    stageId: number,
    config: LoadConfig<typeof LicenseTask> = {},
  ): Promise<RecordStore<LicenseTask>> {
    const ids = await this.values(
      `SELECT licenseTasks.rowid ${TASKS_OF_STAGE} AND licenseTasks.rowid NOT IN (
         SELECT licenseTaskId FROM studentFileLicenseTasks WHERE studentFileId = ?1 AND licenseTaskId IS NOT NULL)`,
      [studentFileId, stageId],
    );
    return this.loadRecordsByConfig(LicenseTask, among(config, ids));
  },

  loadNumberOfLicenseStages(this: Database): Promise<number> {
    return this.number('SELECT count(*) FROM licenseStages');
  },

  /** The signature image of a teacher, or nothing; callers give the file's default teacher. */
  async loadTeacherSignatureByStudentFileId(this: Database, teacherId: number): Promise<string> {
    const statement = 'SELECT signature FROM teacherSignatures WHERE teacherId = ? ORDER BY rowid LIMIT 1';
    return (await this.values<string>(statement, [teacherId]))[0] ?? '';
  },

  async loadStudentFileSignatureByStudentFileId(this: Database, studentFileId: number): Promise<string> {
    const statement = 'SELECT signature FROM studentFileSignatures WHERE studentFileId = ? ORDER BY rowid LIMIT 1';
    return (await this.values<string>(statement, [studentFileId]))[0] ?? '';
  },

  countStudyTasksForLicense(this: Database, licenseId: number): Promise<number> {
    return this.number(`SELECT count(*) ${TASKS_OF_LICENSE('?1')}`, [licenseId]);
  },

  countStudyTasksForLicenseByStudentFileId(this: Database, studentFileId: number): Promise<number> {
    return this.number(`SELECT count(*) ${TASKS_OF_LICENSE(LICENSE_OF_FILE)}`, [studentFileId]);
  },

  /** How many of those the file has done. */
  countStudyTasksForStudentFile(this: Database, studentFileId: number): Promise<number> {
    return this.number(`SELECT count(*) ${TASKS_OF_LICENSE(LICENSE_OF_FILE)} AND ${IS_DONE}`, [studentFileId]);
  },

  countUndoneStudentStudyTasksForStage(this: Database, studentFileId: number, stageId: number): Promise<number> {
    return this.number(`SELECT count(*) ${TASKS_OF_STAGE} AND ${IS_TAUGHT} AND NOT ${IS_DONE}`, [
      studentFileId,
      stageId,
    ]);
  },

  /** Whether the student of an entry has done every task of the course. */
  async areStudentTasksDoneForStudentEntry(this: Database, studentEntryId: number): Promise<boolean> {
    const fileId = await this.number('SELECT studentFileId FROM studentEntries WHERE rowid = ?', [studentEntryId]);
    const total = await this.countStudyTasksForLicenseByStudentFileId(fileId);
    return total > 0 && (await this.countStudyTasksForStudentFile(fileId)) === total;
  },

  /**
   * Who has passed the driving test needs no signature for each chapter any more: the one under the summary stands for
   * all of them, or else the first that a chapter has.
   */
  async clearChapterSignatures(this: Database, studentFileId: number): Promise<void> {
    await this.query(
      `UPDATE studentFileLicenseChapterSignatures SET signature = ''
       WHERE studentFileId = ?1 AND signature <> '' AND (
         (SELECT studentSignature FROM studyTasksSummarySignatures WHERE studentFileId = ?1 ORDER BY rowid LIMIT 1) <> ''
         OR rowid <> (
           SELECT min(rowid) FROM studentFileLicenseChapterSignatures WHERE studentFileId = ?1 AND signature <> ''))`,
      [studentFileId],
    );
  },

  async saveStudyTasksSummarySignature(
    this: Database,
    signature: StudyTasksSummarySignature | null | undefined,
  ): Promise<void> {
    await signature?.save(this);
  },
};
