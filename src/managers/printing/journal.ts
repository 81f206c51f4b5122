import { formatDate } from '../../platform/formatDate';
import { DASHES, STARS } from './paper';
import { closing, opening, writeBothDays } from './parts';

export interface JournalRow {
  /** When it begins, in seconds. */
  date: number;
  type: string;
  studentName: string;
  pickupPlace: string;
}

const LINE = STARS.length;
const TIME = '00:00'.length;
const TYPE = 5;
const NAME = 20;

/** Every line is filled, so that times, kinds and names stand below each other though lines are centred. */
function rowLines({ date, type, studentName, pickupPlace }: JournalRow): string[] {
  const name = studentName.replace(/\s+/g, ' ').slice(0, NAME);
  const row = `${formatDate(date, 'H:i')} ${type.padEnd(TYPE)} ${name}`.slice(0, LINE);
  const place = pickupPlace && `${' '.repeat(TIME)} ${pickupPlace}`;
  return [row, ...(place ? [place] : [])].map((line) => line.padEnd(LINE));
}

/** A day's work, as people read it. */
export async function dailyJournal(rows: readonly JournalRow[]): Promise<string> {
  const lines = [
    ...(await opening(writeBothDays)),
    writeBothDays(rows[0]!.date),
    DASHES,
    '',
    ...rows.flatMap(rowLines),
    ...closing(),
  ];
  return lines.join('\n');
}
