import { validateEmailFormat } from '../../core/Validation';
import { alert, confirm } from '../../platform/ui/messageBox';
import { canMail } from '../../ui/printOrMail';
import { run } from '../../ui/run';

/** Who may get a copy of a test form: what the user is asked, and the address. */
type Copy = readonly [question: string, email: string | undefined];

/** Asks who gets a test form beside the teacher, sends it, and tells what came of that. */
export async function mailTestForm(
  copies: readonly Copy[],
  send: (...wanted: boolean[]) => Promise<boolean>,
): Promise<void> {
  if (!(await canMail())) return;
  const wanted: boolean[] = [];
  for (const [question, email = ''] of copies) {
    wanted.push(validateEmailFormat(email) && (await confirm('טופס טסט', question)));
  }
  let isSent = false;
  const isAnswered = await run(async () => {
    isSent = await send(...wanted);
  });
  if (isSent) await alert('הצלחה', 'טופס הטסט נוצר ונשלח בהצלחה');
  else if (isAnswered) await alert('כשלון', 'שליחת טופס הטסט נכשלה');
}
