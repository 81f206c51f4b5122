/*
 * Exercises what lets a user choose records and dates: the button with its list, the field set in
 * a form, the restoring of a stored choice, and the date range. The first three work on lists of
 * ids in which a leading 0 stands for all records. Components are put into the document by hand,
 * so it is emptied after each test.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { Vehicle } from '../model/Vehicle';
import { RecordStore } from '../platform/RecordStore';
import { create } from '../platform/ui/Component';
import { press } from '../platform/ui/testing';
import { DateRangeFieldSet } from './DateRangeFieldSet';
import { SelectionButton } from './SelectionButton';
import { SelectionFieldSet } from './SelectionFieldSet';
import { restoreIds, vehicles } from './selections';

const fleet = ['לבן', 'כחול', 'אדום'].map(
  (description, index) => new Vehicle({ id: index + 1, description, active: 1 }),
);

afterEach(() => document.body.replaceChildren());

// Each step starts from the choice that the step before it left, so their order matters.
test('a button says which vehicles are chosen, and tells of others', async () => {
  const onSelect = vi.fn();
  const button = create(SelectionButton<Vehicle>, { selection: vehicles, records: fleet, onSelect });
  document.body.append(button);
  expect(button.ids).toEqual([0, 1, 2, 3]);

  // Opens the list by whatever text the button shows now, and retries the press until the label is
  // there. Waiting for the overlay to go keeps the next round from meeting the old list.
  const choose = async (label: string) => {
    press(button.text);
    await vi.waitFor(() => press(label));
    press('אישור');
    await vi.waitFor(() => expect(document.querySelector('.overlay')).toBeNull());
  };
  // Taking 2 out of [0, 1, 2, 3] takes the 0 along, which leaves [1, 3].
  await choose('כחול');
  expect(onSelect).toHaveBeenLastCalledWith([1, 3]);
  expect(button.text).toBe('לבן, אדום');
  // Putting 2 back completes the set, so the 0 returns.
  await choose('כחול');
  expect(onSelect).toHaveBeenLastCalledWith([0, 1, 2, 3]);
  // With all chosen, the same entry clears the choice, and the button shows its prompt again.
  await choose('כל הרכבים');
  expect(onSelect).toHaveBeenLastCalledWith([]);
  expect(button.text).toBe('בחר רכבים');
});

test('a stored choice keeps to what there still is, and "all" grows', () => {
  // 9 is not in the fleet and drops out; the rest keep their stored order.
  expect(restoreIds('[3,9,1]', fleet)).toEqual([3, 1]);
  // Where nothing is left of a choice, or nothing else, there may be no button to choose anew.
  for (const stored of ['', '[]', '[0,1]', '[9]', '[1,2,3]']) expect(restoreIds(stored, fleet)).toEqual([0, 1, 2, 3]);
});

test('a form offers vehicles once there are several', () => {
  const field = create(SelectionFieldSet<Vehicle>, { selection: vehicles, selectedIndices: [8, 9] });
  document.body.append(field);
  field.store = new RecordStore(fleet.slice(0, 1));
  // A single vehicle leaves nothing to choose: the field hides and counts as all.
  expect([field.hidden, field.ids]).toEqual([true, [0, 1]]);
  field.store = fleet.slice(0, 2);
  // Neither 8 nor 9 is among the two, and the earlier "all" is not carried over, so nothing is
  // chosen.
  expect([field.hidden, field.ids]).toEqual([false, []]);
  press('כל הרכבים');
  expect(field.ids).toEqual([0, 1, 2]);
});

test('a range of dates covers whole days and names the field that is wrong', () => {
  // The start is an hour later than the end, but on the same day, so it passes.
  const range = create(DateRangeFieldSet, { from: new Date(2026, 2, 1, 9), to: new Date(2026, 2, 1, 8) });
  expect(range.check()).toBeUndefined();
  expect(range.span).toEqual({ start: new Date(2026, 2, 1), finish: new Date(2026, 2, 1, 23, 59, 59, 999) });

  range.to = new Date(2026, 1, 28);
  expect(range.check()).toMatchObject({ message: expect.stringContaining('לפני'), field: { name: 'fromDate' } });
  range.to = null;
  expect(range.check()).toMatchObject({ message: expect.stringContaining('טווח'), field: { name: 'toDate' } });
});
