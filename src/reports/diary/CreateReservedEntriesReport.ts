/*
 * Asks for one date and sends the report on entries that are still reservations up to it. The rest
 * of the course comes from `ReportScreen`.
 */
import { controllerEvents } from '../../core/events/controllerEvents';
import { reportsManager } from '../../managers/ReportsManager';
import { addDays, today } from '../../platform/DateUtils';
import { create } from '../../platform/ui/Component';
import { FieldSet } from '../../platform/ui/fields/FieldSet';
import { dayField } from '../choices/dates';
import { ReportScreen } from '../ReportScreen';

export class CreateReservedEntriesReport extends ReportScreen {
  static override readonly tag: string = 'reserved-entries-report';
  protected override readonly heading = 'דו"ח ארועים בסטטוס הזמנה';
  protected override readonly sent = controllerEvents.ReservedEntriesReportSent;

  /**
   * Starts at yesterday, so today's entries are left out unless the user moves the date.
   */
  protected override readonly choices = { until: dayField('עד לתאריך', addDays(today(), -1)) };

  /**
   * Replaces the cards of the base class, which would hold the field without the instructions.
   */
  protected override arrange() {
    return [create(FieldSet, { instructions: 'אנא הזן את הפרטים לעיל', children: this.choices.until })];
  }

  protected override send() {
    return reportsManager.sendReservedEntries(this.choices.until.date);
  }
}
