/*
 * Checks how numbers are narrowed to mobile ones and how a text ends up in a chat address.
 * `window.open` is mocked, so each address can be read back from its calls; the second test counts
 * them across all its steps, which therefore depend on their order.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { acknowledge } from '../../test/screens';
import { press, seen } from '../platform/ui/testing';
import { getChatAddress, getMobileNumbers, sendAsAsked, sendWhatsApp } from './Message';

test('mobile numbers are found in every way of writing them, and the list stays as it was', () => {
  const numbers = ['972501234567', '+972-50-1234567', '03-5551234', '04-5551234', '052-7654321', '+972 (0)3'];
  const before = [...numbers];
  // '+972-50-1234567' loses '+972-' and gains '0'; '+972 (0)3' becomes '0(0)3', which does not
  // start with '05'.
  expect(getMobileNumbers(numbers)).toEqual(['0501234567', '050-1234567', '052-7654321']);
  expect(numbers).toEqual(before);
  expect(getChatAddress('050-1234567', 'שלום & 100%?')).toMatch(
    /972501234567\?text=%D7%A9%D7%9C%D7%95%D7%9D%20%26%20100%25%3F$/,
  );
});

const open = vi.spyOn(window, 'open');
// `void` matters: the mock is itself a function, and Vitest would call a returned function as
// cleanup.
beforeEach(() => void open.mockReset().mockReturnValue(window));
const opened = () => open.mock.calls.map(([address]) => String(address));

test('one mobile number is written to at once, several are offered', async () => {
  await sendWhatsApp(['03-5551234', '050-1234567'], 'א');
  expect(opened()).toEqual([getChatAddress('050-1234567', 'א')]);

  const sending = sendWhatsApp(['050-1234567', '052-7654321'], 'ב');
  await vi.waitFor(() => expect(seen('.action-sheet-buttons')).toBeDefined());
  press('052-7654321');
  await sending;
  expect(opened()[1]).toBe(getChatAddress('052-7654321', 'ב'));

  const leaving = sendWhatsApp(['050-1234567', '052-7654321'], 'ג');
  await vi.waitFor(() => expect(seen('.action-sheet-buttons')).toBeDefined());
  press('חזור');
  await leaving;
  await sendWhatsApp(['03-5551234'], 'ד');
  // Backing out and a landline alone open nothing.
  expect(opened()).toHaveLength(2);

  const asked = sendAsAsked(['03-5551234'], 'ה');
  await acknowledge('אין מספר טלפון נייד');
  await asked;
  await sendAsAsked(['050-1234567'], 'ו', 2);
  expect(opened()).toHaveLength(3);
});
