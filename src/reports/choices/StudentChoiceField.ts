/*
 * Holds the student a report is about as an id and a name, or null. A tap raises a request event
 * through `ask` and waits for the answering event, from which the value is made.
 */
import { controllerEvents } from '../../core/events/controllerEvents';
import { PickerField } from '../../platform/ui/fields/PickerField';
import { ask } from '../../ui/ask';
import type { Refusal } from '../../ui/refuse';

interface ChosenStudent {
  id: number;
  name: string;
}

const { StudentSelected, StudentSelectionRequested } = controllerEvents;

/** Whom a report is about. A tap opens the list of students. */
export class StudentChoiceField extends PickerField<ChosenStudent | null> {
  static override readonly tag: string = 'student-choice-field';
  protected override readonly empty = null;

  /**
   * Only a missing choice is refused; a student with an empty name passes.
   */
  check(): Refusal | undefined {
    return this.value ? undefined : { message: 'יש לבחור תלמיד', field: this };
  }

  protected override textOf(student: ChosenStudent | null): string {
    return student?.name ?? '';
  }

  protected override async pick(): Promise<ChosenStudent | undefined> {
    const chosen = await ask(this, new StudentSelectionRequested(), StudentSelected);
    // An undefined answer is handed on as it is, so no half-filled student arises. If the event
    // has an id but no student record, the id is kept and the name is empty.
    return chosen && { id: chosen.studentId, name: chosen.student?.getFormattedName() ?? '' };
  }

  protected override build(children: Node[]): void {
    this.label = 'תלמיד';
    this.placeholder = 'בחר תלמיד';
    super.build(children);
  }
}
