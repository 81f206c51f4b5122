/*
 * Loads a student with the balance and shows both in a panel. Nothing is edited here: the panel's
 * taps become requests fired through `eventCentral`, with the entry as the first argument, and
 * whoever listens opens the screen.
 */
import { controllerEvents } from '../core/events/controllerEvents';
import { eventCentral } from '../core/events/EventCentral';
import { studentsManager } from '../managers/StudentsManager';
import type { CalendarItem } from '../model/kinds/CalendarItem';
import { type Config, create } from '../platform/ui/Component';
import { StudentDetailsPanel } from './StudentDetailsPanel';

const { CoronaSignatureRequested, StudentEditRequested, StudentFileEditRequested } = controllerEvents;

/** Shows who the student of an entry is, with the ways on to the student's file, card and money. */
export async function showStudentDetails(
  studentId: number,
  entry: CalendarItem,
  others: Pick<Config<StudentDetailsPanel>, 'onCandidacyTapped'> = {},
): Promise<void> {
  // Both load at once, and the panel waits for the two; if either fails, the caller gets the error
  // and nothing is shown.
  const [student, balance] = await Promise.all([
    studentsManager.loadStudentByIdAndConfig(studentId, { associations: { person: {} } }),
    studentsManager.loadBalance(studentId),
  ]);
  if (!student) return;
  // `jumpToCard` is left out of the request, not set to undefined, where no card is asked for.
  const openFile = (studentFileId: number, jumpToCard?: 'agreements' | 'dates') =>
    eventCentral.fire(entry, new StudentFileEditRequested({ studentFileId, ...(jumpToCard && { jumpToCard }) }));
  // A caller's `onCandidacyTapped` comes in through `others`; without it the panel gets no handler
  // for that tap.
  create(StudentDetailsPanel, {
    student,
    balance,
    entry,
    onEditStudentTapped: () => eventCentral.fire(entry, new StudentEditRequested({ studentId })),
    onEditStudentFileTapped: (id) => openFile(id),
    onEditStudentFileAgreementTapped: (id) => openFile(id, 'agreements'),
    onEditStudentFileDatesTapped: (id) => openFile(id, 'dates'),
    onCoronaSignatureTapped: () => eventCentral.fire(entry, new CoronaSignatureRequested({ entry })),
    ...others,
  }).show();
}
