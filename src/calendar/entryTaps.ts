/*
 * Decides what a tap on one detail of a calendar item leads to. tapField chooses by the detail's
 * name: it fires an event through eventCentral with the item as first argument, opens the
 * student's details, makes a document or hands over to quickChanges. Several details fall back to
 * editEntry when the student or invoice id they need is missing, and editEntry itself only fires a
 * request. Fired events are not awaited, so the returned promise covers just the calls that are
 * returned or awaited.
 */
import { controllerEvents } from '../core/events/controllerEvents';
import { eventCentral } from '../core/events/EventCentral';
import type { CalendarItem, DetailName } from '../model/CalendarItem';
import { Lecture } from '../model/Lecture';
import { Lesson } from '../model/Lesson';
import { Test } from '../model/Test';
import { getUsualDocument } from './documentTypes';
import { createStudentDocument } from './entryCreation';
import { quickChanges } from './quickChanges';
import { showStudentDetails } from './studentDetails';

const events = controllerEvents;

/** Opens the item's own editor. */
export function editEntry(item: CalendarItem, jumpToResult = false): void {
  const request = new events.EntryEditRequested({ entryId: item.id, modelName: item.getModelName(), jumpToResult });
  eventCentral.fire(item, request);
}

/** Acts on a tap on one detail of an item, and resolves when what it led to is done. */
export async function tapField(field: DetailName, item: CalendarItem): Promise<void> {
  // Both ids stay undefined on an item that lacks these optional methods; the cases below test for
  // that.
  const studentId = item.getStudentId?.();
  const studentInvoiceId = item.getStudentEntry?.().studentInvoiceId;
  switch (field) {
    case 'student':
      return studentId ? showStudentDetails(studentId, item) : editEntry(item);
    case 'balance':
      // A lecture goes by its client even if it has a student id; with neither, nothing is fired.
      if (item instanceof Lecture) {
        eventCentral.fire(item, new events.ClientCardFileRequested({ clientId: item.clientId }));
      } else if (studentId) {
        eventCentral.fire(item, new events.ShowStudentCardRequested({ studentId }));
      }
      return;
    case 'price':
      if (!studentId) return editEntry(item);
      // studentId comes after the spread, so it wins over one in the usual document.
      await createStudentDocument({
        ...(await getUsualDocument(item.doesHaveDuration() ? item.getStartDate() : undefined)),
        studentId,
      });
      return;
    case 'studentInvoice':
    case 'print':
      if (!studentInvoiceId) return editEntry(item);
      eventCentral.fire(
        item,
        new events.EntryEditRequested({ entryId: studentInvoiceId, modelName: 'StudentInvoice' }),
      );
      return;
    case 'clientInvoice':
      if (item instanceof Lecture) {
        eventCentral.fire(item, new events.IncomeEditionRequested({ incomeId: item.incomeId }));
      }
      return;
    case 'result':
      return editEntry(item, true);
    case 'licenseCategory':
    case 'noStudent':
      eventCentral.fire(
        item,
        new events.SwitchEntryStudentRequested({ entry: item, usePlainList: field === 'noStudent' }),
      );
      return;
    case 'vehicle':
    case 'teacher':
    case 'pickupPlace':
      // quickChanges is looked up by the detail's own name, so a detail added to this group needs
      // an entry there.
      return item instanceof Lesson || item instanceof Test ? quickChanges[field](item) : editEntry(item);
    default:
      editEntry(item);
  }
}
