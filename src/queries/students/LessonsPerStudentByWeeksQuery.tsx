/*
 * Shows a table with one row per student: the lesson counts of four weeks and their total. The
 * teacher button, the vehicle button and the direction switch are the filters. prepare puts them
 * on the screen, load turns their present state into a query, and present hands the result to the
 * list. load reads both buttons without a check, so prepare must have finished before it runs.
 */
import { fourWeeks, type LessonsByWeeks } from '../../database/figures/studentQueries';
import { lessonsManager } from '../../managers/LessonsManager';
import type { Teacher } from '../../model/Teacher';
import type { Vehicle } from '../../model/Vehicle';
import { ColumnList, create, SegmentedButton } from '../../platform/ui';
import type { SelectionButton } from '../../ui/SelectionButton';
import { teachers, vehicles } from '../../ui/selections';
import { QueryScreen } from '../QueryScreen';

/** How many lessons each student has in this week and the three before it, or after it. */
export class LessonsPerStudentByWeeksQuery extends QueryScreen<LessonsByWeeks[]> {
  static override readonly tag: string = 'lessons-per-student-by-weeks-query';

  /**
   * Both buttons stay unset until prepare has awaited them, which is why they can't be readonly
   * like the fields below.
   */
  #teachers!: SelectionButton<Teacher>;
  #vehicles!: SelectionButton<Vehicle>;
  readonly #direction = create(SegmentedButton, {
    ariaLabel: 'שיעורים לפי',
    options: [
      { name: 'back', text: 'שבועות אחורה' },
      { name: 'forward', text: 'שבועות קדימה' },
    ],
    pressed: 'back',
  });
  readonly #list = create(ColumnList<LessonsByWeeks>, {
    emptyText: 'אין שיעורים בשבועות אלה',
    columns: [
      { title: 'שם פרטי', width: '17%', field: 'firstName', main: true },
      { title: 'שם משפחה', width: '17%', field: 'lastName', main: true },
      { title: 'שבוע1', width: '13%', field: 'week1', sortable: false },
      { title: 'שבוע2', width: '13%', field: 'week2', sortable: false },
      { title: 'שבוע3', width: '13%', field: 'week3', sortable: false },
      { title: 'שבוע4', width: '13%', field: 'week4', sortable: false },
      { title: 'סה"כ', width: '13%', field: 'count', main: 'end' },
    ],
  });

  protected override build(): void {
    this.title = 'שיעורים לפי שבועות';
  }

  protected override async prepare(): Promise<void> {
    this.#teachers = await this.offer(teachers);
    this.#vehicles = await this.offer(vehicles);
    // A toggle that reports a release is ignored. Switching from one option to the other therefore
    // loads once, for the option that is now pressed, even if the release of the former one is
    // reported too.
    this.#direction.on('toggle', (_group, _button, pressed) => pressed && void this.refresh());
    this.append(
      <div class="query-bar">
        {this.#teachers}
        {this.#vehicles}
        {this.#direction}
      </div>,
      this.#list,
    );
  }

  protected override load() {
    // The sign gives the direction: -1 for the weeks back, 1 for the weeks ahead. Whatever is
    // pressed other than 'back' counts as ahead.
    const weeks = fourWeeks(this.#direction.pressed === 'back' ? -1 : 1);
    return lessonsManager.lessonsPerStudentByWeeks(weeks, this.#teachers.ids, this.#vehicles.ids);
  }

  protected override present(students: LessonsByWeeks[]): void {
    this.#list.records = students;
  }
}
