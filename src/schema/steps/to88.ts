/*
 * Joins the first schema and two groups of steps into one table by number.
 */
import type { Step } from '../step';
import { firstSchema } from './firstSchema';
import { from2to24 } from './from2to24';
import { from50to88 } from './from50to88';

export const to88: Record<number, Step> = { 1: firstSchema, ...from2to24, ...from50to88 };
