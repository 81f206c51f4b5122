import { curriculumHebrew } from '../../core/languages/curriculum.he';
import { curriculumName } from '../../core/languages/curriculumName';

export interface Stage {
  id: number;
  name: string;
  description: string;
  orderIndex: number;
  licenseId: number;
}
export interface Chapter {
  id: number;
  name: string;
  orderIndex: number;
  licenseStageId: number;
}
export interface Task {
  id: number;
  name: string;
  orderIndex: number;
  licenseChapterId: number;
  /** Where it isn't told by the task's name. */
  descriptionHtml?: string | null;
}
export interface Curriculum {
  stages: Stage[];
  chapters: Chapter[];
  tasks: Task[];
}

/** The curriculum comes in three deliveries, each with the stages from one id to another. */
export const firstCurriculum = () => deliver(1, 44);
export const minibusCurriculum = () => deliver(45, 48);
export const heavySpecialTasks = () => deliver(49, 51);

function deliver(from: number, upTo: number): Curriculum {
  const { stages, chapters, tasks } = layOut();
  const isDelivered = (stageId: number) => stageId >= from && stageId <= upTo;
  const chapterIds = new Set<number>();
  for (const { id, licenseStageId } of chapters) if (isDelivered(licenseStageId)) chapterIds.add(id);
  return {
    stages: stages.filter(({ id }) => isDelivered(id)),
    chapters: chapters.filter(({ id }) => chapterIds.has(id)),
    tasks: tasks.filter(({ licenseChapterId }) => chapterIds.has(licenseChapterId)),
  };
}

interface Course {
  /** Licences that learn the same, each with rows of its own. */
  licenseIds: readonly number[];
  /** For each stage the number of tasks in each of its chapters. */
  stages: readonly (readonly number[])[];
  firstStage?: number;
}

const car = [
  [9, 5, 7],
  [4, 4, 4],
  [4, 6],
  [5, 4],
];
const bus = [
  [7, 3, 4],
  [6, 3, 7],
  [4, 4],
  [6, 5],
];

/** The order gives the row ids, to which progress, signatures and translations refer: only ever append. */
const courses: readonly Course[] = [
  { licenseIds: [1], stages: car },
  { licenseIds: [2], stages: car },
  {
    licenseIds: [3, 4, 5],
    stages: [
      [9, 4, 3],
      [4, 4, 2],
      [4, 3],
    ],
  },
  { licenseIds: [6], stages: [[8], [8], [10]] },
  { licenseIds: [7, 8, 9], stages: bus },
  { licenseIds: [10, 11, 12], stages: [[18], [8], [9], [8]] },
  { licenseIds: [13], stages: bus },
  { licenseIds: [3, 4, 5], stages: [[6, 5]], firstStage: 3 },
];

/** The last task of a motorcycle's first chapter has always stood one place further down. */
const MOTORCYCLE_BASICS = 18;

/** Only this licence's tasks are stored with the quotation mark that an abbreviation has. */
const MINIBUS = 13;

function layOut(): Curriculum {
  const stages: Stage[] = [];
  const chapters: Chapter[] = [];
  const tasks: Task[] = [];
  for (const course of courses) {
    for (const [index, counts] of course.stages.entries()) {
      for (const licenseId of course.licenseIds) {
        const stageId = stages.length + 1;
        const texts = curriculumName(curriculumHebrew, 'Stages', stageId);
        if (!texts) throw new Error(`Stage ${stageId} has no name`);
        stages.push({ id: stageId, ...texts, orderIndex: (course.firstStage ?? 0) + index, licenseId });
        for (const [orderIndex, count] of counts.entries()) {
          const chapterId = chapters.length + 1;
          const name = curriculumName(curriculumHebrew, 'Chapters', chapterId) ?? '';
          chapters.push({ id: chapterId, name, orderIndex, licenseStageId: stageId });
          for (let place = 0; place < count; place++) {
            const id = tasks.length + 1;
            const text = curriculumName(curriculumHebrew, 'Tasks', id) ?? '';
            tasks.push({
              id,
              name: licenseId === MINIBUS ? text : text.replaceAll('"', ''),
              orderIndex: count === MOTORCYCLE_BASICS && place === count - 1 ? place + 1 : place,
              licenseChapterId: chapterId,
            });
          }
        }
      }
    }
  }
  return { stages, chapters, tasks };
}
