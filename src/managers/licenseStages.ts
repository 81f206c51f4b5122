import { LicenseChapter } from '../model/LicenseChapter';
import { LicenseStage } from '../model/LicenseStage';
import { LicenseTask } from '../model/LicenseTask';
import type { Sql } from '../platform/sqlite/Connection';
import { firstCurriculum } from '../schema/curriculum/curriculum';

interface Definition {
  name: string;
  /** Its place among its like. */
  orderIndex: number;
}
interface ChapterDefinition extends Definition {
  tasks: Definition[];
}
/** A stage that one or more licences share. */
export interface StageDefinition extends Definition {
  description: string;
  licenseIds: number[];
  chapters: ChapterDefinition[];
}

/** The built-in curriculum as a tree. */
export function licenseStages(): StageDefinition[] {
  const { stages, chapters, tasks } = firstCurriculum();
  const tasksOf = Map.groupBy(tasks, ({ licenseChapterId }) => licenseChapterId);
  const chaptersOf = Map.groupBy(chapters, ({ licenseStageId }) => licenseStageId);
  const definitions: StageDefinition[] = [];
  for (const { id, licenseId, name, description, orderIndex } of stages) {
    const last = definitions.at(-1);
    // The licences that share a stage follow each other.
    if (last?.orderIndex === orderIndex) {
      last.licenseIds.push(licenseId);
      continue;
    }
    const ofStage = (chaptersOf.get(id) ?? []).map((chapter) => ({
      name: chapter.name,
      orderIndex: chapter.orderIndex,
      tasks: (tasksOf.get(chapter.id) ?? []).map((task) => ({ name: task.name, orderIndex: task.orderIndex })),
    }));
    definitions.push({ name, description, licenseIds: [licenseId], orderIndex, chapters: ofStage });
  }
  return definitions;
}

/** Stores the stages, a row for each licence, with chapters and tasks of their own. */
export async function storeLicenseStages(sql: Sql, stages: readonly StageDefinition[]): Promise<void> {
  for (const { chapters, licenseIds, ...stage } of stages) {
    for (const licenseId of licenseIds) {
      const licenseStageId = (await new LicenseStage({ ...stage, licenseId }).save(sql)).id;
      for (const { tasks, ...chapter } of chapters) {
        const licenseChapterId = (await new LicenseChapter({ ...chapter, licenseStageId }).save(sql)).id;
        for (const task of tasks) await new LicenseTask({ ...task, licenseChapterId }).save(sql);
      }
    }
  }
}
