import { eventCentral } from '../core/events/EventCentral';
import type { BusEvent, EventClass } from '../core/events/event';
import { NavigationView } from '../platform/ui/NavigationView';
import { View, type ViewEvents } from '../platform/ui/View';
import { ask } from './ask';
import { type RunOptions, run } from './run';

export interface ScreenEvents extends ViewEvents {
  restartButtonTapped: [];
  calendarButtonTapped: [];
  cashButtonTapped: [];
  cashButtonTapHold: [];
  /** The screen's work is done. Comes before the bus hears of it. */
  complete: [event: BusEvent | undefined];
}

/**
 * The base of every screen: a view that knows the bus. What it listens to ends with it. The bar's buttons call
 * `confirm`, `addItem` and `trash`; while one of these is at work, further taps do nothing.
 */
export class Screen extends View {
  static override readonly tag: string = 'screen';
  declare readonly events: ScreenEvents;

  #isActing = false;
  #isUsed = false;
  #recordId = 0;

  constructor() {
    super();
    // What is chosen in a picker begins with a tap here, and a hold ends without a click.
    for (const use of ['pointerdown', 'click', 'input']) {
      this.addEventListener(use, () => (this.#isUsed = true), { capture: true });
    }
    this.on('confirm', () => this.act(() => this.confirm()));
    this.on('addItem', () => this.act(() => this.addItem()));
    this.on('trash', () => this.act(() => this.trash()));
  }

  get restartButtonVisible(): boolean {
    return this.isButtonVisible('restart');
  }
  set restartButtonVisible(visible: boolean) {
    this.setButtonVisible('restart', visible);
  }
  get calendarButtonVisible(): boolean {
    return this.isButtonVisible('calendar');
  }
  set calendarButtonVisible(visible: boolean) {
    this.setButtonVisible('calendar', visible);
  }
  get cashButtonVisible(): boolean {
    return this.isButtonVisible('cash');
  }
  set cashButtonVisible(visible: boolean) {
    this.setButtonVisible('cash', visible);
  }

  /** The stored record that the screen is about, by which a further request for it finds this screen; 0 for none. */
  get recordId(): number {
    return this.#recordId;
  }
  set recordId(id: number) {
    this.#recordId = id;
  }

  /**
   * Whether something may have been entered here that the confirm button is still to store. Asked for again, such a
   * screen comes to the front; any other gives way to a new one.
   */
  get holdsWork(): boolean {
    return this.#isUsed && this.confirmButtonVisible;
  }

  /** The screen was open already when it was requested again; `settings` are what a new one would have been made with. */
  askedAgain(_settings: object): void {}

  /** The bar's confirm button. What it rejects with is shown to the user. */
  protected confirm(): void | Promise<void> {
    console.warn('Unhandled button tap');
  }
  /** The bar's add button. */
  protected addItem(): void | Promise<void> {
    console.warn('Unhandled button tap');
  }
  /** The bar's trash button. */
  protected trash(): void | Promise<void> {
    console.warn('Unhandled button tap');
  }

  /** Does something in place of a tap on the bar. */
  protected async act(action: () => unknown): Promise<void> {
    if (this.#isActing) return;
    this.#isActing = true;
    this.#isUsed = true;
    await run(action, { mask: false });
    this.#isActing = false;
  }

  /** See `run`. */
  protected run(work: () => unknown, options?: RunOptions): Promise<boolean> {
    return run(work, options);
  }

  /** Hears an event of the bus for as long as the screen lives. */
  listen<F extends object>(event: EventClass<F>, callback: (event: BusEvent & F, sender: unknown) => void): void {
    this.whenDestroyed(eventCentral.listen(event, (sender, fired) => callback(fired, sender)));
  }

  fire(event: BusEvent): void {
    eventCentral.fire(this, event);
  }

  /**
   * Requests another screen and answers, once it has closed, whether its work was done there; where events are named,
   * the one it completed with: `const created = await this.ask(new TesterCreationRequested(), TesterCreated)`
   */
  ask(request: BusEvent): Promise<boolean>;
  ask<F extends object>(request: BusEvent, ...expected: EventClass<F>[]): Promise<(BusEvent & F) | undefined>;
  ask(request: BusEvent, ...expected: EventClass[]): Promise<unknown> {
    return ask(this, request, ...expected);
  }

  /** Closes this very screen, wherever it stands. */
  async close(): Promise<void> {
    const navigation = this.up(NavigationView);
    if (navigation) await navigation.close(this);
    else this.destroy();
  }

  /** The work is done: closes the screen, then announces it. */
  complete(event?: BusEvent): void {
    if (this.isDestroyed) return;
    void this.close();
    this.emit('complete', event);
    if (event) this.fire(event);
  }
}
