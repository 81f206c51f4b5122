/*
 * A calendar button that shows how long ago the school was last backed up and, on a tap, sends a
 * new backup. The time comes from the user setting lastSuccessfulBackupPerformed; the text is
 * worked out again every five minutes and whenever that setting changes, until the button is
 * destroyed. A tap first checks the network, then asks, and only then uploads.
 */
import { eventCentral } from '../core/events/EventCentral';
import { managerEvents } from '../core/events/managerEvents';
import { backupRestoreManager } from '../managers/BackupRestoreManager';
import { settingsManager } from '../managers/SettingsManager';
import { fromSeconds } from '../platform/DateUtils';
import { isPhone } from '../platform/phone/device';
import { Button } from '../platform/ui/Button';
import { mask } from '../platform/ui/Mask';
import { alert, confirm } from '../platform/ui/messageBox';
import { hasNetwork } from '../ui/requireNetwork';
import { run } from '../ui/run';
import { describeBackup } from './backupAge';

const FIVE_MINUTES = 5 * 60_000;

/** Says when the school was last backed up, and does it again. Hidden until there is a first backup. */
export class BackupButton extends Button {
  static override readonly tag: string = 'calendar-backup';

  protected describeAge(backup: Date, now: Date): { text: string; isOld: boolean } {
    return describeBackup(backup, now, isPhone());
  }

  #describe(): void {
    const seconds = settingsManager.getUserSetting('lastSuccessfulBackupPerformed');
    // The setting holds seconds; zero or nothing means there has been no backup yet.
    this.hidden = !seconds;
    const { text, isOld } = this.describeAge(fromSeconds(seconds), new Date());
    this.text = text;
    this.classList.toggle('blink', isOld);
  }

  protected showSuccess(): void {
    this.#describe();
  }

  async #backUp(): Promise<void> {
    if (!(await hasNetwork())) return alert('', 'אין חיבור לאינטרנט');
    if (!(await confirm('גיבוי', 'האם להעלות גיבוי כעת?'))) return;
    // Set after the upload has resolved. The error is caught inside the run, so the failure is
    // told once, below.
    let isSafe = false;
    await run(
      async () => {
        try {
          await backupRestoreManager.sendBackup({
            // Rounded down, so 0.999 still reads 99% and 100% appears only when the whole is sent.
            onUploadProgress: (fraction) => mask(`מעלה... ${Math.floor(fraction * 100)}%`),
          });
          isSafe = true;
        } catch (error) {
          console.error(error);
        }
      },
      { mask: 'מכווץ לפני שליחה' },
    );
    if (isSafe) this.showSuccess();
    else await alert('גיבוי', 'הגיבוי נכשל');
  }

  protected override build(children: Node[]): void {
    this.icon = 'cloud';
    this.look = 'plain';
    this.title = 'גיבוי';
    super.build(children);
  }

  protected override initialize(): void {
    this.#describe();
    this.on('tap', () => void this.#backUp());
    const timer = setInterval(() => this.#describe(), FIVE_MINUTES);
    // Without this the interval would go on updating a button that is gone.
    this.whenDestroyed(() => clearInterval(timer));
    this.whenDestroyed(
      eventCentral.listen(managerEvents.UserSettingChanged, (_, { key }) => {
        if (key === 'lastSuccessfulBackupPerformed') this.#describe();
      }),
    );
  }
}
