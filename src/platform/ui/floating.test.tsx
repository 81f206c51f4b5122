/*
 * Tests what floats above the page: panels, the lists and sheets to choose from, and toasts.
 * Panels and the buttons they stand beside are collected in `shown` and destroyed after each test.
 * Choices are promises, so a test starts one, works the dialog, and awaits the answer last.
 */
import { afterEach, describe, expect, onTestFinished, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { chooseAction } from './ActionSheet';
import { Button } from './Button';
import { create } from './Component';
import { Panel } from './Panel';
import { chooseFromList, chooseFromSheet } from './pickers/chooseOption';
import { press, seen } from './testing';
import { toast } from './toast';

const shown: { destroy(): void }[] = [];
afterEach(() => {
  // Emptying the list while reading it keeps the next test from destroying the same things again.
  for (const one of shown.splice(0)) one.destroy();
});

describe('panels', () => {
  test('close by a tap outside only where they may, and leave nothing behind', async () => {
    const hide = vi.fn();
    // The clock is held by hand, so the time between opening and tapping doesn't depend on how
    // fast the test runs.
    const now = vi.spyOn(performance, 'now');
    onTestFinished(() => now.mockRestore());
    const tapBeside = () => userEvent.click(document.documentElement, { position: { x: 3, y: 3 }, force: true });
    for (const closable of [true, false]) {
      now.mockReturnValue(1000);
      const panel = create(Panel, { title: 'מקרא', closable, onHide: hide, children: 'תוכן' });
      shown.push(panel);
      panel.show();
      // The second of two quick taps on what has opened it.
      await tapBeside();
      // The clock still stands at the moment of opening, so this tap must not close even a panel
      // that may be closed.
      expect(panel.querySelector('dialog[open]:not(.leaving)')).not.toBeNull();
      now.mockReturnValue(2000);
      await tapBeside();
      // The count runs over both rounds: the closable panel brings it to one, and the other must
      // leave it there.
      await vi.waitFor(() => expect(hide).toHaveBeenCalledOnce());
      expect(panel.isDestroyed).toBe(closable);
      expect(panel.isConnected).toBe(!closable);
    }
  });

  test('stand beside what they belong to, within the screen, also when the phone is turned', async () => {
    // In the bottom right corner there is no room below or to the right, so the panel has to open
    // upwards and stay within the edge.
    const button = create(Button, { text: 'כאן', style: 'position: fixed; inset: auto 2px 2px auto' });
    document.body.append(button);
    const panel = create(Panel, { title: 'רשימה', width: '200px', height: '300px' });
    shown.push(button, panel);
    onTestFinished(() => page.viewport(390, 844));
    panel.show(button);
    const expectBeside = () => {
      const { right, bottom } = panel.querySelector('dialog')!.getBoundingClientRect();
      expect(bottom).toBeLessThanOrEqual(button.getBoundingClientRect().top);
      expect(right).toBeLessThanOrEqual(innerWidth);
    };
    expectBeside();
    await page.viewport(844, 390);
    // The panel moves some time after the screen has turned, so the check is repeated until it
    // holds.
    await vi.waitFor(expectBeside);
  });
});

describe('choices', () => {
  const options = [
    { value: 0, text: 'ללא' },
    { value: 7, text: 'א (ב)' },
  ];

  test.each([
    ['list', chooseFromList],
    ['sheet', chooseFromSheet],
  ])('can be searched letter for letter on a %s', async (_, choose) => {
    const chosen = choose(options, { searchable: true, selected: 0 });
    expect(seen('[aria-selected=true]')?.textContent).toBe('ללא');
    // A lone bracket would be a broken pattern if the search read it as a regular expression.
    await userEvent.fill(seen('input')!, '(');
    expect(seen('[role=option]')?.textContent).toBe('א (ב)');
    press('א (ב)');
    expect(await chosen).toBe(7);
  });

  test('keep their height on a sheet, where a single match is picked', async () => {
    const chosen = chooseFromSheet(options, { searchable: true });
    // The height with all options in view is the measure for the filtered list below.
    const { offsetHeight } = seen('dialog')!;
    await userEvent.fill(seen('input')!, 'אבג');
    expect(seen('dialog')?.textContent).toContain('לא נמצאו');
    await userEvent.fill(seen('input')!, 'א (');
    expect(seen('dialog')?.offsetHeight).toBe(offsetHeight);
    // No option was tapped: the search leaves one match, and confirming takes it. A sheet that has
    // just one option from the start does the same.
    press('אישור');
    expect(await chosen).toBe(7);
    const only = chooseFromSheet(options.slice(1, 2));
    press('אישור');
    expect(await only).toBe(7);
  });

  test('may be given up', async () => {
    const none = chooseFromSheet(options);
    press('ביטול');
    // Giving up answers undefined, which differs from choosing an option whose value is 0.
    expect(await none).toBeUndefined();
    const call = chooseAction([{ text: '050', value: '050' }]);
    press('050');
    expect(await call).toBe('050');
  });
});

test('what is said for a moment does not hide what was said just before', async () => {
  toast('נשמר', 300);
  // Outlasts the first toast by 300 milliseconds, which leaves a time when it is the only one in
  // view.
  toast('מחפש מדפסות נוספות...', 600);
  const [first, second] = [...document.querySelectorAll('.toast')].map((strip) => strip.getBoundingClientRect());
  expect(first!.bottom).toBeLessThanOrEqual(second!.top);
  await vi.waitFor(() => expect(seen('.toasts')?.textContent).toBe('מחפש מדפסות נוספות...'));
  await vi.waitFor(() => expect(seen('.toasts')).toBeUndefined());
});
