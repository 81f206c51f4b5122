/*
 * Opens an action sheet for one student's account and carries out what is tapped there. The first
 * three actions change the account; they answer with a boolean, and only true leads to `reload`.
 * The others send something out and never call it. Questions and checks come before the work, and
 * some of the sending is left to whoever listens to the fired events.
 */
import { calendarEvents } from '../../core/events/calendarEvents';
import { controllerEvents } from '../../core/events/controllerEvents';
import { eventCentral } from '../../core/events/EventCentral';
import { texts } from '../../core/languages/languages';
import { validateEmailFormat } from '../../core/Validation';
import { studentsManager } from '../../managers/StudentsManager';
import { Person } from '../../model/Person';
import { ActionSheet } from '../../platform/ui/ActionSheet';
import { create } from '../../platform/ui/Component';
import { alert, confirm } from '../../platform/ui/messageBox';
import { ask } from '../../ui/ask';
import { canMail } from '../../ui/printOrMail';
import { requireNetwork } from '../../ui/requireNetwork';
import { run } from '../../ui/run';
import { sendStudentCard } from '../../ui/sendStudentCard';

const { SendStudentFinancialDocumentsRequested, SendStudentMovementsRequested } = controllerEvents;

/**
 * Answers false when the question is declined, and then nothing is calculated.
 */
async function recalculate(studentId: number): Promise<boolean> {
  const question = 'הנך עומד לבצע חישוב רטרואקטיבי.\n הפעולה אורכת זמן, האם ברצונך להמשיך';
  if (!(await confirm('חישוב רטרואקטיבי', question))) return false;
  return run(() => studentsManager.calculatingRetroactiveForStudent(studentId));
}

/** Opens the editor for a charge, or for a discount, and answers whether one was entered. */
function addCharge(studentId: number, isCharge: boolean): Promise<boolean> {
  const request = new calendarEvents.EntryCreationRequested({
    entryType: 'charge',
    entryDateAndTime: new Date(),
    studentId,
    entryParams: { isCharge },
  });
  return ask(undefined, request);
}

async function mailCard(studentId: number, sendToStudent: boolean): Promise<void> {
  if (!(await canMail())) return;
  const email = await studentsManager.getStudentEmailByStudentId(studentId);
  // The address matters only when the card goes to the student; otherwise it is sent even if the
  // student has none.
  if (sendToStudent && !validateEmailFormat(email ?? '')) {
    return alert('שגיאה', 'כתובת אי-מייל לתלמיד לא תקינה. נא לעדכן!');
  }
  return sendStudentCard(studentId, { sendToStudent });
}

async function sendMovements(studentId: number): Promise<void> {
  if (!(await requireNetwork())) return;
  const name = await studentsManager.getStudentNameById(studentId);
  // When no name is found, an empty person takes its place, so that there is still something to
  // format.
  const studentName = new Person(name ?? {}).getFormattedName();
  // The result of `fire` is not awaited, so the action ends without knowing how the sending went.
  eventCentral.fire(undefined, new SendStudentMovementsRequested({ studentId, studentName }));
}

/** Offers what can be done with a student's account; `reload` follows what has changed it. */
export function showCardMenu(studentId: number, reload: () => unknown): void {
  // Read at each opening, so the sheet follows the language chosen by then.
  const t = texts().editStudent;
  // Makes a tap handler of a change. `reload` runs after the change has ended, and only on true: a
  // declined question leaves the card alone, and a change that throws never gets that far.
  const changing = (change: () => Promise<boolean>) => () =>
    void run(async () => (await change()) && reload(), { mask: false });
  create(ActionSheet, {
    actions: [
      {
        text: t.studentCardPanel_actionSheet_calculatingRetroactive_text,
        icon: 'Restart',
        tap: changing(() => recalculate(studentId)),
      },
      {
        text: t.studentCardPanel_actionSheet_discount_text,
        icon: 'Timezone--10-2',
        tap: changing(() => addCharge(studentId, false)),
      },
      {
        text: t.studentCardPanel_actionSheet_charge_text,
        icon: 'Money-Bag',
        tap: changing(() => addCharge(studentId, true)),
      },
      {
        text: t.studentCardPanel_actionSheet_sendTeacher_text,
        icon: 'print',
        tap: () => void run(() => mailCard(studentId, false), { mask: false }),
      },
      {
        text: t.studentCardPanel_actionSheet_sendStudent_text,
        icon: 'Message',
        tap: () => void run(() => mailCard(studentId, true), { mask: false }),
      },
      {
        text: t.studentCardPanel_actionSheet_sendStudentMovements_text,
        icon: 'Message',
        tap: () => void run(() => sendMovements(studentId), { mask: false }),
      },
      {
        text: t.studentCardPanel_actionSheet_sendStudentFinancial_text,
        icon: 'Message',
        // Fired directly, as there is nothing to ask or look up first; the listener gets the id
        // alone.
        tap: () => eventCentral.fire(undefined, new SendStudentFinancialDocumentsRequested({ studentId })),
      },
    ],
  }).show();
}
