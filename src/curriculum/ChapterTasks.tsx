/*
 * Shows one chapter of the curriculum as a list of task rows with a signature box below. Signing
 * sends a request through the controller events and waits for its answer, while holding the box
 * marks the rows together. The owner sets the fields before the component is built, and hears of
 * changes through `taskDetailsChanged` and `signed`.
 */
import { controllerEvents } from '../core/events/controllerEvents';
import { curriculumName } from '../core/languages/curriculumName';
import { texts } from '../core/languages/languages';
import type { ChapterProgress } from '../database/students/curriculum';
import { StudentFileLicenseChapterSignature } from '../model/StudentFileLicenseChapterSignature';
import type { StudentFileLicenseTask } from '../model/StudentFileLicenseTask';
import { toSeconds } from '../platform/DateUtils';
import { Component, type ComponentEvents, create, FieldSet, Section } from '../platform/ui';
import { ask } from '../ui/ask';
import { SignatureBox } from '../ui/SignatureBox';
import { DONE, StudyTaskRow, UNDONE } from './StudyTaskRow';

const { SignatureCreated, SignatureCreationRequested } = controllerEvents;

/** The tasks of a chapter, which close and open, and the student's signature for it. */
export class ChapterTasks extends Component {
  static override readonly tag: string = 'chapter-tasks';
  declare readonly events: ComponentEvents & {
    taskDetailsChanged: [task: StudentFileLicenseTask];
    signed: [signature: StudentFileLicenseChapterSignature];
  };

  studentFileId = 0;
  progress!: ChapterProgress;
  /** What stands in the place of the chapter's own signature. */
  generalSignature = '';
  isSignable = true;

  readonly #box = create(SignatureBox, { onSign: () => void this.#sign(), onHold: () => this.#markAll() });

  /** Marks the whole chapter as done; one in which something is done already starts anew. */
  #markAll(): void {
    const rows = this.all(StudyTaskRow);
    // One done row is enough to clear the rest: done, undone, undone becomes three undone rows,
    // and holding the box again makes them three done ones.
    const status = rows.some(({ task }) => task.status === DONE) ? UNDONE : DONE;
    for (const row of rows) row.mark(status);
  }

  async #sign(): Promise<void> {
    const { studentFileId, progress } = this;
    // A chapter signed before keeps its record, and the new signature goes into that one.
    // Otherwise the record is made first, because the request has to carry it.
    progress.signature ??= new StudentFileLicenseChapterSignature({
      studentFileId,
      licenseChapterId: progress.chapter.id,
      signatureDate: toSeconds(new Date()),
    });
    const { signature } = progress;
    const request = new SignatureCreationRequested({
      title: 'חתימת תלמיד',
      studentFileLicenseChapterSignature: signature,
    });
    if (!(await ask(this, request, SignatureCreated))) return;
    // The signature is read from the record that went out with the request, not from the answer.
    this.#box.signature = signature.signature;
    this.emit('signed', signature);
  }

  protected override build(): void {
    const { chapter, tasks, signature } = this.progress;
    // `||` rather than `??`, because an empty text means no signature: an empty general one gives
    // way to the chapter's own.
    this.#box.signature = this.generalSignature || signature?.signature || '';
    this.#box.disabled = !this.isSignable;
    // The chapter's own name stands in when no key of the texts holds its id.
    this.append(
      <Section title={curriculumName(texts().editStudentFile, 'Chapters', chapter.id) ?? chapter.name}>
        {tasks.map((task) => (
          <StudyTaskRow task={task} onTaskDetailsChanged={(changed) => this.emit('taskDetailsChanged', changed)} />
        ))}
      </Section>,
      <FieldSet title="חתימת התלמיד">{this.#box}</FieldSet>,
    );
  }
}
