/*
 * Changes the vehicle, teacher or pickup place of a lesson or test through a picker that opens on
 * the present value. Vehicle and teacher go to the manager of the item's class, while the pickup
 * place is set on the student's entry and saved with the whole item.
 */
import { getDataForSelectFromStore } from '../core/selectOptions';
import { lessonsManager } from '../managers/LessonsManager';
import { placesManager } from '../managers/PlacesManager';
import { teachersManager } from '../managers/TeachersManager';
import { testsManager } from '../managers/TestsManager';
import { vehiclesManager } from '../managers/VehiclesManager';
import type { CalendarItem } from '../model/kinds/CalendarItem';
import { Lesson } from '../model/Lesson';
import { Place } from '../model/Place';
import type { Test } from '../model/Test';
import { chooseOption } from '../platform/ui/pickers/chooseOption';

/** What of a lesson or a test the teacher changes on the spot, without its editor. */
export const quickChanges = {
  async vehicle(item: Lesson | Test): Promise<void> {
    const selected = item.getVehicleId();
    const id = await chooseOption(vehiclesManager.getFormattedVehiclesIdPickerData(), { title: 'רכב', selected });
    // Nothing chosen, or an id of 0, leaves the item as it is.
    if (!id) return;
    if (item instanceof Lesson) await lessonsManager.changeVehicle(item, id);
    else await testsManager.changeVehicle(item, id);
  },

  async teacher(item: Lesson | Test): Promise<void> {
    const teachers = (await teachersManager.loadTeachersForPicker()).map(({ value }) => value);
    const options = getDataForSelectFromStore(teachers, (teacher) => teacher.getFormattedName());
    const id = await chooseOption(options, { title: 'מורה', selected: item.getTeacherId() });
    if (!id) return;
    if (item instanceof Lesson) await lessonsManager.changeTeacher(item, id);
    else await testsManager.changeTeacher(item, id);
  },

  async pickupPlace(item: Lesson | Test): Promise<void> {
    const studentEntry = item.getStudentEntry();
    const selected = placesManager.getPlaceById(studentEntry.pickupPlaceId) ?? 0;
    const place = await chooseOption(placesManager.getPlacesForPicker(), { title: 'מקום איסוף', selected });
    // Only undefined means that nothing was chosen. Another value that is not a Place, such as 0,
    // goes on and clears the place.
    if (place === undefined) return;
    // Both are remembered before the change, so that a failed save leaves the item in memory as it
    // was.
    const { place: before, pickupPlaceId } = studentEntry;
    studentEntry.place = place instanceof Place ? place : undefined;
    try {
      await (item as CalendarItem).getManager().save(item);
    } catch (error) {
      studentEntry.place = before;
      // Put back after the place, so the old id stands whatever setting the place does to it.
      studentEntry.pickupPlaceId = pickupPlaceId;
      throw error;
    }
  },
};
