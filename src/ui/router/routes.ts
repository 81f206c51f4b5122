import { entryRoutes } from './entries';
import { entryCreationRoutes } from './entryCreation';
import { financeRoutes } from './finance';
import { masterDataRoutes } from './masterData';
import { otherRoutes } from './other';
import type { Route } from './route';
import { studentRoutes } from './students';
import { switchEntryStudentRoute } from './switchEntryStudent';

/** What comes of every request for a screen. */
export const routes: readonly Route[] = [
  ...studentRoutes,
  ...entryRoutes,
  ...entryCreationRoutes,
  switchEntryStudentRoute,
  ...masterDataRoutes,
  ...financeRoutes,
  ...otherRoutes,
];
