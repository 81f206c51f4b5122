/*
 * Shows a time of day on a button and turns a run of taps into a chosen time. Each tap restarts a
 * timer; when it runs out, `#choose` takes the time the taps have reached, or prompts for one if
 * they have not moved it. Either way the label then returns to `hour`, as the choice is only
 * emitted and not kept.
 */
import { userInterfaceManager } from '../managers/UserInterfaceManager';
import { getTimeInMinutesSinceMidnight } from '../platform/DateUtils';
import { Component, type ComponentEvents } from '../platform/ui/Component';
import './Hour.css';

const STEP = 5;
/** How long after a tap another one still belongs to it. */
const RUN = 800;

export function formatMinutes(minutes: number): string {
  // 485 gives 8 and 5, padded to "8:05".
  return `${Math.floor(minutes / 60)}:${String(minutes % 60).padStart(2, '0')}`;
}

/** A time of day, in minutes since midnight. One tap asks for a time near it; each further tap adds five minutes. */
export class Hour extends Component {
  static override readonly tag: string = 'calendar-hour';
  declare readonly events: ComponentEvents & { tap: [minutes: number] };

  readonly #button = (<button type="button" />) as HTMLButtonElement;
  #hour = 0;
  #shown = 0;
  /**
   * Zero means that no run of taps is going on.
   */
  #timer = 0;

  get hour(): number {
    return this.#hour;
  }
  set hour(minutes: number) {
    this.#hour = minutes;
    // A new hour also drops any run of taps in progress.
    this.#end();
  }

  #show(minutes: number): void {
    this.#shown = minutes;
    this.#button.textContent = formatMinutes(minutes);
  }

  #end(): void {
    clearTimeout(this.#timer);
    this.#timer = 0;
    this.#show(this.#hour);
  }

  #tap(): void {
    // The first tap finds no timer and adds nothing.
    if (this.#timer) this.#show(this.#shown + STEP);
    clearTimeout(this.#timer);
    this.#timer = window.setTimeout(() => void this.#choose(), RUN);
  }

  async #choose(): Promise<void> {
    const chosen = this.#shown === this.#hour ? await this.#ask() : this.#shown;
    this.#end();
    // The prompt may outlast the component, which then must not emit any more.
    if (chosen !== undefined && !this.isDestroyed) this.emit('tap', chosen);
  }

  async #ask(): Promise<number | undefined> {
    const selectedDateTime = new Date();
    // Minutes above 59 carry over into hours: 505 becomes 8:25.
    selectedDateTime.setHours(0, this.#hour, 0, 0);
    const time = await userInterfaceManager.promptUserForDateTime({ isDatePicker: false, selectedDateTime }, this);
    return time && getTimeInMinutesSinceMidnight(time);
  }

  protected override build(): void {
    this.append(this.#button);
    this.#button.addEventListener('click', (event) => {
      // Otherwise an enclosing row would take each click as a tap on its own time.
      event.stopPropagation();
      this.#tap();
    });
    this.whenDestroyed(() => clearTimeout(this.#timer));
  }
}
