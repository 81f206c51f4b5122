import { toSeconds } from '../platform/DateUtils';

export type FieldType = 'int' | 'float' | 'string';

export interface FieldOptions {
  /** Not a column: the record alone carries it. */
  persist?: false;
  /** Read, but never written by a save: triggers of the database keep it. */
  readonly?: true;
  /** Too heavy to come along: loaded where a load names it in `fields.heavy`, or by `fetch`. */
  heavy?: true;
  /** See `presenceOf` below. */
  presenceOf?: string;
}

export interface Field<T> extends FieldOptions {
  readonly type: FieldType;
  /** The value of a new record, and of a column that holds NULL. */
  readonly initial: T;
}

export const int = (initial = 0, options?: FieldOptions): Field<number> => ({ type: 'int', initial, ...options });
export const float = (initial = 0, options?: FieldOptions): Field<number> => ({ type: 'float', initial, ...options });
export const text = (initial = '', options?: FieldOptions): Field<string> => ({ type: 'string', initial, ...options });
/** Not a column, but whether that heavy one holds anything: 1 or 0. */
export const presenceOf = (column: string): Field<number> => int(0, { persist: false, presenceOf: column });

export type Fields = Record<string, Field<number> | Field<string>>;

export type ValuesOf<F extends Fields> = { -readonly [K in keyof F]: F[K]['initial'] };

/** Turns what a form or a column holds into the field's own type. */
export function convert(field: Field<number> | Field<string>, value: unknown): number | string {
  if (value === null || value === undefined) return field.initial;
  if (field.type === 'string') return typeof value === 'string' ? value : String(value);
  if (typeof value === 'number') return field.type === 'int' ? Math.trunc(value) : value;
  if (value instanceof Date) return toSeconds(value);
  if (typeof value === 'boolean') return value ? 1 : 0;
  const number = field.type === 'int' ? Number.parseInt(String(value), 10) : Number.parseFloat(String(value));
  return Number.isNaN(number) ? 0 : number;
}
