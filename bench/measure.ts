/** What a benchmark found: how many times as long as the least possible it took, and how many times it may. */
export type Measure = { name: string; ratio: number; limit: number; note?: string };
