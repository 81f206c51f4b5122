/*
 * Holds the testers in memory and keeps that store in step with the database. The store is loaded
 * together with each tester's person, because the lookup by name reads the name from there. Saving
 * and deleting go to the database first and touch the store only after that has succeeded, so a
 * failed call leaves the store as it was.
 */
import { getDataForSelectFromStore, type SelectOption } from '../core/selectOptions';
import type { Tester } from '../model/Tester';
import { RecordStore } from '../platform/RecordStore';
import { forwarding } from './forwarding';
import { Manager } from './Manager';

/** The examiners of driving tests. */
export class TestersManager extends forwarding(Manager, 'transferTests') {
  #testers = new RecordStore<Tester>();

  protected override async prepare(): Promise<void> {
    this.#testers = await this.db.loadTestersByConfig({ associations: { person: {} } });
  }

  getTesters(): RecordStore<Tester> {
    return this.#testers;
  }

  getTestersForPicker(): readonly SelectOption<Tester>[] {
    return getDataForSelectFromStore(this.#testers, (tester) => tester.getFormattedName(), true);
  }

  getTesterById(id: number): Tester | undefined {
    return this.#testers.getById(id);
  }

  /** Phones put a blank behind a word that they complete: it makes nobody else. */
  getTesterByName(firstName: string, lastName: string): Tester | undefined {
    // Both sides are trimmed, but upper and lower case still count as different. A tester without
    // a person gives undefined here, which equals no string, so such a record can't match even an
    // empty name.
    const isSame = (one: string | undefined, other: string) => one?.trim() === other.trim();
    return this.#testers.records.find(
      ({ person }) => isSame(person?.firstName, firstName) && isSame(person?.lastName, lastName),
    );
  }

  /** For an examiner whose name was typed while a test was edited. */
  createTester(tester: Tester): Promise<Tester> {
    return this.saveTester(tester);
  }

  async saveTester(tester: Tester): Promise<Tester> {
    const saved = await this.db.saveTester(tester);
    this.#testers.add(saved);
    return saved;
  }

  async isInUse(testerId: number): Promise<boolean> {
    return (await this.db.doesExistsTesterId(testerId)) > 0;
  }

  /** Answers the examiner who is gone. */
  async deletingTester(testerId: number): Promise<Tester | undefined> {
    await this.db.deletingTester(testerId);
    // The record is looked up before it is removed so that it can be returned; the answer is
    // undefined if the store never had it.
    const tester = this.#testers.getById(testerId);
    if (tester) this.#testers.remove(tester);
    return tester;
  }
}

export const testersManager = new TestersManager();
