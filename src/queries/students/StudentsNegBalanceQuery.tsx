/*
 * Lists the students who owe money, with the sum of their debts in a bar at the bottom. load
 * fetches the debtors of the chosen teachers, and present writes the total, fills the list and
 * sorts it. A change in the sort bar reorders the rows already in the list and loads nothing. A
 * tap on a row asks for the student's card, while the button in it starts a reminder, which loads
 * the balance afresh first.
 */
import { controllerEvents } from '../../core/events/controllerEvents';
import { roundToCents } from '../../core/money';
import type { StudentInDebt } from '../../database/money/balances';
import { studentsManager } from '../../managers/StudentsManager';
import type { Student } from '../../model/Student';
import type { Teacher } from '../../model/Teacher';
import { fromSeconds } from '../../platform/DateUtils';
import { formatDate } from '../../platform/formatDate';
import { Button, create, DockedBar, RowList } from '../../platform/ui';
import { remindOfDebt } from '../../ui/remindOfDebt';
import type { SelectionButton } from '../../ui/SelectionButton';
import { teachers } from '../../ui/selections';
import { QueryScreen } from '../QueryScreen';
import { SortBar } from '../SortBar';
import './students.css';

/**
 * Zero or less stands for no date and gives an empty text. Otherwise the text starts with a comma,
 * so that it can follow a name or a figure directly.
 */
const dayOf = (seconds: number) => (seconds > 0 ? `, ${formatDate(fromSeconds(seconds), 'd/m/Y')}` : '');

/** Who owes the school money, and how much all of them do. */
export class StudentsNegBalanceQuery extends QueryScreen<StudentInDebt[]> {
  static override readonly tag: string = 'students-neg-balance-query';

  /**
   * Undefined until prepare has been through; load then falls back to an empty list of ids.
   */
  #teachers: SelectionButton<Teacher> | undefined;
  readonly #sorting = create(SortBar<StudentInDebt>, {
    keys: [
      { text: 'סכום', of: ({ balance }) => balance },
      { text: 'שם פרטי', of: ({ firstName }) => firstName },
      { text: 'שם משפחה', of: ({ lastName }) => lastName },
    ],
    settings: { order: 'studentsNegBalanceSortOrder', key: 'studentsNegBalanceSortType' },
    onChange: () => this.#sort(),
  });
  readonly #list: RowList<StudentInDebt> = create(RowList<StudentInDebt>, {
    emptyText: 'אין תלמידים חייבים',
    makeRow: () => (<div class="student-row" />) as HTMLElement,
    // The former children are replaced, so a row element that is filled again keeps nothing of the
    // student it showed before.
    fillRow: (row: HTMLElement, student: StudentInDebt) => row.replaceChildren(...this.#describe(student)),
    onItemtap: ({ studentId }: StudentInDebt) =>
      this.fire(new controllerEvents.ShowStudentCardRequested({ studentId })),
  });
  readonly #total = create(DockedBar, { edge: 'bottom' });

  #describe(student: StudentInDebt): Node[] {
    const { firstName, nickName, lastName, isActive, registrationFees, testDate, balance, numLesson, lastLesson } =
      student;
    // The nickname follows the first name in brackets, without a space. An empty one adds nothing,
    // not even the brackets.
    const name = `${firstName}${nickName && `(${nickName})`} ${lastName}`;
    return [
      <Button icon="Chat" ariaLabel={`שלח תזכורת אל ${name}`} onTap={() => void this.#remind(student)} />,
      <span class={isActive ? 'student-row-name active' : 'student-row-name'}>
        {name}
        {!registrationFees && ' ! '}
        {dayOf(testDate)}
      </span>,
      <span class="student-row-figures">
        <b>{balance}</b>
        <small>
          {`שיעורים: ${numLesson}`}
          {dayOf(lastLesson)}
        </small>
      </span>,
    ];
  }

  /** Of what is owed now: it may have changed since the list was loaded, which then follows. */
  async #remind({ studentId, balance }: StudentInDebt): Promise<void> {
    let debt = 0;
    let student: Student | undefined;
    await this.run(async () => {
      // The loaded balance has the opposite sign to the one in the rows: -150 becomes a debt of
      // 150, which can then be compared with the row's balance.
      debt = -(await studentsManager.loadBalance(studentId));
      student = await studentsManager.loadStudentByIdAndConfig(studentId, { associations: { person: {} } });
    });
    // Without a student there is nobody to remind, so it ends here, before the list is touched.
    if (!student) return;
    // The reload comes before the reminder, so the list already agrees with the amount that the
    // reminder is given.
    if (debt !== balance) await this.refresh();
    // The mask would lie over the numbers to choose from.
    await this.run(() => remindOfDebt(student!, debt), { mask: false });
  }

  protected override build(): void {
    this.title = 'תלמידים חייבים';
  }

  protected override async prepare(): Promise<void> {
    this.#teachers = await this.offer(teachers, 'studentsNegBalanceTeachersFilter');
    this.append(this.#sorting, <div class="query-bar">{this.#teachers}</div>, this.#list, this.#total);
  }

  protected override load() {
    return studentsManager.loadDataStudentsNegBalance(this.#teachers?.ids ?? []);
  }

  protected override present(students: StudentInDebt[]): void {
    // Sums of fractions drift in floating point, as 0.1 + 0.2 gives 0.30000000000000004, so the
    // total is rounded once, after adding up.
    const total = roundToCents(students.reduce((sum, { balance }) => sum + balance, 0));
    this.#total.replaceChildren(`סך כל החובות: ${total} ש"ח`);
    // The records must be in the list before the sort, which takes its rows from there and not
    // from a parameter.
    this.#list.records = students;
    this.#sort();
  }

  #sort(): void {
    // toSorted leaves the present items as they are and returns a new array; assigning that array
    // is what changes the list. The sort is stable, so rows that compare as equal keep the order
    // they had.
    this.#list.records = this.#list.items.toSorted(this.#sorting.compare);
  }
}
