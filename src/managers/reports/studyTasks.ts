import type { StudentFileLicenseTask } from '../../model/StudentFileLicenseTask';
import { notYet } from './notYet';

export const studyTasks = {
  sendStudyTasksSummary: notYet<[studentFileId: number, options?: { sendToSchool?: boolean }], boolean>(),
  sendStudyTasks: notYet<
    [studentFileId: number, options?: { sendToSchool?: boolean; sendToProfessional?: boolean }],
    boolean
  >(),
  sendDescriptionStudyTaskToStudent: notYet<
    [studentFileId: number, address: string, task: StudentFileLicenseTask],
    boolean
  >(),
};
