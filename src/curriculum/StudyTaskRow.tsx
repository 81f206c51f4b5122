/*
 * Shows one task of a course as a line with its name, date, status button and a comment field, and
 * writes each change straight into the task record that it was given. The status button, the date
 * chooser and the comment field all end in `#change`, which repaints the row and emits
 * `taskDetailsChanged` with the record. Nothing is stored from here, so whoever listens must keep
 * the record. `build` reads `task`, which therefore has to be set before the row is built.
 */
import { curriculumName } from '../core/languages/curriculumName';
import { texts } from '../core/languages/languages';
import { settingsManager } from '../managers/SettingsManager';
import type { StudentFileLicenseTask } from '../model/StudentFileLicenseTask';
import { fromSeconds, toSeconds } from '../platform/DateUtils';
import { formatDate } from '../platform/formatDate';
import { alert, Button, Component, type ComponentEvents, chooseDateTime, create, TextField } from '../platform/ui';
import { showTaskDescription } from './showTaskDescription';
import './StudyTaskRow.css';

/**
 * These values are also positions in `LOOKS` and `STATES`, so the order of all three lists has to
 * agree.
 */
export const [UNDONE, DONE, HALF_DONE] = [0, 1, 2];

/** By the status: the style, and what a screen reader says. */
const LOOKS = ['undone', 'done', 'halfdone'];
const STATES = ['לא בוצע', 'בוצע', 'בוצע חלקית'];

/** What has been marked keeps the name that it was marked under. */
function nameOf({ phantom, licenseTaskId, licenseTask }: StudentFileLicenseTask): string {
  const own = phantom && curriculumName(texts().editStudentFile, 'Tasks', licenseTaskId);
  return own || licenseTask?.name || '';
}

/** A task of the course: how far the student is with it, since when, and a comment. What is changed goes into the record. */
export class StudyTaskRow extends Component {
  static override readonly tag: string = 'study-task-row';
  declare readonly events: ComponentEvents & { taskDetailsChanged: [task: StudentFileLicenseTask] };

  task!: StudentFileLicenseTask;

  readonly #status = create(Button, {
    look: 'plain',
    icon: 'checkmark',
    class: 'study-task-status',
    // The present status is the position of the next one: undone (0) leads to DONE, done (1) to
    // HALF_DONE, and half done (2) back to UNDONE.
    onTap: () => this.mark([DONE, HALF_DONE, UNDONE][this.task.status]!),
  });
  readonly #date = create(Button, {
    look: 'plain',
    class: 'study-task-date',
    title: 'לחיצה ארוכה משנה את התאריך',
    onTap: () => this.#describe(),
    onHold: () => void this.#changeDate(),
  });
  readonly #commentIcon = create(Button, {
    look: 'plain',
    icon: 'Comments',
    class: 'study-task-comment',
    onTap: () => this.#toggleComment(),
  });
  readonly #comment = create(TextField, { label: 'הערה:', maxLength: 500 });

  /** Sets the status as of now. */
  mark(status: number): void {
    this.task.status = status;
    // The date 0 means that there is none, and makes `#show` hide the date button.
    this.task.completionDate = status === UNDONE ? 0 : toSeconds(new Date());
    this.#change();
  }

  #change(): void {
    this.#show();
    this.emit('taskDetailsChanged', this.task);
  }

  #show(): void {
    const { status, completionDate, comment } = this.task;
    // Looks that don't match are taken off in the same pass, so no earlier status stays visible.
    for (const [index, look] of LOOKS.entries()) this.classList.toggle(look, index === status);
    this.#status.ariaLabel = `${nameOf(this.task)}: ${STATES[status]}`;
    this.#date.hidden = !completionDate || settingsManager.getUserSetting('hideDateStudyTasks') === 1;
    this.#date.text = formatDate(completionDate, 'd/m/y H:i');
    this.#commentIcon.classList.toggle('enabled', comment !== '');
  }

  #describe(): void {
    if (this.task.licenseTask?.descriptionHtml) showTaskDescription(this.task);
  }

  async #changeDate(): Promise<void> {
    const chosen = await chooseDateTime({ selectedDateTime: fromSeconds(this.task.completionDate) }, this.#date);
    // Without a choice the old date stays, and no event is emitted.
    if (!chosen) return;
    if (chosen > new Date()) return alert('שגיאה', 'לא ניתן לבחור תאריך עתידי');
    this.task.completionDate = toSeconds(chosen);
    this.#change();
  }

  #toggleComment(): void {
    this.#comment.hidden = !this.#comment.hidden;
    if (!this.#comment.hidden) this.#comment.focus();
  }

  protected override build(): void {
    const { task } = this;
    const name = nameOf(task);
    this.#commentIcon.ariaLabel = `הערה: ${name}`;
    // The stored comment goes in silently and before the handler below is attached, so building a
    // row doesn't report its task as changed.
    this.#comment.setValue(task.comment, { silent: true });
    this.#comment.hidden = !task.comment;
    this.#comment.on('change', (_, comment) => {
      task.comment = comment;
      this.#change();
    });
    // An emptied one goes when the teacher is through with it, unless the icon's tap is about to do that.
    this.#comment.addEventListener('focusout', ({ relatedTarget }) => {
      // Focus leaves the field before the tap comes through. Were the field hidden at that point,
      // `#toggleComment` would find it hidden and open it again.
      if (!task.comment && !this.#commentIcon.contains(relatedTarget as Node | null)) this.#comment.hidden = true;
    });
    this.append(
      <div class="study-task-line">
        {this.#commentIcon}
        {task.licenseTask?.descriptionHtml ? (
          <Button look="plain" class="study-task-name" text={name} onTap={() => this.#describe()} />
        ) : (
          <span class="study-task-name">{name}</span>
        )}
        {this.#date}
        {this.#status}
      </div>,
      this.#comment,
    );
    this.#show();
  }
}
