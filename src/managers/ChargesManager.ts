/*
 * Fills in what the inherited `save` needs for charges: `store` writes the charge through the
 * database it is given, and `announce` posts the event for a new or an edited one. `saveCharge`
 * takes the same way, so both names store and announce alike. Loading by student goes straight to
 * the database.
 */
import { provide } from '../core/services';
import type { LoadConfig } from '../data/loadConfig';
import { Charge } from '../model/Charge';
import type { ItemManager, SaveOptions } from '../model/services';
import type { RecordStore } from '../platform/RecordStore';
import { forwarding } from './forwarding';
import { StudentEntriesManager } from './StudentEntriesManager';

/** Charges and discounts on the students' accounts. */
export class ChargesManager
  extends forwarding(
    StudentEntriesManager<typeof Charge>,
    'loadChargeByIdAndConfig',
    'sumChargesByTimeSpanAndVehicles',
    'sumDiscountsByTimeSpanAndVehicles',
  )
  implements ItemManager<Charge>
{
  protected readonly model = Charge;

  /**
   * Inside a transaction `db` is the caller's; writing through `this.db` there would leave that
   * transaction.
   */
  protected store(charge: Charge, db = this.db): Promise<Charge> {
    return db.saveCharge(charge);
  }

  /**
   * A charge without a student file is still announced, with `studentId` undefined.
   */
  protected announce(charge: Charge, isNew: boolean): void {
    this.postManagerEvent(isNew ? 'ChargeCreated' : 'ChargeEdited', {
      chargeId: charge.id,
      charge,
      studentId: charge.getStudentFile()?.studentId,
    });
  }

  saveCharge(charge: Charge, options?: SaveOptions): Promise<Charge> {
    return this.save(charge, options);
  }

  loadEntriesByStudentId(studentId: number, config?: LoadConfig<typeof Charge>): Promise<RecordStore<Charge>> {
    return this.db.loadChargesByStudentId(studentId, config);
  }
}

export const chargesManager = provide('ChargesManager', new ChargesManager());
