import { DAY_NAMES, MONTH_NAMES, SHORT_DAY_NAMES } from './DateUtils';

const two = (value: number) => String(value).padStart(2, '0');

const parts: Readonly<Record<string, (date: Date) => string | number>> = {
  d: (date) => two(date.getDate()),
  j: (date) => date.getDate(),
  D: (date) => SHORT_DAY_NAMES[date.getDay()]!,
  l: (date) => DAY_NAMES[date.getDay()]!,
  m: (date) => two(date.getMonth() + 1),
  n: (date) => date.getMonth() + 1,
  F: (date) => MONTH_NAMES[date.getMonth()]!,
  y: (date) => two(date.getFullYear() % 100),
  Y: (date) => date.getFullYear(),
  G: (date) => date.getHours(),
  H: (date) => two(date.getHours()),
  i: (date) => two(date.getMinutes()),
  s: (date) => two(date.getSeconds()),
};

/**
 * A date as text, by a pattern such as `l, j F Y, H:i`. Its letters are d and j (day), D and l (weekday),
 * m, n and F (month), y and Y (year), G and H (hour), i (minute), s (second); all else stands for itself.
 * A number is taken as whole seconds.
 */
export function formatDate(date: Date | number, pattern: string): string {
  const moment = typeof date === 'number' ? new Date(date * 1000) : date;
  return pattern.replace(/[a-z]/gi, (letter) => String(parts[letter]?.(moment) ?? letter));
}
