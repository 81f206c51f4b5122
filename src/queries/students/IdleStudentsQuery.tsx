/*
 * Shows students with their counts, their last event and a button to call them, in an order the
 * user can change. A subclass supplies the loading, the settings that keep the order, and the
 * control for the period. `prepare` creates the sort bar and lays out the screen, and must run
 * before `present`, which fills the list and sorts it by that bar.
 */
import { getFormattedPhoneNumber } from '../../core/text';
import type { StudentWithCounts } from '../../database/figures/studentQueries';
import { fromSeconds } from '../../platform/DateUtils';
import { formatDate } from '../../platform/formatDate';
import { dial } from '../../platform/phone/handOff';
import { Button, type Child, create, icon, RowList } from '../../platform/ui';
import { QueryScreen } from '../QueryScreen';
import { SortBar } from '../SortBar';
import './students.css';

/** Students who have had nothing for a while, to be called. */
export abstract class IdleStudentsQuery extends QueryScreen<StudentWithCounts[]> {
  static override readonly tag: string = 'idle-students-query';

  protected abstract readonly settings: NonNullable<SortBar['settings']>;
  /** What says since when. */
  protected abstract readonly period: Child;

  /**
   * Created in `prepare` and not here, because the fields of a subclass, and so its `settings`,
   * get their values only after those of this class.
   */
  #sorting: SortBar<StudentWithCounts> | undefined;
  readonly #list: RowList<StudentWithCounts> = create(RowList<StudentWithCounts>, {
    emptyText: 'אין תלמידים כאלה',
    makeRow: () => (<div class="idle-student" />) as HTMLElement,
    // Replaces whatever the row held, so the same element can be filled for another student.
    fillRow: (row: HTMLElement, student: StudentWithCounts) => row.replaceChildren(...this.#describe(student)),
  });

  #describe({ firstName, lastName, cellPhone, ...counts }: StudentWithCounts): Node[] {
    const { numLesson, numInternalTest, numTest, lastEvent } = counts;
    const number = getFormattedPhoneNumber(cellPhone);
    // A time of 0, or none, isn't a date and is shown as "(ללא)" instead of a day in 1970.
    const event = lastEvent > 0 ? formatDate(fromSeconds(lastEvent), 'd/m/y') : '(ללא)';
    const figures = [
      ['Steering-Wheel', `שיעורים: ${numLesson || 0}`],
      ['Road', `מ.פ.: ${numInternalTest || 0}`],
      ['Graduation-Cap', `טסטים: ${numTest || 0}`],
      ['Overtime', `ת. א. אחרון: ${event}`],
    ] as const;
    // Without a phone number an empty `span` takes the button's place, so each row has three
    // parts.
    return [
      <b>{`${firstName} ${lastName}`}</b>,
      number ? <Button icon="Phone" text={number} onTap={() => void dial(number)} /> : <span />,
      <ul>
        {figures.map(([picture, text]) => (
          <li>
            {icon(picture)}
            {text}
          </li>
        ))}
      </ul>,
    ];
  }

  protected override prepare(): void {
    this.#sorting = create(SortBar<StudentWithCounts>, {
      keys: [
        { text: 'ת.א. אחרון', of: ({ lastEvent }) => lastEvent },
        { text: 'שם פרטי', of: ({ firstName }) => firstName },
        { text: 'שם משפחה', of: ({ lastName }) => lastName },
      ],
      settings: this.settings,
      onChange: () => this.#sort(),
    });
    this.append(this.#sorting, <div class="query-bar">{this.period}</div>, this.#list);
  }

  protected override present(students: StudentWithCounts[]): void {
    // The list must hold the new students first, since `#sort` reads them from it. Scrolling to
    // the top belongs to a new answer; a mere change of order leaves the position alone.
    this.#list.records = students;
    this.#sort();
    this.#list.scrollToTop();
  }

  /**
   * Also called by the bar at each change. The `!` relies on `prepare` having created the bar.
   */
  #sort(): void {
    this.#list.records = this.#list.items.toSorted(this.#sorting!.compare);
  }
}
