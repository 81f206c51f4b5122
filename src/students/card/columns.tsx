import { texts } from '../../core/languages/languages';
import { isPhone } from '../../platform/phone/device';
import type { Child } from '../../platform/ui/Component';

/** The columns in their order, with their relative widths. */
const ITEMS_FLEX = {
  number: 28,
  date: 126,
  type: 54,
  status: 36,
  price: 54,
  vehicle: 40,
  teacher: 45,
  coronaSignature: 50,
  balance: 58,
};

export type Column = keyof typeof ITEMS_FLEX;

/** What stands between the type and the balance: status and amount, or vehicle, teacher and signature. */
export type ColumnChoice = 'amounts' | 'details';

const left: Record<ColumnChoice, readonly Column[]> = {
  amounts: ['vehicle', 'teacher', 'coronaSignature'],
  details: ['status', 'price'],
};

export const flexOf = (choice: ColumnChoice): Partial<Record<Column, number>> =>
  Object.fromEntries(Object.entries(ITEMS_FLEX).filter(([column]) => !left[choice].includes(column as Column)));

export function headings(): Record<Column, Child> {
  const t = texts().editStudent;
  const phone = isPhone();
  return {
    number: phone ? t.number_phone : t.number_desktop,
    date: drawMoment(t.date_day, t.date_date, t.date_hour),
    type: t.type,
    status: phone ? t.status_phone : t.status_desktop,
    price: t.price,
    vehicle: t.vehicle,
    teacher: t.teacher,
    coronaSignature: t.coronaSignature,
    balance: t.balance,
  };
}

/** Day, date and hour stand below each other from row to row. */
export const drawMoment = (...parts: readonly [day: string, date: string, hour: string]): Child =>
  parts.map((part) => <span>{part} </span>);
