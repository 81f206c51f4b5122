/*
 * Assembles the calendar screen around one CalendarState, which both toolbars, the student list
 * and the two carousels share. Taps on the title bar and app events end in a `set` on that state,
 * and the watchers registered on it bring the title and the other parts up to date. The carousels
 * come last: they are made once the first load of the selection has settled, and made anew when a
 * setting that shapes the grid changes. Each later showing of the screen refreshes the selection
 * first and the entries after it.
 */
import { controllerEvents } from '../core/events/controllerEvents';
import { managerEvents } from '../core/events/managerEvents';
import type { UserSettingKey } from '../core/userSettings';
import { settingsManager } from '../managers/SettingsManager';
import { userInterfaceManager } from '../managers/UserInterfaceManager';
import { fromSeconds, today } from '../platform/DateUtils';
import { isPhone } from '../platform/phone/device';
import { create } from '../platform/ui/Component';
import type { NavigationView } from '../platform/ui/NavigationView';
import { Screen } from '../ui/Screen';
import { selectionEvents } from '../ui/selections';
import { CalendarBottomToolbar } from './CalendarBottomToolbar';
import { CalendarFilterToolbar } from './CalendarFilterToolbar';
import { CalendarState } from './CalendarState';
import { CalendarStudentList } from './CalendarStudentList';
import type { Carousel } from './Carousel';
import { NewDailyCarousel } from './daily/NewDailyCarousel';
import { printJournal } from './printJournal';
import { loadSelection } from './selection';
import { getDailyTitle, getWeeklyTitle, showsHebrewDate } from './titles';
import { endOfWeek, startOfWeek } from './week';
import { WeeklyCarousel } from './weekly/WeeklyCarousel';
import './Calendar.css';

/**
 * A change to one of these rebuilds both carousels. Other settings either have their own branch in
 * the UserSettingChanged listener or are ignored there.
 */
const GRID_SETTINGS = new Set<UserSettingKey>([
  'calendarDefaultRowInterval',
  'weeklyFirstDayOfWeek',
  'startHour',
  'finishHour',
  'weeklyNumberOfDaysToShow',
]);

/** The home screen: a day or a week with its entries, and what it takes to schedule more. */
export class Calendar extends Screen {
  static override readonly tag: string = 'calendar';

  readonly calendar = new CalendarState();
  readonly #body = (<div class="calendar-body" />) as HTMLElement;
  /**
   * Empty until the first load of the selection has settled, or a grid setting has forced a redraw
   * before that; loops over it do nothing until then.
   */
  #carousels: readonly Carousel[] = [];

