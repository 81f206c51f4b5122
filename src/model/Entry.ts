/*
 * Keeps when a calendar item takes place and what state it is in, and turns both into texts, icons
 * and yes-or-no answers. Times are stored as whole numbers of seconds and become dates or
 * formatted texts only when asked for. The status number drives the rest: it is compared with the
 * STATUS constants and also serves as an index into the text and icon lists. The setters change
 * only the record in memory; none of them saves it.
 */
import { int, text } from '../data/fields';
import { type Model, record } from '../data/Model';
import { fromSeconds, getTimeInMinutesSinceMidnight, toSeconds } from '../platform/DateUtils';
import { formatDate } from '../platform/formatDate';
import { OPEN_END } from './periods';

/**
 * In seconds, the unit of start and finish.
 */
const HOUR = 3600;

/**
 * Indexed by status. Slot 0 is a filler because the statuses start at 1, so status 2 gives 'בוצע'.
 */
const STATUS_STRINGS = [undefined, 'הזמנה', 'בוצע', 'בוטל', 'בוטל וחוייב'] as const;
/**
 * Uses the same index as STATUS_STRINGS; a new status needs a slot in both lists.
 */
const STATUS_ICONS = [undefined, 'Question-Mark', 'Ok-2', 'Cancel-2-2', 'Cancel-With-USD'] as const;

/** The kinds of items as colour rules name them; the empty one stands for all. */
const ENTRY_TYPES = [
  { value: '', text: 'הכל' },
  { value: 'lesson', text: 'שיעור' },
  { value: 'test', text: 'טסט' },
  { value: 'internalTest', text: 'מבחן פנימי' },
  { value: 'theory', text: 'תאוריה' },
  { value: 'meeting', text: 'פגישה' },
  { value: 'charge', text: 'חיוב' },
  { value: 'discount', text: 'הנחה' },
  { value: 'expense', text: 'הוצאות' },
  { value: 'income', text: 'הכנסות' },
  { value: 'financial', text: 'תקבולים' },
  { value: 'financialCredit', text: 'תקבולים זיכויים' },
  { value: 'testOtherStudents', text: 'מ.פ לתלמיד אחר' },
  { value: 'lecture', text: 'הרצאה' },
] as const;

/**
 * Derived from the list above, so adding a value there widens this type by itself.
 */
export type EntryTypeName = (typeof ENTRY_TYPES)[number]['value'];

/** The time, the comment and the status of one calendar item. */
export class Entry extends record('Entry', 'entries', {
  start: int(),
  finish: int(OPEN_END),
  comment: text(),
  status: int(),
  isDeleted: int(),
}) {
  /**
   * These four numbers are stored in records and index the two status lists, so they can't be
   * renumbered on their own.
   */
  static readonly STATUS_RESERVATION = 1;
  static readonly STATUS_COMPLETE = 2;
  static readonly STATUS_CANCELLED = 3;
  static readonly STATUS_CANCELLED_CHARGED = 4;
  static readonly STATUS_STRINGS = STATUS_STRINGS;
  /**
   * The const assertion keeps each value as 1, 2, 3 or 4, which lets the compiler see that the
   * text is never the undefined of slot 0.
   */
  static readonly ENTRY_STATUSES = ([1, 2, 3, 4] as const).map((value) => ({ value, text: STATUS_STRINGS[value] }));
  static readonly ENTRY_TYPES = ENTRY_TYPES;

  /** The entry of a lesson, a test, or a student's receipt or invoice. */
  static extractEntryFromObject(item: Model): Entry | undefined {
    // Compares model names instead of classes, so this file needs no import of those four models;
    // any other item gives undefined.
    const kinds = ['Lesson', 'Test', 'StudentReceipt', 'StudentInvoice'];
    return kinds.includes(item.getModelName()) ? (item as Model & { getEntry(): Entry }).getEntry() : undefined;
  }

  /**
   * Lets an entry be passed where an item that has an entry is expected.
   */
  getEntry(): this {
    return this;
  }

  getStartDate(): Date {
    return fromSeconds(this.start);
  }

  getFinishDate(): Date {
    return fromSeconds(this.finish);
  }

  setStartDate(date: Date): void {
    this.start = toSeconds(date);
  }

  setFinishDate(date: Date): void {
    this.finish = toSeconds(date);
  }

  /** In minutes, with their fraction. */
  getDuration(): number | undefined {
    // A 0 in either time counts as missing. From 09:00 to 09:45 is 2700 seconds, and 2700 / 60
    // gives 45.
    if (this.start && this.finish) return (this.finish - this.start) / 60;
    console.error('getDuration() called with no start or finish times');
    return undefined;
  }

  /**
   * Rounded to whole minutes and, unlike getDuration, with no check for missing times: 2730
   * seconds are 45.5 minutes and show as 46.
   */
  getDurationTextForCalendar(): number {
    return Math.round((this.finish - this.start) / 60);
  }

  getTimeTextForCalendar(): string {
    return `${formatDate(this.start, 'H:i')}-${this.getFinishTextForCalendar()}`;
  }

  getFinishTextForCalendar(): string {
    return formatDate(this.finish, 'H:i');
  }

  dateStringForCard(): string {
    return formatDate(this.start, 'j/n/y H:i');
  }

  getStartInMinutesSinceMidnight(): number {
    return getTimeInMinutesSinceMidnight(this.getStartDate());
  }

  getFinishInMinutesSinceMidnight(): number {
    return getTimeInMinutesSinceMidnight(this.getFinishDate());
  }

  isReservation(): boolean {
    return this.status === Entry.STATUS_RESERVATION;
  }

  isComplete(): boolean {
    return this.status === Entry.STATUS_COMPLETE;
  }

  isCancelled(): boolean {
    return this.status === Entry.STATUS_CANCELLED;
  }

  isCancelledCharged(): boolean {
    return this.status === Entry.STATUS_CANCELLED_CHARGED;
  }

  isCancelledOrCancelledCharged(): boolean {
    return this.isCancelled() || this.isCancelledCharged();
  }

  /** In these statuses the item costs the student its price. */
  isCompleteOrCancelledCharged(): boolean {
    return this.isComplete() || this.isCancelledCharged();
  }

  setReservation(): void {
    this.status = Entry.STATUS_RESERVATION;
  }

  cancel(): void {
    this.status = Entry.STATUS_CANCELLED;
  }

  /**
   * A status outside 1 to 4 has no text and gives undefined; getStatusIconCls behaves the same
   * way.
   */
  getStatusAsString(): string | undefined {
    return STATUS_STRINGS[this.status];
  }

  getStatusIconCls(): string | undefined {
    return STATUS_ICONS[this.status];
  }

  /** A reservation can be marked as complete from an hour before its start. */
  canEntryBeComplete(): boolean {
    // There is no limit backwards, so an old reservation still qualifies. At 09:00 sharp a lesson
    // starting at 10:00 passes and one starting at 10:01 does not.
    return this.isReservation() && this.start <= toSeconds(new Date()) + HOUR;
  }

  canEntryBeCompleteAndMoney(): boolean {
    return this.canEntryBeComplete();
  }
}
