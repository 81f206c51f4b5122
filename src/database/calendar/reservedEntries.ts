/*
 * Lists the entries that have status 1 and start no later than a given time, in one row shape for
 * five kinds. A common selection of open entries is joined to the table of each kind, and the
 * results are ordered by date alone, so rows of the same moment have no promised order.
 */
import type { Database } from '../Database';

export interface ReservedEntry {
  /** The id of the lesson, test, theory lesson or meeting. */
  rowid: number;
  /** Whole seconds. */
  date: number;
  /**
   * For a meeting this holds the comment of its entry, and the last name is empty.
   */
  firstName: string;
  lastName: string;
  entryType: 'שיעור' | 'טסט' | 'תאוריה' | 'מבחן פנימי' | 'פגישה';
  /** The place of the kind when rows are ordered by it. */
  event: number;
}

/**
 * The left joins keep an entry whose file, student or person is missing; its names become empty
 * text. The condition splits the tests into external and internal ones without listing any twice.
 */
const reserved = (event: number, table: string, entryType: string, condition = 'true') => `
  SELECT ${table}.rowid, open.start AS date, coalesce(firstName, '') AS firstName, coalesce(lastName, '') AS lastName,
    '${entryType}' AS entryType, ${event} AS event
  FROM open
  CROSS JOIN studentEntries ON studentEntries.entryId = open.id
  CROSS JOIN ${table} ON ${table}.studentEntryId = studentEntries.rowid AND ${condition}
  LEFT JOIN studentFiles ON studentFiles.rowid = studentEntries.studentFileId
  LEFT JOIN students ON students.rowid = studentFiles.studentId
  LEFT JOIN people ON people.rowid = students.personId`;

/**
 * MATERIALIZED has SQLite work out the open entries once for the five parts that read them.
 */
const RESERVED = `
  WITH open AS MATERIALIZED (
    SELECT rowid AS id, start, comment FROM entries WHERE +start <= ?1 AND status = 1 AND isDeleted IS NOT 1
  )
  ${reserved(1, 'lessons', 'שיעור')}
  UNION ALL ${reserved(2, 'tests', 'טסט', 'isInternal IS NOT 1')}
  UNION ALL ${reserved(3, 'theories', 'תאוריה')}
  UNION ALL ${reserved(4, 'tests', 'מבחן פנימי', 'isInternal = 1')}
  UNION ALL
  SELECT meetings.rowid, open.start, coalesce(open.comment, ''), '', 'פגישה', 5
  FROM open CROSS JOIN meetings ON meetings.entryId = open.id
  ORDER BY date`;

export const reservedEntries = {
  /** What is still reserved although its time has come. */
  async loadEventsDataToDateReservationStatus(this: Database, time: number): Promise<ReservedEntry[]> {
    return (await this.executeQuery(RESERVED, [time])).rows as unknown as ReservedEntry[];
  },
};
