/*
 * Ties the shared vacations screen to a single teacher, whose id is the screen's recordId. That id
 * both filters what is loaded and is set on each new period, so a period added here is found again
 * by the next load.
 */
import { controllerEvents } from '../../core/events/controllerEvents';
import { vacationsManager } from '../../managers/VacationsManager';
import { TeacherVacation } from '../../model/TeacherVacation';
import type { RecordStore } from '../../platform/RecordStore';
import { VacationsScreen } from './VacationsScreen';

export class TeacherVacations extends VacationsScreen<TeacherVacation> {
  static override readonly tag: string = 'teacher-vacations';

  protected override build(): void {
    this.title = 'חופשות המורה';
    super.build();
  }

  protected override load(after?: Date) {
    // Without a date the spread adds nothing and past periods are loaded too. With one, the end is
    // compared, not the start, so a period already under way still counts.
    const conditions = { teacherId: { equals: this.recordId }, ...(after && { vacationTo: { larger: after } }) };
    return vacationsManager.loadTeacherVacations({ fields: { conditions, order: { vacationFrom: 'asc' } } });
  }

  protected override make() {
    return new TeacherVacation({ teacherId: this.recordId });
  }

  protected override save(vacations: RecordStore<TeacherVacation>) {
    return vacationsManager.saveTeacherVacation(vacations);
  }

  protected override completion() {
    return new controllerEvents.TeacherVacationsEdited();
  }
}
