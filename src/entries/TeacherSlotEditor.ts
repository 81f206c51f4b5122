import { settingsManager } from '../managers/SettingsManager';
import type { CalendarItem } from '../model/kinds/CalendarItem';
import type { TeacherSlot } from '../model/kinds/TeacherSlot';
import { create } from '../platform/ui';
import { EntryEditor } from './EntryEditor';
import { TeacherAndVehicle } from './TeacherAndVehicle';

/** The base of the editors of what takes a teacher's time without a student. */
export abstract class TeacherSlotEditor<R extends TeacherSlot & CalendarItem> extends EntryEditor<R> {
  static override readonly tag: string = 'teacher-slot-editor';

  protected override readonly hasTabs: boolean = false;
  protected readonly teacher = create(TeacherAndVehicle, { hasVehicle: false });

  protected override build(): void {
    this.duration ||= settingsManager.getUserSetting('calendarDefaultRowInterval');
    super.build();
  }

  protected override async fill(slot: R): Promise<void> {
    await super.fill(slot);
    await this.teacher.assign({ teacherId: slot.teacherId, vehicleId: 0 });
  }

  protected override read(slot: R): void {
    super.read(slot);
    // Who only moves it sees nothing of the teacher that the form proposes for one without.
    if (!this.moveTo) slot.teacherId = this.teacher.teacherId;
  }

  protected override async save(slot: R): Promise<void> {
    await slot.getManager().save(slot);
  }
}
