/*
 * Gathers the groups of upgrade steps into one table keyed by step number.
 */
import type { Step } from '../step';
import { firstSchema } from './firstSchema';
import { from2to24 } from './from2to24';
import { from50to88 } from './from50to88';
import { from89to110 } from './from89to110';
import { from111to135 } from './from111to135';
import { from136to160 } from './from136to160';
import { from161to185 } from './from161to185';

/**
 * Of two steps with the same number the later spread would win, so no two groups may share one.
 */
export const steps: Readonly<Record<number, Step>> = {
  1: firstSchema,
  ...from2to24,
  ...from50to88,
  ...from89to110,
  ...from111to135,
  ...from136to160,
  ...from161to185,
};
