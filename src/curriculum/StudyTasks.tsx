/*
 * Loads the course of a student file, shows it as one tab for each stage, and collects what is
 * changed until it is to be stored. `open` loads the data, has `#takeChanges` put earlier changes
 * back in, and then has `#show` build the tabs, whose contents come from `#makeStage`. Changed
 * tasks and signatures are reported back by the chapters and land in two maps, from which `store`
 * writes them. The percentage and the passed test are fixed in `open` and read while the stages
 * are made, so they have to be set before `#show` runs.
 */
import { curriculumName } from '../core/languages/curriculumName';
import { texts } from '../core/languages/languages';
import type { Database } from '../database/Database';
import type { StageProgress } from '../database/students/curriculum';
import { settingsManager } from '../managers/SettingsManager';
import { studentsManager } from '../managers/StudentsManager';
import { studentTasksManager } from '../managers/StudentTasksManager';
import type { StudentFile } from '../model/StudentFile';
import type { StudentFileLicenseChapterSignature } from '../model/StudentFileLicenseChapterSignature';
import type { StudentFileLicenseTask } from '../model/StudentFileLicenseTask';
import { StudyTasksSummarySignature } from '../model/StudyTasksSummarySignature';
import { Button, Component, create, Tab, TabPanel } from '../platform/ui';
import { Hint } from '../ui/Hint';
import { ChapterTasks } from './ChapterTasks';
import { StudySummary } from './StudySummary';
import { DONE, StudyTaskRow } from './StudyTaskRow';
import './StudyTasks.css';

/** On narrower windows, the stages' tabs show no more than their letters. */
const NARROW = 300;

const isHidingDone = () => settingsManager.getUserSetting('hideCompletedStudyTasks') === 1;

/**
 * The course of a student file, stage by stage, with what the student has learnt and signed. Changes are kept until
 * `store`, which the file's editor calls when the teacher confirms.
 */
export class StudyTasks extends Component {
  static override readonly tag: string = 'study-tasks';

  #file!: StudentFile;
  #licenseId: number | undefined;
  #isHiding = isHidingDone();
  /** What the file had done of the course when that was last shown, in percent. */
  #percentage = 0;
  #hasPassed = false;
  #summary!: StudyTasksSummarySignature;
  /** What was changed, by task and by chapter. */
  readonly #tasks = new Map<number, StudentFileLicenseTask>();
  readonly #signatures = new Map<number, StudentFileLicenseChapterSignature>();

