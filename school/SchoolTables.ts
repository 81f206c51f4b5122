type Cell = number | string;
export type Row = Record<string, Cell>;

/** A table as an import brings it; the first column is the row id. */
export interface SchoolTable {
  name: string;
  columns: string[];
  rows: Cell[][];
}

export const [RESERVATION, COMPLETE, CANCELLED, CANCELLED_CHARGED] = [1, 2, 3, 4] as const;
export const [FAILED, PASSED, UNKNOWN] = [0, 1, 2] as const;
export const OPEN_END = 9999999999;

/** The same numbers at every run. */
export function numbers(seed: number): (limit: number) => number {
  let state = seed;
  return (limit) => {
    state = (Math.imul(state, 1664525) + 1013904223) >>> 0;
    return Math.floor((state / 2 ** 32) * limit);
  };
}

/** Collects the rows of a school, each with the id that it will have. Times are whole seconds. */
export class SchoolTables {
  readonly #rows = new Map<string, Row[]>();

  /** `given` says how many rows a table has already that stay. */
  constructor(private readonly given: Readonly<Record<string, number>> = {}) {}

  /** Answers the row's id. All rows of a table have the columns of its first one, and may change until the end. */
  add(table: string, row: Row): number {
    const rows = this.#rows.get(table) ?? [];
    this.#rows.set(table, rows);
    return (this.given[table] ?? 0) + rows.push(row);
  }

  entry(start: number, minutes = 0, status: number = COMPLETE, comment = ''): number {
    return this.add('entries', { start, finish: start + minutes * 60, comment, status, isDeleted: 0 });
  }

  /** A lesson, a test or a theory lesson; answers the id of its student entry. */
  appointment(table: 'lessons' | 'tests' | 'theories', entryId: number, studentEntry: Row, details: Row = {}): number {
    const unpaid = { pickupPlaceId: 0, studentInvoiceId: 0, coronaSignature: '' };
    const studentEntryId = this.add('studentEntries', { entryId, ...unpaid, ...studentEntry });
    this.add(table, { studentEntryId, ...details });
    return studentEntryId;
  }

  /** A printed receipt, paid in one way: `means` is the table of its payment. */
  receipt(start: number, sum: number, means: string, payment: Row = {}): number {
    const receiptId = this.add('receipts', {
      entryId: this.entry(start),
      originalPrinted: 1,
      readonly_sum: sum,
      legacy_receiptNumber: '',
    });
    this.add(means, { receiptId, sum, isDeleted: 0, ...payment });
    return receiptId;
  }

  /** A printed invoice; with a receipt the two are one document. */
  invoice(start: number, sum: number, receiptId = 0, details: Row = {}): number {
    return this.add('invoices', {
      entryId: this.entry(start),
      sum,
      originalPrinted: 1,
      legacy_invoiceNumber: '',
      receiptId,
      legacy_invoiceAndReceiptNumber: '',
      isZeroVat: 0,
      ...details,
    });
  }

  get tables(): SchoolTable[] {
    return [...this.#rows].map(([name, rows]) => {
      const columns = Object.keys(rows[0]!);
      const first = (this.given[name] ?? 0) + 1;
      return {
        name,
        columns: ['rowid', ...columns],
        rows: rows.map((row, index) => [first + index, ...columns.map((column) => row[column]!)]),
      };
    });
  }
}
