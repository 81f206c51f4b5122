/*
 * Gathers what can be done for the person behind a calendar item and offers it in an action sheet.
 * The student file and the phone numbers are looked at separately, each adding its own two
 * actions, and no sheet opens when neither is there. The quick text goes on to a second sheet,
 * where one of the active stored texts is picked and then sent to all the numbers.
 */
import { controllerEvents } from '../../core/events/controllerEvents';
import { eventCentral } from '../../core/events/EventCentral';
import { sendMessage } from '../../core/Message';
import { instantTextsManager } from '../../managers/InstantTextsManager';
import { userInterfaceManager } from '../../managers/UserInterfaceManager';
import type { CalendarItem } from '../../model/CalendarItem';
import { type Action, ActionSheet } from '../../platform/ui/ActionSheet';
import { create } from '../../platform/ui/Component';
import { chooseFromSheet } from '../../platform/ui/pickers/chooseOption';
import { run } from '../../ui/run';

/** What the teacher may want of the person behind an entry: tasks and card, a call, a quick text. */
export function showEntryShortcuts(item: CalendarItem): void {
  const { ShowStudentTasksRequested, ShowStudentCardRequested } = controllerEvents;
  const actions: Action[] = [];
  // An item may lack the method altogether, and a student entry may lack a file; either way the
  // two student actions are left out.
  const file = item.getStudentEntry?.().studentFile;
  if (file) {
    // Tasks go by the file and the card by the student, so the two ids must not be mixed up.
    const { id: studentFileId, studentId } = file;
    actions.push(
      {
        text: 'מטלות לימוד',
        icon: 'Checklist',
        tap: () => eventCentral.fire(item, new ShowStudentTasksRequested({ studentFileId })),
      },
      {
        text: 'כרטסת',
        icon: 'Bill',
        tap: () => eventCentral.fire(item, new ShowStudentCardRequested({ studentId })),
      },
    );
  }
  const numbers = item.getPhoneNumbersForDailyCalendar?.() ?? [];
  if (numbers.length) {
    actions.push(
      {
        text: 'התקשר',
        icon: 'Phone',
        tap: () => void userInterfaceManager.handleCallForPhoneNumbers(numbers),
      },
      { text: 'מסרון', icon: 'Chat', tap: () => void run(() => sendQuickText(item, numbers), { mask: false }) },
    );
  }
  if (actions.length) create(ActionSheet, { actions }).show();
}

async function sendQuickText(item: CalendarItem, numbers: readonly string[]): Promise<void> {
  const texts = await instantTextsManager.loadInstantTextsForPicker({
    fields: { conditions: { isActive: { equals: 1 } }, order: { text: 'ASC' } },
  });
  const chosen = await chooseFromSheet(texts, { title: 'מסרון' });
  // Without a choice nothing is sent.
  if (!chosen) return;
  // The message type is undefined when the file or its student is missing.
  await sendMessage(numbers, chosen.text, item.getStudentFile?.()?.student?.messageType);
}
