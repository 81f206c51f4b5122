/*
 * Shows a task's description in a panel, from which it can be mailed to the student. The button
 * closes the panel and starts `mailToStudent`, which looks up the address, checks it, sends the
 * description and passes the result on to be told.
 */
import { UserError } from '../core/UserError';
import { validateEmailFormat } from '../core/Validation';
import { reportsManager } from '../managers/ReportsManager';
import { studentsManager } from '../managers/StudentsManager';
import type { StudentFileLicenseTask } from '../model/StudentFileLicenseTask';
import { isPhone } from '../platform/phone/device';
import { Button, create, Panel } from '../platform/ui';
import { richText } from '../platform/ui/richText';
import { tellWhetherSent } from '../ui/printOrMail';
import { run } from '../ui/run';
import './showTaskDescription.css';

async function mailToStudent(task: StudentFileLicenseTask): Promise<void> {
  const { studentFileId } = task;
  await run(async () => {
    // Looked up for each mail, so a corrected address counts at once. A missing one becomes an
    // empty text and goes through the same check.
    const address = (await studentsManager.loadStudentEmailByStudentFileId(studentFileId)) ?? '';
    if (!validateEmailFormat(address)) {
      // Ends the work given to `run` before anything is sent.
      throw new UserError('כתובת אי-מייל לא תקינה. נא לעדכן בהגדרות התלמיד.');
    }
    await tellWhetherSent(await reportsManager.sendDescriptionStudyTaskToStudent(studentFileId, address, task));
  });
}

/** Shows how a task is done, and offers to mail that to the student. */
export function showTaskDescription(task: StudentFileLicenseTask): void {
  const [width, height] = isPhone() ? ['min(90vw, 22rem)', '60vh'] : ['400px', '400px'];
  const panel = create(Panel, {
    title: 'תאור',
    class: 'task-description',
    width,
    height,
    children: richText(task.licenseTask?.descriptionHtml ?? ''),
    bottom: (
      <Button
        icon="Email"
        text="שלח לתלמיד"
        onTap={() => {
          // Neither call is awaited, so the mail is under way while the panel closes.
          void panel.hide();
          void mailToStudent(task);
        }}
      />
    ),
  });
  panel.show();
}
