/*
 * Moves a stored lesson, test or theory lesson to another student when a route request asks for
 * it. The item is loaded afresh and checked for whether it may change hands, then the user picks a
 * student, who has to pass the obstacle check and the confirmations before anything is written.
 * Writing takes one of two ways: the existing student entry is filled in again, or a copy under
 * new ids succeeds the item through its manager. A refusal or an unanswered question ends the
 * request before the write.
 */
import { controllerEvents } from '../core/events/controllerEvents';
import { eventCentral } from '../core/events/EventCentral';
import { expiredDatesManager } from '../managers/ExpiredDatesManager';
import { lessonsManager } from '../managers/LessonsManager';
import { studentsManager } from '../managers/StudentsManager';
import { testsManager } from '../managers/TestsManager';
import { theorysManager } from '../managers/TheorysManager';
import { Entry } from '../model/Entry';
import { Lesson } from '../model/Lesson';
import { StudentEntry } from '../model/StudentEntry';
import type { StudentFile } from '../model/StudentFile';
import { Test } from '../model/Test';
import { Theory } from '../model/Theory';
import { alert } from '../platform/ui/messageBox';
import { ask } from '../ui/ask';
import { confirmAgreementChange } from '../ui/confirmAgreementChange';
import { confirmLimitsOf } from '../ui/confirmLimits';
import { loadStudentFile } from '../ui/loadStudentFile';
import { answers } from '../ui/router/route';

type Movable = Lesson | Test | Theory;

/**
 * The student entry and its calendar entry are loaded along with the item because the functions
 * below read both without waiting. The student file is optional, as an item may have no student
 * yet.
 */
const WITH_ENTRY = { associations: { studentEntry: { associations: { entry: {}, studentFile: { optional: true } } } } };

/** The item as it is stored now; undefined for kinds that have no student to change. */
async function reload(item: object | undefined): Promise<Movable | undefined> {
  if (item instanceof Lesson) return lessonsManager.loadEntryById(item.id, WITH_ENTRY);
  if (item instanceof Test) return testsManager.loadEntryById(item.id, WITH_ENTRY);
  if (item instanceof Theory) return theorysManager.loadEntryById(item.id, WITH_ENTRY);
  return undefined;
}

/**
 * Such a test goes its own way at three points: it is judged by expiry dates instead of age, its
 * student is picked from the test candidates, and it is filled in rather than replaced.
 */
const isDrivingTest = (item: Movable): item is Test => item instanceof Test && !item.isInternal;

/** Why the student may not have the item, if so. */
async function findObstacle(item: Movable, file: StudentFile): Promise<string | undefined> {
  const { start } = item.getEntry();
  if (isDrivingTest(item)) {
    // For a driving test this check alone decides; the age checks further down are not reached.
    const isAllowed = await expiredDatesManager.testExpiredDatesForStudentTestCandidate(start, file.id);
    return isAllowed ? undefined : 'לתלמיד יש תאריכים שפג תוקפם והוא אינו רשאי לגשת לטסט';
  }
  const { student } = file;
  const license = file.vehicle?.license;
  // Without a licence or a student there is nothing to compare an age with, so the item passes.
  if (!license || !student) return undefined;
  // Only internal tests get this far. A theory lesson matches neither kind and has no obstacle.
  if (item instanceof Test) return testsManager.testAgeStudentForInternalTest(license, student, start);
  return item instanceof Lesson ? lessonsManager.testAgeStudentForLesson(license, student, start) : undefined;
}

/** Asks about the other student's credit limit, and about vacations. */
function confirmStudent(item: Movable, file: StudentFile): Promise<boolean> {
  // Entry times are in seconds, so a lesson from 36000 to 38400 counts as 40 minutes. The teacher
  // asked about is the item's present one, while the vehicle is the new student's default.
  const { start, finish } = item.getEntry();
  return confirmLimitsOf(item, {
    studentFileId: file.id,
    teacherId: item.getStudentEntry().teacherId,
    vehicleId: file.defaultVehicleId,
    dateTime: item.getStartDate(),
    minutes: (finish - start) / 60,
  });
}

async function getPrice(item: Movable, { id }: StudentFile): Promise<number> {
  const { start, finish } = item.getEntry();
  const price =
    item instanceof Lesson
      ? await lessonsManager.getNextPriceForEntry(id, start, (finish - start) / 60)
      : item instanceof Test
        ? await testsManager.getNextPriceForEntry(id, start, item.isInternal === 1)
        : await theorysManager.getNextPriceForEntry(id, start);
  // Only a missing price becomes 0.
  return price ?? 0;
}

