/*
 * Lists the students without an event since a day counted back from today. The number of days
 * comes from a spinner field and is kept as a user setting. This class supplies the settings, the
 * period field, the title and the query; the rest is inherited from IdleStudentsQuery.
 */
import { settingsManager } from '../../managers/SettingsManager';
import { studentsManager } from '../../managers/StudentsManager';
import { addDays, today, toSeconds } from '../../platform/DateUtils';
import { create, SpinnerField } from '../../platform/ui';
import { IdleStudentsQuery } from './IdleStudentsQuery';

/** Who has had nothing at all for a number of days. */
export class StudentsWithoutEventQuery extends IdleStudentsQuery {
  static override readonly tag: string = 'students-without-event-query';

  protected override readonly settings = {
    order: 'studentsWithoutEventsSortOrder',
    key: 'studentsWithoutEventsSortType',
  } as const;
  protected override readonly period: SpinnerField = create(SpinnerField, {
    label: 'מספר ימים',
    minValue: 1,
    value: settingsManager.getUserSetting('studentsWithoutEventsNumberDaysFilter'),
    // The refresh doesn't wait for the setting to be saved, as load takes the number from the
    // field itself. An emptied field is saved as 1.
    onChange: (_, days) => {
      void this.run(() => settingsManager.setUserSetting('studentsWithoutEventsNumberDaysFilter', days ?? 1), {
        mask: false,
      });
      void this.refresh();
    },
  });

  protected override build(): void {
    this.title = 'תלמידים ללא ארוע';
  }

  protected override load() {
    // A value of 7 gives the day a week before today, in seconds. An empty field counts as 1 here
    // too.
    return studentsManager.loadStudentsWithoutEventQuery(toSeconds(addDays(today(), -(this.period.value ?? 1))));
  }
}
