/*
 * Edits an amount that a student owes or is let off, with the sign of the stored price as the mark
 * of its kind. `fill` settles `isCharge` and shows the amount without its sign, `validate` lets
 * through amounts above 0, and `read` puts the sign back. For a new record `isCharge` comes from
 * whoever opens the editor; for a stored one the price decides.
 */
import { chargesManager } from '../managers/ChargesManager';
import { reserve } from '../managers/StudentEntriesManager';
import { Charge } from '../model/Charge';
import { Entry } from '../model/Entry';
import type { Student } from '../model/Student';
import { create, FieldSet } from '../platform/ui';
import { PriceField } from './PriceField';
import { StudentEntryEditor, withStudent } from './StudentEntryEditor';
import { TimeFields } from './TimeFields';

/** A charge or a discount, whose amount the user types. Both are positive there; a discount's price is stored negative. */
export class ChargeEditor extends StudentEntryEditor<Charge> {
  static override readonly tag: string = 'charge-editor';

  /** Which of the two a new one is. */
  isCharge = false;

  protected override readonly pickupPlace = undefined;
  protected override readonly times = create(TimeFields, { hasDuration: false });
  protected override readonly price = create(PriceField, { name: 'price', label: 'סכום', value: 0 });

  protected override load() {
    if (this.recordId) {
      return chargesManager.loadChargeByIdAndConfig(this.recordId, { associations: { studentEntry: withStudent } });
    }
    const charge = new Charge();
    // A new charge begins as a reservation of zero minutes; `read` makes it complete when it is
    // saved.
    charge.studentEntry = reserve(new Date(), 0);
    return charge;
  }

  protected override propose(student: Student) {
    // The first file is taken whether or not it is active.
    return student.files.first();
  }

  protected override async fill(charge: Charge): Promise<void> {
    await super.fill(charge);
    // A new charge has no price to tell its kind by, so it keeps the `isCharge` it was opened
    // with. The titles below depend on this line.
    if (!charge.phantom) this.isCharge = charge.getPrice() > 0;
    const kind = this.isCharge ? 'חיוב' : 'הנחה';
    this.title = `${charge.phantom ? 'הוסף' : 'ערוך'} ${kind}`;
    this.price.up(FieldSet)!.title = kind;
    this.price.value = Math.abs(charge.getPrice());
    // `||=` adds a lock for new charges without lifting one that `super.fill` has set.
    this.student.disabled ||= charge.phantom;
    // Comes after `super.fill`, so that the date can be changed even where that has locked it, as
    // with a cancelled discount.
    this.times.disabled = false;
  }

  protected override async validate() {
    const refusal = await super.validate();
    // A refusal from the base class goes first. An empty amount counts as 0 and is refused with
    // the zeros.
    if (refusal || (this.price.value ?? 0) > 0) return refusal;
    return this.about(this.price, 'סכום לא יכול להיות ריק, שלילי או 0');
  }

  protected override read(charge: Charge): void {
    super.read(charge);
    const amount = this.price.value ?? 0;
    charge.getStudentEntry().price = this.isCharge ? amount : -amount;
    // A stored charge keeps its status, so editing a cancelled one doesn't revive it.
    if (charge.phantom) charge.setStatus(Entry.STATUS_COMPLETE);
  }
}
