/*
 * Lets an item of a student answer through its student entry, which holds the price, the vehicle,
 * the student and the file. Nearly every method passes the question on to it, so the kinds share
 * one set of answers. The general entry is one step further away: item, student entry, entry.
 */
import type { Entry } from '../Entry';
import type { Student } from '../Student';
import type { StudentEntry } from '../StudentEntry';
import type { StudentFile } from '../StudentFile';
import type { TapObject } from './CalendarItem';
import { EntryItem, loaded } from './EntryItem';

/** What all items of a student answer: lessons, tests, theory lessons, charges and discounts. */
export abstract class StudentKind extends EntryItem {
  declare studentEntry?: StudentEntry;

  getStudentEntry(): StudentEntry {
    // The link is optional in the type; loaded() turns it into a definite StudentEntry, so the
    // methods below use it without a check.
    return loaded(this, this.studentEntry, 'student entry');
  }

  getEntry(): Entry {
    // Needs both links, that to the student entry and the one from there to the entry.
    return this.getStudentEntry().getEntry();
  }

  getStudentId(): number | undefined {
    return this.getStudentEntry().getStudentId();
  }

  getVehicleId(): number {
    return this.getStudentEntry().vehicleId;
  }

  getStudent(): Student | undefined {
    return this.getStudentEntry().getActualStudent();
  }

  getStudentFile(): StudentFile | undefined {
    return this.getStudentEntry().studentFile;
  }

  getPrice(): number {
    return this.getStudentEntry().getPrice();
  }

  getImpactOnBalance(): -1 | 0 {
    return this.getStudentEntry().getImpactOnBalance();
  }

  loadStudentBalance(): Promise<number | undefined> {
    return this.getStudentEntry().loadStudentBalance();
  }

  canEntryBeDeleted(): Promise<boolean> {
    return this.getStudentEntry().canEntryBeDeleted();
  }

  getStudentTextForCalendar(): string {
    // An item without a student shows an empty text, not "undefined".
    return this.getStudent()?.getTextForCalendar() ?? '';
  }

  getTeacherTextForCalendar(): string {
    return this.getStudentEntry().getTeacherTextForCalendar();
  }

  getGlassesTextForCalendar(): string {
    return this.getStudentEntry().getGlassesTextForCalendar();
  }

  getCommentTextForCalendar(): string {
    return this.getEntry().comment;
  }

  getObjectToFireForStudentTap(): TapObject | undefined {
    return this.getStudentEntry().getObjectToFireForStudentTap();
  }

  getObjectToFireForStudentBalanceTap(): TapObject | undefined {
    return this.getStudentEntry().getObjectToFireForStudentBalanceTap();
  }

  getObjectToFireForPriceTap(): TapObject | undefined {
    return this.getStudentEntry().getObjectToFireForPriceTap();
  }
}
