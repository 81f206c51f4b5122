const FORMAT = new Intl.DateTimeFormat('he-u-ca-hebrew', { day: 'numeric', month: 'long' });

const part = (date: Date, type: 'day' | 'month') =>
  FORMAT.formatToParts(date).find((found) => found.type === type)?.value ?? '';

/** Days 15 and 16 are written so that they don't spell a name of God. */
function inLetters(day: number): string {
  const tens = day === 15 || day === 16 ? 'ט' : ['', 'י', 'כ', 'ל'][Math.floor(day / 10)]!;
  const ones = ' אבגדהוזחט'[tens === 'ט' ? day - 9 : day % 10]!.trim();
  return tens && ones ? `${tens}״${ones}` : `${tens}${ones}׳`;
}

/** The name of the Hebrew month that a day lies in. */
export function getHebrewMonthName(date: Date): string {
  return part(date, 'month');
}

/** What follows a date for those who want the Hebrew one too: " (כ״א טבת)". */
export function getHebrewDateText(date: Date): string {
  return ` (${inLetters(Number(part(date, 'day')))} ${getHebrewMonthName(date)})`;
}
