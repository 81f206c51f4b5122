/*
 * Reports the payments received by one means of payment, over a period and for the chosen teachers
 * and vehicles. The screen starts with the choices of the last time: the fields read user settings
 * when they are created, and remembered gives back the values to store under the same names. The
 * type of payment isn't part of the request; it decides which of three reports send asks for.
 */
import { controllerEvents } from '../../core/events/controllerEvents';
import { reportsManager } from '../../managers/ReportsManager';
import { settingsManager } from '../../managers/SettingsManager';
import { fromSeconds, toSeconds } from '../../platform/DateUtils';
import { create } from '../../platform/ui/Component';
import { RadioFieldSet } from '../../platform/ui/fields/RadioFieldSet';
import { SelectField } from '../../platform/ui/fields/SelectField';
import { DateRangeFieldSet } from '../../ui/DateRangeFieldSet';
import { pickTeachers, pickVehicles } from '../choices/pickers';
import { ReportScreen } from '../ReportScreen';

/** The period of the last time, if there was one. */
function lastPeriod() {
  const from = settingsManager.getUserSetting('paymentsReceivedStartDateFilter');
  const to = settingsManager.getUserSetting('paymentsReceivedFinishDateFilter');
  // One stored end is enough to count as a period. With neither, {} adds nothing to the field
  // set's config, which then falls back on its own dates.
  return from || to ? { from: fromSeconds(from), to: fromSeconds(to) } : {};
}

export class CreatePaymentsReceivedReport extends ReportScreen {
  static override readonly tag: string = 'payments-received-report';
  protected override readonly heading = 'דו"ח הכנסות מאמצעי תשלום';
  protected override readonly sent = controllerEvents.PaymentsReceivedSent;

  /**
   * The settings are read while the instance is being created, so each newly opened screen sees
   * the latest ones.
   */
  protected override readonly choices = {
    type: create(SelectField<number>, {
      label: 'בחר אמצעי תשלום',
      options: [
        { value: 1, text: 'שקים' },
        { value: 2, text: 'כרטיסי אשראי' },
        { value: 3, text: 'אפליקציות' },
      ],
      value: settingsManager.getUserSetting('paymentsReceivedType'),
    }),
    dates: create(DateRangeFieldSet, { title: 'טווח תאריכים', ...lastPeriod() }),
    order: create(RadioFieldSet<number>, {
      title: 'מיון לפי תאריך',
      options: [
        { value: 0, text: 'סדר עולה' },
        { value: 1, text: 'סדר יורד' },
      ],
      value: settingsManager.getUserSetting('paymentsReceivedOrder'),
    }),
    teachers: pickTeachers({ setting: 'paymentsReceivedTeachersFilter' }),
    vehicles: pickVehicles({ setting: 'paymentsReceivedVehiclesFilter' }),
  };

  /**
   * The keys must be those that choices and lastPeriod read, and the dates go back to seconds
   * because lastPeriod takes them as such. Teachers and vehicles are missing here since their
   * pickers were given the names of their own settings.
   */
  protected override remembered() {
    const { type, dates, order } = this.choices;
    return {
      paymentsReceivedType: type.value ?? 1,
      paymentsReceivedOrder: order.value,
      paymentsReceivedStartDateFilter: toSeconds(dates.span.start),
      paymentsReceivedFinishDateFilter: toSeconds(dates.span.finish),
    };
  }

  protected override send() {
    const { type, dates, order, teachers, vehicles } = this.choices;
    const { start: from, finish: to } = dates.span;
    const request = { from, to, order: order.value, teacherIds: teachers.ids, vehicleIds: vehicles.ids };
    // 2 is credit cards and 3 is apps; whatever is left, an empty choice included, is taken as
    // cheques. That agrees with remembered, which stores 1 for an empty choice.
    if (type.value === 2) return reportsManager.sendCreditPaymentsReceivedReport(request);
    if (type.value === 3) return reportsManager.sendAppPaymentsReceivedReport(request);
    return reportsManager.sendChequePaymentsReceivedReport(request);
  }
}
