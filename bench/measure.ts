/** What a benchmark found: how many times as long as the least possible it took, and how many times it may. */
export type Measure = { name: string; ratio: number; limit: number; note?: string };

/** How long some work takes, in milliseconds. */
export async function timeOf(work: () => Promise<unknown>): Promise<number> {
  const start = performance.now();
  await work();
  return performance.now() - start;
}
