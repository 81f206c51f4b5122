/*
 * Sends what a student has done of the study programme: a summary around the internal test, the
 * full list of stages with their signatures, or the description of a single task. The first two
 * start from the student's file and add the summary's signatures and the professional who belongs
 * to it, and both stop with undefined when the file isn't found. The full list first works out the
 * percentage done, since it decides how missing chapter signatures are filled in.
 */
import { database } from '../../database/Database';
import { LEGAL_MINIMUM_OF_LESSONS } from '../../model/StudentFile';
import type { StudentFileLicenseTask } from '../../model/StudentFileLicenseTask';
import { settingsManager } from '../SettingsManager';
import { dataOf } from './gathering';
import { isSent, teacherAnd } from './send';

/**
 * The student is a required part of the file, while the teacher, the vehicle and its license are
 * marked optional, so code that uses them must expect them to be absent.
 */
const loadFile = (id: number) =>
  database.loadStudentFileByIdAndConfig(id, {
    associations: {
      student: { associations: { person: {} } },
      teacher: { optional: true, associations: { person: {} } },
      vehicle: { optional: true, associations: { license: { optional: true } } },
    },
  });

const ofFile = (id: number) => ({ studentFileId: { equals: id } });

async function loadSummary(studentFileId: number, professionalId?: number) {
  const signatures = await database.loadStudyTasksSummarySignaturesByConfig({
    fields: { conditions: ofFile(studentFileId), heavy: ['studentSignature', 'professionalSignature'] },
  });
  const summary = signatures.first();
  // A professional named by the caller goes before the one on the summary. With neither, nothing
  // is loaded and `professional` stays undefined.
  const id = professionalId ?? summary?.professionalId;
  const professional = id
    ? await database.loadProfessionalByIdAndConfig(id, { associations: { person: {} } })
    : undefined;
  return { summary, professional };
}

/** The curriculum of the file's licence with what the file has done of it, signed as the study tab shows it. */
async function loadStages(studentFileId: number, summarySignature: string, isComplete: boolean) {
  const course = await database.loadStudyCourse(studentFileId);
  // One flat list over all the stages, in the order of the course, with undefined for a chapter
  // that has no signature.
  const signatures = course.flatMap(({ chapters }) => chapters.map(({ signature }) => signature?.signature));
  // After the driving test one signature stands for all; before it, the summary's for one that was taken back.
  const hasPassed = isComplete && (await database.isStudentPassedTest(studentFileId));
  // The first chapter signature found serves for all the chapters, and the summary's serves if no
  // chapter has one. False before the test is passed, so the chapters then fall back on their own.
  const general = hasPassed && (signatures.find(Boolean) || summarySignature);
  // Take chapter A signed, B with a signature record whose text is empty, and C with no record.
  // When all is complete but the test isn't passed, A keeps its own, B gets the summary's and C
  // stays empty. Before completion B stays empty too. After the test all three show A's.
  const standIn = isComplete ? summarySignature : '';
  return course.map(({ stage: { name, description }, chapters }) => ({
    name,
    description,
    chapters: chapters.map(({ chapter, tasks, signature }) => ({
      name: chapter.name,
      signature: general || signature?.signature || (signature ? standIn : ''),
      tasks: tasks.map(({ licenseTask, status, completionDate, comment }) => {
        return { name: licenseTask!.name, status, completionDate, comment };
      }),
    })),
  }));
}

/**
 * A function, so that the address is read when a report is sent and not when the module loads.
 */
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
      // No professional is passed here, so it can only be the one on the summary.
      const { summary, professional } = await loadSummary(studentFileId);
      const testId = await database.loadLastInternalTestIdByStudentFileId(studentFileId);
      // Without an internal test the report still goes out, with `internalTest` undefined.
      const test = testId
        ? await database.loadTestByIdAndConfig(testId, {
            associations: { studentEntry: { associations: { entry: {} } } },
          })
        : undefined;
      // The file's own minimum of lessons counts only above 0; otherwise the legal minimum is
      // shown. A test without comments gets a fixed text in their place.
      return {
        file: dataOf(file),
        lessons: file.minimumNumberOfLessons > 0 ? file.minimumNumberOfLessons : LEGAL_MINIMUM_OF_LESSONS,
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

  /** With a `professionalId`, that professional manager is to have it too. */
  sendStudyTasks(
    studentFileId: number,
    { sendToSchool = false, professionalId }: { sendToSchool?: boolean; professionalId?: number } = {},
  ): Promise<boolean> {
    return isSent('studyTasks', async () => {
      const file = await loadFile(studentFileId);
      if (!file) return undefined;
      const { summary, professional } = await loadSummary(studentFileId, professionalId);
      const all = await database.countStudyTasksForLicenseByStudentFileId(studentFileId);
      const done = await database.countStudyTasksForStudentFile(studentFileId);
      // With no tasks at all this is 0, which avoids dividing by zero and keeps the programme from
      // counting as complete. 45 of 60 gives 75, and 62 of 60 is held at 100.
      const percentage = all && Math.min(100, Math.round((done / all) * 100));
      // The professional is a recipient only when the caller named one; one found through the
      // summary appears in the report but isn't sent it. An empty address stands for a named
      // professional without an email.
      return {
        file: dataOf(file),
        stages: await loadStages(studentFileId, summary?.studentSignature ?? '', percentage === 100),
        percentage,
        teacherSignature: await database.loadTeacherSignatureByStudentFileId(file.defaultTeacherId),
        professional: professional && dataOf(professional),
        recipients: teacherAnd({
          school: sendToSchool && schoolEmail(),
          professional: professionalId !== undefined && (professional?.person?.email ?? ''),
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
      // A task without its license task has no text to send, and a student who isn't found has no
      // name for it; either way nothing is built.
      if (!licenseTask || !student) return undefined;
      const { name, descriptionHtml } = licenseTask;
      return { student, name, description: descriptionHtml, recipients: { student: address } };
    });
  },
};
