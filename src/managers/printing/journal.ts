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

const TYPE = 5;
const NAME = 20;

/** Fills a line, so that times, kinds and names stand below each other though lines are centred. */
const fillLine = (text: string) => text.slice(0, STARS.length).padEnd(STARS.length);

function rowLines({ date, type, studentName, pickupPlace }: JournalRow): string[] {
  const row = fillLine(
    `${formatDate(date, 'H:i')} ${type.padEnd(TYPE)} ${studentName.replace(/\s+/g, ' ').slice(0, NAME)}`,
  );
  return pickupPlace ? [row, fillLine(`${' '.repeat('00:00'.length)} ${pickupPlace}`)] : [row];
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
