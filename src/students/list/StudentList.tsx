/*
 * Searches and lists students under a toolbar, with a hint in place of the rows until something is
 * asked for. Active students come from the manager's memory, inactive ones from a query for the
 * typed text. Either way they are kept sorted in `#students`, and `#showStudents` applies the
 * text, the hidden flag and the chosen teachers and vehicles to them. What changes the source
 * empties or replaces `#students`, while `#hideStudents` ends the search and voids answers still
 * under way.
 */
import { controllerEvents } from '../../core/events/controllerEvents';
import { agreementsManager } from '../../managers/AgreementsManager';
import { settingsManager } from '../../managers/SettingsManager';
import { studentsManager } from '../../managers/StudentsManager';
import { teachersManager } from '../../managers/TeachersManager';
import type { Student } from '../../model/Student';
import type { Teacher } from '../../model/Teacher';
import type { Vehicle } from '../../model/Vehicle';
import { Button } from '../../platform/ui/Button';
import { create } from '../../platform/ui/Component';
import { SearchField } from '../../platform/ui/fields/SearchField';
import { Screen, type ScreenEvents } from '../../ui/Screen';
import { SelectionButton } from '../../ui/SelectionButton';
import * as selections from '../../ui/selections';
import { havingText, matches, type NameOrder, sortByName } from './matching';
import type { StudentDetail } from './StudentListDataItem';
import { StudentListDataView } from './StudentListDataView';
import './StudentList.css';

const { StudentDeleted, StudentEdited, StudentFileEdited } = controllerEvents;

/**
 * A single letter counts as no search and brings the hint back.
 */
const SHORTEST_SEARCH = 2;

type Ids = readonly number[] | undefined;

/**
 * Compares by order as well: [1,2] and [2,1] differ, and so do undefined and an empty list.
 */
const isSame = (a: Ids, b: Ids) => JSON.stringify(a) === JSON.stringify(b);

/**
 * Finds students, and lets one be chosen: as a screen, whose choice the bus hears, or within another component, which
 * listens to `studentSelected`. It shows students only once they are searched for or asked for.
 */
export class StudentList extends Screen {
  static override readonly tag: string = 'student-list';
  declare readonly events: ScreenEvents & {
    studentSelected: [studentId: number];
    studentDeselected: [studentId: number];
  };

  /** Gives the search field a row of its own. */
  twoRowsToolbar = false;
  /** Whether the search field takes the focus when the list first shows. */
  focusOnSearchField = true;
  /** See `StudentListDataView`. */
  fields: readonly StudentDetail[] | undefined;
  showActions = true;
  enableChooseTeacher = true;
  enableChooseVehicle = true;

  #teacherIds: Ids;
  #vehicleIds: Ids;
  #showsActive = settingsManager.getUserSetting('studentListShowActiveStudents') === 1;
  /**
   * An unknown setting falls back to sorting by first name.
   */
  #order: NameOrder = settingsManager.getUserSetting('studentListSortBy') === 'last' ? 'last' : 'first';
  /** What is listed but for the filter, in order. */
  #students: readonly Student[] | undefined;
  /** The search text in force. */
  #text = '';
  /**
   * The number of the latest search; an answer that carries an older number is dropped.
   */
  #search = 0;

