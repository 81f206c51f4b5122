/*
 * Times the income and expense lists, a year's sums and a client's card on in-memory schools, and
 * returns each result as a ratio with the limit it may reach. The shared database object points at
 * one school at a time, so each work connects its own school or relies on one connected before,
 * and is awaited before the next begins. Two works are compared by the least time of each, since a
 * disturbance can only lengthen a round.
 */
import { database } from '../src/database/Database';
import { ClientCardFile } from '../src/finance/cardFiles/ClientCardFile';
import { ExpensesList } from '../src/finance/expenses/ExpensesList';
import { IncomesList } from '../src/finance/incomes/IncomesList';
import { settingsManager } from '../src/managers/SettingsManager';
import type { Income } from '../src/model/Income';
import { Connection } from '../src/platform/sqlite/Connection';
import { create, DateTimePickerField, SearchField } from '../src/platform/ui';
import { upgradeDatabase } from '../src/schema/DatabaseSchema';
import { type Measure, timeOf } from './measure';
import { fillSchool, TODAY } from './school';
import { statementsOf } from './statements';

const ROUNDS = 15;

/**
 * The years are part of the storage name, so the two schools of one benchmark are opened under
 * different names. The schema has to stand before fillSchool can write its records.
 */
async function aSchool(years: number): Promise<Connection> {
  const { connection } = await Connection.open(`books${years}`, { storage: 'memory' });
  await upgradeDatabase(connection);
  await fillSchool(connection, { years });
  return connection;
}

/** The least time that each of two works took, done by turns. */
async function leastTimes(works: readonly [() => Promise<unknown>, () => Promise<unknown>]): Promise<[number, number]> {
  const least: [number, number] = [Number.POSITIVE_INFINITY, Number.POSITIVE_INFINITY];
  for (let round = 0; round < ROUNDS; round++) {
    // Both works run within every round, so a slow spell of the machine falls on both and not on
    // one side of the ratio.
    for (const [index, work] of works.entries()) least[index] = Math.min(least[index]!, await timeOf(work));
  }
  return least;
}

const inMilliseconds = ([first, second]: readonly [number, number]) =>
  `${first.toFixed(1)} ms, then ${second.toFixed(1)} ms`;

/** A month's list opens as fast after ten years as after one, with as many statements. */
export async function openMonth(): Promise<Measure[]> {
  const schools = [await aSchool(1), await aSchool(10)] as const;
  const measures: Measure[] = [];
  for (const List of [IncomesList, ExpensesList]) {
    const open = async (school: Connection) => {
      database.connect(school);
      const list = create<IncomesList | ExpensesList>(List, { style: 'block-size: 800px' });
      // The month before TODAY's. In January the month index becomes -1, which Date turns into
      // December of the year before.
      list.get(DateTimePickerField).setValue(new Date(TODAY.getFullYear(), TODAY.getMonth() - 1), { silent: true });
      // An element has no layout outside the document, so the height of 800px takes effect only
      // from here on.
      document.body.append(list);
      await list.reload();
      // A month without rows would open quickly in both schools, and the ratio would say nothing.
      if (!list.querySelector('[data-row]')) throw new Error('The month is empty');
      list.destroy();
    };
    const times = await leastTimes([() => open(schools[0]), () => open(schools[1])]);
    // Counted apart from the timed rounds, so that what the counting costs stays out of the times.
    const [few, many] = [await statementsOf(schools[0], open), await statementsOf(schools[1], open)];
    const name = `${List.tag} of a month, 10 years / 1 year`;
    // The times may differ by half, but the statements not by a single one: 6 against 5 would give
    // 1.2, over the limit of 1.
    measures.push(
      { name, ratio: times[1] / times[0], limit: 1.5, note: inMilliseconds(times) },
      { name: `${name}: statements`, ratio: many.length / few.length, limit: 1, note: String(many.length) },
    );
  }
  return measures;
}

/** The figures of a year take as long after ten years as after one. */
export async function sumYear(): Promise<Measure[]> {
  const schools = [await aSchool(1), await aSchool(10)] as const;
  const sum = (school: Connection) => {
    database.connect(school);
    return database.loadMoneyOfYear(new Date(TODAY.getFullYear() - 1, 0), [0], [0], false);
  };
  const times = await leastTimes([() => sum(schools[0]), () => sum(schools[1])]);
  const name = "a year's money, 10 years / 1 year";
  return [{ name, ratio: times[1] / times[0], limit: 1.5, note: inMilliseconds(times) }];
}

/** A card whose parts can be measured. */
class MeasuredCard extends ClientCardFile {
  static override readonly tag: string = 'measured-card';

  loadRows() {
    return this.loadItems(undefined);
  }
  keep(items: readonly Income[]) {
    this.items = items;
  }
  /**
   * Adds nothing to the parent's work; declared here without a modifier, it can be called by the
   * benchmark from outside the class.
   */
  override loadAll() {
    return super.loadAll();
  }
}

/** The card of a client who has had an income on most days of ten years. */
export async function showCard(): Promise<Measure[]> {
  database.connect(await aSchool(10));
  await settingsManager.init();
  const [clientId] = await database.values('SELECT clientId FROM incomes LIMIT 1');
  const card = create(MeasuredCard, { clientId: clientId!, style: 'block-size: 800px' });
  document.body.append(card);
  const times = await leastTimes([() => card.loadRows(), () => card.loadAll()]);
  const search = card.get(SearchField);
  const all = await card.loadRows();
  // Cuts the card's items to the first `count` rows, then sets five search texts in a row. Nothing
  // is awaited between them, so work that the field puts off to a later task isn't in the time.
  const typeAmong = async (count: number) => {
    card.keep(all.slice(0, count));
    for (const typed of ['ה', 'הר', 'הרצ', 'הרצא', '']) search.value = typed;
  };
  const keys = await leastTimes([() => typeAmong(200), () => typeAmong(all.length)]);
  card.destroy();
  const among = `${all.length} rows`;
  return [
    { name: `a client's card / its ${among} alone`, ratio: times[1] / times[0], limit: 2, note: inMilliseconds(times) },
    { name: `five keys in its search, ${among} / 200`, ratio: keys[1] / keys[0], limit: 2, note: inMilliseconds(keys) },
  ];
}
