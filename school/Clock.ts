const DAY = 86_400;

/** Reads the clocks of a time zone, wherever the machine is. Days are counted from today. */
export class Clock {
  readonly #format: Intl.DateTimeFormat;
  /** What the clocks showed when today began, as if it were the time in UTC. */
  readonly #today: number;
  readonly #now: number;

  constructor(now: Date, timeZone: string) {
    this.#format = new Intl.DateTimeFormat('sv', { timeZone, dateStyle: 'short', timeStyle: 'medium' });
    this.#now = now.getTime() / 1000;
    this.#today = Math.floor((this.#now + this.#aheadAt(this.#now)) / DAY) * DAY;
  }

  /** By how much the clocks are ahead of UTC. */
  #aheadAt(time: number): number {
    return Date.parse(`${this.#format.format(time * 1000)}Z`) / 1000 - Math.floor(time);
  }

  /** The seconds at which the clocks show so many minutes after midnight. */
  at(day: number, minutes = 0): number {
    const shown = this.#today + day * DAY + minutes * 60;
    // Within hours of a change of the clocks, the first answer can be an hour off.
    return shown - this.#aheadAt(shown - this.#aheadAt(shown));
  }

  /** The day's date, to be read in UTC. */
  dateOf(day: number): Date {
    return new Date((this.#today + day * DAY) * 1000);
  }

  isPast(time: number): boolean {
    return time <= this.#now;
  }
}
