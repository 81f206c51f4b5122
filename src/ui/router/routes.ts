import { entryRoutes } from './entries';
import { financeRoutes } from './finance';
import { masterDataRoutes } from './masterData';
import { otherRoutes } from './other';
import type { Route } from './route';
import { studentRoutes } from './students';

/** What comes of every request for a screen. */
export const routes: readonly Route[] = [
  ...studentRoutes,
  ...entryRoutes,
  ...masterDataRoutes,
  ...financeRoutes,
  ...otherRoutes,
];
