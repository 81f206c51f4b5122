/*
 * Decides which columns the card shows, how wide they are and what stands above them. Header and
 * rows both take their widths from here, so a column added to the widths also needs a heading and
 * a way to be drawn.
 */
import { texts } from '../../core/languages/languages';
import { isPhone } from '../../platform/phone/device';

/** The columns in their order, with their relative widths. */
const ITEMS_FLEX = {
  number: 35,
  date: 159,
  type: 40,
  status: 43,
  price: 40,
  vehicle: 33,
  teacher: 40,
  coronaSignature: 23,
  balance: 35,
};

export type Column = keyof typeof ITEMS_FLEX;

/** What stands between the type and the balance: status and amount, or vehicle, teacher and signature. */
export type ColumnChoice = 'amounts' | 'details';

/**
 * Lists what each choice leaves out, not what it shows.
 */
const left: Record<ColumnChoice, readonly Column[]> = {
  amounts: ['vehicle', 'teacher', 'coronaSignature'],
  details: ['status', 'price'],
};

/**
 * Filtering keeps the order of the widths: "details" gives number, date, type, vehicle, teacher,
 * signature and balance.
 */
export const flexOf = (choice: ColumnChoice): Partial<Record<Column, number>> =>
  Object.fromEntries(Object.entries(ITEMS_FLEX).filter(([column]) => !left[choice].includes(column as Column)));

/**
 * Ordinary spaces would collapse into one on the page.
 */
const blanks = (count: number) => '\u00a0'.repeat(count);

export function headings(): Record<Column, string> {
  const t = texts().editStudent;
  const phone = isPhone();
  return {
    number: phone ? t.number_phone : t.number_desktop,
    date: `${t.date_day}${blanks(3)}${t.date_date}${blanks(5)}${t.date_hour}`,
    type: t.type,
    status: phone ? t.status_phone : t.status_desktop,
    price: t.price,
    vehicle: t.vehicle,
    teacher: t.teacher,
    coronaSignature: t.coronaSignature,
    balance: t.balance,
  };
}
