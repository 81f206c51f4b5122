import type { Step } from '../step';

export const from89: Record<number, Step> = {};
