/*
 * Checks the price rules as plain arithmetic, without a database: small builders make clauses,
 * agreements and what a file has used, and priceEntries turns them into prices. Only entries that
 * started before the moment asked about count as used. The tables of cases vary the usage, the
 * number of tests and the length of the new lesson. The last test puts several questions into one
 * call to follow a file from one agreement to the next.
 */
import { describe, expect, test } from 'vitest';
import { type Clause, type FileAgreement, type FileTerms, type PricedType, priceEntries } from './priceRules';

const FOREVER = 9999999999;
const HOUR = 3600;

/**
 * Every value is unset until a test names it, because the rules read a price below 0 as not set
 * and an amount below 0 as an empty package.
 */
const clause = (clauseType: Clause['clauseType'], values: Partial<Clause>): Clause => ({
  clauseType,
  start: 0,
  finish: FOREVER,
  amount: -1,
  price: -1,
  priceAfter: -1,
  afterTest: -1,
  afterTestLessonPrice: -1,
  freeLessonsAfter: -1,
  ...values,
});
const agreement = (agreementType: number, clauses: Clause[], values: Partial<FileAgreement> = {}): FileAgreement => ({
  agreementType,
  lessonDuration: 40,
  expirationDate: FOREVER,
  clauses,
  ...values,
});

/** A file that has used this many minutes in one long lesson, and so many tests. */
const file = (agreements: FileAgreement[], minutes = 0, tests = 0): FileTerms => ({
  agreements,
  opening: { lessonMinutes: 0, tests: 0, internalTests: 0 },
  used: [
    ...(minutes ? [{ type: 1 as const, start: HOUR, finish: HOUR + minutes * 60 }] : []),
    ...Array.from({ length: tests }, () => ({ type: 2 as const, start: 2 * HOUR, finish: 3 * HOUR })),
  ],
});
/**
 * Late enough that the lesson and tests from file() have started and count as used, and still
 * before FOREVER, so the agreement applies.
 */
const NOW = 1000 * HOUR;
const priceOf = (terms: FileTerms, minutes: number, start = NOW) =>
  priceEntries(terms, [{ type: 1, start, minutes }])[0];

describe('a lesson', () => {
  const simple = agreement(1, [clause(1, { price: 100 })]);
  // The package holds 28 * 40 = 1120 minutes. With 1100 used, 20 minutes of a 40-minute lesson are
  // still inside at 0 and 20 cost the later price: 100 * 20 / 40 = 50.
  const packaged = agreement(2, [clause(1, { amount: 28, price: 0, priceAfter: 100 })]);
  // The cycle is 10 * 40 = 400 minutes, and its minutes 360 to 400 are free. A lesson of 40
  // minutes after 340 reaches 20 minutes into them, so the other 20 cost 50. The limit of 999
  // tests keeps the price after tests out of these cases.
  const tenthFree = agreement(3, [
    clause(1, { amount: 999, price: 100, priceAfter: 100 }),
    clause(5, { afterTest: 999, afterTestLessonPrice: 100, freeLessonsAfter: 10 }),
  ]);
  // Here the free cycle is too long to matter, 999 * 40 minutes, so only the number of tests
  // decides: below 2 the package price of 0 holds, from 2 on a lesson costs 100 for each 40
  // minutes.
  const untilTest2 = agreement(3, [
    clause(1, { amount: 999, price: 0, priceAfter: 100 }),
    clause(5, { afterTest: 2, afterTestLessonPrice: 100, freeLessonsAfter: 999 }),
  ]);

  // A null means that the agreement has a clause but no usable price, while 0 means free or no
  // clause at all. The two must stay apart, which toBe ensures.
  test.each<[string, FileAgreement, number, number, number, number | null]>([
    // agreement, minutes used, tests, minutes of this lesson, price
    ['simple: one standard lesson', simple, 0, 0, 40, 100],
    ['simple: half as long again', simple, 0, 0, 60, 150],
    ['simple: double', simple, 0, 0, 80, 200],
    ['simple: rounded to cents', agreement(1, [clause(1, { price: 100 })], { lessonDuration: 45 }), 0, 0, 40, 88.89],
    ['simple: no price set', agreement(1, [clause(1, {})]), 0, 0, 40, null],
    ['simple: no length of a lesson', agreement(1, [clause(1, { price: 100 })], { lessonDuration: 0 }), 0, 0, 60, 150],
    ['no clause for lessons', agreement(1, [clause(2, { price: 265 })]), 0, 0, 40, 0],

    ['package: the first lesson', packaged, 0, 0, 40, 0],
    ['package: the last lesson that fits', packaged, 1080, 0, 40, 0],
    ['package: across its edge', packaged, 1100, 0, 40, 50],
    ['package: used up', packaged, 1120, 0, 40, 100],
    ['package: overdrawn', packaged, 2000, 0, 60, 150],
    [
      'package: both prices count across the edge',
      agreement(2, [clause(1, { amount: 1, price: 40, priceAfter: 80 })]),
      10,
      0,
      40,
      50,
    ],
    ['package: only the price inside is set', agreement(2, [clause(1, { amount: 1, price: 40 })]), 20, 0, 40, 40],
    ['package: no price after it', agreement(2, [clause(1, { amount: 1, price: 40 })]), 40, 0, 40, null],

    ['every 10th free: the 9th', tenthFree, 320, 0, 40, 100],
    ['every 10th free: the 10th', tenthFree, 360, 0, 40, 0],
    ['every 10th free: the 11th', tenthFree, 400, 0, 40, 100],
    ['every 10th free: the 20th', tenthFree, 760, 0, 40, 0],
    ['every 10th free: half of it is left', tenthFree, 380, 0, 40, 50],
    ['every 10th free: reaching into it', tenthFree, 340, 0, 40, 50],
    ['every 10th free: a short lesson at its end', tenthFree, 390, 0, 20, 25],
    ['every 10th free: a short lesson within it', tenthFree, 365, 0, 20, 0],
    ['every 10th free: a double lesson over it', tenthFree, 340, 0, 80, 100],
    [
      'no cycle set',
      agreement(3, [clause(1, { amount: 9, price: 70, priceAfter: 100 }), clause(5, {})]),
      360,
      0,
      40,
      100,
    ],
    ['no additives at all', agreement(3, [clause(1, { amount: 9, price: 70, priceAfter: 100 })]), 320, 0, 40, 70],

    ['free until test 2: one test', untilTest2, 400, 1, 40, 0],
    ['free until test 2: two tests', untilTest2, 400, 2, 40, 100],
    ['free until test 2: the price follows the length', untilTest2, 400, 2, 60, 150],
  ])('%s', (_, terms, used, tests, minutes, expected) => {
    expect(priceOf(file([terms], used, tests), minutes)).toBe(expected);
  });

  // The opening minutes are booked on the first agreement, as if they had been driven under it, so
  // 20 of the 1120 are left.
  test('an opening balance uses up the package', () => {
    const terms = { ...file([packaged]), opening: { lessonMinutes: 1100, tests: 0, internalTests: 0 } };
    expect(priceOf(terms, 40)).toBe(50);
  });

  // Half a minute rounds up: 2430 seconds become 41 minutes, which with the opening 1079 use up
  // all 1120. Counted as 40, they would leave one free minute and a price of 97.5.
  test('40.5 minutes count as 41', () => {
    const opening = { lessonMinutes: 1120 - 41, tests: 0, internalTests: 0 };
    const terms: FileTerms = { agreements: [packaged], opening, used: [{ type: 1, start: 0, finish: 2430 }] };
    expect(priceOf(terms, 40)).toBe(100);
  });
});

