/*
 * Words a backup's age and flags an old one for BackupButton, and on success changes the text and
 * stops the blinking.
 */
import { BackupButton } from '../BackupButton';

const DAY = 24 * 60 * 60_000;
const TOO_OLD = 3;

/** Says in words how old the latest backup is. */
export class BackupLine extends BackupButton {
  static override readonly tag: string = 'calendar-oneday-backup';

  protected override describeAge(backup: Date, now: Date): { text: string; isOld: boolean } {
    // Counts full 24-hour spans: 30 hours give 1, worded as yesterday. Three days are not yet old,
    // four are.
    const days = Math.floor((now.getTime() - backup.getTime()) / DAY);
    const age = ['היום', 'אתמול'][days] ?? `לפני ${days} ימים`;
    return { text: `גיבוי אחרון התבצע ${age}`, isOld: days > TOO_OLD };
  }

  protected override showSuccess(): void {
    this.text = 'גיבוי הצליח';
    this.classList.remove('blink');
  }
}
