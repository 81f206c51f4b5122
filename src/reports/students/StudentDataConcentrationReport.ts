/*
 * Requests a summary of student data for chosen vehicles and teachers, as a PDF or an Excel file.
 * Each radio choice travels as a numeric code, and send copies the codes and the id lists into the
 * request without translating them.
 */
import { controllerEvents } from '../../core/events/controllerEvents';
import { reportsManager } from '../../managers/ReportsManager';
import { create } from '../../platform/ui/Component';
import { RadioFieldSet } from '../../platform/ui/fields/RadioFieldSet';
import { pickTeachers, pickVehicles } from '../choices/pickers';
import { ReportScreen } from '../ReportScreen';

export class StudentDataConcentrationReport extends ReportScreen {
  static override readonly tag: string = 'student-data-concentration-report';
  protected override readonly heading = 'דו"ח ריכוז נתוני תלמיד';
  protected override readonly sent = controllerEvents.StudentDataConcentrationReportSent;

  /**
   * These codes belong to this report alone. Here 1 means inactive students and sorting by last
   * name is 0, whereas in the students list report 1 means active students who have not passed a
   * test and last name is 1. Sharing option lists between the two would therefore change what is
   * requested.
   */
  protected override readonly choices = {
    vehicles: pickVehicles(),
    teachers: pickTeachers(),
    students: create(RadioFieldSet<number>, {
      title: 'תלמידים',
      options: [
        { value: 0, text: 'כולם' },
        { value: 1, text: 'לא פעילים' },
        { value: 2, text: 'פעילים כולל שעברו טסט בהצלחה' },
        { value: 3, text: 'פעילים ללא שעברו טסט בהצלחה' },
      ],
    }),
    sort: create(RadioFieldSet<number>, {
      title: 'מיין לפי',
      options: [
        { value: 0, text: 'שם משפחה' },
        { value: 1, text: 'שם פרטי' },
      ],
    }),
    format: create(RadioFieldSet<number>, {
      title: 'פורמט',
      options: [
        { value: 0, text: 'PDF' },
        { value: 1, text: 'Excel' },
      ],
    }),
  };

  protected override send() {
    const { vehicles, teachers, students, sort, format } = this.choices;
    return reportsManager.studentDataConcentrationReport({
      vehicleIds: vehicles.ids,
      teacherIds: teachers.ids,
      students: students.value,
      sort: sort.value,
      format: format.value,
    });
  }
}
