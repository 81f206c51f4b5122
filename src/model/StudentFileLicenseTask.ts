/*
 * Stores how far a student file has come with one license task. The task can be followed as a
 * record, while the file is known here only by its id.
 */
import { belongsTo } from '../data/associations';
import { int, text } from '../data/fields';
import { record } from '../data/Model';
import { LicenseTask } from './LicenseTask';

export class StudentFileLicenseTask extends record('StudentFileLicenseTask', 'studentFileLicenseTasks', {
  completionDate: int(),
  status: int(),
  comment: text(),
  licenseTaskId: int(),
  studentFileId: int(),
}) {
  static readonly associations = {
    licenseTask: belongsTo(() => LicenseTask, 'licenseTaskId'),
  };
  declare licenseTask?: LicenseTask;
}
