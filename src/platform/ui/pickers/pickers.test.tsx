/*
 * Drives the pickers, and fields that work with them or beside them, in a real browser and checks
 * what they show and what they answer. Components go into the page through show; after each test
 * the last one is destroyed and the viewport returns to phone size, which the tests without a size
 * of their own rely on. Buttons are pressed by their text or label, and settle gives a page time
 * to turn before the next step.
 */
import { afterEach, describe, expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { type Component, create } from '../Component';
import { ColorPickerField } from '../fields/ColorPickerField';
import { DateTimePickerField } from '../fields/DateTimePickerField';
import { SelectFieldSet } from '../fields/SelectFieldSet';
import { press, seen } from '../testing';
import { chooseDateTime } from './chooseDateTime';
import { DatePicker } from './DatePicker';
import { TimePicker } from './TimePicker';

/**
 * Holds one component only: a second call of show within a test would leave the first in the page.
 */
let shown: Component | undefined;
afterEach(async () => {
  shown?.destroy();
  await page.viewport(390, 844);
});

function show<T extends Component>(component: T): T {
  shown = component;
  document.body.append(component);
  return component;
}

const settle = () => new Promise((resolve) => setTimeout(resolve, 400));
const title = () => seen('.date-page-title')?.textContent;

describe('the date picker', () => {
  test('goes up by its titles and comes down by choosing, and only a day is final', async () => {
    const chosen = vi.fn();
    // The 31st is a hard start, since February has no such day. Choosing a month moves to its
    // first day, so February doesn't spill over into March, and the time of 14:30 must survive
    // every step.
    show(create(DatePicker, { selectedDate: new Date(2024, 0, 31, 14, 30), onUserselected: chosen }));
    expect(title()).toBe('ינואר, 2024');
    press('ינואר, 2024');
    await settle();
    press('2024');
    await settle();
    expect(title()).toBe('2020-2029');
    press('2023');
    await settle();
    press('פברואר');
    await settle();
    // A year and a month have been chosen by now, but each only led one page down.
    expect(chosen).not.toHaveBeenCalled();
    expect(title()).toBe('פברואר, 2023');
    press('שלישי, 28 פברואר 2023');
    expect(chosen).toHaveBeenCalledExactlyOnceWith(new Date(2023, 1, 28, 14, 30));
  });

  test('turns to later months leftwards, with the marks where they belong', async () => {
    const picker = show(create(DatePicker, { selectedDate: new Date(2024, 0, 31) }));
    // From 31 January a plain change of month would overflow to 2 March, and a second one would
    // end in April. Two turns that end in March show that no month was skipped.
    picker.querySelector('.carousel')!.dispatchEvent(new KeyboardEvent('keydown', { key: 'ArrowLeft' }));
    await settle();
    picker.querySelector('.carousel')!.dispatchEvent(new KeyboardEvent('keydown', { key: 'ArrowLeft' }));
    await settle();
    expect(title()).toBe('מרץ, 2024');
    press('ראשון, 10 מרץ 2024');
    // The mark of 31 January must be gone once 10 March is chosen, and turning pages must not pile
    // them up.
    expect(picker.querySelectorAll('[aria-pressed=true]')).toHaveLength(1);
    expect(picker.querySelectorAll('.date-page')).toHaveLength(3);
  });

  test('goes from day to day, and on to the next month, by the arrows', async () => {
    const picker = show(create(DatePicker, { selectedDate: new Date(2024, 0, 23) }));
    picker.querySelector<HTMLElement>('[aria-pressed=true]')!.focus();
    // Down adds a week and left a day: 23, 30, 31 January.
    await userEvent.keyboard('{ArrowDown}{ArrowLeft}');
    expect(document.activeElement?.ariaLabel).toBe('רביעי, 31 ינואר 2024');
    await userEvent.keyboard('{ArrowLeft}');
    // The next day lies on another page, so the focus can be checked only after the page has
    // turned.
    await settle();
    expect(document.activeElement?.ariaLabel).toBe('חמישי, 1 פברואר 2024');
  });

  // A month answers with its first day. A year keeps month and day where it can, so 29 February
  // 2024 becomes 28 February 2023. Both keep the hour.
  test.each([
    ['month', 'מרץ', new Date(2024, 2, 1, 9)],
    ['year', '2023', new Date(2023, 1, 28, 9)],
  ] as const)('opened on a %s answers one', (mode, text, expected) => {
    const chosen = vi.fn();
    show(create(DatePicker, { mode, selectedDate: new Date(2024, 1, 29, 9), onUserselected: chosen }));
    press(text);
    expect(chosen).toHaveBeenCalledExactlyOnceWith(expected);
  });
});

// Each row holds the hour of the day, the half of the day, the hour on the spinner and the result.
// Midnight and noon both show 12 and differ only in the half.
test.each([
  [0, 'לפנה"צ', '12', '00:00'],
  [12, 'אחה"צ', '12', '12:00'],
  [23, 'אחה"צ', '11', '23:00'],
])('the time picker shows and answers %i hours', (hour, period, shownHour, result) => {
  const picker = show(create(TimePicker, { selectedTime: new Date(2024, 0, 1, hour) }));
  // The text is that of the hour, the minutes, the period button and the result in a row; the grid
  // of numbers is still empty.
  expect(picker.textContent).toBe(`${shownHour}00${period}${result}`);
  // The minutes stand at their lower bound, so this arrow changes nothing, and the next one leads
  // to 1 rather than back to 0.
  press('דקות פחות');
  expect(picker.getValue().getMinutes()).toBe(0);
  press('דקות יותר');
  expect(picker.getValue()).toEqual(new Date(2024, 0, 1, hour, 1));
});

test('an arrow leads from before noon to after it, and back', () => {
  const picker = show(create(TimePicker, { selectedTime: new Date(2024, 0, 1, 11, 20) }));
  press('שעות יותר');
  expect(picker.textContent).toBe('1220אחה"צ12:20');
  press('שעות פחות');
  expect(picker.textContent).toBe('1120לפנה"צ11:20');
});

test('a date and a time are confirmed together on a phone', async () => {
  // Not awaited yet, because the promise settles only after the presses below.
  const chosen = chooseDateTime({ selectedDateTime: new Date(2024, 2, 4, 9, 15) });
  press('שלישי, 5 מרץ 2024');
  press('שעה');
  // The button shows the present half of the day, and a press turns it: 9:15 becomes 21:15.
  press('לפנה"צ');
  press('אישור');
  expect(await chosen).toEqual(new Date(2024, 2, 5, 21, 15));
  const none = chooseDateTime({ selectedDateTime: new Date() });
  press('ביטול');
  expect(await none).toBeUndefined();
});

test('a date field keeps seconds for records and closes on the first day tapped on a tablet', async () => {
  // Must come before the press that opens the picker, as the form is chosen at that moment.
  await page.viewport(1024, 768);
  const field = show(create(DateTimePickerField, { label: 'תאריך', dateFormat: 'n/Y' }));
  // The stored value counts seconds, while getTime counts milliseconds.
  field.storedValue = new Date(2024, 2, 4, 9).getTime() / 1000;
  expect(field.textContent).toContain('3/2024');
  press('תאריך');
  press('שלישי, 5 מרץ 2024');
  await vi.waitFor(() => expect(field.storedValue).toBe(new Date(2024, 2, 5, 9).getTime() / 1000));
  // A stored 0 stands for no date, not for the first second of 1970.
  field.storedValue = 0;
  expect(field.value).toBeNull();
});

test('a colour is chosen only when it is confirmed on a phone', async () => {
  const [change, select] = [vi.fn(), vi.fn()];
  const field = show(create(ColorPickerField, { label: 'רקע', value: 'FFFFFF', onChange: change, onSelect: select }));
  press('רקע');
  press('צבע 000080');
  press('ביטול');
  await settle();
  expect(field.value).toBe('FFFFFF');
  press('רקע');
  press('צבע 000080');
  press('צבע FF0000');
  press('אישור');
  await vi.waitFor(() => expect(select).toHaveBeenCalledExactlyOnceWith(field, 'FF0000'));
  // Neither the colour that was cancelled nor the one tapped before the last is told; the call
  // names the new value and then the old one.
  expect(change).toHaveBeenCalledExactlyOnceWith(field, 'FF0000', 'FFFFFF');
});

test('the box for all records follows and drives the others', () => {
  const store = [{ id: 4 }, { id: 5 }];
  const set = show(create(SelectFieldSet, { store, labelFn: ({ id }) => `רכב ${id}` }));
  // The 0 is the box for all records, which is listed as long as every other box is ticked.
  // Clearing one clears it too, and ticking that one again brings it back.
  expect(set.getSelected()).toEqual([0, 4, 5]);
  press('רכב 4');
  expect(set.getSelected()).toEqual([5]);
  press('רכב 4');
  expect(set.getSelected()).toEqual([0, 4, 5]);
  press('הכל');
  expect(set.getSelected()).toEqual([]);
});