  readonly #field = create(SearchField, {
    placeholder: 'שם או ת.ז',
    ariaLabel: 'שם או ת.ז',
    onChange: () => this.#searchTyped(),
  });
  readonly #mode = create(Button, { onTap: () => this.#changeMode() });
  readonly #sort = create(Button, { onTap: () => void this.run(() => this.#changeOrder(), { mask: false }) });
  readonly #narrowing = (<div class="student-list-narrowing" />) as HTMLElement;
  readonly #directions = (<p />) as HTMLElement;
  readonly #show = create(Button, { text: 'הצג', look: 'strong', onTap: () => this.#showAll() });
  readonly #hint = (
    <div class="student-list-hint">
      {this.#directions}
      {this.#show}
    </div>
  ) as HTMLElement;
  /**
   * Created in `build`, so it is missing while the ids are set on a new list.
   */
  #rows!: StudentListDataView;

  get teacherIdsToFilterBy(): Ids {
    return this.#teacherIds;
  }
  /** Other ids hide the students until they are searched for again. */
  set teacherIdsToFilterBy(ids: Ids) {
    if (isSame(ids, this.#teacherIds)) return;
    this.#teacherIds = ids;
    this.#hideStudents();
  }
  get vehicleIdsToFilterBy(): Ids {
    return this.#vehicleIds;
  }
  set vehicleIdsToFilterBy(ids: Ids) {
    if (isSame(ids, this.#vehicleIds)) return;
    this.#vehicleIds = ids;
    this.#hideStudents();
  }

  clearSelection(): void {
    this.#rows.clearSelection();
  }

  clearSearch(): void {
    this.#field.value = '';
    this.#hideStudents();
  }

  focusSearchField(): void {
    // Selecting the old text lets the next key replace it.
    this.#field.focus({ preventScroll: true });
    this.#field.select();
  }

  /** Shows all students, unless a search does already. */
  offerStudents(): void {
    // There is nothing to offer among inactive students, who are loaded just by search.
    if (this.#rows.hidden && this.#showsActive) this.#showAll();
  }

  #searchTyped(): void {
    const text = this.#field.value;
    // Must be set before the students are shown, since `#showStudents` filters by it and not by
    // the field.
    this.#text = text;
    if (text.length < SHORTEST_SEARCH) this.#hideStudents();
    else if (this.#showsActive) this.#showStudents();
    else void this.run(() => this.#loadInactive(text), { mask: false });
  }

  /** Answers may overtake each other; the last search counts. */
  async #loadInactive(text: string, options?: { fromTop: boolean }): Promise<void> {
    const search = ++this.#search;
    const students = await studentsManager.loadInactiveStudentsByConfig(havingText(text));
    // If one search has number 5 and the next has 6, the answer to 5 stops here, however late it
    // comes. Hiding the list raises the number too, so a cleared search cannot bring the rows
    // back.
    if (search !== this.#search) return;
    this.#students = sortByName(students.records, this.#order);
    this.#showStudents(options);
  }

  #showAll(): void {
    // The field may still hold a single letter, which would not fit the full list. `#text` is
    // already empty, as hiding the rows has cleared it.
    this.#field.value = '';
    this.#showStudents();
  }

  #showStudents({ fromTop = true } = {}): void {
    // Sorted once and then kept, until the mode or an active student changes. Inactive students
    // have been put here before by `#loadInactive`.
    this.#students ??= sortByName(studentsManager.getActiveStudents().allRecords, this.#order);
    const text = this.#text;
    // Who is hidden is out of the way, but not lost.
    const found = this.#students.filter(text ? matches({ text }) : ({ hide }) => !hide);
    // Applied apart from the text, so that the message can tell an empty search from one emptied
    // by the choice of teachers or vehicles.
    const isChosen = matches({ text: '', teacherIds: this.#teacherIds, vehicleIds: this.#vehicleIds });
    // Whoever is only hidden by the filter must not seem lost.
    this.#rows.emptyText = found.length ? 'נמצאו תלמידים רק אצל מורים או רכבים שלא נבחרו' : 'לא נמצאו תלמידים';
    this.#hint.hidden = true;
    this.#rows.show();
    if (fromTop) this.#rows.scrollToTop();
    this.#rows.records = found.filter(isChosen);
  }

  #hideStudents(): void {
    // Voids a search whose answer is still on its way.
    this.#search++;
    this.#text = '';
    // Ids may be set before `build` has made the rows.
    this.#rows?.hide();
    this.#hint.hidden = false;
  }

  #changeMode(): void {
    this.#showsActive = !this.#showsActive;
    // Both modes share this list, so it must not outlive the change.
    this.#students = undefined;
    // Also voids a running search for inactive students, whose answer would otherwise land in the
    // other mode.
    this.clearSearch();
    this.#describeMode();
    // The two settings are kept as opposites; this list reads back the one for active students.
    const [active, inactive] = this.#showsActive ? [1, 0] : [0, 1];
    void this.run(
      async () => {
        await settingsManager.setUserSetting('studentListShowActiveStudents', active);
        await settingsManager.setUserSetting('studentListShowInactiveStudents', inactive);
      },
      { mask: false },
    );
  }

  #describeMode(): void {
    const isActive = this.#showsActive;
    this.#mode.text = isActive ? 'פעילים' : 'לא פעילים';
    this.#directions.textContent = isActive
      ? 'חפש תלמיד באמצעות השדה לעיל, או לחץ על הכפתור כדי להציג את כל התלמידים הפעילים'
      : 'חפש תלמיד לא פעיל באמצעות השדה לעיל';
    // Without a search there is no full list of inactive students to show.
    this.#show.hidden = !isActive;
  }

  async #changeOrder(): Promise<void> {
    // The order and its label change at once, while sorting waits for the setting to be stored. An
    // empty `#students` needs no sorting, as it is filled in the new order later.
    this.#order = this.#order === 'last' ? 'first' : 'last';
    this.#describeOrder();
    await settingsManager.setUserSetting('studentListSortBy', this.#order);
    if (this.#students) this.#students = sortByName(this.#students, this.#order);
    if (!this.#rows.hidden) this.#showStudents();
  }

  #describeOrder(): void {
    // Names the order in force, not the one that a tap would bring.
    this.#sort.text = this.#order === 'last' ? 'משפחה' : 'פרטי';
  }

  /** The choosers come when there is something to choose. */
  async #prepare(): Promise<void> {
    const [numberOfTeachers, teachers, vehicles] = await Promise.all([
      teachersManager.countTeachers(),
      this.enableChooseTeacher ? selections.teachers.load() : undefined,
      this.enableChooseVehicle ? selections.vehicles.load() : undefined,
    ]);
    // The list may have been closed while the choosers were loading.
    if (this.isDestroyed) return;
    // This runs again whenever a selection event comes, and without removing the old choosers they
    // would double.
    for (const button of this.all(SelectionButton)) button.destroy();
    this.#rows.numberOfTeachers = numberOfTeachers;
    if (teachers && teachers.getCount() > 1) {
      const button = create(SelectionButton<Teacher>, {
        selection: selections.teachers,
        records: teachers.records,
        setting: 'studentListSelectedTeachers',
        look: 'plain',
        onSelect: (ids) => {
          this.teacherIdsToFilterBy = ids;
        },
      });
      // Written past the setter on purpose: the setter would hide the students, while here an open
      // list stays and is filtered anew at the end.
      this.#teacherIds = button.ids;
      this.#narrowing.append(button);
    }
    if (vehicles && vehicles.getCount() > 1) {
      const button = create(SelectionButton<Vehicle>, {
        selection: selections.vehicles,
        records: vehicles.records,
        setting: 'studentListSelectedVehicles',
        look: 'plain',
        onSelect: (ids) => {
          this.vehicleIdsToFilterBy = ids;
        },
      });
      this.#vehicleIds = button.ids;
      this.#narrowing.append(button);
    }
    if (!this.#rows.hidden) this.#showStudents();
  }

  /** A file without an agreement has no prices. */
  async #repairFiles(): Promise<void> {
    const files = await studentsManager.loadStudentsFileWithoutAgreement();
    // Without such files no agreement is loaded, and without an active agreement the files stay as
    // they are.
    const agreement = files.length ? await agreementsManager.loadAnyActiveAgreement() : undefined;
    if (agreement) await studentsManager.assignStudentsFileToAgreement(files, agreement);
  }

  #showFontSize(): void {
    this.style.fontSize = `${settingsManager.getUserSetting('studentsListFontSize')}%`;
  }

  protected override build(): void {
    // Keeps a title that the owner has given.
    this.title ||= 'בחר תלמיד';
    this.#showFontSize();
    // Made here and not as a field, so that `fields` and `showActions` already hold what the owner
    // has set.
    this.#rows = create(StudentListDataView, {
      fields: this.fields,
      showActions: this.showActions,
      hidden: true,
      ariaLabel: 'תלמידים',
      onStudentSelected: (student) => {
        const { id: studentId } = student;
        // The bus hears of a selection as well as the owner; of a deselection just the owner is
        // told.
        this.fire(new controllerEvents.StudentSelected({ student, studentId }));
        this.emit('studentSelected', studentId);
      },
      onStudentDeselected: ({ id }) => this.emit('studentDeselected', id),
    });
    this.append(
      this.#narrowing,
      <div class={this.twoRowsToolbar ? 'student-list-toolbar two-rows' : 'student-list-toolbar'}>
        {this.#field}
        {this.#mode}
        {this.#sort}
      </div>,
      this.#rows,
      this.#hint,
    );
    this.#describeMode();
    this.#describeOrder();
  }

  protected override initialize(): void {
    super.initialize();
    // Tied to the life of the list, as the manager's collection outlives it.
    this.whenDestroyed(studentsManager.getActiveStudents().onChange(({ removed }) => this.#follow(removed)));
    const prepare = () => void this.run(() => this.#prepare(), { mask: false });
    prepare();
    for (const event of selections.selectionEvents) this.listen(event, prepare);
    // Only the active students are kept up to date by themselves.
    for (const event of [StudentEdited, StudentFileEdited, StudentDeleted]) {
      this.listen<object>(event, () => {
        // Active students are followed through their collection above, and hidden rows have
        // nothing to renew.
        if (this.#showsActive || this.#rows.hidden) return;
        // Repeats the search in force and keeps the scroll position, since the user did not ask
        // for a new one.
        void this.run(() => this.#loadInactive(this.#text, { fromTop: false }), { mask: false });
      });
    }
    void this.run(() => this.#repairFiles(), { mask: false });
    const stop = this.on('show', () => {
      // Once is enough: shown again later, the list must not take the focus.
      stop();
      if (this.focusOnSearchField) this.focusSearchField();
    });
    this.whenBack(() => {
      // Back from a student's editor, a tap opens the same student again.
      this.clearSelection();
      // The settings may have been on top of it.
      this.#showFontSize();
      // Draws the rows again, so that changed colour rules show.
      this.#rows.refresh();
    });
  }

  /**
   * Drops the sorted list so that it is read anew from the manager. It jumps to the top when
   * students were removed and otherwise stays where it was. Inactive students are left alone, as
   * this change does not concern them.
   */
  #follow(removed: readonly Student[] = []): void {
    if (!this.#showsActive) return;
    this.#students = undefined;
    if (!this.#rows.hidden) this.#showStudents({ fromTop: removed.length > 0 });
  }
}
