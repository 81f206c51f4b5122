/*
 * Makes the bookkeeping files for a past period and then shows what they hold. check turns away a
 * period that isn't over, send asks for the files and keeps their summary in #summary, and
 * conclude shows that summary once the screen's own ending is done.
 */
import { controllerEvents } from '../../core/events/controllerEvents';
import { reportsManager } from '../../managers/ReportsManager';
import type { OpenFormatSummary } from '../../managers/reports/moneyReports';
import { FAILED, type ReportResult } from '../../managers/reports/send';
import { addDays, today } from '../../platform/DateUtils';
import { create } from '../../platform/ui/Component';
import { DateRangeFieldSet } from '../../ui/DateRangeFieldSet';
import type { Refusal } from '../../ui/refuse';
import { ReportScreen } from '../ReportScreen';
import { showOpenFormatSummary } from './openFormatSummary';

/** The first day of this year, or of the one some years on. */
const startOfYear = (years = 0) => new Date(today().getFullYear() + years, 0);

/** The school's bookkeeping for the tax authority. */
export class CreateOpenFormat extends ReportScreen {
  static override readonly tag: string = 'open-format';
  protected override readonly heading = 'ממשק פתוח';
  protected override readonly sent = controllerEvents.OpenFormatSent;

  /**
   * Set by send only when there is a summary; conclude shows nothing as long as it is undefined.
   */
  #summary: OpenFormatSummary | undefined;

  /**
   * Starts with the whole of last year: in 2026 that is 1 January 2025 up to 1 January 2026 less a
   * day, 31 December 2025.
   */
  protected override readonly choices = {
    dates: create(DateRangeFieldSet, {
      title: 'תאריכים',
      from: startOfYear(-1),
      to: addDays(startOfYear(), -1),
    }),
  };

  /** The day must be over: its last documents belong to it. */
  protected override check(): Refusal | undefined {
    const { start, finish } = this.choices.dates.span;
    // The span finishes at the end of its last day, so choosing today is refused as well.
    if (finish > new Date()) return 'תאריך סיום אינו יכול להיות עתידי';
    if (start > new Date()) return 'תאריך התחלה אינו יכול להיות עתידי';
    return super.check();
  }

  protected override async send(): Promise<ReportResult> {
    const { start, finish } = this.choices.dates.span;
    // There are three outcomes: false when no files could be made, null when they were made but
    // the summary wasn't sent, or else the summary.
    const summary = await reportsManager.createOpenFormat(start, finish);
    if (summary === false) return { ...FAILED, message: 'לא ניתן ליצור את הממשק. אנא בדוק חיבור לאינטרנט' };
    if (summary === null) {
      const message = 'הקבצים הופקו אך לא נשלח דוח סיכום אם אינך מעונין בדוח אנא בצע את התהליך שוב';
      return { ...FAILED, message };
    }
    this.#summary = summary;
    return true;
  }

  protected override async conclude(): Promise<void> {
    // Comes first, so that the report screen has closed before the summary's panel opens.
    await super.conclude();
    if (this.#summary) showOpenFormatSummary(this.#summary);
  }
}
