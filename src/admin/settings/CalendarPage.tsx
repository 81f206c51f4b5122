/*
 * Builds the calendar tab: working hours, what is hidden, font sizes, automatic completion, tests
 * and holidays. Fields named after a setting are filled and read by SettingsPage. The holiday
 * checkboxes are the exception: they are ticked from one JSON setting while the fields are made,
 * and read gathers them into that setting again. refusal works on the result of read, so it judges
 * the same values that would be stored.
 */
import { type Texts, texts } from '../../core/languages/languages';
import { getDataForSelectFromStore } from '../../core/selectOptions';
import type { UserSettingKey } from '../../core/userSettings';
import { clientsManager } from '../../managers/ClientsManager';
import { holidaysManager } from '../../managers/HolidaysManager';
import { type SettingValues, settingsManager } from '../../managers/SettingsManager';
import { Holiday } from '../../model/Holiday';
import {
  alert,
  Button,
  CheckboxField,
  type Config,
  FieldSet,
  NumberField,
  SelectField,
  SpinnerField,
  ToggleField,
} from '../../platform/ui';
import type { Refusal } from '../../ui/refuse';
import { run } from '../../ui/run';
import { EntryTypeField } from './EntryTypeField';
import { SettingsPage } from './SettingsPage';
import { TimeOfDayField } from './TimeOfDayField';

/** The settings that the language tables have a label for. */
type Labelled = {
  /**
   * Maps a key to itself if the texts have an entry named after it with _label, and to never
   * otherwise; indexing by all keys then leaves the union of those that passed. A setting without
   * such a label is thus refused by the compiler when it is given to toggles or spinners.
   */
  [K in UserSettingKey]: `${K}_label` extends keyof Texts['settings'] ? K : never;
}[UserSettingKey];

/**
 * The position becomes the stored value, counted from 0: numbered('a', 'b') gives a the value 0
 * and b the value 1. Reordering the arguments, or inserting one before the end, would change the
 * meaning of values already stored.
 */
const numbered = (...names: string[]) => names.map((text, value) => ({ text, value }));

async function reloadHolidays(): Promise<void> {
  // Becomes true only when the manager reports success, so if run ends normally although its
  // callback failed, the failure message is shown.
  let isDone = false;
  await run(async () => {
    isDone = await holidaysManager.reloadHolidays();
  });
  if (isDone) await alert('הצלחה', 'החגים, המועדים והחופשות עודכנו בהצלחה');
  else await alert('כשלון', 'עדכון החגים, המועדים והחופשות נכשל, נסה שוב');
}

/** What the calendar, the lists and the student's card show, and how. */
export class CalendarPage extends SettingsPage {
  static override readonly tag: string = 'calendar-page';

