/*
 * Answers the calendar's questions for items that take time but have no student of the school.
 * Time, duration, comment, status icon and whether the item can be completed come from its entry.
 * Both questions about money get a plain no, and deleting is allowed without asking the entry.
 */
import type { IconDetailField } from './CalendarItem';
import { EntryOwner } from './EntryItem';

/** What meetings, lectures and tests of other schools' students answer: time slots without a student of the school. */
export abstract class Slot extends EntryOwner {
  doesHaveDuration(): boolean {
    return true;
  }

  canEntryBeComplete(): boolean {
    return this.getEntry().canEntryBeComplete();
  }

  canEntryBeCompleteAndMoney(): boolean {
    return false;
  }

  async canEntryBeCancelled(): Promise<boolean> {
    return !this.isCancelled();
  }

  canEntryBeCancelledAndCharged(): boolean {
    return false;
  }

  async canEntryBeDeleted(): Promise<boolean> {
    return true;
  }

  getTimeTextForCalendar(): string {
    return this.getEntry().getTimeTextForCalendar();
  }

  getDurationTextForCalendar(): number {
    return this.getEntry().getDurationTextForCalendar();
  }

  getShortTextForCalendar(): string {
    return this.getEntry().comment;
  }

  protected getStatusDetail(): IconDetailField {
    return { icon: this.getEntry().getStatusIconCls(), name: 'status' };
  }

  protected getDurationDetail(): IconDetailField {
    // The modelField is the name of getDurationTextForCalendar() without its "get", so the two
    // have to be renamed together.
    return { icon: 'Clock', name: 'duration', modelField: 'durationTextForCalendar' };
  }
}
