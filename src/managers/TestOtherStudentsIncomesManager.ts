/*
 * Keeps the links between incomes and tests of other schools' students in memory, so that lookups
 * by test need no query. The store is filled from the database in prepare. A save writes to the
 * database first and changes the store at commit, while forgetIncome touches the store alone.
 * Lookups scan that same store.
 */
import type { LoadConfig } from '../data/loadConfig';
import type { SaveOptions } from '../model/services';
import type { TestOtherStudentsIncome } from '../model/TestOtherStudentsIncome';
import { RecordStore } from '../platform/RecordStore';
import { Manager } from './Manager';

/** Remembers which income paid for which test of another school's student. */
export class TestOtherStudentsIncomesManager extends Manager {
  #links = new RecordStore<TestOtherStudentsIncome>();

  protected override async prepare(): Promise<void> {
    this.#links = await this.loadEntries();
  }

  loadEntries(config?: LoadConfig<typeof TestOtherStudentsIncome>): Promise<RecordStore<TestOtherStudentsIncome>> {
    return this.db.loadTestOtherStudentsIncomesByConfig(config);
  }

  async save(link: TestOtherStudentsIncome, { db = this.db }: SaveOptions = {}): Promise<TestOtherStudentsIncome> {
    const saved = await db.saveTestOtherStudentsIncome(link);
    // Waiting for the commit keeps a link out of the store if the surrounding transaction fails.
    db.onCommit(() => {
      const known = this.#links.getById(saved.id);
      // The older record with this id goes first, so an edited link replaces it instead of
      // standing beside it.
      if (known) this.#links.remove(known);
      this.#links.add(saved);
    });
    return saved;
  }

  /** For an income that pays for nothing any more. */
  forgetIncome(incomeId: number): void {
    // The filter builds a separate array, so removing links doesn't disturb the loop.
    for (const link of this.#links.allRecords.filter((link) => link.incomeId === incomeId)) this.#links.remove(link);
  }

  getTestOtherStudentsIncomes(): RecordStore<TestOtherStudentsIncome> {
    return this.#links;
  }

  getEntryByTestOtherStudentsId(testOtherStudentsId: number): TestOtherStudentsIncome | undefined {
    return this.#linksOf(testOtherStudentsId)[0];
  }

  /** 0 when the test was marked as paid without an income; nothing when it isn't known here. */
  getIncomeIdByTestOtherStudentsId(testOtherStudentsId: number): number | undefined {
    const incomeIds = this.#linksOf(testOtherStudentsId).map(({ incomeId }) => incomeId);
    // A real income wins over 0: links with 0 and 12 give 12, a single 0 gives 0, and no link
    // gives undefined.
    return incomeIds.find(Boolean) ?? incomeIds[0];
  }

  #linksOf(testOtherStudentsId: number): TestOtherStudentsIncome[] {
    return this.#links.allRecords.filter((link) => link.testOtherStudentsId === testOtherStudentsId);
  }
}

export const testOtherStudentsIncomesManager = new TestOtherStudentsIncomesManager();
