import { controllerEvents } from '../core/events/controllerEvents';
import { eventCentral } from '../core/events/EventCentral';
import { getDataForSelectFromStore, type SelectOption } from '../core/selectOptions';
import { invoicesManager } from '../managers/InvoicesManager';
import { lessonsManager } from '../managers/LessonsManager';
import { placesManager } from '../managers/PlacesManager';
import { teachersManager } from '../managers/TeachersManager';
import { testsManager } from '../managers/TestsManager';
import { vehiclesManager } from '../managers/VehiclesManager';
import type { CalendarItem, DetailName } from '../model/CalendarItem';
import { Lecture } from '../model/Lecture';
import { Lesson } from '../model/Lesson';
import { Test } from '../model/Test';
import { chooseOption } from '../platform/ui/pickers/chooseOption';
import { createStudentDocument } from './entryCreation';
import { showStudentDetails } from './studentDetails';

const events = controllerEvents;

/** Opens the item's own editor. */
export function editEntry(item: CalendarItem, jumpToResult = false): void {
  const request = new events.EntryEditRequested({ entryId: item.id, modelName: item.getModelName(), jumpToResult });
  eventCentral.fire(item, request);
}

/** Acts on a tap on one detail of an item, and resolves when what it led to is done. */
export async function tapField(field: DetailName, item: CalendarItem): Promise<void> {
  const studentId = item.getStudentId?.();
  const studentInvoiceId = item.getStudentEntry?.().studentInvoiceId;
  switch (field) {
    case 'student':
      return studentId ? showStudentDetails(studentId, item) : editEntry(item);
    case 'balance':
      if (item instanceof Lecture) {
        eventCentral.fire(item, new events.ClientCardFileRequested({ clientId: item.clientId }));
      } else if (studentId) {
        eventCentral.fire(item, new events.ShowStudentCardRequested({ studentId }));
      }
      return;
    case 'price':
      return studentId ? takePayment(item, studentId) : editEntry(item);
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
      return item instanceof Lesson || item instanceof Test ? change(field, item) : editEntry(item);
    default:
      editEntry(item);
  }
}

/** A new invoice-receipt, dated by the item where that keeps the documents in their order. */
async function takePayment(item: CalendarItem, studentId: number): Promise<void> {
  const now = new Date();
  const start = item.getStartDate();
  const latest = await invoicesManager.getLatestInvoiceAndReceiptDate();
  const isInOrder = item.doesHaveDuration() && start < now && !(latest && start <= latest);
  await createStudentDocument({ kind: 'invoiceAndReceipt', studentId, dateTime: isInOrder ? start : now });
}

/** Lets the teacher choose another vehicle, teacher or pickup place on the spot. */
async function change(field: 'vehicle' | 'teacher' | 'pickupPlace', item: Lesson | Test): Promise<void> {
  const studentEntry = item.getStudentEntry();
  const choose = <V>(title: string, options: readonly SelectOption<V>[], selected: V) =>
    chooseOption(options, { title, selected });

  if (field === 'pickupPlace') {
    const { place = 0 } = studentEntry;
    const known = place && (placesManager.getPlaceById(place.id) ?? 0);
    const chosen = await choose('מקום איסוף', placesManager.getPlacesForPicker(), known);
    if (chosen === undefined) return;
    studentEntry.place = chosen || undefined;
    await item.getManager().save(item as never);
    return;
  }
  const manager = item instanceof Lesson ? lessonsManager : testsManager;
  if (field === 'vehicle') {
    const vehicleId = await choose('רכב', vehiclesManager.getFormattedVehiclesIdPickerData(), studentEntry.vehicleId);
    if (vehicleId) await manager.changeVehicle(item as never, vehicleId);
  } else {
    const teachers = (await teachersManager.loadTeachersForPicker()).map(({ value }) => value);
    const options = getDataForSelectFromStore(teachers, (teacher) => teacher.getFormattedName());
    const teacherId = await choose('מורה', options, studentEntry.teacherId);
    if (teacherId) await manager.changeTeacher(item as never, teacherId);
  }
}
