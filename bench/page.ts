import type { Measure } from './measure';

/** Every function that a `*.bench.ts` exports is a benchmark. */
const modules = import.meta.glob<Record<string, () => Promise<Measure[]>>>('./*.bench.ts', { eager: true });
const benchmarks = new Map(Object.values(modules).flatMap((module) => Object.entries(module)));

Object.assign(globalThis, {
  names: [...benchmarks.keys()],
  measure: (name: string) => benchmarks.get(name)!(),
});
