/*
 * Shows an amount on a student's account as a calendar item. Nearly all of it comes from the
 * linked student entry: getPrice reads the stored price there, and its sign then picks the icon,
 * the colour rule type and the wording. The student entry is used without a check, so it must be
 * loaded before texts or prices are asked for. A charge is never completed and has no duration;
 * the status question left open is whether it can still be cancelled.
 */
import { service } from '../core/services';
import { hasOne } from '../data/associations';
import { int } from '../data/fields';
import { record } from '../data/Model';
import { formatDate } from '../platform/formatDate';
import type { CalendarItem, IconDetailField, TapObject } from './kinds/CalendarItem';
import { StudentKind } from './kinds/StudentKind';
import { StudentEntry } from './StudentEntry';

/** An amount on a student's account: a charge, or a discount when its price is negative. */
export class Charge
  extends record('Charge', 'charges', { studentEntryId: int() }, StudentKind)
  implements CalendarItem
{
  static readonly associations = { studentEntry: hasOne(() => StudentEntry, 'studentEntryId') };

  static getManager() {
    return service('ChargesManager');
  }

  getManager() {
    return Charge.getManager();
  }

  /**
   * The sign alone decides: a price of -50 is a discount, a price of 50 a charge.
   */
  #isDiscount(): boolean {
    return this.getPrice() < 0;
  }

  /**
   * Both results are values listed in Entry.ENTRY_TYPES, so renaming one here means renaming it
   * there too.
   */
  getEntryTypeForColorRule() {
    return this.#isDiscount() ? 'discount' : 'charge';
  }

  getEntryTypeString(): string {
    return this.getPrice() > 0 ? 'חיוב' : 'הנחה';
  }

  getShortEntryTypeString(): string {
    return this.getPrice() > 0 ? 'ח.' : 'ה.';
  }

  getEntryTypeStringForStudentCard(): string {
    return this.getEntryTypeString();
  }

  getIconForCalendar(): string {
    return this.#isDiscount() ? 'Timezone--10-2' : 'Money-Bag';
  }

  getShortTextForCalendar(): string {
    return this.getStudent()?.getLastName() ?? '';
  }

  /** A discount of one shekel is stored as what other items have for no price. */
  override getPrice(): number {
    // Returns the stored number untouched, so -1 stays a discount of one shekel and is not taken
    // for a missing price.
    return this.getStudentEntry().price;
  }

  toStringForDaily(): string {
    return `${this.getEntryTypeString()} ${this.getStudentEntry().toStringForDaily(true, this.getPrice())}`;
  }

  /**
   * Unlike the daily text, this one opens with the entry's date and time, for example 5/3/24
   * 09:30.
   */
  toStringForCard(): string {
    const line = this.getStudentEntry().toStringForDaily(false, this.getPrice());
    return `${this.getEntry().dateStringForCard()} ${this.getEntryTypeString()} ${line}`;
  }

  canEntryBeComplete(): boolean {
    return false;
  }

  canEntryBeCompleteAndMoney(): boolean {
    return false;
  }

  /**
   * The answer is ready at once but still comes as a promise, so callers must await it; an
   * unawaited promise is truthy even when the answer is no.
   */
  async canEntryBeCancelled(): Promise<boolean> {
    return !this.isCancelled();
  }

  canEntryBeCancelledAndCharged(): boolean {
    return false;
  }

  doesHaveDuration(): boolean {
    return false;
  }

  getTimeTextForCalendar(): string {
    return `${formatDate(this.getStartDate(), 'H:i')} ${this.#isDiscount() ? 'הנחה' : 'חיוב'}`;
  }

  getTeacherId(): number {
    return this.getStudentEntry().teacherId;
  }

  getVehicleTextForCalendar(): string {
    return this.getStudentEntry().getVehicleTextForCalendar();
  }

  /**
   * The sign is dropped because the icon and the wording already tell a discount from a charge:
   * -50 shows as 50.
   */
  getPriceTextForCalendar(): number {
    return Math.abs(this.getPrice());
  }

  /**
   * tapMember names getObjectToFireForChargeTap as a plain string, so the compiler won't notice if
   * only one of the two is renamed.
   */
  getFieldsForIconDetailPanel(detailLevel: string): IconDetailField[] {
    return this.getStudentEntry().getFieldsForIconDetailPanel(detailLevel, {
      icon: this.getIconForCalendar(),
      showVehicle: true,
      tapMember: 'getObjectToFireForChargeTap',
    });
  }

  getFieldsForNewIconDetailPanel(): IconDetailField[] {
    return this.getStudentEntry().getFieldsForNewIconDetailPanel({
      icon: this.getIconForCalendar(),
      showVehicle: true,
      noLength: true,
      noPickupPlace: true,
    });
  }

  getObjectToFireForChargeTap(): TapObject {
    return { event: 'chargeTapped', recordId: this.id };
  }

  /**
   * A student id of 0 or undefined gives undefined instead of an event with no student in it.
   */
  override getObjectToFireForPriceTap(): TapObject | undefined {
    const studentId = this.getStudentId();
    return studentId ? { event: 'priceTapped', studentId } : undefined;
  }

  getObjectToFireForMoneyTap(): undefined {
    console.error("Charge model hasn't a money icon");
  }
}