  /** Shows the course of a licence category, where it isn't that already; without one, the file's own. */
  async open(file: StudentFile, licenseId = 0): Promise<void> {
    // Before the first load `#licenseId` is undefined, so even 0 gets past this check. Later only
    // a different licence causes a new load.
    if (licenseId === this.#licenseId) return;
    const isFirst = this.#licenseId === undefined;
    const { id } = file;
    // The fields are set only once all three loads have succeeded. If one fails, `#licenseId`
    // keeps its old value, and the same call can try again.
    const [hasPassed, summaries, course] = await Promise.all([
      studentsManager.isStudentPassedTest(id),
      studentTasksManager.loadStudyTasksSummarySignaturesByConfig({
        fields: { conditions: { studentFileId: { equals: id } }, heavy: ['studentSignature', 'professionalSignature'] },
      }),
      studentTasksManager.loadStudyCourse(id, licenseId),
    ]);
    this.#file = file;
    this.#licenseId = licenseId;
    // Counted before `#takeChanges`, so marks that are not stored yet don't enter the percentage.
    const tasks = course.flatMap(({ chapters }) => chapters.flatMap((chapter) => chapter.tasks));
    const done = tasks.filter(({ status }) => status === DONE).length;
    // An empty course gives 0 instead of a division by zero. With 1 of 50 tasks done the result is
    // 2; half-done tasks don't count.
    this.#percentage = tasks.length && Math.round((done / tasks.length) * 100);
    this.#hasPassed = hasPassed;
    this.#summary = summaries.first() ?? new StudyTasksSummarySignature({ studentFileId: id });
    // After a change of licence all tasks are shown at first, whatever the setting says.
    if (!isFirst) this.#isHiding = false;
    this.#takeChanges(course);
    this.#show(course, isFirst);
  }

  /** Stores what was changed here. */
  async store(db: Database): Promise<void> {
    // A map holds one record for each task, so a task that was changed several times is written
    // once, in its last state.
    await db.saveStudentFileLicenseTasks([...this.#tasks.values()]);
    await db.saveStudentFileLicenseChapterSignatures([...this.#signatures.values()]);
    // The summary is written only if the course was complete when loaded and its component is
    // really there, which needs the last stage to have been made.
    if (this.#percentage === 100 && this.down(StudySummary)) await db.saveStudyTasksSummarySignature(this.#summary);
  }

  /** What was changed before the course was loaded anew stays so. */
  #takeChanges(course: readonly StageProgress[]): void {
    for (const progress of course.flatMap(({ chapters }) => chapters)) {
      // The changed record itself takes the place of the loaded one, so further edits in the new
      // row go to the record that `store` will write.
      progress.tasks = progress.tasks.map((task) => this.#tasks.get(task.licenseTaskId) ?? task);
      progress.signature = this.#signatures.get(progress.chapter.id) ?? progress.signature;
    }
  }

  #show(course: readonly StageProgress[], isFirst: boolean): void {
    const t = texts().editStudentFile;
    const isUndone = ({ chapters }: StageProgress) =>
      chapters.some(({ tasks }) => tasks.some(({ status }) => status !== DONE));
    const signatures = course.flatMap(({ chapters }) => chapters.map(({ signature }) => signature?.signature));
    // The first chapter signature that isn't empty, in the order of the course, or else the
    // student's from the summary.
    const general = signatures.find(Boolean) || this.#summary.studentSignature;

    this.down(TabPanel)?.destroy();
    this.replaceChildren(
      <p class="study-tasks-progress">
        {`${t.studyTasksComplete_Label_1}${this.#percentage}%${t.studyTasksComplete_Label_2}`}
      </p>,
    );
    if (!course.length) {
      this.append(<Hint text="אין מטלות לימוד לרשיון הזה" />);
      return;
    }
    const toggle = create(Button, {
      look: 'plain',
      icon: 'Hide',
      class: 'show-hide-undone-tasks',
      ariaLabel: 'הסתר מטלות שבוצעו',
      pressed: this.#isHiding,
      onTap: () => {
        this.#isHiding = !this.#isHiding;
        toggle.pressed = this.#isHiding;
        this.#hideDone();
      },
    });
    // If every stage is done, the search gives -1, which becomes 0, and the first tab opens.
    this.append(
      <TabPanel active={isHidingDone() ? Math.max(0, course.findIndex(isUndone)) : 0} extra={toggle}>
        {course.map((progress) => {
          // Only the course that was loaded first ends with the summary. After a change of licence
          // there is none, so `store` leaves the summary out as well.
          const isLast = isFirst && progress === course.at(-1);
          const { name } = curriculumName(t, 'Stages', progress.stage.id) ?? progress.stage;
          return (
            <Tab
              title={innerWidth > NARROW ? name : name.replace('שלב', '').trim()}
              fill={() => this.#makeStage(progress, general, isLast)}
              onActivate={() => this.#hideDone()}
            />
          );
        })}
      </TabPanel>,
    );
    this.#hideDone();
  }

  #makeStage({ stage, chapters }: StageProgress, general: string, isLast: boolean) {
    const { description } = curriculumName(texts().editStudentFile, 'Stages', stage.id) ?? stage;
    const isComplete = this.#percentage === 100;
    return [
      <p class="stage-description">{description}</p>,
      ...chapters.map((progress) => {
        // After the driving test one signature stands for all; before it, the summary's for one that was taken back.
        const isEmptied = progress.signature?.signature === '' && !this.#signatures.has(progress.chapter.id);
        // Example: the test isn't passed and the summary is signed. A chapter whose signature was
        // taken back earlier shows the summary's, while one that was never signed gets nothing.
        // Below 100% none of this applies. Once the test is passed and there is such a signature,
        // the chapter can't be signed any more.
        const standIn = this.#hasPassed ? general : isEmptied ? this.#summary.studentSignature : '';
        const generalSignature = isComplete ? standIn : '';
        return (
          <ChapterTasks
            studentFileId={this.#file.id}
            progress={progress}
            generalSignature={generalSignature}
            isSignable={this.#file.active === 1 && !(this.#hasPassed && generalSignature)}
            onTaskDetailsChanged={(task) => this.#tasks.set(task.licenseTaskId, task)}
            onSigned={(signature) => this.#signatures.set(signature.licenseChapterId, signature)}
          />
        );
      }),
      isLast && (
        <StudySummary
          file={this.#file}
          summary={this.#summary}
          isComplete={isComplete}
          isChanged={() => this.#tasks.size + this.#signatures.size > 0}
        />
      ),
      <Hint text="לחיצה ארוכה על תאריך משנה אותו, ועל מסגרת החתימה מסמנת את כל הפרק" />,
    ];
  }

  /**
   * Has to run again whenever a tab is activated, since its rows may have been made after the last
   * call. Marking a task doesn't call it from here, so a row just marked as done doesn't vanish
   * under the teacher's hand.
   */
  #hideDone(): void {
    for (const row of this.all(StudyTaskRow)) row.hidden = this.#isHiding && row.task.status === DONE;
  }
}
