import { isNumeric } from './isNumeric';

/** The least and the greatest number that a calendar can be drawn with. */
const bounds: Readonly<Record<string, readonly [number, number]>> = {
  startHour: [0, 1439],
  finishHour: [1, 1440],
  calendarDefaultRowInterval: [1, 1440],
  weeklyFirstDayOfWeek: [0, 6],
  weeklyNumberOfDaysToShow: [1, 7],
};

function isReadableNumber(key: string, text: string): boolean {
  // The user may leave a sum empty.
  if (text === '') return !(key in bounds);
  const [least, greatest] = bounds[key] ?? [-Infinity, Infinity];
  return isNumeric(text) && Number(text) >= least && Number(text) <= greatest;
}

/** Whether a value has the form of another: a list of numbers where that is one, an object where that is one. */
function isLike(value: unknown, model: unknown): boolean {
  if (Array.isArray(model)) return Array.isArray(value) && value.every((item) => isLike(item, model[0] ?? 0));
  return typeof value === typeof model && value !== null && !Array.isArray(value);
}

/** Whether a stored value can be used where the default is used. Lists and objects are stored as JSON texts. */
export function isReadable(key: string, text: string, standard: string | number): boolean {
  if (typeof standard === 'number') return isReadableNumber(key, text);
  if (!/^[[{]/.test(standard)) return true;
  try {
    return isLike(JSON.parse(text), JSON.parse(standard));
  } catch {
    return false;
  }
}
