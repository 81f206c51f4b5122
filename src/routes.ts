/*
 * Joins the routes of the features into one list and provides the loader of the home screen.
 * Editing and creating entries are put together here because they combine the openings of entries
 * with those of finance documents. In both merges the document openings are spread last, so they
 * win where a key occurs twice.
 */
import { adminRoutes } from './admin/routes';
import { calendarRoutes } from './calendar/routes';
import { createsEntries, creatorsForStudent, creatorsWithoutStudent } from './entries/entryCreation';
import { editsEntries, entryEditors, entryRoutes } from './entries/routes';
import { documentCreators, documentEditors } from './finance/documentOpenings';
import { financeRoutes } from './finance/routes';
import { masterDataRoutes } from './masterdata/routes';
import { queryRoutes } from './queries/routes';
import { reportRoutes } from './reports/routes';
import { studentRoutes } from './students/routes';
import type { Route } from './ui/router/route';
import { frameRoutes } from './ui/routes';

/**
 * The calendar is imported when this is called, so loading the routes does not load it.
 */
export const home = () => import('./calendar/Calendar').then((file) => file.Calendar);

/** What comes of every request for a screen. Each feature's openings stand beside its screens. */
export const routes: readonly Route[] = [
  ...frameRoutes,
  ...calendarRoutes,
  ...entryRoutes,
  editsEntries({ ...entryEditors, ...documentEditors }),
  createsEntries(creatorsWithoutStudent, { ...creatorsForStudent, ...documentCreators }),
  ...studentRoutes,
  ...masterDataRoutes,
  ...financeRoutes,
  ...reportRoutes,
  ...queryRoutes,
  ...adminRoutes,
];
