/*
 * Leads a tap on one detail of a calendar item to the dialog or editor for it, chosen by the event
 * that the tapped object carries.
 */
import type { CalendarItem, TapObject } from '../../model/kinds/CalendarItem';
import { create } from '../../platform/ui/Component';
import { IsStudentFileTestCandidate } from '../../students/candidacy/IsStudentFileTestCandidate';
import { changeStudent, editEntry, showInvoice, writeDocument } from '../chooseShortcut';
import { showStudentDetails } from '../studentDetails';

/** Opens what a tapped detail of an item stands for. */
export async function openDetail(item: CalendarItem, tapped: TapObject): Promise<void> {
  switch (tapped.event) {
    case 'studentTapped':
      return showStudentDetails(tapped.studentId, item, {
        // Runs only if the candidacy is tapped inside the details, and then opens its own dialog
        // for that course.
        onCandidacyTapped: (studentFileId) => create(IsStudentFileTestCandidate, { studentFileId }).show(),
      });
    case 'priceTapped':
      return writeDocument(item, tapped.studentId);
    case 'moneyTapped':
      return showInvoice(item, tapped.studentInvoiceId);
    case 'categoryTapped':
      return changeStudent(item);
    case 'noStudentTapped':
      return changeStudent(item, true);
    default:
      // Takes whatever has no case above. The presence of the key decides, so jumpToResult counts
      // even when its value is false.
      return editEntry(item, { jumpToResult: 'jumpToResult' in tapped });
  }
}