// The used entries are all of type 2, so a package for type 3 stays full however many there are.
// Type 4 has no amount, which counts as 0, so even its first entry costs priceAfter.
test.each<[string, number, PricedType, number, number | null]>([
  ['a test has one price under a simple agreement', 1, 2, 5, 265],
  ['the first test is in the package', 2, 2, 0, 0],
  ['the second is not', 2, 2, 1, 300],
  ['an external test does not use up an internal one', 2, 3, 1, 0],
  ['theory without an amount', 2, 4, 0, 20],
  ['the kind has no clause', 3, 4, 0, 0],
])('%s', (_, agreementType, type, tests, expected) => {
  const clauses = {
    1: [clause(2, { price: 265 })],
    2: [
      clause(2, { amount: 1, price: 0, priceAfter: 300 }),
      clause(3, { amount: 1, price: 0, priceAfter: 150 }),
      clause(4, { price: 10, priceAfter: 20 }),
    ],
    3: [],
  }[agreementType]!;
  expect(priceEntries(file([agreement(agreementType, clauses)], 0, tests), [{ type, start: NOW }])).toEqual([expected]);
});

describe('what is in force', () => {
  // Both clauses include second 500, as a clause holds through its finish; the one with the later
  // start wins there.
  const dated = agreement(1, [clause(1, { finish: 500, price: 100 }), clause(1, { start: 500, price: 120 })]);
  test.each([
    [499, 100],
    [500, 120],
    [501, 120],
  ])('the clause at second %i', (time, expected) => {
    expect(priceOf(file([dated]), 40, time)).toBe(expected);
  });

  // Lessons at hours 1 and 2 belong to the first agreement, so the second starts with a full
  // package at hour 600. At hour 900 it has just expired, and with no agreement left the price is
  // 0.
  test('each agreement until it expires, with a package of its own', () => {
    const first = agreement(2, [clause(1, { amount: 1, price: 10, priceAfter: 90 })], { expirationDate: 500 * HOUR });
    const second = agreement(2, [clause(1, { amount: 1, price: 20, priceAfter: 80 })], { expirationDate: 900 * HOUR });
    const terms: FileTerms = {
      ...file([first, second]),
      used: [1, 2, 600].map((hour) => ({ type: 1, start: hour * HOUR, finish: hour * HOUR + 2400 })),
    };
    // The hours must ascend, because priceEntries walks the used entries once and doesn't go back.
    // Three of them are also the starts of used lessons, which shows that a lesson doesn't count
    // against itself.
    const hours = [1, 2, 600, 700, 900];
    const questions = hours.map((hour) => ({ type: 1 as const, start: hour * HOUR, minutes: 40 }));
    expect(priceEntries(terms, questions)).toEqual([10, 90, 20, 80, 0]);
  });
});
