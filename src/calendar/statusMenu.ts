import { settingsManager } from '../managers/SettingsManager';
import { Entry } from '../model/Entry';
import type { CalendarItem } from '../model/kinds/CalendarItem';
import { DocumentLink } from '../model/kinds/DocumentLink';
import { MoneyItem } from '../model/kinds/MoneyItem';
import { Lesson } from '../model/Lesson';
import { Meeting } from '../model/Meeting';
import { Test } from '../model/Test';
import { Theory } from '../model/Theory';
import { formatDate } from '../platform/formatDate';
import { type Action, chooseAction } from '../platform/ui/ActionSheet';
import { alert, confirm } from '../platform/ui/messageBox';
import { run } from '../ui/run';
import { canChangeStudent, changeStudent, showStudyTasks } from './chooseShortcut';
import { getUsualDocument } from './documentTypes';
import { createStudentDocument } from './entryCreation';

export type StatusAction = Omit<Action, 'tap'> & { value: () => Promise<unknown> };

/** The item's kind in a question to the teacher. */
function getKindWord(item: CalendarItem): string {
  if (item instanceof Lesson) return 'שיעור';
  if (item instanceof Test) return item.isInternal ? 'מ.פ.' : 'טסט';
  if (item instanceof Theory) return 'תאוריה';
  return item instanceof Meeting ? 'פגישה' : 'רשומה';
}

/** Whose item is about to change, and which one. */
function getTitle(item: CalendarItem): string {
  const name = item.getStudent?.()?.getFormattedName();
  return name ? `${name}, ${formatDate(item.getStartDate(), 'H:i')}` : 'שינוי סטטוס';
}

/** A document that goes takes no money back from where a card has paid it. */
function getWarning(item: CalendarItem): string {
  const own = item instanceof DocumentLink ? item.getDocument() : undefined;
  const document = item instanceof MoneyItem ? item.findDocument() : own;
  return document?.getReceipt()?.hasChargedCard() ? '. הכרטיס חויב, והכסף לא יוחזר אליו מעצמו' : '';
}

/** What the item's own answers allow: to complete it, with or without its payment, to cancel it or to delete it. */
async function getStatusActions(item: CalendarItem): Promise<StatusAction[]> {
  const manager = item.getManager();
  const { STATUS_COMPLETE, STATUS_CANCELLED, STATUS_CANCELLED_CHARGED } = Entry;
  const change = (status: number) => run(() => manager.changeStatus(item, status));
  const ask = (what: string) => confirm(getTitle(item), `הנך עומד ${what} ${getKindWord(item)}${getWarning(item)}`);

  const actions: StatusAction[] = [];
  if (item.canEntryBeComplete()) {
    actions.push({ text: 'בוצע', icon: 'Ok-2', look: 'strong', value: () => change(STATUS_COMPLETE) });
  }
  if (item.canEntryBeCompleteAndMoney() && item.getStudentId?.()) {
    actions.push({ text: 'בוצע ושולם', icon: 'Money', value: () => completeWithPayment(item) });
  }
  if (await item.canEntryBeCancelled()) {
    const cancel = async () => (await ask('לבטל')) && change(STATUS_CANCELLED);
    actions.push({ text: 'בטל', icon: 'Cancel-2', value: cancel });
  }
  if (item.canEntryBeCancelledAndCharged()) {
    const charge = async () => (await ask('לבטל ולחייב')) && change(STATUS_CANCELLED_CHARGED);
    actions.push({ text: 'בטל וחייב', icon: 'Shekel', value: charge });
  }
  if (canChangeStudent(item)) {
    actions.push({ text: 'העבר לתלמיד אחר', icon: 'User-Group', value: () => changeStudent(item) });
  }
  if (await item.canEntryBeDeleted()) {
    const remove = async () => (await ask('למחוק')) && run(() => manager.deleteEntry(item));
    actions.push({ text: 'מחק', icon: 'delete', look: 'danger', value: remove });
  }
  return actions;
}

/** The item is done once its payment is stored: the document's editor saves both. Left without saving, it stays as it was. */
async function completeWithPayment(item: CalendarItem): Promise<void> {
  const document = await getUsualDocument(item.getStartDate());
  await createStudentDocument({ ...document, studentId: item.getStudentId?.() ?? 0, entryCompletedInvoice: item });
}

/** Numbers run on without a gap, so most documents stay. */
function refuse(item: CalendarItem): Promise<void> {
  const reason = item instanceof DocumentLink ? ' מסמך שכבר הודפס או נשלח, או שיש אחריו מסמך נוסף, נשאר כפי שהוא.' : '';
  return alert('שינוי סטטוס', `לא ניתן לשנות את הסטטוס של רשומה זו.${reason}`);
}

/**
 * Lets the teacher change an item's status or do something else, and resolves when that is done or given up. Who uses the
 * study tasks marks them right after the lesson.
 */
export async function chooseStatus(item: CalendarItem, others: readonly StatusAction[] = []): Promise<void> {
  const actions: StatusAction[] = [];
  // Under the mask, where a second tap can't ask for them once more.
  await run(async () => actions.push(...(await getStatusActions(item)), ...others));
  if (!actions.length) return refuse(item);
  const act = await chooseAction([...actions, { text: 'חזור', icon: 'Return', value: undefined }]);
  const isDone = () => item.getStatus() === Entry.STATUS_COMPLETE;
  const wasDone = isDone();
  await act?.();
  if (item instanceof Lesson && isDone() && !wasDone && settingsManager.getUserSetting('usedStudyTasks'))
    showStudyTasks(item);
}
