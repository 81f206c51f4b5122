/*
 * Plays a browser that refuses windows, and follows openAddress through its question to a second
 * try.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { press } from '../ui/testing';
import { openAddress } from './handOff';

const open = vi.spyOn(window, 'open');
afterEach(() => void open.mockReset());

test('a window that the browser refuses opens from a button', async () => {
  open.mockReturnValueOnce(null).mockReturnValueOnce(window);
  const opening = openAddress('https://example.com/letter.pdf');
  press('פתח');
  expect(await opening).toBe(true);
  expect(open).toHaveBeenCalledTimes(2);

  open.mockReturnValue(null);
  const refused = openAddress('https://example.com/');
  press('פתח');
  expect(await refused).toBe(false);
  const unwanted = openAddress('https://example.com/');
  press('ביטול');
  // Turning the offer down counts as true: false is kept for a browser that refuses twice.
  expect(await unwanted).toBe(true);
});
