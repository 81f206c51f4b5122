import { activeTeacherName } from '../activeTeachers';
import { Slot } from './Slot';

/** What meetings and lectures answer: slots of a teacher of the school. */
export abstract class TeacherSlot extends Slot {
  declare teacherId: number;

  getTeacherId(): number {
    return this.teacherId;
  }

  getTeacherTextForCalendar(): string {
    return activeTeacherName(this.teacherId);
  }
}
