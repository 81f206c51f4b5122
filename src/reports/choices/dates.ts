import { create } from '../../platform/ui/Component';
import { DateTimePickerField } from '../../platform/ui/fields/DateTimePickerField';

export function startOfLastMonth(): Date {
  const now = new Date();
  return new Date(now.getFullYear(), now.getMonth() - 1);
}

/** This day of another year; 1 March where that year lacks 29 February. */
export function thisDayIn(years: number): Date {
  const now = new Date();
  return new Date(now.getFullYear() + years, now.getMonth(), now.getDate());
}

/** A date that is always chosen: the field begins with one, and the pickers answer nothing else. */
export class DateField extends DateTimePickerField {
  static override readonly tag: string = 'date-field';

  get date(): Date {
    if (!this.value) throw new Error('The date is missing');
    return this.value;
  }
}

export const dayField = (label: string, value: Date) => create(DateField, { label, value, dateFormat: 'j/n/y' });
export const monthField = (label: string, value: Date) =>
  create(DateField, { label, value, dateFormat: 'n/Y', datePickerMode: 'month' });
export const yearField = (label: string, value: Date) =>
  create(DateField, { label, value, dateFormat: 'Y', datePickerMode: 'year' });
