/*
 * Creates sample lessons, each built as a lesson holding a student entry, which in turn holds the
 * entry with the times. One set is random, for today and the active students, and is saved through
 * the lessons manager; the other is fixed and saved by the model itself.
 */
import { Entry } from '../../model/Entry';
import { Lesson } from '../../model/Lesson';
import { StudentEntry } from '../../model/StudentEntry';
import { toSeconds } from '../../platform/DateUtils';
import { lessonsManager } from '../LessonsManager';
import { studentsManager } from '../StudentsManager';
import { teachersManager } from '../TeachersManager';
import { pick, randomBelow, remarks } from './samples';

/**
 * The type of the first argument of a class's constructor, so the data below follows the models.
 */
type DataOf<C extends abstract new (...args: never) => unknown> = ConstructorParameters<C>[0];

function newLesson(entry: DataOf<typeof Entry>, studentEntry: DataOf<typeof StudentEntry>): Lesson {
  const lesson = new Lesson();
  // The price of 100 comes first in the spread, so a price in the given data replaces it.
  lesson.studentEntry = new StudentEntry({ price: 100, ...studentEntry });
  lesson.studentEntry.entry = new Entry(entry);
  return lesson;
}

/** Ten lessons at any time today, for any of the active students. */
export async function createRandomEntriesForToday(): Promise<void> {
  const teachers = await teachersManager.loadActiveTeachers();
  const teacher = teachers.first();
  const students = studentsManager.getActiveStudents().records;
  if (!teacher || !students.length) {
    console.error('There is no active teacher or no active student.');
    return;
  }
  for (let i = 0; i < 10; i++) {
    // The hour falls from 8 to 21 and the minute from 0 to 59. Lessons are drawn independently and
    // may overlap.
    const start = toSeconds(new Date(new Date().setHours(8 + randomBelow(14), randomBelow(60), 0, 0)));
    const finish = start + pick([40, 45, 80, 30]) * 60;
    const file = pick(students).files.first();
    // The status is a whole number from 1 to 4.
    const lesson = newLesson(
      { start, finish, comment: pick(remarks), status: 1 + randomBelow(4) },
      {
        studentFileId: file?.id ?? 0,
        vehicleId: file?.defaultVehicleId ?? 0,
        teacherId: teacher.id,
        pickupPlaceId: 1,
      },
    );
    await lessonsManager.saveLesson(lesson);
  }
}

/** Four lessons long ago, at the same times in every system. */
export async function createFixedLessons(): Promise<void> {
  for (let i = 1; i <= 4; i++) {
    // For i = 1 the lesson runs from 1,000,000,006 to 1,000,000,011, for i = 4 from 1,000,000,021
    // to 1,000,000,041, so they last 5, 10, 15 and 20 seconds.
    const times = { start: 1_000_000_001 + 5 * i, finish: 1_000_000_001 + 10 * i };
    const lesson = newLesson({ ...times, comment: 'רשומה', status: Entry.STATUS_RESERVATION }, { studentFileId: 8 });
    await lesson.saveIncludingHasOneAssociations();
  }
}