  protected override async makeFields() {
    // Only clients whose isActive is 1 are loaded, so they alone become options of
    // internalTestsClient.
    const clients = await clientsManager.loadClientsByConfig({
      associations: { person: {} },
      fields: { conditions: { isActive: { equals: 1 } } },
    });
    const t = texts().settings;
    const toggles = (...names: Labelled[]) =>
      names.map((name) => <ToggleField name={name} label={t[`${name}_label`]} />);
    // The bounds are spread over every spinner named in one call, so settings that need other
    // limits need a call of their own.
    const spinners = (bounds: Config<SpinnerField>, ...names: Labelled[]) =>
      names.map((name) => <SpinnerField name={name} label={t[`${name}_label`]} {...bounds} />);
    // Shared lower bound and step of the font sizes; each use adds its own maximum, 250 for
    // calendar entries and 160 for the lists.
    const percent = { minValue: 60, stepValue: 5 };
    // The setting is a JSON array kept as text. Text that can't be parsed throws here, before any
    // field exists, so the page doesn't count as open and makes its fields anew at the next
    // attempt.
    const shownTypes: unknown[] = JSON.parse(settingsManager.getUserSetting('calendarHolidayTypes'));
    // These boxes have no setting name, so fill passes over them. The tick is set here once, and
    // option carries the type that read collects.
    const holidays = (label: string, type: number) => (
      <CheckboxField label={label} option={type} value={shownTypes.includes(type)} />
    );
    return [
      <FieldSet title={t.showHours_title}>
        <TimeOfDayField name="startHour" label={t.startHour_label} />
        <TimeOfDayField name="finishHour" label={t.finishHour_label} isEnd />
        {spinners({ minValue: 5, maxValue: 1000, stepValue: 5, defaultValue: 40 }, 'calendarDefaultRowInterval')}
        {spinners({ minValue: 0, maxValue: 1000, stepValue: 5 }, 'calendarMinutesIntervalAfterEntry')}
      </FieldSet>,
      <FieldSet title={t.entries_title}>
        {toggles(
          'hideCancelledEntries',
          'hideCancelledTests',
          'dailyHideReceiptsInvoices',
          'dailyHideExpenses',
          'dailyHideIncomes',
          'dailyHideDiscountsDebits',
          'dailyHidePrices',
          'dailyHideBalances',
        )}
        {spinners({ ...percent, maxValue: 250 }, 'calendarEntryFontSize')}
      </FieldSet>,
      <FieldSet title={t.autoDone_title} instructions={t.autoDone_instructions}>
        {spinners(
          { minValue: 0, maxValue: 1000 },
          'numOfMinutesForAutoDoneLessons',
          'numOfMinutesForAutoDoneInternalTests',
          'numOfMinutesForAutoDoneTests',
          'numOfMinutesForAutoDoneTheories',
        )}
      </FieldSet>,
      <FieldSet>
        {spinners(
          { ...percent, maxValue: 160 },
          'cardFontSize',
          'studentsListFontSize',
          'workSummeryFontSize',
          'weeklyFontSize',
        )}
        {toggles(
          'studentCardHideCancelledEntries',
          'studentCardHideCancelledAndChargedEntries',
          'showStudentsBirthdays',
          'showInactiveStudentsBirthdays',
          'usedStudyTasks',
          'hideCompletedStudyTasks',
          'hideDateStudyTasks',
          'showHebrewDate',
          'doubleLessonByTime',
        )}
        <EntryTypeField name="defaultCreateEntry" label={t.defaultCreateEntry_label} />
      </FieldSet>,
      <FieldSet title={t.newCalendar_title}>
        <SelectField
          name="weeklyFirstDayOfWeek"
          label={t.weeklyFirstDayOfWeek_label}
          options={numbered(
            t.weeklyFirstDayOfWeek_option1_text,
            t.weeklyFirstDayOfWeek_option2_text,
            t.weeklyFirstDayOfWeek_option3_text,
            t.weeklyFirstDayOfWeek_option4_text,
            t.weeklyFirstDayOfWeek_option5_text,
            t.weeklyFirstDayOfWeek_option6_text,
            t.weeklyFirstDayOfWeek_option7_text,
          )}
        />
        {spinners({ minValue: 4, maxValue: 7 }, 'weeklyNumberOfDaysToShow')}
        {spinners({ minValue: 0, maxValue: 60, stepValue: 5 }, 'dailyHideSlotsShorterThan')}
        <SelectField
          name="calendarLessonCalculationMethod"
          label={t.calendarLessonCalculationMethod_label}
          options={numbered(
            t.calendarLessonCalculationMethod_option1_text,
            t.calendarLessonCalculationMethod_option2_text,
            t.calendarLessonCalculationMethod_option3_text,
          )}
        />
        <SelectField
          name="weeklyStudentNameToShow"
          label={t.weeklyStudentNameToShow_label}
          options={numbered(
            t.weeklyStudentNameToShow_option1_text,
            t.weeklyStudentNameToShow_option2_text,
            t.weeklyStudentNameToShow_option3_text,
            t.weeklyStudentNameToShow_option4_text,
          )}
        />
      </FieldSet>,
      <FieldSet title={t.internalTests_title}>
        <NumberField name="internalTestsSum" label={t.internalTestsSum_lable} />
        <NumberField name="testOtherStudentsSum" label={t.testOtherStudentsSum_lable} />
        <SelectField
          name="internalTestsClient"
          label={t.internalTestsClient_lable}
          placeholder="בחר"
          options={getDataForSelectFromStore(clients, (client) => client.getFormattedName())}
        />
        <NumberField name="testOtherStudentsDuration" label={t.testOtherStudentsDuration_label} />
      </FieldSet>,
      <FieldSet title={t.holidays_title}>
        <div class="field-set-buttons">
          <Button text={t.reloadHolidaysButton_text} icon="action" onTap={() => void reloadHolidays()} />
        </div>
        {holidays(t.typeJewish_label, Holiday.TYPE_JEWISH)}
        {holidays(t.typeIsraeli_label, Holiday.TYPE_ISRAELI)}
        {holidays(t.typeMuslim_label, Holiday.TYPE_MUSLIM)}
        {holidays(t.typeChristian_label, Holiday.TYPE_CHRISTIAN)}
        {holidays(t.typeAllSchool_label, Holiday.TYPE_ALL_SCHOOL)}
        {holidays(t.typeHighSchool_label, Holiday.TYPE_HIGH_SCHOOL)}
      </FieldSet>,
    ];
  }

  override refusal(): Refusal | undefined {
    const { startHour, finishHour } = this.read();
    // Equal hours are refused as well: 8 and 8 fail, 8 and 20 pass. A value that isn't a number
    // becomes NaN, for which the comparison is false, so it is refused too.
    if (Number(finishHour) > Number(startHour)) return undefined;
    return { message: 'שעת הסיום צריכה להיות אחרי שעת ההתחלה', field: 'finishHour' };
  }

  /**
   * SettingsPage calls this both for its snapshot after filling and for finding changes, so the
   * holiday types take part in both. The snapshot follows the order of the boxes, not that of the
   * stored array: a stored list in another order is no change until a tick changes. A stored type
   * that has no box is dropped once the list is stored again.
   */
  override read(): SettingValues {
    // Takes every ticked CheckboxField of the page, so a checkbox added for another purpose would
    // end up among the holiday types.
    const ticked = this.all(CheckboxField).filter(({ checked }) => checked);
    // Kept as text because changes compares with !==, and two arrays with the same content would
    // always differ.
    return { ...super.read(), calendarHolidayTypes: JSON.stringify(ticked.map(({ option }) => option)) };
  }
}
