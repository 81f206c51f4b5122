/*
 * Lets the user choose a date, active vehicles and active agreements, and sends a report on the
 * test candidates who match. `send` reads the choices once, loads the students by them, and hands
 * the same filters to the reports manager together with the students found. If nobody matches, it
 * returns an error result and the manager is not called.
 */
import { controllerEvents } from '../../core/events/controllerEvents';
import { agreementsManager } from '../../managers/AgreementsManager';
import { reportsManager } from '../../managers/ReportsManager';
import type { ReportResult } from '../../managers/reports/send';
import { studentsManager } from '../../managers/StudentsManager';
import type { Agreement } from '../../model/Agreement';
import { today } from '../../platform/DateUtils';
import { create } from '../../platform/ui/Component';
import { SelectionFieldSet } from '../../ui/SelectionFieldSet';
import { agreements, type Selection } from '../../ui/selections';
import { dayField } from '../choices/dates';
import { pickActiveVehicles } from '../choices/pickers';
import { ReportScreen } from '../ReportScreen';

/**
 * The spread makes a new object, so the narrower `load` stays in this report and the shared
 * `agreements` selection keeps its own.
 */
const activeAgreements: Selection<Agreement> = {
  ...agreements,
  load: () => agreementsManager.loadAgreementsByConfig({ fields: { conditions: { isActive: { equals: 1 } } } }),
};

export class TestCandidatesStudentsReport extends ReportScreen {
  static override readonly tag: string = 'test-candidates-students-report';
  protected override readonly heading = 'דוח מועמדים לטסט';
  protected override readonly sent = controllerEvents.TestCandidatesStudentsReportSent;
  protected override readonly confirmation = 'דו"ח נשלח';

  /**
   * Set up for each instance, so `today()` is the day this screen was created, not the day the
   * module was loaded.
   */
  protected override readonly choices = {
    date: dayField('לתאריך', today()),
    vehicles: pickActiveVehicles(),
    agreements: create(SelectionFieldSet<Agreement>, { selection: activeAgreements, showsSingle: true }),
  };

  protected override async send(): Promise<ReportResult> {
    const date = this.choices.date.date;
    const [vehicleIds, agreementIds] = [this.choices.vehicles.ids, this.choices.agreements.ids];
    const students = await studentsManager.loadTestCandidatesStudents(date, null, vehicleIds, agreementIds);
    // An empty result is an ordinary answer here, so it is returned as a title and message instead
    // of being thrown.
    if (!students.length) return { title: 'שגיאה', message: 'אין תלמידים בנתונים המבוקשים' };
    return reportsManager.sendTestCandidatesStudents({ date, vehicleIds, agreementIds, students });
  }
}
