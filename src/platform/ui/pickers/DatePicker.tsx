/*
 * Lets the user pick a date by swiping through pages of days or of longer periods. DatePicker
 * keeps three DatePages in a Carousel, the later, the current and the earlier period, and replaces
 * the far one after a swipe. A page marks the tapped cell itself and reports it; the picker then
 * decides by its mode whether that leads to a finer page or is the final choice. The mode it was
 * built with is the level at which choices count.
 */
import { addMonths, copyTime } from '../../DateUtils';
import { formatDate } from '../../formatDate';
import { animate } from '../animate';
import { Button } from '../Button';
import { Carousel } from '../Carousel';
import { Component, type ComponentEvents, create } from '../Component';
import { texts } from '../texts';
import { type DateMode, periods } from './periods';
import './DatePicker.css';

/** One month, year or decade to choose from. */
class DatePage extends Component {
  static override readonly tag: string = 'date-page';
  declare readonly events: ComponentEvents & { userselected: [date: Date]; titletapped: []; todaytapped: [] };

  mode: DateMode = 'day';
  date = new Date(0);
  selectedDate: Date | undefined;

  get #cells(): HTMLElement[] {
    return [...this.querySelectorAll<HTMLElement>('[data-date]')];
  }

  /**
   * Moves the mark without firing an event. Undefined clears it, which the picker uses for the
   * pages beside the active one.
   */
  select(date: Date | undefined): void {
    this.selectedDate = date;
    for (const cell of this.#cells) {
      const isSelected = date !== undefined && this.#isIn(cell, date);
      cell.ariaPressed = String(isSelected);
      cell.autofocus = isSelected;
    }
  }

  /** The keyboard goes on at the selected cell, or at the first. */
  override focus(options?: FocusOptions): void {
    const cells = this.#cells;
    (cells.find(({ ariaPressed }) => ariaPressed === 'true') ?? cells[0])?.focus(options);
  }

  /** Arrows go from cell to cell; what leads off the page is the carousel's, which turns it. */
  #moveFocus(event: KeyboardEvent): void {
    const { columns } = periods[this.mode];
    // Left leads to the following date, as the pages read from right to left. Other keys give
    // undefined, and a target that is no cell, such as the title, gives -1; both end below with
    // the event untouched. Blank cells carry no date and are not counted: with 7 columns, down
    // from the 1st goes from index 0 to 7, the 8th.
    const steps = { ArrowLeft: 1, ArrowRight: -1, ArrowDown: columns, ArrowUp: -columns }[event.key];
    const cells = this.#cells;
    const from = cells.indexOf(event.target as HTMLElement);
    const next = steps && from >= 0 && cells[from + steps];
    if (!next) return;
    event.preventDefault();
    event.stopPropagation();
    next.focus();
  }

  #isIn(cell: HTMLElement, date: Date): boolean {
    // The cell holds its date as milliseconds in an attribute. The mode decides how finely the two
    // are compared.
    return periods[this.mode].isSame(new Date(Number(cell.dataset.date)), date);
  }

  protected override build(): void {
    const { mode, date } = this;
    const { columns, headers, title, cells, isSame } = periods[mode];
    const now = new Date();
    this.append(
      <Button class="date-page-title repeats" look="plain" text={title(date)} onTap={() => this.emit('titletapped')} />,
      <div class="date-page-cells" style={`grid-template-columns: repeat(${columns}, 1fr)`}>
        {headers.map((text) => (
          <span class="date-page-header">{text}</span>
        ))}
        {cells(date).map((cell) =>
          cell.date ? (
            <button
              type="button"
              data-date={cell.date.getTime()}
              aria-current={isSame(cell.date, now) && 'date'}
              aria-label={mode === 'day' ? formatDate(cell.date, 'l, j F Y') : cell.text}
              onclick={() => {
                this.select(cell.date);
                // Listeners get a copy, so changing it leaves the page's own date alone.
                this.emit('userselected', new Date(cell.date!));
              }}
            >
              {cell.text}
            </button>
          ) : (
            <span />
          ),
        )}
      </div>,
      mode === 'day' ? <Button text={texts.today} onTap={() => this.emit('todaytapped')} /> : '',
    );
    this.select(this.selectedDate);
    this.addEventListener('keydown', (event) => this.#moveFocus(event));
  }
}

