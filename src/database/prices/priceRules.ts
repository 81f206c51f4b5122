import { roundToCents } from '../../core/money';
import { Agreement } from '../../model/Agreement';
import { AgreementDateRange } from '../../model/AgreementDateRange';

export type ClauseType = 1 | 2 | 3 | 4 | 5;
/** The kinds of entry that an agreement prices: lessons, tests, internal tests, theory lessons. */
export type PricedType = Exclude<ClauseType, 5>;

/** What an agreement says of one kind of entry for a time; a value below 0 is not set. */
export interface Clause {
  clauseType: ClauseType;
  start: number;
  finish: number;
  amount: number;
  price: number;
  priceAfter: number;
  afterTest: number;
  afterTestLessonPrice: number;
  freeLessonsAfter: number;
}

/** An agreement of a student file, until it expires. */
export interface FileAgreement {
  agreementType: number;
  lessonDuration: number;
  expirationDate: number;
  clauses: readonly Clause[];
}

/** An entry that uses up its place in the agreement. */
export interface UsedEntry {
  type: PricedType;
  start: number;
  finish: number;
}

/** All that the prices of a student file follow from. */
export interface FileTerms {
  /** In the order in which they expire. */
  agreements: readonly FileAgreement[];
  /** What the student had done before the school kept it here. */
  opening: { lessonMinutes: number; tests: number; internalTests: number };
  /** In the order of time. */
  used: readonly UsedEntry[];
}

export interface PriceQuestion {
  type: PricedType;
  start: number;
  /** Counts for lessons only. */
  minutes?: number;
}

const { TYPE_LESSON, TYPE_TEST, TYPE_INTERNAL_TEST, TYPE_ADDITIVES } = AgreementDateRange;

/** Where an agreement doesn't say how long a lesson is. */
export const STANDARD_LESSON = 40;

const isSet = (price: number) => price >= 0;

/** The agreement that applies at a time: of those that have not expired, the first to do so. */
export const agreementAt = <A extends { expirationDate: number }>(agreements: readonly A[], time: number) =>
  agreements.find(({ expirationDate }) => expirationDate > time);

/** The clause in force; of two that meet at this second, the new one. */
function clauseAt({ clauses }: FileAgreement, type: ClauseType, time: number): Clause | undefined {
  return clauses
    .filter(({ clauseType, start, finish }) => clauseType === type && start <= time && time <= finish)
    .reduce<Clause | undefined>((last, clause) => (last && last.start > clause.start ? last : clause), undefined);
}

const lengthOf = ({ lessonDuration }: FileAgreement) => (lessonDuration > 0 ? lessonDuration : STANDARD_LESSON);

/** What was used of one agreement. */
interface Usage {
  lessonSeconds: number;
  openingMinutes: number;
  count: Record<PricedType, number>;
}

const nothing = (): Usage => ({ lessonSeconds: 0, openingMinutes: 0, count: { 1: 0, 2: 0, 3: 0, 4: 0 } });

function usedMinutes({ lessonSeconds, openingMinutes }: Usage): number {
  if (lessonSeconds % 60) console.warn(`Lessons of ${lessonSeconds} seconds don't make whole minutes`);
  return openingMinutes + Math.round(lessonSeconds / 60);
}

/** How many of the minutes fall into free lessons, when the last lesson of every `every` is one. */
function freeMinutes(from: number, minutes: number, every: number, lesson: number): number {
  if (every <= 0) return 0;
  const cycle = every * lesson;
  const freeUpTo = (minute: number) =>
    Math.floor(minute / cycle) * lesson + Math.max(0, (minute % cycle) - (cycle - lesson));
  return freeUpTo(from + minutes) - freeUpTo(from);
}

/** Splits a lesson between what is left of the package and what comes after it. */
function packagePrice({ price, priceAfter }: Clause, minutes: number, left: number, lesson: number): number | null {
  const inside = left > 0 && isSet(price);
  const after = left <= minutes && isSet(priceAfter);
  if (inside && after) return roundToCents((price * left + priceAfter * (minutes - left)) / lesson);
  if (inside) return roundToCents((price * minutes) / lesson);
  if (after) return roundToCents((priceAfter * minutes) / lesson);
  return null;
}

function lessonPrice(agreement: FileAgreement, usage: Usage, tests: number, time: number, minutes: number) {
  const clause = clauseAt(agreement, TYPE_LESSON, time);
  if (!clause) return 0;
  const lesson = lengthOf(agreement);
  if (agreement.agreementType === Agreement.AGREEMENT_TYPE_SIMPLE) {
    return isSet(clause.price) ? roundToCents((clause.price * minutes) / lesson) : null;
  }
  const used = usedMinutes(usage);
  const left = Math.max(0, clause.amount) * lesson - used;
  if (agreement.agreementType === Agreement.AGREEMENT_TYPE_COMPLEX) return packagePrice(clause, minutes, left, lesson);

  const additives = clauseAt(agreement, TYPE_ADDITIVES, time);
  if (!additives) return packagePrice(clause, minutes, left, lesson);
  const free = freeMinutes(used, minutes, additives.freeLessonsAfter, lesson);
  if (minutes <= free) return 0;
  const { afterTest, afterTestLessonPrice } = additives;
  if (isSet(afterTestLessonPrice) && afterTest >= 0 && tests >= afterTest) {
    return roundToCents((afterTestLessonPrice * minutes) / lesson);
  }
  return packagePrice(clause, minutes - free, left - free, lesson);
}

function entryPrice(agreement: FileAgreement, usage: Usage, type: PricedType, time: number): number | null {
  const clause = clauseAt(agreement, type, time);
  if (!clause) return 0;
  const isInside =
    agreement.agreementType === Agreement.AGREEMENT_TYPE_SIMPLE || usage.count[type] < Math.max(0, clause.amount);
  const price = isInside ? clause.price : clause.priceAfter;
  return isSet(price) ? price : null;
}

/**
 * The prices of entries, given in the order of time: null where the agreement sets none, 0 where there is no agreement.
 * Each follows from what was used before it, never from itself. A package counts what was used since its agreement
 * began to apply; the number of tests counts over the whole file.
 */
export function priceEntries(
  { agreements, opening, used }: FileTerms,
  questions: readonly PriceQuestion[],
): (number | null)[] {
  const usages = new Map(agreements.map((agreement) => [agreement, nothing()]));
  const first = agreements[0] && usages.get(agreements[0]);
  if (first) {
    first.openingMinutes = opening.lessonMinutes;
    first.count[TYPE_TEST] = opening.tests;
    first.count[TYPE_INTERNAL_TEST] = opening.internalTests;
  }
  let tests = opening.tests;
  let next = 0;

  return questions.map(({ type, start, minutes = 0 }) => {
    for (let entry = used[next]; entry && entry.start < start; entry = used[++next]) {
      if (entry.type === TYPE_TEST) tests++;
      const usage = usages.get(agreementAt(agreements, entry.start)!);
      if (!usage) continue;
      usage.count[entry.type]++;
      if (entry.type === TYPE_LESSON) usage.lessonSeconds += entry.finish - entry.start;
    }
    const agreement = agreementAt(agreements, start);
    if (!agreement) return 0;
    const usage = usages.get(agreement)!;
    return type === TYPE_LESSON
      ? lessonPrice(agreement, usage, tests, start, minutes)
      : entryPrice(agreement, usage, type, start);
  });
}
