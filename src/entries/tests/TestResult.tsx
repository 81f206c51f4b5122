import { setFormFieldsFromModel, setModelFieldsFromForm } from '../../core/formValues';
import { testsManager } from '../../managers/TestsManager';
import { Test } from '../../model/Test';
import type { TestOtherStudents } from '../../model/TestOtherStudents';
import { Button, Component, create, FieldSet, Form, SelectField, TextAreaField } from '../../platform/ui';
import { toNodes } from '../../platform/ui/Component';
import { DockedBar } from '../../platform/ui/DockedBar';
import { run } from '../../ui/run';
import { FailureReasons } from './FailureReasons';
import './TestResult.css';

/** What came of a test and what the examiner wrote. Its children stand between the two; a test form may be sent. */
export class TestResult extends Component {
  static override readonly tag: string = 'test-result';

  test!: Test | TestOtherStudents;
  sendForm: (() => Promise<void>) | undefined;
  /** Whether faults are shown only where the result calls for them: in short once they are stored. */
  followsResult = false;

  readonly #passed = create(SelectField<number>, {
    name: 'passed',
    label: 'עבר מבחן פנימי?',
    labelWidth: '50%',
    options: testsManager.getResultOptionForTest(),
  });
  readonly #summary = (<div class="test-faults" />) as HTMLElement;
  readonly #send = create(Button, { onTap: () => void run(() => this.sendForm?.(), { mask: false }) });
  #reasons!: FailureReasons;

  set question(text: string) {
    this.#passed.label = text;
  }
  set formText(text: string) {
    this.#send.text = text;
  }
  get passed(): number {
    return this.#passed.value ?? Test.UNKNOWN;
  }
  get reasons(): FailureReasons {
    return this.#reasons;
  }

  read(test: Test | TestOtherStudents): void {
    setModelFieldsFromForm(this, test);
  }

  #summarize(): void {
    this.#summary.replaceChildren(...this.#reasons.summarize());
  }

  #follow(): void {
    const { passed, test } = this;
    const isFailed = passed === Test.FAILED;
    // Where there is nothing to sum up, the faults are still to be entered.
    const isInShort = isFailed && test.passed === Test.FAILED && !this.#reasons.isEmpty;
    this.#reasons.hidden = isInShort || !(isFailed || passed === Test.UNKNOWN);
    this.#summary.hidden = !isFailed;
    this.#send.disabled = !isFailed;
  }

  protected override build(children: Node[]): void {
    const { test } = this;
    this.#reasons = create(FailureReasons, { recorded: test.failureReasons });
    this.append(
      <Form>
        <FieldSet>
          {this.#passed}
          {this.#summary}
        </FieldSet>
        {children}
        <FieldSet>
          <TextAreaField name="testerComments" label="הערות הבוחן" />
        </FieldSet>
        {this.#reasons}
      </Form>,
      ...toNodes(this.sendForm && <DockedBar edge="bottom">{this.#send}</DockedBar>),
    );
    setFormFieldsFromModel(test, this);
    // Some results are stored that aren't offered.
    this.#passed.choose({ text: test.getPassedAsString(), value: test.passed });
    this.#summarize();
  }

  protected override initialize(): void {
    if (!this.followsResult) return;
    this.#follow();
    this.#passed.on('change', (_field, passed, old) => {
      if (passed === Test.FAILED && old === Test.UNKNOWN) this.#summarize();
      this.#follow();
    });
  }
}
