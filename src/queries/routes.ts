/*
 * Ties requests to the screens that answer them. The requests for queries and for charts first let
 * the user choose from a menu, and a chart's figures are loaded before its screen opens; the other
 * two pass fields of the request straight on to a screen. Screens are imported on demand, so they
 * needn't be loaded along with the routes. A menu left without a choice opens nothing.
 */
import { controllerEvents } from '../core/events/controllerEvents';
import { today } from '../platform/DateUtils';
import type { ChartSeries } from '../platform/ui';
import { chooseFromList, chooseOption } from '../platform/ui/pickers/chooseOption';
import { answers, type Opening, opening, opens } from '../ui/router/route';
import { run } from '../ui/run';

const events = controllerEvents;

/** The queries in the order of their menu. */
const queries: Readonly<Record<string, Opening<object>>> = {
  'תלמידים חייבים': opening({
    screen: () => import('./students/StudentsNegBalanceQuery').then((file) => file.StudentsNegBalanceQuery),
  }),
  'מועמדים לטסט': opening({
    screen: () =>
      import('../students/candidates/TestCandidatesStudentsQuery').then((file) => file.TestCandidatesStudentsQuery),
  }),
  'פגישות לפי תאריך': opening({
    screen: () => import('./calendar/MeetingsByDateQuery').then((file) => file.MeetingsByDateQuery),
  }),
  'ארועים פתוחים': opening({
    screen: () => import('./calendar/ReservationStatusEventsQuery').then((file) => file.ReservationStatusEventsQuery),
  }),
  'תלמידים ללא ארוע': opening({
    screen: () => import('./students/StudentsWithoutEventQuery').then((file) => file.StudentsWithoutEventQuery),
  }),
  'תלמידים ללא שיעור': opening({
    screen: () => import('./students/StudentsWithoutLessonQuery').then((file) => file.StudentsWithoutLessonQuery),
  }),
  'סטטיסטיקה לטסטים': opening({
    screen: () => import('./tests/TestsStatisticsQuery').then((file) => file.TestsStatisticsQuery),
  }),
  'מצבת תלמידים': opening({
    screen: () => import('./students/StudentsSummaryByStatusQuery').then((file) => file.StudentsSummaryByStatusQuery),
  }),
  'רכבים - תאריכי פגי תוקף': opening({
    screen: () => import('./ExpiryDatesForVehicleQuery').then((file) => file.ExpiryDatesForVehicleQuery),
  }),
  'שיעורים לפי שבועות': opening({
    screen: () => import('./students/LessonsPerStudentByWeeksQuery').then((file) => file.LessonsPerStudentByWeeksQuery),
  }),
  'סיכום עבודה': opening({
    screen: () => import('./summary/WorkSummeryQuery').then((file) => file.WorkSummeryQuery),
  }),
  'מבחנים פנימיים': opening({
    screen: () => import('./tests/InternalTestsQuery').then((file) => file.InternalTestsQuery),
  }),
};

/**
 * No event leads here: it is opened only by the answer to `ChartsRequested`, once the series are
 * there.
 */
const chart = opening({
  screen: () => import('./charts/YearlyChart').then((file) => file.YearlyChart),
  config: ({ title, series, isStacked }: { title: string; series: readonly ChartSeries[]; isStacked: boolean }) => ({
    title,
    series,
    isStacked,
  }),
});

/**
 * The earliest year on offer.
 */
const FIRST_YEAR = 2000;

export const queryRoutes = [
  answers(events.QueriesRequested, async (_request, router) => {
    // `Object.entries` keeps the order in which the names are written above, which makes it the
    // order of the menu.
    const options = Object.entries(queries).map(([text, value]) => ({ text, value }));
    const query = await chooseFromList(options, { title: 'שאילתות', height: '90%' });
    // Without a choice `query` is undefined and is returned as it is.
    return query && router.open(query, {});
  }),
  answers(events.ChartsRequested, async (_request, router) => {
    const { yearlyCharts } = await import('./charts/yearlyCharts');
    const options = yearlyCharts.map((value) => ({ text: value.text, value }));
    const chosen = await chooseFromList(options, { title: 'תרשימים', height: '90%' });
    if (!chosen) return undefined;
    const thisYear = today().getFullYear();
    // Newest first, both ends included: in 2025 the length is 2025 - 2000 + 1 = 26, from 2025 down
    // to 2000.
    const years = Array.from({ length: thisYear - FIRST_YEAR + 1 }, (_, index) => thisYear - index);
    const year = await chooseOption(
      years.map((value) => ({ text: String(value), value })),
      { title: 'שנה', selected: thisYear },
    );
    // No year on offer is 0, so a falsy value can only mean that none was chosen.
    if (!year) return undefined;
    // Filled from inside `run`, whose own result only tells whether the loading succeeded. After a
    // failure no empty chart is opened.
    let series: readonly ChartSeries[] = [];
    const isLoaded = await run(async () => {
      // The loaders take a date and not a number, so the year is passed as its 1 January.
      series = await chosen.load(new Date(year, 0, 1));
    });
    return isLoaded
      ? router.open(chart, { title: `${chosen.title}${year}`, series, isStacked: chosen.isStacked ?? false })
      : undefined;
  }),
  opens(events.DateSelectionRequested, {
    screen: () => import('./SelectDate').then((file) => file.SelectDate),
    config: ({ type, timeSpan }) => ({ type, timeSpan }),
    gone: events.SelectDateDestroyed,
    several: true,
  }),
  opens(events.InternalTestsListRequested, {
    screen: () => import('./tests/InternalTestsList').then((file) => file.InternalTestsList),
    config: ({ timeSpan, selectedLicenses, students, otherStudents }) => ({
      timeSpan,
      selectedLicenses,
      students,
      otherStudents,
    }),
  }),
];
