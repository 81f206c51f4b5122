/*
 * Lists the students without a lesson between two dates. A period bar supplies the dates as well
 * as the heading, and a change in it reloads the list. Sorting settings and query are passed on to
 * IdleStudentsQuery by overriding its members.
 */
import { studentsManager } from '../../managers/StudentsManager';
import { toSeconds } from '../../platform/DateUtils';
import { create } from '../../platform/ui';
import { PeriodBar } from '../PeriodBar';
import { IdleStudentsQuery } from './IdleStudentsQuery';

/** Who has had no lesson in a period. */
export class StudentsWithoutLessonQuery extends IdleStudentsQuery {
  static override readonly tag: string = 'students-without-lesson-query';

  protected override readonly settings = {
    order: 'studentsWithoutLessonsSortOrder',
    key: 'studentsWithoutLessonsSortType',
  } as const;
  protected override readonly period: PeriodBar = create(PeriodBar, {
    subject: 'תלמידים ללא שיעור',
    setting: 'studentsWithoutLessonsDateFilter',
    onChange: () => void this.refresh(),
  });

  protected override get heading(): string {
    return this.period.heading;
  }

  protected override load() {
    // The span is read at each load, so a refresh set off by the bar uses the dates it holds by
    // then.
    const { start, finish } = this.period.span;
    return studentsManager.loadStudentsWithoutLessonQuery(toSeconds(start), toSeconds(finish));
  }
}
