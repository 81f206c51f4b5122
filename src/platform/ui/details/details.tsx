import { type Child, toNodes } from '../Component';
import { icon } from '../icons';

/** One detail of a record: its icon, and where its value comes from. */
export interface IconDetail {
  icon?: string | undefined;
  name?: string | undefined;
  label?: string | undefined;
  /** A value that stands fast. */
  value?: string | undefined;
  /** A field of the record, or what follows "get" in the name of one of its methods. */
  modelField?: string | undefined;
  modelFuncName?: string | undefined;
  /** A method of the record that works the value out when it is asked for. */
  tapFunc?: string | undefined;
  /** Whether another tap hides a value that was worked out. */
  hideOnRetap?: boolean | undefined;
  style?: string | undefined;
}

type Members = Readonly<Record<string, unknown>>;

export function callMember(record: object, name: string): unknown {
  const member = (record as Members)[name];
  return typeof member === 'function' ? member.call(record) : undefined;
}

/** The value of a detail; undefined where the record has neither such a field nor such a method. */
export function readDetail(record: object, { value, modelField }: IconDetail): unknown {
  if (value !== undefined || !modelField) return value ?? '';
  const field = (record as Members)[modelField];
  if (field !== undefined && typeof field !== 'function') return field;
  const getter = `get${modelField[0]!.toUpperCase()}${modelField.slice(1)}`;
  return getter in record ? (callMember(record, getter) ?? '') : undefined;
}

/** Numbers are read from right to left, with their minus behind them; all else is text, or an element as it is. */
export function showValue(value: unknown): Child {
  if (value instanceof Node) return value;
  return typeof value === 'number' && value < 0 ? `${-value} -` : String(value ?? '');
}

const STATUS_ICONS = new Set(['Question-Mark', 'Ok-2', 'Cancel-2-2', 'Cancel-With-USD']);

export function drawDetail(detail: IconDetail, value: unknown, color = ''): Node[] {
  const picture = icon(detail.icon ?? '');
  picture.classList.toggle('status', STATUS_ICONS.has(detail.icon ?? ''));
  picture.style.color = color;
  const text = (<span style={detail.style ?? ''}>{showValue(value)}</span>) as HTMLElement;
  if (color) text.style.color = color;
  return toNodes([picture, text]);
}
