import { testsManager } from '../../managers/TestsManager';
import { failureReasonSeverities } from '../../managers/testOptions';
import { TestFailureReason } from '../../model/TestFailureReason';
import { Component, create, FieldSet, SelectField } from '../../platform/ui';

const NO_FAULT = 0;

/** The examiner's checklist by category: how serious each fault was. */
export class FailureReasons extends Component {
  static override readonly tag: string = 'failure-reasons';

  /** What is stored of the test. */
  recorded: Iterable<TestFailureReason> = [];

  readonly #fields = new Map(
    Array.from(testsManager.getFailureReasons(), (reason) => {
      const options = testsManager.getFailureReasonSeveritiesForPicker();
      return [reason, create(SelectField<number>, { label: reason.name, labelWidth: '60%', options })];
    }),
  );

  get isEmpty(): boolean {
    return [...this.#fields.values()].every(({ value }) => value === NO_FAULT);
  }

  /**
   * What the fields say, as records of their own: the stored ones stay as they are until these are saved. A fault that
   * was taken back keeps its record.
   */
  getRecords(owner: Partial<Pick<TestFailureReason, 'testId' | 'testOtherStudentsId'>> = {}): TestFailureReason[] {
    const stored = new Map(Array.from(this.recorded, (record) => [record.failureReasonId, record]));
    return [...this.#fields].flatMap(([{ id: failureReasonId }, { value }]) => {
      const severity = value ?? NO_FAULT;
      const record = stored.get(failureReasonId);
      if (!record && severity === NO_FAULT) return [];
      return new TestFailureReason({ ...record?.getData(), ...owner, failureReasonId, severity });
    });
  }

  /** All faults in a few lines. */
  summarize(): Node[] {
    return this.#byCategory().flatMap(([category, fields]) => {
      const faults = fields.filter(([, { value }]) => value);
      if (!faults.length) return [];
      const texts = faults.map(([{ name }, { value }]) => `${name} (${failureReasonSeverities[value ?? 0]?.text}),`);
      return (
        <p>
          <u>{category}:</u> {texts.join(' ')}
        </p>
      );
    });
  }

  #byCategory() {
    const categories = Map.groupBy(this.#fields, ([{ categoryId }]) => categoryId);
    return [...categories]
      .sort(([a], [b]) => a - b)
      .map(([, fields]) => [fields[0]![0].failureReasonCategory?.name ?? '', fields] as const);
  }

  protected override build(): void {
    for (const { failureReasonId, severity } of this.recorded) {
      const reason = testsManager.getFailureReasons().getById(failureReasonId);
      if (reason) this.#fields.get(reason)!.value = severity;
    }
    this.append(
      ...this.#byCategory().map(([title, fields]) => (
        <FieldSet title={title}>{fields.map(([, field]) => field)}</FieldSet>
      )),
    );
  }
}
