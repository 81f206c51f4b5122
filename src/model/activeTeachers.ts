/*
 * Supplies the teacher's name and the calendar detail for it.
 */
import { service } from '../core/services';
import type { IconDetailField } from './kinds/CalendarItem';

/**
 * An id that finds no active teacher gives the "inactive teacher" text instead of an empty name.
 */
export function activeTeacherName(teacherId: number): string {
  return service('TeachersManager').loadActiveTeacherById(teacherId)?.getFormattedName() ?? 'מורה לא פעיל';
}

/** Names an item's teacher where a school has several. */
export function teacherDetails(): IconDetailField[] {
  if (service('TeachersManager').getNumberOfActiveTeachers() <= 1) return [];
  return [{ icon: 'Classroom', name: 'teacher', modelField: 'teacherTextForCalendar' }];
}
