/*
 * Reports on internal tests of other students, narrowed by period, professionals and licences and
 * sorted by date or teacher. The choices start with the period from the first of this month to
 * today. `send` gathers their current values into one request for the reports manager, while
 * `arrange` only touches up the layout that the base class makes.
 */
import { controllerEvents } from '../../core/events/controllerEvents';
import { reportsManager } from '../../managers/ReportsManager';
import type { License } from '../../model/License';
import type { Professional } from '../../model/Professional';
import { today } from '../../platform/DateUtils';
import { create } from '../../platform/ui/Component';
import { SelectField } from '../../platform/ui/fields/SelectField';
import { SelectionFieldSet } from '../../ui/SelectionFieldSet';
import { licenses, professionals } from '../../ui/selections';
import { OptionalPeriodFieldSet } from '../choices/OptionalPeriodFieldSet';
import { ReportScreen } from '../ReportScreen';

/**
 * With no day given, `Date` takes the first at local midnight: on 17 March this gives 1 March,
 * 00:00.
 */
const startOfMonth = () => new Date(today().getFullYear(), today().getMonth());

export class TestsOtherStudentsReport extends ReportScreen {
  static override readonly tag: string = 'tests-other-students-report';
  protected override readonly heading = 'דוח מבחנים פנימיים (ת.אחרים)';
  protected override readonly sent = controllerEvents.TestsOtherStudentsReportSent;

  protected override readonly choices = {
    dates: create(OptionalPeriodFieldSet, { title: 'תאריך מבחן פנימי', from: startOfMonth(), to: today() }),
    professionals: create(SelectionFieldSet<Professional>, { selection: { ...professionals, title: 'מורים' } }),
    licenses: create(SelectionFieldSet<License>, { selection: licenses }),
    sortBy: create(SelectField<'date' | 'teacher'>, {
      label: 'מיין לפי',
      options: [
        { value: 'date', text: 'תאריך' },
        { value: 'teacher', text: 'מורה' },
      ],
    }),
  };

  protected override arrange() {
    const cards = super.arrange();
    // The title goes to whichever card the base class puts last, so it depends on that order. The
    // `!` claims there is at least one card; an empty arrangement would throw here.
    cards.at(-1)!.title = 'מיון';
    return cards;
  }

  protected override send() {
    // These locals hide the imported selections of the same names; inside this method they are the
    // user's choices. If no sort order has been picked, the request falls back to `date`.
    const { dates, professionals, licenses, sortBy } = this.choices;
    return reportsManager.testsOtherStudentsReport({
      licenseIds: licenses.ids,
      professionalIds: professionals.ids,
      period: dates.period,
      sortBy: sortBy.value ?? 'date',
    });
  }
}
