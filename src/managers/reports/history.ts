import { database } from '../../database/Database';
import type { HistoryFilter, HistoryKind } from '../../database/students/studentHistory';
import type { Value } from '../../platform/sqlite/protocol';
import type { Progress } from './send';

/** What one student did and paid: for each kind its rows, whose columns stand once for all students. */
export type History = Partial<Record<HistoryKind, readonly Value[][]>>;

export interface Histories {
  columns: Partial<Record<HistoryKind, readonly string[]>>;
  of: (studentId: number) => History;
  studentIds: ReadonlySet<number>;
}

/** Loads one kind after another, each for all students at once. */
export async function loadHistories(
  kinds: readonly HistoryKind[],
  filterOf: (kind: HistoryKind) => HistoryFilter,
  onProgress?: Progress,
): Promise<Histories> {
  const columns: Histories['columns'] = {};
  const rowsOf = new Map<HistoryKind, Map<Value, Value[][]>>();
  for (const [done, kind] of kinds.entries()) {
    const table = await database.loadStudentHistory(kind, filterOf(kind));
    columns[kind] = table.columns;
    rowsOf.set(
      kind,
      Map.groupBy(table.rows, ([studentId]) => studentId!),
    );
    onProgress?.((done + 1) / (kinds.length + 1));
  }
  return {
    columns,
    of: (studentId) => Object.fromEntries(kinds.map((kind) => [kind, rowsOf.get(kind)?.get(studentId) ?? []])),
    studentIds: new Set([...rowsOf.values()].flatMap((rows) => [...rows.keys()] as number[])),
  };
}
