const DAY_IN_MINUTES = 24 * 60;

/** What an entry may last, in minutes. */
export const LONGEST = 720;

/** A day at the hour and minute of another moment. */
export function atTimeOf(day: Date, time: Date): Date {
  return new Date(day.getFullYear(), day.getMonth(), day.getDate(), time.getHours(), time.getMinutes());
}

/** When something ends; the minutes may have a fraction. Past midnight that is on the next day. */
export function finishOf(start: Date, minutes: number): Date {
  return new Date(start.getTime() + Math.round(minutes * 60) * 1000);
}

const secondsOfDay = (date: Date) => (date.getHours() * 60 + date.getMinutes()) * 60 + date.getSeconds();

/** Whole minutes from one time of day until the clock next shows another, whatever the days of these moments. */
export function minutesUntil(start: Date, finish: Date): number {
  const minutes = Math.floor((secondsOfDay(finish) - secondsOfDay(start)) / 60);
  return minutes < 0 ? minutes + DAY_IN_MINUTES : minutes;
}
