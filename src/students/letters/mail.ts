import { validateEmailFormat } from '../../core/Validation';
import { reportsManager } from '../../managers/ReportsManager';
import { settingsManager } from '../../managers/SettingsManager';
import { alert, confirm } from '../../platform/ui';
import { requireNetwork } from '../../ui/requireNetwork';
import { run } from '../../ui/run';

/** Mails something, and tells what came of it; without words for a success, only of a failure. */
export async function mail(send: () => Promise<boolean>, failure: string, success?: string): Promise<void> {
  let isSent = false;
  const isAnswered = await run(async () => {
    isSent = await send();
  });
  if (!isAnswered) return;
  if (!isSent) await alert('כשלון', failure);
  else if (success) await alert('הצלחה', success);
}

async function isAddress(email: string, whose: string): Promise<boolean> {
  if (validateEmailFormat(email)) return true;
  await alert('שגיאה', `יש להגדיר כתובת אימייל תקינה ${whose}`);
  return false;
}

/** Whether the teacher has an address; the user has been told where not. */
export const hasTeacherAddress = (): Promise<boolean> => isAddress(settingsManager.getUserSetting('myEmail'), 'למורה');
export const isStudentAddress = (email: string): Promise<boolean> => isAddress(email, 'לתלמיד');

/** Mails a study file's agreement to the teacher, and a copy to the student where that is wanted. */
export async function mailAgreement(studentFileId: number, email: string): Promise<void> {
  if (!(await requireNetwork()) || !(await hasTeacherAddress())) return;
  const sendToStudent = validateEmailFormat(email) && (await confirm('שליחת ההסכם', 'האם לשלוח עותק לתלמיד?'));
  await mail(() => reportsManager.sendDrivingAgreement(studentFileId, { sendToStudent, email }), 'שליחת ההסכם נכשלה');
}