/** What an item takes from its student. Theory is taught without a vehicle, and nobody is picked up for it. */
const belongingsOf = (item: Movable, file: StudentFile, price: number) => ({
  price,
  ...(!(item instanceof Theory) && {
    vehicleId: file.defaultVehicleId,
    pickupPlaceId: file.student?.pickupPlaceId ?? 0,
  }),
});

/** A test stays the school's: whoever sits it, it is the same one. */
async function fillIn(test: Movable, file: StudentFile, price: number): Promise<void> {
  const studentEntry = test.getStudentEntry();
  studentEntry.giveTo(file);
  // The teacher changes here to the new student's default one, whereas a replaced item starts from
  // the teacher in the old entry's data.
  studentEntry.setData({ ...belongingsOf(test, file, price), teacherId: file.defaultTeacherId });
  await test.getManager().save(test as never);
}

async function replace<R extends Movable>(
  item: R,
  manager: { replace(item: R, successor: R): Promise<void> },
  file: StudentFile,
  price: number,
): Promise<void> {
  const studentEntry = item.getStudentEntry();
  // Calling the item's own constructor keeps the copy in the same class. The ids are reset to 0 so
  // that the copy does not claim the rows of the original.
  const copy = new (item.constructor as new (data: object) => R)({ ...item.getData(), id: 0, studentEntryId: 0 });
  const belongings = belongingsOf(item, file, price);
  // The belongings are spread after the old data and so win over it. For a theory lesson they hold
  // only a price, which leaves the other old values in place.
  copy.studentEntry = new StudentEntry({ ...studentEntry.getData(), ...belongings, id: 0, entryId: 0 });
  copy.studentEntry.giveTo(file);
  copy.studentEntry.entry = new Entry({ ...studentEntry.getEntry().getData(), id: 0 });
  await manager.replace(item, copy);
}

/** Gives a lesson, a test or a theory lesson to another student, if that student may have it. */
async function giveTo(studentId: number, item: Movable): Promise<void> {
  const studentEntry = item.getStudentEntry();
  // Picking the student who already has the item ends here, before a file is loaded or a question
  // asked.
  if (studentEntry.getStudentId() === studentId) return;
  const file = await loadStudentFile(studentId);
  const obstacle = await findObstacle(item, file);
  if (obstacle) return alert('שגיאה', obstacle);
  // The questions come one after the other; declining the first skips the second.
  if (!(await confirmAgreementChange(file)) || !(await confirmStudent(item, file))) return;

  const price = await getPrice(item, file);
  // Decided before the write, because the value is needed again afterwards, when the entry already
  // belongs to the new file. A lesson without a student is filled in, a lesson with one is
  // replaced.
  const isFilledIn = !studentEntry.studentFileId || isDrivingTest(item);
  if (isFilledIn) await fillIn(item, file, price);
  else if (item instanceof Lesson) await replace(item, lessonsManager, file, price);
  else if (item instanceof Test) await replace(item, testsManager, file, price);
  else await replace(item, theorysManager, file, price);

  // This message only informs: by now the item has changed hands, and nothing is undone.
  const expired = await expiredDatesManager.handleExpiredDatesMessageForStudentFileId(file.id);
  if (expired) await alert('פגי תוקף', expired);
  // Only a filled-in item keeps its id, so only then does the event carry an id that still names
  // the item given away.
  if (isFilledIn) eventCentral.fire(item, new controllerEvents.TestAllocatedPerStudent({ testId: item.id }));
}

const { StudentSelectionRequested, StudentSelected, SwitchEntryStudentRequested } = controllerEvents;

export const switchEntryStudentRoute = answers(SwitchEntryStudentRequested, async ({ entry, usePlainList }, router) => {
  const item = await reload(entry);
  if (!item) return undefined;
  // Asked before the choice of a student, so that nobody picks one for an item that cannot move.
  const refusal = await studentsManager.testEntryForOtherStudent(item.studentEntryId);
  if (refusal) {
    await alert('שגיאה', refusal);
    return undefined;
  }
  // The list of candidates is tied to one test by its id; an empty request gives the general
  // choice of students.
  const request = new StudentSelectionRequested(
    isDrivingTest(item) && !usePlainList ? { testCandidatesRequested: true, testId: item.id } : {},
  );
  const chosen = await ask(router, request, StudentSelected);
  if (chosen) await giveTo(chosen.studentId, item);
  return undefined;
});
