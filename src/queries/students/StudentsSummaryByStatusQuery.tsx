/*
 * Shows four head counts for the chosen teachers and vehicles: three that are loaded and a total
 * worked out from two of them. load asks for the three together and returns them as one record,
 * which present turns into a list of captions and numbers. prepare has to assign both buttons
 * before load reads their ids.
 */
import { studentsManager } from '../../managers/StudentsManager';
import type { Teacher } from '../../model/Teacher';
import type { Vehicle } from '../../model/Vehicle';
import type { SelectionButton } from '../../ui/SelectionButton';
import { teachers, vehicles } from '../../ui/selections';
import { QueryScreen } from '../QueryScreen';
import './students.css';

type Counts = Readonly<Record<'learning' | 'done' | 'passed', number>>;

/** How many students the school has, by how far they have come. */
export class StudentsSummaryByStatusQuery extends QueryScreen<Counts> {
  static override readonly tag: string = 'students-summary-by-status-query';

  #teachers!: SelectionButton<Teacher>;
  #vehicles!: SelectionButton<Vehicle>;
  /**
   * The element stays on the screen throughout; present exchanges its children alone.
   */
  readonly #counts = (<dl class="head-counts" />) as HTMLElement;

  protected override build(): void {
    this.title = 'מצבת תלמידים';
  }

  protected override async prepare(): Promise<void> {
    this.#teachers = await this.offer(teachers);
    this.#vehicles = await this.offer(vehicles);
    this.append(
      <div class="query-bar">
        {this.#teachers}
        {this.#vehicles}
      </div>,
      this.#counts,
    );
  }

  protected override async load() {
    // One tuple serves the three calls, so the counts are taken under the same filters and can be
    // added up. As a constant tuple it can be spread into separate parameters.
    const chosen = [this.#teachers.ids, this.#vehicles.ids] as const;
    // The calls run side by side. If one fails, the whole load fails, and no partial counts are
    // shown.
    const [learning, done, passed] = await Promise.all([
      studentsManager.loadActiveAndWithoutPassedTestSuccesfulyStudentsCount(...chosen),
      studentsManager.loadInActiveStudentsAndActiceWithPassedTestSuccesfulyStudentsCount(...chosen),
      studentsManager.loadPassedTestSuccesfulyStudentsCount(...chosen),
    ]);
    return { learning, done, passed };
  }

  protected override present({ learning, done, passed }: Counts): void {
    // The total leaves out those who passed, because by its caption the second group already
    // includes active students with a passed test. With 30 learning, 12 done and 9 passed it is
    // 42, not 51. The lines appear in the order written here.
    const lines = {
      'תלמידים פעילים ולא עברו טסט: ': learning,
      'תלמידים לא פעילים ופעילים שעברו טסט בהצלחה: ': done,
      'תלמידים שעברו טסט: ': passed,
      'סך כלל התלמידים: ': learning + done,
    };
    this.#counts.replaceChildren(
      ...Object.entries(lines).map(([caption, count]) => (
        <div>
          <dt>{caption}</dt>
          <dd>{count}</dd>
        </div>
      )),
    );
  }
}
