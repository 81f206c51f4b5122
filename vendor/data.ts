/**
 * Holds the VAT rates by period and an empty list of settings, and works out the holidays from the
 * Hebrew calendar. Times are in seconds, and days begin at midnight in Israel. The Swedish format
 * writes a date as 2025-01-01, so it can be compared with the text given to `seconds`.
 */
const dayInIsrael = new Intl.DateTimeFormat('sv', { timeZone: 'Asia/Jerusalem' });

/** When a day begins in Israel, in summer an hour earlier. */
function seconds(date: string): number {
  const inSummer = Date.parse(`${date}T00:00:00+03:00`);
  // For 2025-01-01 the guess falls at 23:00 on 31 December in Israel, so the date differs and an
  // hour is added. In July the guess is right.
  return inSummer / 1000 + (dayInIsrael.format(inSummer) === date ? 0 : 3600);
}

/**
 * Both ends belong to a range: each finishes one second before the next starts.
 */
export const vatRanges = [
  { start: 0, finish: seconds('2015-10-01') - 1, vat: 0.18 },
  { start: seconds('2015-10-01'), finish: seconds('2025-01-01') - 1, vat: 0.17 },
  { start: seconds('2025-01-01'), finish: 9_999_999_999, vat: 0.18 },
];

export const systemSettings: { key: string; value: string; type: string }[] = [];

/**
 * The keys must match the English day and month of the formatter in `holidays`. A leap year has
 * Adar II, an ordinary one just Adar.
 */
const HOLIDAYS: Record<string, string> = {
  '1 Tishri': 'ראש השנה',
  '2 Tishri': 'ראש השנה ב׳',
  '10 Tishri': 'יום כיפור',
  '15 Tishri': 'סוכות',
  '22 Tishri': 'שמחת תורה',
  '25 Kislev': 'חנוכה',
  '10 Tevet': 'עשרה בטבת',
  '15 Shevat': 'ט״ו בשבט',
  '14 Adar': 'פורים',
  '14 Adar II': 'פורים',
  '15 Nisan': 'פסח',
  '21 Nisan': 'שביעי של פסח',
  '18 Iyar': 'ל״ג בעומר',
  '6 Sivan': 'שבועות',
  '9 Av': 'תשעה באב',
};

/** The holidays from last year to the year after next. */
export function holidays(): { name: string; start: number; finish: number; type: number }[] {
  const hebrew = new Intl.DateTimeFormat('en-u-ca-hebrew', {
    day: 'numeric',
    month: 'long',
    timeZone: 'Asia/Jerusalem',
  });
  const year = new Date().getFullYear();
  const found = [];
  // Ten o'clock UTC is midday or 13:00 in Israel, so the Hebrew date and the ISO date below belong
  // to the same day.
  for (let day = Date.UTC(year - 1, 0, 1, 10); day < Date.UTC(year + 3, 0, 1); day += 86_400_000) {
    const parts = Object.fromEntries(hebrew.formatToParts(day).map(({ type, value }) => [type, value]));
    const name = HOLIDAYS[`${parts.day} ${parts.month}`];
    const start = new Date(day).toISOString().slice(0, 10);
    if (name) found.push({ name, start: seconds(start), finish: seconds(start) + 86_399, type: 1 });
  }
  return found;
}
