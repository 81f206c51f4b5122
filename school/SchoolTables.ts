type Cell = number | string | null;
export type Row = Record<string, Cell>;

/** A table as an import brings it; the first column is the row id. */
export interface SchoolTable {
  name: string;
  columns: string[];
  rows: Cell[][];
}

export const Status = { RESERVATION: 1, COMPLETE: 2, CANCELLED: 3, CANCELLED_CHARGED: 4 };
export const Result = { FAILED: 0, PASSED: 1, UNKNOWN: 2 };
export const OPEN_END = 9999999999;

/** Collects the rows of a school, each with the id that it will have. Times are whole seconds. */
export class SchoolTables {
  readonly #rows = new Map<string, Row[]>();

  /** Answers the row's id. The row may change until the end. */
  add(table: string, row: Row): number {
    const rows = this.#rows.get(table) ?? [];
    this.#rows.set(table, rows);
    return rows.push(row);
  }

  entry(start: number, minutes = 0, status = Status.COMPLETE, comment = ''): number {
    return this.add('entries', { start, finish: start + minutes * 60, comment, status, isDeleted: 0 });
  }

  get tables(): SchoolTable[] {
    return [...this.#rows].map(([name, rows]) => {
      const found = new Set<string>();
      for (const row of rows) for (const column in row) found.add(column);
      const columns = [...found];
      return {
        name,
        columns: ['rowid', ...columns],
        rows: rows.map((row, index) => [index + 1, ...columns.map((column) => row[column] ?? null)]),
      };
    });
  }
}
