/*
 * Takes one student file through its study course in a new school: the stages that follow from its
 * vehicle's licence, the tasks it still lacks, the progress it makes, and the signatures. The
 * steps build on one another, as rows saved early change the counts read later. The expected
 * numbers rest on the curriculum that the new school already holds, so they move when that
 * curriculum does.
 */
import { expect, test } from 'vitest';
import { aLesson, aStudent, aVehicle, emptySchool } from '../../../test/school';
import { StudentFileLicenseTask } from '../../model/StudentFileLicenseTask';
import { StudentFileSignature } from '../../model/StudentFileSignature';
import { TeacherSignature } from '../../model/TeacherSignature';

test("a file's course is that of its vehicle's licence, task by task", async () => {
  const db = await emptySchool();
  const vehicle = await aVehicle({ licenseId: 6 });
  const file = (await aStudent({ file: { defaultVehicleId: vehicle.id } })).files.first()!;
  const stages = await db.loadLicenseStagesForLicenseId(undefined, {}, file.id);
  expect([...stages].map(({ licenseId, orderIndex }) => [licenseId, orderIndex])).toEqual([
    [6, 0],
    [6, 1],
    [6, 2],
  ]);
  expect((await db.loadLicenseStagesForLicenseId(1)).getCount()).toBe(4);

  const stageId = stages.first()!.id;
  const missing = await db.loadTasksByStudentFileIdAndStageId(file.id, stageId, {
    associations: { licenseChapter: {} },
  });
  expect(missing.getCount()).toBe(8);
  // In this order: tasks of the course done, all tasks of the course, and tasks of the first stage
  // not done.
  const progress = async () => [
    await db.countStudyTasksForStudentFile(file.id),
    await db.countStudyTasksForLicenseByStudentFileId(file.id),
    await db.countUndoneStudentStudyTasksForStage(file.id, stageId),
  ];
  expect(await progress()).toEqual([0, 26, 8]);

  const [DONE, HALF_DONE] = [1, 2];
  for (const [index, task] of [...missing].entries()) {
    // Index 0 is falsy, so one of the eight is half done and seven are done; half done still
    // counts as undone, hence 7, 26 and 1.
    const status = index ? DONE : HALF_DONE;
    await new StudentFileLicenseTask({ studentFileId: file.id, licenseTaskId: task.id, status }).save();
  }
  expect(await progress()).toEqual([7, 26, 1]);
  expect((await db.loadTasksByStudentFileIdAndStageId(file.id, stageId)).getCount()).toBe(0);

  const lesson = await aLesson({ fileId: file.id, start: '2026-01-01' });
  expect(await db.areStudentTasksDoneForStudentEntry(lesson.studentEntryId)).toBe(false);
  // Tasks marked above get a second row. Done is asked with EXISTS, so doubles cannot push the
  // count past the total, which it must equal.
  await db.query(
    `INSERT INTO studentFileLicenseTasks (studentFileId, licenseTaskId, status)
     SELECT ?, licenseTasks.rowid, 1 FROM licenseTasks`,
    [file.id],
  );
  expect(await db.areStudentTasksDoneForStudentEntry(lesson.studentEntryId)).toBe(true);

  expect(await db.loadTeacherSignatureByStudentFileId(1)).toBe('');
  // Where an older version has left several, the lists show the first one, and a new signature takes its place.
  for (const signature of ['data:,1', 'data:,2']) {
    await new TeacherSignature({ teacherId: 1, signature }).save();
    await new StudentFileSignature({ studentFileId: file.id, signature }).save();
  }
  expect(await db.loadTeacherSignatureByStudentFileId(1)).toBe('data:,1');
  expect(await db.loadStudentFileSignatureByStudentFileId(file.id)).toBe('data:,1');
});
