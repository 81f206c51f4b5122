/*
 * Looks up and changes agreements and the links that tie them to student files, and works out what
 * a sponsor's students still owe. A link is a row of studentFileAgreements; deletion is a flag on
 * each row, so each join has to ask for it again. ASSIGNED holds the joins from an agreement to
 * its students, and STUDENT the columns read through them. Rows from executeQuery are cast to the
 * interfaces without conversion, so the SQL aliases must match the field names.
 */
import type { LoadConfig } from '../../data/loadConfig';
import { OPEN_END } from '../../model/periods';
import { StudentFileAgreement } from '../../model/StudentFileAgreement';
import type { RecordStore } from '../../platform/RecordStore';
import type { Database } from '../Database';
import { NAMES, VEHICLE_NAME } from '../fragments';
import { among } from '../loads';

export interface StudentOfAgreement {
  firstName: string;
  nickName: string;
  lastName: string;
  idNum: number;
  /** 1 while the file that has the agreement is active. */
  isActive: number;
}

export interface StudentWithVehicle extends StudentOfAgreement {
  /** What the user calls the vehicle of the file. */
  vehicle: string;
}

/** What is left to pay of a student's agreement. */
export interface AgreementDebt {
  studentId: number;
  firstName: string;
  lastName: string;
  nickName: string;
  studentFileAgreementId: number;
  /**
   * In whole units of money, with cents as the fraction: SPONSORED gives cents, and
   * loadStudentFileAgreementsBySponsor divides them by 100.
   */
  price: number;
}

/**
 * The column names stand without a table, so this fits only a statement where no second table has
 * them too.
 */
const IS_ACTIVE = 'isActive = 1 AND isDeleted IS NOT 1';

/**
 * Takes the agreement's id as its one mark. The link, the file and the student must all be
 * undeleted; the vehicle is joined with LEFT so that a file without a default vehicle still
 * counts.
 */
const ASSIGNED = `
  FROM studentFileAgreements AS links
  JOIN studentFiles ON studentFiles.rowid = links.studentFileId AND studentFiles.isDeleted IS NOT 1
  JOIN students ON students.rowid = studentFiles.studentId AND students.isDeleted IS NOT 1
  JOIN people ON people.rowid = students.personId
  LEFT JOIN vehicles ON vehicles.rowid = studentFiles.defaultVehicleId
  WHERE links.agreementId = ? AND links.isDeleted IS NOT 1`;

/**
 * With the file's id among the columns, DISTINCT folds two links of one file into one row, yet a
 * student with two files on the agreement still appears twice.
 */
const STUDENT = `DISTINCT studentFiles.rowid AS fileId, ${NAMES}, idNum, studentFiles.active AS isActive`;

/** The links of a sponsor's students in whole cents: the price, and what invoices that stand have covered. */
const SPONSORED = `
  SELECT students.rowid AS studentId, ${NAMES}, links.rowid AS studentFileAgreementId,
    round(coalesce(agreementPrice, 0) * 100) AS price, (
      SELECT sum(round(billed.sum * 100)) FROM invoiceStudentFileAgreements AS billed
      JOIN invoices ON invoices.rowid = billed.invoiceId
      JOIN entries ON entries.rowid = invoices.entryId AND entries.status = 2 AND entries.isDeleted IS NOT 1
      WHERE billed.studentFileAgreementId = links.rowid AND billed.isDeleted IS NOT 1) AS covered
  FROM studentFiles
  JOIN studentFileAgreements AS links ON links.studentFileId = studentFiles.rowid AND links.isDeleted IS NOT 1
  JOIN agreements ON agreements.rowid = links.agreementId
  JOIN students ON students.rowid = studentFiles.studentId AND students.isDeleted IS NOT 1
  JOIN people ON people.rowid = students.personId
  WHERE studentFiles.sponsorId = ? AND studentFiles.isDeleted IS NOT 1
  ORDER BY firstName, lastName, links.rowid`;

/**
 * Gives null where the statement finds no row.
 */
async function firstId(db: Database, sql: string): Promise<number | null> {
  return (await db.values(sql))[0] ?? null;
}

