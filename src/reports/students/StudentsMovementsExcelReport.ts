/*
 * Requests an Excel report of student movements for chosen teachers, vehicles, types and statuses
 * over a range of dates. Four of the choices start from user settings and are handed back by
 * remembered under the same keys. Before sending, prepare settles whether the school gets a copy
 * and keeps the answer in #sendToSchool, which send then puts into the request, so prepare has to
 * finish first.
 */
import { controllerEvents } from '../../core/events/controllerEvents';
import { validateEmailFormat } from '../../core/Validation';
import { reportsManager } from '../../managers/ReportsManager';
import type { Progress } from '../../managers/reports/send';
import { settingsManager } from '../../managers/SettingsManager';
import { addDays } from '../../platform/DateUtils';
import { create } from '../../platform/ui/Component';
import { SpinnerField } from '../../platform/ui/fields/NumberField';
import { ToggleField } from '../../platform/ui/fields/ToggleField';
import { confirm } from '../../platform/ui/messageBox';
import { DateRangeFieldSet } from '../../ui/DateRangeFieldSet';
import { thisDayIn } from '../choices/dates';
import { pickMovementTypes, pickStatuses } from '../choices/movements';
import { pickActiveVehicles, pickTeachers } from '../choices/pickers';
import { ReportScreen } from '../ReportScreen';

/**
 * The filters are stored as JSON text, such as "[1,3]" for kinds 1 and 3. The cast checks nothing,
 * and text that isn't valid JSON throws while the fields are being created.
 */
const stored = (key: 'studentsMovementsExcelMovementsFilter' | 'studentsMovementsExcelStatusFilter') =>
  JSON.parse(settingsManager.getUserSetting(key)) as number[];

export class StudentsMovementsExcelReport extends ReportScreen {
  static override readonly tag: string = 'students-movements-excel-report';
  protected override readonly heading = 'פירוט תנועות תלמידים';
  protected override readonly sent = controllerEvents.StudentsMovementsExcelReportSent;

  /**
   * Written by prepare and read by send; false until the user agrees to the extra copy.
   */
  #sendToSchool = false;

  protected override readonly choices = {
    dates: create(DateRangeFieldSet, { title: 'תאריכים', from: new Date(), to: thisDayIn(1) }),
    teachers: pickTeachers(),
    vehicles: pickActiveVehicles(),
    types: pickMovementTypes(stored('studentsMovementsExcelMovementsFilter')),
    statuses: pickStatuses(stored('studentsMovementsExcelStatusFilter')),
    showPrice: create(ToggleField, {
      label: 'הצג מחירים',
      value: settingsManager.getUserSetting('studentsMovementsExcelShowPrice'),
    }),
    maxLessons: create(SpinnerField, {
      label: 'כמות שיעורים מקסימלית',
      minValue: 0,
      maxValue: 1000,
      value: settingsManager.getUserSetting('studentsMovementsExcelNumOfLessons'),
    }),
  };

  /**
   * Mirrors what the fields read at the start: the two filters are turned back into JSON text for
   * `stored`, while the toggle and the lesson count are kept as raw values. A change of format has
   * to be made on both sides.
   */
  protected override remembered() {
    const { types, statuses, showPrice, maxLessons } = this.choices;
    return {
      studentsMovementsExcelMovementsFilter: JSON.stringify(types.kinds),
      studentsMovementsExcelStatusFilter: JSON.stringify(statuses.kinds),
      studentsMovementsExcelShowPrice: showPrice.value,
      studentsMovementsExcelNumOfLessons: maxLessons.value,
    };
  }

  protected override async prepare() {
    // The question is asked only when the school's address is valid; otherwise the result is false
    // without a dialog. Assigning on every run keeps an earlier yes from carrying over to the next
    // sending.
    this.#sendToSchool =
      validateEmailFormat(settingsManager.getUserSetting('schoolEmail')) &&
      (await confirm('תנועות תלמידים', 'האם לשלוח גם לבית ספר?'));
  }

  protected override send(onProgress: Progress) {
    const { dates, teachers, vehicles, types, statuses, showPrice, maxLessons } = this.choices;
    // The finish day is moved on by one, as in the single-student movements report: a finish of 31
    // May is sent as 1 June.
    const { start: from, finish } = dates.span;
    // The toggle's number becomes a boolean here, unlike in remembered, which saves it as it is.
    const request = {
      movementTypes: types.kinds,
      statuses: statuses.kinds,
      from,
      to: addDays(finish, 1),
      showPrice: showPrice.value === 1,
      maxLessons: maxLessons.value,
      teacherIds: teachers.ids,
      vehicleIds: vehicles.ids,
      sendToSchool: this.#sendToSchool,
    };
    return reportsManager.createStudentsMovementsExcelReport(request, onProgress);
  }
}
