/*
 * Requests a report of student balances as of a chosen day, filtered by teachers and by active or
 * inactive students, with switches for credit and zero balances. The sort order starts from a user
 * setting and is offered back under the same key through remembered, while the other choices start
 * afresh with each screen.
 */
import { controllerEvents } from '../../core/events/controllerEvents';
import { reportsManager } from '../../managers/ReportsManager';
import type { BalancesRequest } from '../../managers/reports/studentLists';
import { settingsManager } from '../../managers/SettingsManager';
import { create } from '../../platform/ui/Component';
import { RadioFieldSet } from '../../platform/ui/fields/RadioFieldSet';
import { ToggleField } from '../../platform/ui/fields/ToggleField';
import { dayField } from '../choices/dates';
import { pickTeachers } from '../choices/pickers';
import { ReportScreen } from '../ReportScreen';

/**
 * Local codes for the student options. They are compared in send and never leave this file, since
 * the request carries two booleans instead.
 */
const [ALL, ACTIVE, INACTIVE] = [0, 1, 2];

export class CreateStudentsNegBalanceReport extends ReportScreen {
  static override readonly tag: string = 'students-neg-balance-report';
  protected override readonly heading = 'דו"ח יתרות תלמידים';
  protected override readonly sent = controllerEvents.StudentsNegBalanceReportSent;
  protected override readonly confirmation = 'דו"ח יתרות תלמידים נשלח';

  /**
   * The stored sort order is only cast to the expected type, not checked, so the setting has to
   * hold one of the three option values for an option to match.
   */
  protected override readonly choices = {
    teachers: pickTeachers(),
    date: dayField('יתרה לתאריך', new Date()),
    sortBy: create(RadioFieldSet<BalancesRequest['sortBy']>, {
      title: 'מיין לפי',
      instructions: 'אנא הזן את הפרטים לעיל',
      options: [
        { value: 'firstName', text: 'שם פרטי' },
        { value: 'lastName', text: 'שם משפחה' },
        { value: 'balance', text: 'סכום' },
      ],
      value: settingsManager.getUserSetting('studentsNegBalanceReportSortBy') as BalancesRequest['sortBy'],
    }),
    students: create(RadioFieldSet<number>, {
      title: 'תלמידים',
      options: [
        { value: ALL, text: 'כולם' },
        { value: ACTIVE, text: 'פעילים' },
        { value: INACTIVE, text: 'לא פעילים' },
      ],
    }),
    credit: create(ToggleField, { label: 'האם להציג יתרות זכות?' }),
    zero: create(ToggleField, { label: 'האם להציג יתרות 0?' }),
  };

  /**
   * The key must stay the same as the one read for the sortBy field above, or the saved order
   * would not be picked up by the next screen.
   */
  protected override remembered() {
    return { studentsNegBalanceReportSortBy: this.choices.sortBy.value };
  }

  protected override send() {
    // The two include flags are each defined by what they exclude. ALL gives true and true, ACTIVE
    // gives true and false, INACTIVE gives false and true, so they can't both be false. The
    // toggles hold numbers, and only 1 counts as on.
    const { teachers, date, sortBy, students, credit, zero } = this.choices;
    return reportsManager.sendStudentsNegBalanceReport({
      teacherIds: teachers.ids,
      date: date.date,
      sortBy: sortBy.value,
      showCredit: credit.value === 1,
      showZero: zero.value === 1,
      includeActive: students.value !== INACTIVE,
      includeInactive: students.value !== ACTIVE,
    });
  }
}
