/*
 * Edits a stored theory lesson on top of the editor for movable entries. The lesson is loaded by
 * its id together with its student, the price comes from the manager for the student's file and
 * the start, and `reserve` supplies the fresh lesson that a move is booked as. Neither a vehicle
 * nor a pickup place takes part.
 */
import { reserve } from '../managers/StudentEntriesManager';
import { theorysManager } from '../managers/TheorysManager';
import { Theory } from '../model/Theory';
import { create } from '../platform/ui';
import { MovableEntryEditor } from './MovableEntryEditor';
import { type Tariff, withStudent } from './StudentEntryEditor';
import { TeacherAndVehicle } from './TeacherAndVehicle';

export class TheoryEditor extends MovableEntryEditor<Theory> {
  static override readonly tag: string = 'theory-editor';

  protected readonly manager = theorysManager;
  protected override readonly tariff: Tariff = {
    price: (studentFileId, start) => theorysManager.getNextPriceForEntry(studentFileId, start),
  };
  protected override readonly course = create(TeacherAndVehicle, { hasVehicle: false });
  protected override readonly pickupPlace = undefined;

  protected override build(): void {
    this.title = 'ערוך תאוריה';
    super.build();
  }

  protected override reserve(): Theory {
    const theory = new Theory();
    // Reads the start from the time fields at the moment of the call, so the new lesson gets the
    // time chosen there, not the stored one.
    theory.studentEntry = reserve(this.times.start, 0);
    return theory;
  }

  protected override load() {
    return theorysManager.loadEntryById(this.recordId, { associations: { studentEntry: withStudent } });
  }
}