  /** On phones the open student list takes the place of the day or the week. */
  get #isCovered(): boolean {
    return isPhone() && this.calendar.values.isStudentListOpen;
  }

  #showTitle(): void {
    const { currentView, day, week } = this.calendar.values;
    const isDaily = currentView === 'daily';
    const first = startOfWeek(week);
    this.titleScale = showsHebrewDate() && isPhone() ? 0.65 : 1;
    this.title = isDaily ? getDailyTitle(day) : getWeeklyTitle(first, endOfWeek(first));
  }

  #makeCarousels(): void {
    for (const carousel of this.#carousels) carousel.destroy();
    const { calendar } = this;
    this.#carousels = [create(WeeklyCarousel, { calendar }), create(NewDailyCarousel, { calendar })];
    this.#body.append(...this.#carousels);
  }

  /** The grid is another one: it begins with today, and with nobody to schedule. */
  #redraw(): void {
    // The state is reset before the carousels are made, so the new ones start from the reset
    // values instead of having to follow a change.
    this.calendar.set({ day: today(), week: new Date(), schedulingParameters: null });
    this.#makeCarousels();
  }

  /** Who teaches and what drives may have changed while another screen was open, and so may all that entries show. */
  async #comeBack(): Promise<void> {
    this.calendar.followToday();
    // The watcher in `initialize` fires only when the view, day or week changes. This call also
    // covers a change in `showsHebrewDate`, which is no calendar value.
    this.#showTitle();
    // Awaited before the reloads, so that the carousels fetch for the refreshed selection; if it
    // fails, nothing is reloaded.
    await loadSelection(this.calendar);
    await Promise.all(this.#carousels.map((carousel) => carousel.reload()));
  }

  #showFontSize(): void {
    this.style.setProperty('--entry-font-size', String(settingsManager.getUserSetting('calendarEntryFontSize')));
  }

  #switchView(): void {
    if (this.#isCovered) return;
    const { currentView, day } = this.calendar.values;
    // Going to the week carries the day along, so a daily view on 14 May opens the week around 14
    // May. Going back changes only the view, and the day last shown there returns.
    this.calendar.set(currentView === 'daily' ? { currentView: 'weekly', week: day } : { currentView: 'daily' });
  }

  #jumpToToday(): void {
    if (this.#isCovered) return;
    const { currentView } = this.calendar.values;
    // Only the date of the current view moves. `new Date()` carries the time of day, which makes
    // the daily list scroll to the present hour, and as a new object it counts as a change even if
    // today is already shown.
    this.calendar.set({ [currentView === 'daily' ? 'day' : 'week']: new Date() });
  }

  async #chooseDay(navigation: NavigationView): Promise<void> {
    const { currentView, day: selectedDateTime } = this.calendar.values;
    if (this.#isCovered || currentView !== 'daily') return;
    const choice = { isTimePicker: false, selectedDateTime };
    // Dismissing the prompt gives no date, and the day stays as it is.
    const day = await userInterfaceManager.promptUserForDateTime(choice, navigation);
    if (day) this.calendar.set({ day });
  }

  #printJournal(): void {
    if (this.#isCovered || this.calendar.values.currentView !== 'daily') return;
    void this.run(() => printJournal(this.calendar), { mask: false });
  }

  protected override build(): void {
    const { calendar } = this;
    this.restartButtonVisible = true;
    this.calendarButtonVisible = true;
    const studentList = create(CalendarStudentList, { calendar });
    this.#body.append(studentList);
    this.append(
      create(CalendarFilterToolbar, { calendar }),
      this.#body,
      create(CalendarBottomToolbar, { calendar, studentList }),
    );
    this.#showTitle();
    this.#showFontSize();
  }

  protected override initialize(): void {
    super.initialize();
    const { calendar } = this;
    this.whenDestroyed(calendar.watch(['currentView', 'day', 'week'], () => this.#showTitle()));
    this.on('restartButtonTapped', () => this.#jumpToToday());
    this.on('calendarButtonTapped', () => this.#switchView());
    this.on('navigationTitleTapped', (navigation) => void this.#chooseDay(navigation));
    this.on('navigationTitleTapHold', () => this.#printJournal());
    this.listen(controllerEvents.DailyCalendarRequested, ({ dateAndTime }) => {
      const day = dateAndTime ? fromSeconds(dateAndTime) : new Date();
      // View and day change in one `set`, so each watcher runs once and sees both. On phones the
      // list closes too, since it would cover the requested day; elsewhere the spread of `false`
      // adds no key.
      calendar.set({ currentView: 'daily', day, ...(isPhone() && { isStudentListOpen: false }) });
    });
    for (const event of selectionEvents) {
      this.listen(event, () => void this.run(() => loadSelection(calendar), { mask: false }));
    }
    let redrawing = 0;
    this.whenDestroyed(() => clearTimeout(redrawing));
    this.listen(managerEvents.UserSettingChanged, ({ key }) => {
      if (key === 'calendarEntryFontSize') this.#showFontSize();
      if (key === 'defaultCreateEntry') calendar.resetEntryType();
      if (!GRID_SETTINGS.has(key)) return;
      // The settings screen saves one after the other.
      clearTimeout(redrawing);
      // Each grid setting restarts the wait, so saves at 0, 40 and 80 ms lead to a single redraw
      // at about 180 ms.
      redrawing = window.setTimeout(() => this.#redraw(), 100);
    });
    const fill = async () => {
      try {
        await loadSelection(calendar);
      } finally {
        // Without a selection everyone's entries show.
        this.#makeCarousels();
        // Attached only now, so that `#comeBack` cannot run alongside the first load or before
        // there are carousels to reload.
        this.on('show', () => void this.run(() => this.#comeBack(), { mask: false }));
      }
    };
    void this.run(fill, { mask: false });
  }
}
