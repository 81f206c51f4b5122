/*
 * Checks that two days and the column of hours stay in line over one shared `calendarData` while
 * entries are added, tapped and cancelled. The test plays the layout's part: `Day.onEntryCreated`
 * changes the shared times, and its answer has to reach the other day and the hours.
 */
import { expect, onTestFinished, test, vi } from 'vitest';
import { at, emptySchool } from '../../../test/school';
import { settingsManager } from '../../managers/SettingsManager';
import { Entry } from '../../model/Entry';
import { Meeting } from '../../model/Meeting';
import { create } from '../../platform/ui/Component';
import { Day } from './Day';
import { Hours } from './Hours';
import { Slot } from './Slot';

let ids = 0;
/**
 * The time doubles as the comment, which the tests read back as the slot's text.
 */
function meeting(time: string): Meeting {
  const item = new Meeting({ id: ++ids });
  item.entry = new Entry({ start: at(`2026-03-01 ${time}`), finish: at(`2026-03-01 ${time}`) + 2400, comment: time });
  return item;
}

test('days share their start times, and entries take the first free slot of theirs', async () => {
  await emptySchool();
  await settingsManager.init();
  const first = meeting('8:00');
  // In minutes since midnight: 8:00, 8:40 and 9:20.
  const calendarData = {
    hours: [480, 520, 560],
    entries: [first],
    entriesOfDay: new Map([[at('2026-03-01'), [0, 1] as const]]),
  };
  const tapped = vi.fn();
  const day = create(Day, {
    date: new Date('2026-03-01 00:00'),
    calendarData,
    entryPanelDetailLevel: 'low',
    onSlotTapped: tapped,
  });
  const next = create(Day, { date: new Date('2026-03-02 00:00'), calendarData, entryPanelDetailLevel: 'low' });
  const hours = create(Hours, { hours: calendarData.hours });
  document.body.append(hours, day, next);
  onTestFinished(() => {
    for (const shown of [hours, day, next]) shown.destroy();
  });
  const texts = () => day.all(Slot).map(({ textContent }) => textContent);
  expect(texts()).toEqual(['8:00', '', '']);

  // The day has already put the time into the shared `hours`, so the others only insert at that
  // position.
  const add = (entry: Meeting) => {
    const position = day.onEntryCreated(entry);
    if (position >= 0) for (const other of [next, hours]) other.onNewHour(position);
    return position;
  };
  // The first 9:00 (540) goes in before 560, at 2. The second finds that slot taken and lands at
  // 3. The free slot of 8:40 takes the last one, hence -1.
  expect([add(meeting('9:00')), add(meeting('9:00')), add(meeting('8:40'))]).toEqual([2, 3, -1]);
  expect(texts()).toEqual(['8:00', '8:40', '9:00', '9:00', '']);
  expect([...hours.children].map(({ textContent }) => textContent)).toEqual(['8:00', '8:40', '9:00', '9:00', '9:20']);
  expect(next.all(Slot)).toHaveLength(5);

  day.all(Slot)[4]!.click();
  expect(tapped).toHaveBeenLastCalledWith(day, new Date('2026-03-01 09:20'), null);

  await settingsManager.setUserSetting('hideCancelledEntries', 0);
  day.onEntryCancelled(first);
  expect(texts()[0]).toBe('8:00');
  await settingsManager.setUserSetting('hideCancelledEntries', 1);
  day.onEntryCancelled(first);
  expect(texts()[0]).toBe('');
});
