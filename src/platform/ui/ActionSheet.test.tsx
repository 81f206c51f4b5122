/*
 * Shows one reusable bar again and again, with other buttons or another screen width, and checks
 * whether the texts stay, as `show` measures the buttons anew each time.
 */
import { expect, onTestFinished, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { ActionBar } from './ActionSheet';
import { create } from './Component';
import { press, seen } from './testing';

test('an action bar drops its texts only where those of its present buttons do not fit', async () => {
  const actions = (...texts: string[]) => texts.map((text) => ({ text, icon: 'Pencil' }));
  const all = actions('התקשר לתלמיד', 'מחק את הרשומה', 'ערוך', 'כרטסת');
  const bar = create(ActionBar, { reusable: true, actions: all });
  onTestFinished(async () => {
    bar.destroy();
    await page.viewport(390, 844);
  });
  const showsTexts = async () => {
    bar.show();
    const shown = seen('.button-text', bar) !== undefined;
    // Both sets of actions hold this one, and its tap hides the bar, so every round ends closed.
    press('ערוך');
    await vi.waitFor(() => expect(bar.isOpen).toBe(false));
    return shown;
  };
  expect(await showsTexts()).toBe(false);
  bar.actions = actions('ערוך');
  expect(await showsTexts()).toBe(true);
  bar.actions = all;
  expect(await showsTexts()).toBe(false);
  // Must come before the next `show`, which compares the buttons' width with `innerWidth`.
  await page.viewport(1024, 768);
  expect(await showsTexts()).toBe(true);
});