export const agreements = {
  loadDefaultAgreementId(this: Database): Promise<number | null> {
    return firstId(this, 'SELECT rowid FROM agreements WHERE isDefault = 1 AND isDeleted IS NOT 1 LIMIT 1');
  },

  loadAnyActiveAgreement(this: Database): Promise<number | null> {
    return firstId(this, `SELECT rowid FROM agreements WHERE ${IS_ACTIVE} ORDER BY orderIndex LIMIT 1`);
  },

  // The agreement given is left untouched, not made the default: its own isDefault has to be set
  // separately.
  async setAllAgreementsAsNotDefaultExcept(this: Database, agreementId: number): Promise<void> {
    await this.query('UPDATE agreements SET isDefault = 0 WHERE rowid != ?', [agreementId]);
  },

  /** Clears away what was begun and never got a price, unless students have it. */
  async deleteAgreementsWithoutPrices(this: Database): Promise<void> {
    // Rows are only marked as deleted. In the subqueries the bare isDeleted belongs to the inner
    // table, so a range or link that is itself deleted does not save the agreement.
    await this.query(
      `UPDATE agreements SET isDeleted = 1
       WHERE isDeleted IS NOT 1
         AND NOT EXISTS (SELECT 1 FROM agreementDateRanges WHERE agreementId = agreements.rowid AND isDeleted IS NOT 1)
         AND NOT EXISTS (SELECT 1 FROM studentFileAgreements WHERE agreementId = agreements.rowid AND isDeleted IS NOT 1)`,
    );
  },

  /** 0 when there is no agreement. */
  getMaxAgreementOrderIndex(this: Database): Promise<number> {
    return this.number('SELECT max(orderIndex) FROM agreements WHERE isDeleted IS NOT 1');
  },

  async loadIdAndDescriptionOfActiveAgreements(this: Database): Promise<{ id: number; description: string }[]> {
    const { rows } = await this.executeQuery(
      `SELECT rowid AS id, description FROM agreements WHERE ${IS_ACTIVE} ORDER BY orderIndex`,
    );
    return rows as unknown as { id: number; description: string }[];
  },

  /** The files that have no agreement at all. */
  loadStudentsFileWithoutAgreement(this: Database): Promise<number[]> {
    // The expiry date is not looked at, so a file whose only agreement has expired is not among
    // these.
    return this.values(
      `SELECT rowid FROM studentFiles WHERE isDeleted IS NOT 1 AND NOT EXISTS (
         SELECT 1 FROM studentFileAgreements WHERE studentFileId = studentFiles.rowid AND isDeleted IS NOT 1)`,
    );
  },

  async assignStudentsFileToAgreement(
    this: Database,
    studentFileIds: readonly number[],
    agreementId: number,
  ): Promise<void> {
    // The list takes a single mark whatever its length, and json_each turns it into rows: files 4
    // and 7 with agreement 3 give the links (4, 3) and (7, 3), both open-ended. An empty list adds
    // nothing. Links that exist already are not checked, so calling it twice links a file twice.
    await this.query(
      `INSERT INTO studentFileAgreements (studentFileId, agreementId, expirationDate, isDeleted)
       SELECT value, ?, ${OPEN_END}, 0 FROM json_each(?)`,
      [agreementId, studentFileIds],
    );
  },

  async isStudentAssignedToAgreement(this: Database, agreementId: number): Promise<boolean> {
    return (await this.number(`SELECT EXISTS (SELECT 1 ${ASSIGNED})`, [agreementId])) === 1;
  },

  async loadStudentAssignedToAgreement(this: Database, agreementId: number): Promise<StudentWithVehicle[]> {
    const vehicle = `${VEHICLE_NAME} AS vehicle`;
    const { rows } = await this.executeQuery(`SELECT ${STUDENT}, ${vehicle} ${ASSIGNED} ORDER BY firstName, lastName`, [
      agreementId,
    ]);
    return rows as unknown as StudentWithVehicle[];
  },

  async loadStudentsAssignedToAgreementForForceRetroactiveCalculature(
    this: Database,
    agreementId: number,
  ): Promise<StudentOfAgreement[]> {
    const { rows } = await this.executeQuery(`SELECT ${STUDENT} ${ASSIGNED} ORDER BY firstName, lastName`, [
      agreementId,
    ]);
    return rows as unknown as StudentOfAgreement[];
  },

  /** What the sponsor's students still owe on their agreements, and the links that cost nothing and wait for an invoice. */
  async loadStudentFileAgreementsBySponsor(
    this: Database,
    sponsorId: number,
  ): Promise<{ debts: AgreementDebt[]; coveredLinks: number[] }> {
    // Both amounts come in whole cents, so the subtraction leaves no tiny binary remainder that
    // would pass for a debt.
    const { rows } = await this.executeQuery(SPONSORED, [sponsorId]);
    const debts: AgreementDebt[] = [];
    const coveredLinks: number[] = [];
    for (const { covered, ...link } of rows as unknown as (AgreementDebt & { covered: number | null })[]) {
      // A price of 1000 with 400 invoiced gives 100000 - 40000 = 60000 cents, a debt of 600. The
      // sum over no invoice is null and counts as 0 here.
      const left = link.price - (covered ?? 0);
      // Null means that no standing invoice has the link, while 0 means one has it for nothing. So
      // a free link is listed only until it is invoiced, and one that is paid in full or beyond
      // goes into neither list.
      if (link.price === 0 && covered === null) coveredLinks.push(link.studentFileAgreementId);
      else if (left > 0) debts.push({ ...link, price: left / 100 });
    }
    return { debts, coveredLinks };
  },

  async loadStudentFileAgreementsByStudentId(
    this: Database,
    studentId: number,
    config: LoadConfig<typeof StudentFileAgreement> = {},
  ): Promise<RecordStore<StudentFileAgreement>> {
    // The student is known only through the file, so the links of all the student's undeleted
    // files are found first, expired ones included, and then loaded as records with the caller's
    // config.
    const ids = await this.values(
      `SELECT links.rowid FROM studentFiles
       JOIN studentFileAgreements AS links ON links.studentFileId = studentFiles.rowid AND links.isDeleted IS NOT 1
       WHERE studentFiles.studentId = ? AND studentFiles.isDeleted IS NOT 1`,
      [studentId],
    );
    return this.loadRecordsByConfig(StudentFileAgreement, among(config, ids));
  },
};
