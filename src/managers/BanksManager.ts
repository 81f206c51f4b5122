/*
 * Keeps the banks in memory, and fills the table from a built-in list when it is found empty.
 */
import { Bank } from '../model/Bank';
import { RecordStore } from '../platform/RecordStore';
import { banks } from './banks';
import { Manager } from './Manager';

/** The banks that payment forms offer. */
export class BanksManager extends Manager {
  #banks = new RecordStore<Bank>();

  protected override async prepare(): Promise<void> {
    this.#banks = await this.loadAllBanks();
    if (this.#banks.getCount()) return;
    // All banks or none: after a half-finished fill the table would no longer be empty, and the
    // rest would never be added.
    this.#banks = await this.db.transaction(async (db) => {
      for (const [bankNumber, name] of banks) await new Bank({ bankNumber, name }).save(db);
      return db.loadAllBanksByConfig();
    });
  }

  loadAllBanks(): Promise<RecordStore<Bank>> {
    return this.db.loadAllBanksByConfig();
  }

  getAllBanks(): RecordStore<Bank> {
    return this.#banks;
  }
}

export const banksManager = new BanksManager();
