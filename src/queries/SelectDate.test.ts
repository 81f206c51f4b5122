/*
 * Opens the date dialog through controller events and checks what comes back to the asking screen:
 * a period widened to whole days, or undefined once the dialog is closed. Without a period, the
 * dialog must show the current month.
 */
import { expect, test } from 'vitest';
import { arrives, openScreen, showScreens } from '../../test/screens';
import { controllerEvents } from '../core/events/controllerEvents';
import { TimeSpan } from '../core/TimeSpan';
import { fill, press } from '../platform/ui/testing';
import type { Screen } from '../ui/Screen';

const { DateSelected, DateSelectionRequested } = controllerEvents;

test('a period of whole days goes to whoever asked, and nothing when the user leaves', async () => {
  const navigation = await showScreens();
  const asker = navigation.activeView as Screen;
  const timeSpan = new TimeSpan(new Date('2026-03-29 10:00'), new Date('2026-03-31 10:00'));
  const choose = async () => {
    const answer = asker.ask(new DateSelectionRequested({ timeSpan }), DateSelected);
    // The promise is wrapped in an object on purpose: returned bare, it would make `await
    // choose()` wait for an answer that only the following steps give.
    return { answer, dialog: await arrives(navigation, 'בחר תאריכים') };
  };

  const first = await choose();
  // Only the finish is changed. Its 17:00 must become the last millisecond of that day, and the
  // start's 10:00 midnight.
  fill('תאריך סיום', new Date('2026-03-02 17:00'));
  press('אישור');
  // A finish before the start is the asker's to judge.
  expect((await first.answer)?.selectedDate).toEqual(
    new TimeSpan(new Date('2026-03-29 00:00'), new Date('2026-03-02 23:59:59.999')),
  );

  const second = await choose();
  await second.dialog.close();
  expect(await second.answer).toBeUndefined();
});

test('without a period it begins with today', async () => {
  const dialog = await openScreen(await showScreens(), new DateSelectionRequested({ type: 'monthRange' }));
  const now = new Date();
  // `getMonth` counts from 0, so March gives 2 and is written 03.
  const month = `${String(now.getMonth() + 1).padStart(2, '0')}/${now.getFullYear()}`;
  expect(dialog.textContent).toContain(month);
});
