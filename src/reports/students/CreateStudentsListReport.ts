/*
 * Requests a list of students filtered by teachers, vehicle, status and opening date, with a
 * chosen order and optional address and phone columns. The fields hold the whole state of the
 * screen, and send turns them into one request when it is called.
 */
import { controllerEvents } from '../../core/events/controllerEvents';
import { reportsManager } from '../../managers/ReportsManager';
import { today } from '../../platform/DateUtils';
import { create } from '../../platform/ui/Component';
import { CheckboxField } from '../../platform/ui/fields/CheckboxField';
import { RadioFieldSet } from '../../platform/ui/fields/RadioFieldSet';
import { thisDayIn } from '../choices/dates';
import { OptionalPeriodFieldSet } from '../choices/OptionalPeriodFieldSet';
import { pickTeachers, pickVehicles } from '../choices/pickers';
import { ReportScreen } from '../ReportScreen';

export class CreateStudentsListReport extends ReportScreen {
  static override readonly tag: string = 'students-list-report';
  protected override readonly heading = 'דו"ח רשימת תלמידים';
  protected override readonly sent = controllerEvents.StudentsListReportSent;

  /**
   * The radio values are codes that go into the request unchanged, so they must keep their meaning
   * even if the options are reordered or reworded. The two sets count differently: students starts
   * at 0 for everybody, while sort starts at 1 for last name and has no 0.
   */
  protected override readonly choices = {
    teachers: pickTeachers(),
    vehicle: pickVehicles({ allowMultipleChoice: false, showsSingle: true }),
    students: create(RadioFieldSet<number>, {
      title: 'תלמידים',
      options: [
        { value: 0, text: 'כולם' },
        { value: 1, text: 'פעילים שלא עברו טסט בהצלחה' },
        { value: 2, text: 'לא פעילים או שעברו טסט בהצלחה' },
      ],
    }),
    sort: create(RadioFieldSet<number>, {
      title: 'מיין לפי',
      options: [
        { value: 1, text: 'שם משפחה' },
        { value: 2, text: 'שם פרטי' },
        { value: 3, text: 'תאריך ארוע אחרון' },
        { value: 4, text: 'תאריך פתיחה' },
      ],
    }),
    address: create(CheckboxField, { label: 'הצג כתובת', value: true }),
    phone: create(CheckboxField, { label: 'הצג טלפון', value: true }),
    opened: create(OptionalPeriodFieldSet, { title: 'תאריך פתיחה', isAll: true, from: thisDayIn(-1), to: today() }),
  };

  protected override send() {
    // The vehicle picker allows a single choice but still reports an array, while the request
    // wants one number. Thus [7] becomes 7, and an empty array becomes 0, which stands for no
    // particular vehicle. Teachers allow several, so their ids go out as an array.
    const { teachers, vehicle, students, sort, address, phone, opened } = this.choices;
    return reportsManager.studentsListReport({
      teacherIds: teachers.ids,
      vehicleId: vehicle.ids[0] ?? 0,
      students: students.value,
      sort: sort.value,
      showAddress: address.checked,
      showPhone: phone.checked,
      openingDates: opened.period,
    });
  }
}
