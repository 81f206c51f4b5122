/**
 * The bounds of a period as its maker sets them: two moments of whole days, or two hours of a day's band.
 * A period that the user leaves open is no time span at all.
 */
export class TimeSpan<T = Date> {
  start: T;
  finish: T;

  constructor(start: T = 0 as T, finish: T = 0 as T) {
    this.start = start;
    this.finish = finish;
  }
}
