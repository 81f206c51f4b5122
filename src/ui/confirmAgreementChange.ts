import { calendarEvents } from '../core/events/calendarEvents';
import { eventCentral } from '../core/events/EventCentral';
import { studentsManager } from '../managers/StudentsManager';
import type { StudentFile } from '../model/StudentFile';
import { confirm } from '../platform/ui/messageBox';
import { run } from './run';

/**
 * Before an entry is booked for a student whose agreement has changed, the earlier ones are priced by the new terms.
 * False when the teacher doesn't want that, or it fails: then nothing is to be booked. The file needs its student.
 */
export async function confirmAgreementChange(file: StudentFile): Promise<boolean> {
  if (!file.didAgreementChange) return true;
  const title = `קביעת רשומה ל${file.student?.getFormattedName() ?? ''}`;
  const agreed = await confirm(title, 'עודכן הסכם לתלמיד והוא נצרך לעבור חישוב רטרואקטיבי, נא אשר/י');
  return (
    agreed &&
    run(async () => {
      await studentsManager.retroactiveCalculatureForStudentFileId(file.id);
      file.learn({ didAgreementChange: 0 });
      eventCentral.fire(file, new calendarEvents.EntriesRepriced({ studentId: file.studentId }));
    })
  );
}
