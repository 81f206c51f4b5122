/*
 * Gathers the benchmarks of the matching modules under keys of path and name, and offers on the
 * global object their names and a function that runs one.
 */
import type { Measure } from './measure';

/** Every function that a `*.bench.ts` exports is a benchmark: `calendar/swipeToFullDay`. */
const modules = import.meta.glob<Record<string, () => Promise<Measure[]>>>('./*.bench.ts', { eager: true });
const benchmarks = new Map(
  Object.entries(modules).flatMap(([path, module]) =>
    Object.entries(module).map(([name, measure]) => [`${path.slice(2, -'.bench.ts'.length)}/${name}`, measure]),
  ),
);

Object.assign(globalThis, {
  names: [...benchmarks.keys()],
  measure: (name: string) => benchmarks.get(name)!(),
});
