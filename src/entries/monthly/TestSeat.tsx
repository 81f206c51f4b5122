/*
 * Shows one student field of a slot and works out what has to be stored for it. Picking, removing
 * and cancelling change only the field's value and a flag; getPlaces later compares these with the
 * test that was there and yields none, one or two places. A student's age is tested on picking and
 * again whenever the obstacle is read. The start, test, duration and category have to be set
 * before build, which reads the first two.
 */
import type { TestPlace } from '../../managers/allocateTests';
import { studentsManager } from '../../managers/StudentsManager';
import { testsManager } from '../../managers/TestsManager';
import type { Student } from '../../model/Student';
import type { Test } from '../../model/Test';
import { formatDate } from '../../platform/formatDate';
import { alert, Button, create } from '../../platform/ui';
import { run } from '../../ui/run';
import { StudentField } from '../StudentField';
import './TestSeat.css';

/** Who sits a test, and whether it is held at all. */
export class TestSeat extends StudentField {
  static override readonly tag: string = 'test-seat';

  start!: Date;
  /** In minutes. */
  duration = 0;
  licenseCategory = 0;
  /** The test that stands here already, with its student. */
  test: Test | undefined;

  /**
   * Change it through #mark, which keeps the button and the CSS class in step.
   */
  #isCancelled = false;
  readonly #cancel = create(Button, {
    icon: 'Cancel-2-2',
    look: 'plain',
    ariaLabel: 'בטל טסט',
    pressed: false,
    onTap: () => this.#unlessInvoiced(() => this.#mark(!this.#isCancelled)),
  });
  readonly #remove = create(Button, {
    icon: 'Remove-User',
    look: 'plain',
    ariaLabel: 'הסר תלמיד',
    onTap: () => this.#unlessInvoiced(() => this.setValue(null)),
  });

  /** The student who gets the test, if it is a new one. */
  get newcomer(): Student | undefined {
    // On a seat without a test the right side is undefined, so any chosen student counts as new.
    return this.value && this.value.id !== this.test?.getStudentId() ? this.value : undefined;
  }

  /** What is to be stored; nothing where someone can't have the test. */
  getPlaces(comment = ''): TestPlace[] {
    const { start, newcomer, test, duration, licenseCategory } = this;
    if (this.obstacle) return [];
    const place = { start, duration, licenseCategory, comment, file: newcomer?.getActualStudentFile() };
    if (!test) return [place];
    const { studentFileId: heldBy } = test.getStudentEntry();
    // Refers to the stored test and names no new student. Take test 7, held by A: cancelling gives
    // this alone, choosing B gives it with B's file, removing A gives it plus a fresh place
    // without a testId, and leaving A there gives nothing.
    const old = { start, testId: test.id, heldBy, status: test.getEntry().status };
    if (this.#isCancelled) return [old];
    if (newcomer) return [{ ...old, file: place.file }];
    // The place itself stays the school's.
    return test.getStudentId() && !this.value ? [old, place] : [];
  }

  /** Who can't have the test, and why. */
  get obstacle(): string | undefined {
    const { newcomer } = this;
    const refusal = newcomer && this.#findRefusal(newcomer);
    return refusal && `${newcomer.getFormattedName()}: ${refusal}`;
  }

  #findRefusal(student: Student): string | undefined {
    const license = student.getActualStudentFile()?.vehicle?.license;
    // Without a file, a vehicle or a licence there is nothing to test the age against, and the
    // student is not refused.
    return license && testsManager.testAgeStudentForTest(license, student, this.start);
  }

  #unlessInvoiced(act: () => void): void {
    const tryTo = async () => {
      // Compared with false, because a seat without a test gives undefined here and must still let
      // the action through.
      if ((await this.test?.canEntryBeCancelled()) === false)
        await alert('שגיאה', 'הטסט מופיע בחשבונית ולא ניתן לבטל אותו');
      else act();
    };
    void run(tryTo, { mask: false });
  }

  #mark(isCancelled: boolean): void {
    this.#isCancelled = isCancelled;
    this.#cancel.pressed = isCancelled;
    this.classList.toggle('cancelled', isCancelled);
  }

  protected override textOf(student: Student | null): string {
    const name = super.textOf(student);
    const { test } = this;
    if (!name || !test || this.newcomer) return name;
    const result = test.getEntry().isComplete() ? `, ${test.getPassedAsString()}` : '';
    return `${name} --- ${test.getEntry().getStatusAsString()}${result}`;
  }

  protected override async pick(): Promise<Student | undefined> {
    const student = await super.pick();
    // Only a student other than the test's own needs the second question, and it is asked only if
    // the age gave no refusal.
    const isMoved = student && this.test && student.id !== this.test.getStudentId();
    const refusal =
      student &&
      (this.#findRefusal(student) ??
        (isMoved && (await studentsManager.testEntryForOtherStudent(this.test!.studentEntryId))));
    if (!refusal) return student;
    await alert('שגיאה', refusal);
    return undefined;
  }

  protected override build(children: Node[]): void {
    const { test } = this;
    this.label = formatDate(this.start, 'H:i');
    this.labelWidth = '3.25rem';
    this.value = test?.getStudent() ?? null;
    // Locks the field when the test's entry is no longer a reservation; without a test the
    // comparison is with undefined and the field stays open.
    this.disabled = test?.getEntry().isReservation() === false;
    const isHeld = test?.getEntry().isComplete();
    this.placeholder = 'בחר תלמיד...';
    super.build([this.#remove, ...(test && !isHeld ? [this.#cancel] : []), ...children]);
  }

  protected override initialize(): void {
    const follow = () => {
      this.#remove.hidden = !this.value || this.disabled;
    };
    follow();
    this.on('change', () => {
      follow();
      // getPlaces looks at the cancellation before the newcomer, so a mark left standing would
      // drop the student who was just chosen.
      this.#mark(false);
    });
  }
}
