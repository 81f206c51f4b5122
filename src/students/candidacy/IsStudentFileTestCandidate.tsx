import { studentsManager, type TestCandidacy } from '../../managers/StudentsManager';
import { toSeconds } from '../../platform/DateUtils';
import { Panel } from '../../platform/ui/Panel';
import { run } from '../../ui/run';
import { drawVerdict } from './verdict';
import './IsStudentFileTestCandidate.css';

const TOO_EARLY = 'ביצע טסט במספר ימים נמוך ממה שהחוק מאפשר';

/** What must hold for the driving test, as it reads when it does and when it doesn't. */
const criteria: readonly [flag: keyof TestCandidacy, met: string, unmet: string][] = [
  ['isActive', 'התלמיד פעיל', 'התלמיד אינו פעיל'],
  ['age', 'בגיל מתאים לטסט', 'בגיל שאינו מתאים לטסט'],
  ['hasTest', 'לא עבר טסט בהצלחה ואין לו טסט בהזמנה', 'עבר טסט בהצלחה או שיש לו טסט בהזמנה'],
  ['waitingDays', `לא ${TOO_EARLY}`, TOO_EARLY],
  ['internalTest', 'עבר מבחן פנימי במידה והיה צריך', 'חסר מבחן פנימי'],
  ['expiredDate', 'התאריכים המתבקשים בתוקף', 'ישנם תאריכים מתבקשים שאינם בתוקף'],
];

/** Shows whether a student may take the driving test now, and what speaks against it. */
export class IsStudentFileTestCandidate extends Panel {
  static override readonly tag: string = 'is-student-file-test-candidate';

  studentFileId = 0;
  /** How the verdict addresses the student. */
  gender: number | undefined;

  protected override build(children: Node[]): void {
    this.title = 'הגשה לטסט';
    this.width = '21.5em';
    super.build(children);
  }

  protected override initialize(): void {
    void run(() => this.#check(), { mask: false });
  }

  async #check(): Promise<void> {
    const candidacy = await studentsManager.isStudentFileIdCandidateTest(this.studentFileId, toSeconds(new Date()));
    this.body.replaceChildren(
      <ul class="test-criteria">
        {criteria.map(([flag, met, unmet]) => (
          <li class={candidacy[flag] ? '' : 'unmet'}>{candidacy[flag] ? met : unmet}</li>
        ))}
      </ul>,
      drawVerdict(candidacy, this.gender),
    );
  }
}
