/** What a benchmark found: how many times as long as the least possible it took, and how many times it may. */
export type Measure = { name: string; ratio: number; limit: number; note?: string };

/** How long some work takes, in milliseconds. */
export async function timeOf(work: () => Promise<unknown>): Promise<number> {
  const start = performance.now();
  await work();
  return performance.now() - start;
}

/** What only the browser's tools can tell. */
const page = globalThis as unknown as Record<'readMainThreadTime' | 'readHeap', () => Promise<number>>;

/** How long the page's main thread has worked so far, in milliseconds of its own; what else the machine does isn't in it. */
export const mainThreadTime = (): Promise<number> => page.readMainThreadTime();

/** How much memory the page's own objects take, in bytes. */
export const heapSize = (): Promise<number> => page.readHeap();

/** Resolves once what was changed has been painted, and nothing is left to do. */
export async function painted(): Promise<void> {
  for (let frame = 0; frame < 3; frame++) await new Promise(requestAnimationFrame);
  await new Promise((resolve) => setTimeout(resolve, 50));
}
