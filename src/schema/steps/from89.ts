/*
 * Merges four partial step tables into one record; on an equal number the later spread would win.
 */
import type { Step } from '../step';
import { from89to110 } from './from89to110';
import { from111to135 } from './from111to135';
import { from136to160 } from './from136to160';
import { from161to185 } from './from161to185';

export const from89: Record<number, Step> = { ...from89to110, ...from111to135, ...from136to160, ...from161to185 };
