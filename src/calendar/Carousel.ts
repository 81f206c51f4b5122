import { isSameDay } from '../platform/DateUtils';
import { Carousel as PageCarousel, type Turn } from '../platform/ui/Carousel';
import type { CalendarState, CalendarView } from './CalendarState';
import type { CarouselItem } from './CarouselItem';
import './Carousel.css';

const newPage = () => document.createElement('div');

/**
 * Swipes through days or weeks. Of its three pages the middle one is seen, the later period lies at the left of it and
 * the earlier one at the right. Two items take turns: while one is seen, the other gets ready where a swipe leads to, and
 * is off the page when nothing moves.
 */
export abstract class Carousel<Item extends CarouselItem = CarouselItem> extends PageCarousel {
  static override readonly tag: string = 'calendar-carousel';

  calendar!: CalendarState;
  /** What is seen. */
  protected item!: Item;
  #other: Item | undefined;
  /** Which way `#other` stands ready. */
  #ready: Turn = 0;

  protected abstract readonly view: CalendarView;
  /** The name of this view's date in the calendar's state. */
  protected abstract readonly dateKey: 'day' | 'week';
  protected abstract readonly carouselDateDifference: number;
  protected abstract makeItem(date: Date): Item;
  /** The first day of the period that a date lies in. */
  protected abstract getFirstDate(date: Date): Date;
  /** The period is shown; a date with a time asks to see that time. */
  protected showTime(_dateTime: Date): void {}

  /** Loads what is seen anew; nothing moves. */
  async reload(): Promise<void> {
    if (!this.hidden) await this.item.refresh();
  }

  override turn(turn: Turn, from?: number): void {
    this.settle();
    // What is read comes before anything new needs a layout.
    const { topTime } = this.item.body;
    super.turn(turn, from);
    this.#prepare(turn, topTime);
  }

  /** Begins to fill the page that a swipe leads to, so it is there when the finger leaves. */
  #prepare(turn: Turn, topTime: number | undefined): void {
    if (!turn || turn === this.#ready) return;
    this.#ready = turn;
    const date = new Date(this.item.date);
    date.setDate(date.getDate() + turn * this.carouselDateDifference);
    this.#other ??= this.makeItem(date);
    this.#other.date = date;
    const page = this.pages[1 - turn]!;
    // Every element of a page takes part in a change of this, so it comes while the page is empty.
    page.inert = false;
    page.append(this.#other);
    void this.#refresh(this.#other, topTime);
  }

  /** Another day or week is seen from the hour that one was looking at. */
  async #refresh(item: Item, topTime: number | undefined): Promise<void> {
    await item.refresh();
    if (topTime === undefined) item.body.scrollTop = 0;
    else item.body.scrollToTime(topTime);
  }

  #finishTurn(): void {
    const turn = this.activePage === this.pages[0] ? 1 : -1;
    if (!this.#other) return;
    [this.item, this.#other] = [this.#other, this.item];
    this.#ready = 0;
    this.removePage(this.pages[1 + turn]!);
    this.insertPage(newPage(), turn === 1 ? 'first' : 'last');
    this.calendar.set({ [this.dateKey]: this.item.date });
  }

  protected override build(): void {
    super.build([]);
    const middle = newPage();
    this.setPages([newPage(), middle, newPage()], middle);
    this.item = this.makeItem(this.getFirstDate(this.calendar.values[this.dateKey]));
    middle.append(this.item);
    this.on('dragstart', (towards: Turn) => this.#prepare(towards, this.item.body.topTime));
    this.on('activeitemchange', () => this.#finishTurn());
    const isSeen = ({ target }: Event) => this.activePage?.contains(target as Node);
    // What still slides in takes no taps.
    this.addEventListener('click', (event) => isSeen(event) || event.stopPropagation(), { capture: true });
    this.on('carouselAnimationEnded', () => {
      this.#ready = 0;
      this.#other?.remove();
    });
  }

  protected override initialize(): void {
    super.initialize();
    const { calendar } = this;
    this.hidden = calendar.values.currentView !== this.view;
    if (!this.hidden) void this.#show(true);
    this.whenDestroyed(
      calendar.watch(['currentView', this.dateKey], ({ currentView: old }) => {
        const { currentView } = calendar.values;
        this.hidden = currentView !== this.view;
        if (!this.hidden) void this.#show(old !== currentView);
      }),
    );
    this.whenDestroyed(
      calendar.watch(['selectedTeachersIds', 'selectedVehiclesIds'], () => {
        if (!this.hidden) void this.item.body.refresh();
      }),
    );
    this.whenDestroyed(() => this.#other?.destroy());
    // After the start the screen itself has the focus; arrows turn the days then too.
    const steer = (event: KeyboardEvent) => {
      if (!this.hidden && event.target === this.closest('.screen')) this.steer(event);
    };
    addEventListener('keydown', steer);
    this.whenDestroyed(() => removeEventListener('keydown', steer));
  }

  /** Shows the date of the calendar's state; what is shown already is only loaded anew when that is asked for. */
  async #show(reload: boolean): Promise<void> {
    const dateTime = this.calendar.values[this.dateKey];
    const date = this.getFirstDate(dateTime);
    const isShown = isSameDay(date, this.item.date);
    if (!isShown) {
      const { topTime } = this.item.body;
      this.item.date = date;
      await this.#refresh(this.item, topTime);
    } else if (reload) await this.item.refresh();
    this.showTime(dateTime);
  }
}
