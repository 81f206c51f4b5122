/*
 * Gathers what the price rules need to know about one student file and turns the rows into plain
 * objects. loadFileTerms asks for the agreements, the opening balances and the entries side by
 * side, as none depends on another. Rows are read by position, so the column order in the SQL and
 * the destructuring below must change together.
 */
import { AgreementDateRange } from '../../model/AgreementDateRange';
import { Entry } from '../../model/Entry';
import { OPEN_END } from '../../model/periods';
import type { Database } from '../Database';
import { AGREEMENT_END } from '../fragments';
import type { Clause, FileAgreement, FileTerms, PricedType, UsedEntry } from './priceRules';

/** An entry that an agreement prices. */
export interface PricedEntry extends UsedEntry {
  studentEntryId: number;
  /**
   * Null where none is stored, and kept so, because 0 is a price of its own.
   */
  price: number | null;
  status: number;
}

/**
 * These numbers are written into the SQL of ENTRIES, so the type that comes back can be cast to
 * PricedType as it is.
 */
const { TYPE_LESSON, TYPE_TEST, TYPE_INTERNAL_TEST, TYPE_THEORY } = AgreementDateRange;

/**
 * `type` is an SQL expression, not a value. The numbered mark lets all the branches of the union
 * share one binding.
 */
const entriesOfKind = (table: string, type: string) => `
  SELECT studentEntries.rowid AS studentEntryId, ${type} AS type, start, finish, price, status
  FROM studentEntries
  JOIN entries ON entries.rowid = studentEntries.entryId AND entries.isDeleted IS NOT 1
  JOIN ${table} ON ${table}.studentEntryId = studentEntries.rowid
  WHERE studentEntries.studentFileId = ?1`;

/**
 * A test whose isInternal is null counts as an ordinary one. The order applies to the whole union,
 * and the id settles entries that start in the same second.
 */
const ENTRIES = `
  ${entriesOfKind('lessons', `${TYPE_LESSON}`)}
  UNION ALL ${entriesOfKind('tests', `iif(isInternal = 1, ${TYPE_INTERNAL_TEST}, ${TYPE_TEST})`)}
  UNION ALL ${entriesOfKind('theories', `${TYPE_THEORY}`)}
  ORDER BY start, studentEntryId`;

/**
 * One row for each clause; the LEFT JOIN keeps an agreement without clauses as a single row whose
 * clause columns are null.
 */
const AGREEMENTS = `
  SELECT links.rowid, ${AGREEMENT_END} AS expiration, agreements.agreementType, agreements.lessonDuration,
    clauses.clauseType, clauses.start, coalesce(clauses.finish, ${OPEN_END}), clauses.amount, clauses.price, clauses.priceAfter,
    clauses.afterTest, clauses.afterTestLessonPrice, clauses.freeLessonsAfter
  FROM studentFileAgreements AS links
  JOIN agreements ON agreements.rowid = links.agreementId
  LEFT JOIN agreementDateRanges AS clauses ON clauses.agreementId = agreements.rowid AND clauses.isDeleted IS NOT 1
  WHERE links.studentFileId = ? AND links.isDeleted IS NOT 1
  ORDER BY expiration, links.rowid`;

const OPENING = 'SELECT lessonBalance, testBalance, internalTestBalance FROM studentFiles WHERE rowid = ?';

/** Whether an entry of this status takes its place in the agreement: all do but the cancelled ones. */
const usesAgreement = ({ status }: { status: number }) => status !== Entry.STATUS_CANCELLED;

/** Loads what the prices of a student file follow from, and the entries that have one. */
export async function loadFileTerms(
  db: Database,
  studentFileId: number,
): Promise<{ terms: FileTerms; entries: PricedEntry[] }> {
  const [agreements, opening, { rows }] = await Promise.all([
    loadFileAgreements(db, studentFileId),
    db.query(OPENING, [studentFileId]),
    db.query(ENTRIES, [studentFileId]),
  ]);
  // A file that isn't found gives an empty row and so three zeros; a balance of null becomes 0
  // through Number.
  const [lessonMinutes = 0, tests = 0, internalTests = 0] = (opening.rows[0] ?? []).map(Number);
  const entries = rows.map(
    ([studentEntryId, type, start, finish, price, status]): PricedEntry => ({
      studentEntryId: Number(studentEntryId),
      type: type as PricedType,
      start: Number(start),
      finish: Number(finish),
      price: price as number | null,
      status: Number(status),
    }),
  );
  // `entries` keeps the cancelled ones, which `used` leaves out; otherwise both hold the same
  // objects.
  return {
    terms: { agreements, opening: { lessonMinutes, tests, internalTests }, used: entries.filter(usesAgreement) },
    entries,
  };
}

/** The agreements of a student file in the order in which they expire. */
export async function loadFileAgreements(db: Database, studentFileId: number): Promise<FileAgreement[]> {
  const { rows } = await db.query(AGREEMENTS, [studentFileId]);
  // A Map keeps the order of insertion, so the agreements come out in the order of expiry that the
  // SQL gave them.
  const links = new Map<unknown, FileAgreement & { clauses: Clause[] }>();
  for (const [link, expirationDate, agreementType, lessonDuration, clauseType, start, finish, ...values] of rows) {
    let agreement = links.get(link);
    if (!agreement) {
      agreement = {
        expirationDate: Number(expirationDate),
        agreementType: Number(agreementType),
        lessonDuration: Number(lessonDuration),
        clauses: [],
      };
      links.set(link, agreement);
    }
    // The agreement is already in the map by now, so one without clauses stays, with an empty
    // list.
    if (clauseType === null) continue;
    // Null becomes -1 to stay apart from a real 0: an amount of 10, a null price and a priceAfter
    // of 0 give 10, -1, 0.
    const [amount, price, priceAfter, afterTest, afterTestLessonPrice, freeLessonsAfter] = values.map((value) =>
      value === null ? -1 : Number(value),
    ) as [number, number, number, number, number, number];
    agreement.clauses.push({
      clauseType: clauseType as Clause['clauseType'],
      start: Number(start),
      finish: Number(finish),
      amount,
      price,
      priceAfter,
      afterTest,
      afterTestLessonPrice,
      freeLessonsAfter,
    });
  }
  return [...links.values()];
}