/**
 * A date picker of swiped pages. The title leads up from days to months and years, a choice down again; only a choice
 * of the kind it was opened with, or today, fires `userselected`. Without a date it opens at the beginning of 1970.
 */
export class DatePicker extends Component {
  static override readonly tag: string = 'date-picker';
  declare readonly events: ComponentEvents & { userselected: [date: Date] };

  mode: DateMode = 'day';
  #openingMode: DateMode = 'day';
  #selected = new Date(0);
  readonly #carousel = create(Carousel<DatePage>);

  get selectedDate(): Date {
    return this.#selected;
  }
  set selectedDate(date: Date | null | undefined) {
    // Copies the date, so later changes to the caller's object have no effect. Pages already made
    // keep their mark; those made afterwards take the new one.
    this.#selected = new Date(date ?? 0);
  }

  /** Shows pages of a kind around a date. */
  setPickerMode(mode: DateMode, date: Date): void {
    this.mode = mode;
    const pages = [1, 0, -1].map((steps) => this.#makePage(date, steps, this.#selected));
    this.#carousel.setPages(pages, pages[1]);
  }

  /** Later periods lie at the left. */
  #makePage(around: Date, steps: number, selectedDate: Date | undefined): DatePage {
    const { mode } = this;
    return create(DatePage, {
      mode,
      date: addMonths(around, steps * periods[mode].step),
      selectedDate,
      onUserselected: (date) => this.#choose(date),
      onTodaytapped: () => this.#chooseToday(),
      onTitletapped: () => {
        const { higher } = periods[this.mode];
        // Goes up around the period in view, not around the chosen date. The topmost mode has no
        // higher one, and the tap does nothing.
        if (higher) void this.#change(higher, this.#carousel.activePage!.date);
      },
    });
  }

  async #change(mode: DateMode, date: Date): Promise<void> {
    await animate(this.#carousel, [{}, { opacity: 0 }], 150);
    // The picker may have been destroyed during the fade.
    if (this.isDestroyed) return;
    // Asked before the pages are replaced, because the focused cell goes with them. Focus is
    // passed on only if it was inside, so it is not taken from elsewhere.
    const hadFocus = this.contains(document.activeElement);
    this.setPickerMode(mode, date);
    if (hadFocus) this.#carousel.activePage?.focus({ preventScroll: true });
    void animate(this.#carousel, [{ opacity: 0 }, {}], 150);
  }

  #choose(date: Date): void {
    const { lower } = periods[this.mode];
    // Opened with days and led up one level by the title, a choice there only goes down again; the
    // day tapped next is what gets stored and fired.
    if (this.mode !== this.#openingMode && lower) {
      void this.#change(lower, date);
      return;
    }
    // The active page has marked the new cell already, while its neighbours may still show the
    // former choice.
    for (const page of this.#carousel.pages) if (page !== this.#carousel.activePage) page.select(undefined);
    this.#selected = date;
    this.emit('userselected', date);
  }

  #chooseToday(): void {
    const today = new Date();
    // Must come before the assignment below, while the former selection is still at hand. The new
    // pages are made after the fade and so take today as their mark, but the event fires at once.
    copyTime(this.#selected, today);
    this.#selected = today;
    void this.#change('day', today);
    this.emit('userselected', today);
  }

  protected override build(): void {
    this.#openingMode = this.mode;
    this.append(this.#carousel);
    this.setPickerMode(this.mode, this.#selected);
    this.#carousel.on('activeitemchange', (carousel, page) => {
      // The active page is now at one end. From March, February, January a swipe to March drops
      // January and puts April first, so March is in the middle again and both neighbours are
      // ready.
      const later = page === carousel.pages[0];
      const selected = this.mode === this.#openingMode ? this.#selected : undefined;
      carousel.removePage(carousel.pages.at(later ? -1 : 0)!);
      carousel.insertPage(this.#makePage(page.date, later ? 1 : -1, selected), later ? 'first' : 'last');
    });
  }
}
