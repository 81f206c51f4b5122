/*
 * Reports on tests by vehicles, teachers and period, with toggles for the extra columns to show.
 * The `request` getter turns the choices into one request, and `send` passes it to the reports
 * manager. Subclasses can reuse both the choices and the getter and override only where the
 * request goes.
 */
import { controllerEvents } from '../../core/events/controllerEvents';
import { reportsManager } from '../../managers/ReportsManager';
import type { TestsRequest } from '../../managers/reports/testReports';
import { today } from '../../platform/DateUtils';
import { create } from '../../platform/ui/Component';
import { OptionalPeriodFieldSet } from '../choices/OptionalPeriodFieldSet';
import { pickTeachers, pickVehicles } from '../choices/pickers';
import { TogglesFieldSet } from '../choices/TogglesFieldSet';
import { ReportScreen } from '../ReportScreen';

/**
 * Day 0 of the next month is the last day of this one: on 10 February 2024 this gives 29 February.
 * In December month 12 rolls over into January, whose day 0 is 31 December.
 */
const endOfMonth = () => new Date(today().getFullYear(), today().getMonth() + 1, 0);

export class TestsReport extends ReportScreen {
  static override readonly tag: string = 'tests-report';
  /**
   * Typed as `string` because a readonly field would otherwise take this very text as its type,
   * and a subclass could not set another heading.
   */
  protected override readonly heading: string = 'דוח טסטים';
  protected override readonly sent = controllerEvents.TestsReportSent;

  protected override readonly choices = {
    vehicles: pickVehicles(),
    teachers: pickTeachers(),
    dates: create(OptionalPeriodFieldSet, { title: 'תאריך טסט', from: today(), to: endOfMonth() }),
    columns: create(TogglesFieldSet<keyof TestsRequest['columns']>, {
      title: 'רשומות',
      labels: {
        includeNumOfLesson: 'הצג מספר שיעורים',
        includePrice: 'הצג סכום',
        includeBalance: 'הצג יתרה',
        includeReservationBalance: 'הצג יתרה כולל הזמנות',
      },
    }),
  };

  /**
   * Worked out at each access, so it reflects the choices at the moment of sending.
   */
  protected get request(): TestsRequest {
    const { vehicles, teachers, dates, columns } = this.choices;
    return { vehicleIds: vehicles.ids, teacherIds: teachers.ids, period: dates.period, columns: columns.value };
  }

  protected override send() {
    return reportsManager.testsReport(this.request);
  }
}
