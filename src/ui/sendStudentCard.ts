import { reportsManager } from '../managers/ReportsManager';
import { alert } from '../platform/ui/messageBox';
import { run } from './run';

/** Mails a student's card to the teacher, and where asked for also to the student. */
export async function sendStudentCard(studentId: number, { sendToStudent = false } = {}): Promise<void> {
  let isSent = false;
  const isAnswered = await run(async () => {
    isSent = await reportsManager.createStudentCardReport(studentId, { sendToStudent });
  });
  if (isAnswered && !isSent) await alert('שגיאה', 'לא ניתן לשלוח את הכרטסת. אנא בדוק חיבור לאינטרנט');
}
