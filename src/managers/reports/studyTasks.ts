import { database } from '../../database/Database';
import { LicenseTask } from '../../model/LicenseTask';
import type { StudentFileLicenseTask } from '../../model/StudentFileLicenseTask';
import { settingsManager } from '../SettingsManager';
import { among, dataOf } from './gathering';
import { isSent, teacherAnd } from './send';

/** What the law asks for where the file says nothing else. */
const MINIMUM_OF_LESSONS = 28;

const loadFile = (id: number) =>
  database.loadStudentFileByIdAndConfig(id, {
    associations: {
      student: { associations: { person: {} } },
      teacher: { optional: true, associations: { person: {} } },
      vehicle: { optional: true, associations: { license: { optional: true } } },
    },
  });

const ofFile = (id: number) => ({ studentFileId: { equals: id } });

async function loadSummary(studentFileId: number) {
  const signatures = await database.loadStudyTasksSummarySignaturesByConfig({
    fields: { conditions: ofFile(studentFileId), heavy: ['studentSignature', 'professionalSignature'] },
  });
  const summary = signatures.first();
  const professional = summary?.professionalId
    ? await database.loadProfessionalByIdAndConfig(summary.professionalId, { associations: { person: {} } })
    : undefined;
  return { summary, professional };
}

/** The curriculum of the file's licence with what the file has done of it. */
async function loadStages(studentFileId: number, summarySignature: string) {
  const stages = [...(await database.loadLicenseStagesForLicenseId(undefined, {}, studentFileId))];
  const chapters = [
    ...(await database.loadLicenseChapters({
      fields: { conditions: { licenseStageId: among(stages.map(({ id }) => id)) } },
    })),
  ];
  const tasks = await database.loadRecordsByConfig(LicenseTask, {
    fields: { conditions: { licenseChapterId: among(chapters.map(({ id }) => id)) }, order: { orderIndex: 'asc' } },
  });
  const done = await database.loadStudentFileLicenseTasksByConfig({ fields: { conditions: ofFile(studentFileId) } });
  const signatures = await database.loadStudentFileLicenseChapterSignaturesByConfig({
    fields: { conditions: ofFile(studentFileId), heavy: ['signature'] },
  });
  const stateOf = new Map(Array.from(done, (task) => [task.licenseTaskId, task]));
  const tasksOf = Map.groupBy(tasks, ({ licenseChapterId }) => licenseChapterId);
  const chaptersOf = Map.groupBy(chapters, ({ licenseStageId }) => licenseStageId);
  const signatureOf = new Map(Array.from(signatures, (signed) => [signed.licenseChapterId, signed.signature]));
  // After a passed test, one signature stands for all chapters.
  const general = [...signatureOf.values()].find(Boolean) ?? summarySignature;
  return stages.map(({ id, name, description }) => ({
    name,
    description,
    chapters: (chaptersOf.get(id) ?? []).map((chapter) => ({
      name: chapter.name,
      signature: signatureOf.get(chapter.id) || general,
      tasks: (tasksOf.get(chapter.id) ?? []).map((task) => {
        const { status = 0, completionDate = 0, comment = '' } = stateOf.get(task.id) ?? {};
        return { name: task.name, status, completionDate, comment };
      }),
    })),
  }));
}

const schoolEmail = () => settingsManager.getUserSetting('schoolEmail');

export const studyTasks = {
  /** The teacher's confirmation that the student may take the internal test, and how that went. */
  sendStudyTasksSummary(
    studentFileId: number,
    { sendToSchool = false }: { sendToSchool?: boolean } = {},
  ): Promise<boolean> {
    return isSent('studySummary', async () => {
      const file = await loadFile(studentFileId);
      if (!file) return undefined;
      const { summary, professional } = await loadSummary(studentFileId);
      const testId = await database.loadLastInternalTestIdByStudentFileId(studentFileId);
      const test = testId
        ? await database.loadTestByIdAndConfig(testId, {
            associations: { studentEntry: { associations: { entry: {} } } },
          })
        : undefined;
      return {
        file: dataOf(file),
        lessons: file.minimumNumberOfLessons > 0 ? file.minimumNumberOfLessons : MINIMUM_OF_LESSONS,
        internalTest: test && {
          date: test.getEntry().start,
          result: test.getPassedAsString(),
          comments: test.testerComments || 'ללא הערות',
        },
        summary: summary && dataOf(summary),
        teacherSignature: await database.loadTeacherSignatureByStudentFileId(file.defaultTeacherId),
        professional: professional && dataOf(professional),
        recipients: teacherAnd({ school: sendToSchool && schoolEmail() }),
      };
    });
  },

  sendStudyTasks(
    studentFileId: number,
    { sendToSchool = false, sendToProfessional = false }: { sendToSchool?: boolean; sendToProfessional?: boolean } = {},
  ): Promise<boolean> {
    return isSent('studyTasks', async () => {
      const file = await loadFile(studentFileId);
      if (!file) return undefined;
      const { summary, professional } = await loadSummary(studentFileId);
      const all = await database.countStudyTasksForLicenseByStudentFileId(studentFileId);
      const done = await database.countStudyTasksForStudentFile(studentFileId);
      return {
        file: dataOf(file),
        stages: await loadStages(studentFileId, summary?.studentSignature ?? ''),
        percentage: all && Math.min(100, Math.round((done / all) * 100)),
        teacherSignature: await database.loadTeacherSignatureByStudentFileId(file.defaultTeacherId),
        professional: professional && dataOf(professional),
        recipients: teacherAnd({
          school: sendToSchool && schoolEmail(),
          professional: sendToProfessional && professional !== undefined && (professional.person?.email ?? ''),
        }),
      };
    });
  },

  sendDescriptionStudyTaskToStudent(
    studentFileId: number,
    address: string,
    { licenseTask }: StudentFileLicenseTask,
  ): Promise<boolean> {
    return isSent('taskDescription', async () => {
      const student = await database.getStudentNameByStudentFileId(studentFileId);
      if (!licenseTask || !student) return undefined;
      const { name, descriptionHtml } = licenseTask;
      return { student, name, description: descriptionHtml, recipients: { student: address } };
    });
  },
};
