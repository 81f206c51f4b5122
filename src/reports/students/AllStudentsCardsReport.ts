/*
 * Sends student cards for the students picked from one of three lists: all, active or inactive.
 * Pressing a segment, or opening the screen, leads to #show, which takes the list from the cache
 * or loads and sorts it, then puts it in the selection field. On sending, only what is selected in
 * that field counts, not which segment is pressed.
 */
import { controllerEvents } from '../../core/events/controllerEvents';
import { reportsManager } from '../../managers/ReportsManager';
import type { Progress } from '../../managers/reports/send';
import { studentsManager } from '../../managers/StudentsManager';
import type { Student } from '../../model/Student';
import { create } from '../../platform/ui/Component';
import { SelectFieldSet } from '../../platform/ui/fields/SelectFieldSet';
import { SegmentedButton } from '../../platform/ui/SegmentedButton';
import { ReportScreen } from '../ReportScreen';

/**
 * Asks for each student's person along with the student, since sorting reads person without a null
 * check.
 */
const config = { associations: { person: {} } };

/** The students to choose from, each list as it is loaded. */
const lists = {
  all: { title: 'כל התלמידים', load: async () => studentsManager.loadStudentsByConfig(config) },
  actives: { title: 'תלמידים פעילים', load: async () => studentsManager.getActiveStudents() },
  inActives: { title: 'תלמידים לא פעילים', load: async () => studentsManager.loadInactiveStudentsByConfig(config) },
};
type ListName = keyof typeof lists;

/** By last name, and then by first name. The list of active students is everybody's, so it stays as it is. */
const sorted = (students: Iterable<Student>) =>
  [...students].sort(
    ({ person: a }, { person: b }) =>
      a!.lastName.localeCompare(b!.lastName, 'he') || a!.firstName.localeCompare(b!.firstName, 'he'),
  );

export class AllStudentsCardsReport extends ReportScreen {
  static override readonly tag: string = 'all-students-cards-report';
  protected override readonly heading = 'כרטסת תלמידים';
  protected override readonly sent = controllerEvents.AllStudentsCardsReportSent;

  /**
   * Sorted lists by name, kept for the life of the screen, so going back to a segment shows the
   * same array without loading it again.
   */
  readonly #loaded = new Map<ListName, readonly Student[]>();

  protected override readonly choices = {
    list: create(SegmentedButton, {
      options: [
        { name: 'all', text: 'הכל' },
        { name: 'actives', text: 'פעילים' },
        { name: 'inActives', text: 'לא פעילים' },
      ],
      pressed: 'actives',
      // The handler is told of releases as well as presses; only a press may load, or leaving a
      // segment would bring its own list back.
      onToggle: (_, { name }, isPressed) => isPressed && void this.#show(name as ListName),
    }),
    students: create(SelectFieldSet<Student>, { labelFn: (student) => student.getFormattedName() }),
  };

  protected override initialize(): void {
    super.initialize();
    // Must name the same list as `pressed` above, so that the highlighted segment and the students
    // shown agree from the start.
    void this.#show('actives');
  }

  async #show(name: ListName): Promise<void> {
    await this.run(async () => {
      // An empty list is still a cached list: `??` falls through to loading only when the name has
      // no entry yet.
      const students = this.#loaded.get(name) ?? sorted(await lists[name].load());
      this.#loaded.set(name, students);
      Object.assign(this.choices.students, { title: lists[name].title, store: students });
    });
  }

  protected override send(onProgress: Progress) {
    // The manager gets numeric ids, so each selected value is converted first; with nothing
    // selected this is an empty array.
    const ids = this.choices.students.getSelected().map(Number);
    return reportsManager.createStudentCardForAllStudentsCardsReport(ids, onProgress);
  }
}
