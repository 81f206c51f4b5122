const FORMAT = new Intl.DateTimeFormat('he-u-ca-hebrew', { day: 'numeric', month: 'long', year: 'numeric' });

const part = (date: Date, type: 'day' | 'month' | 'year') =>
  FORMAT.formatToParts(date).find((found) => found.type === type)?.value ?? '';

const HUNDREDS = ['', 'ק', 'ר', 'ש', 'ת', 'תק', 'תר', 'תש', 'תת', 'תתק'];
const TENS = ['', 'י', 'כ', 'ל', 'מ', 'נ', 'ס', 'ע', 'פ', 'צ'];
const ONES = ['', 'א', 'ב', 'ג', 'ד', 'ה', 'ו', 'ז', 'ח', 'ט'];

/** A number below a thousand. 15 and 16 are written so that they don't spell a name of God. */
function inLetters(number: number): string {
  const [hundreds, tens, ones] = String(number).padStart(3, '0').split('').map(Number) as [number, number, number];
  const letters = (HUNDREDS[hundreds]! + TENS[tens]! + ONES[ones]!).replace('יה', 'טו').replace('יו', 'טז');
  return letters.length > 1 ? `${letters.slice(0, -1)}״${letters.slice(-1)}` : `${letters}׳`;
}

/** The name of the Hebrew month that a day lies in. */
export function getHebrewMonthName(date: Date): string {
  return part(date, 'month');
}

/** What follows a date for those who want the Hebrew one too: " (כ״א טבת)". */
export function getHebrewDateText(date: Date): string {
  return ` (${inLetters(Number(part(date, 'day')))} ${getHebrewMonthName(date)})`;
}

/** A whole Hebrew date, its year without the thousands: "כ״א טבת תשפ״ז". */
export function getHebrewDate(date: Date): string {
  const [day, year] = [Number(part(date, 'day')), Number(part(date, 'year')) % 1000];
  return `${inLetters(day)} ${getHebrewMonthName(date)} ${inLetters(year)}`;
}
