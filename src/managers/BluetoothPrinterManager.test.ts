/*
 * Runs print jobs on mocked printers and checks the result number, what came out on which printer,
 * and that the connection is closed.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { usePrinters } from '../../test/printer';
import { bluetoothPrinterManager as printer } from './BluetoothPrinterManager';

beforeEach(() => {
  vi.useFakeTimers();
  return () => vi.useRealTimers();
});

async function print() {
  const done = printer.print('שלום');
  // Skips the pauses before and after writing, which would hold up the job under fake timers.
  await vi.runAllTimersAsync();
  return done;
}
const off = () => Promise.reject(new Error('off'));

test('prints on the first printer that can be reached, once', async () => {
  const { port, strips, isConnected } = usePrinters('office', 'car', 'home');
  port.connect.mockImplementationOnce(off);
  // Not through the helper, since the toast has to be seen before the timers run on.
  const done = printer.print('שלום');
  await vi.waitFor(() => expect(document.querySelector('.toast')?.textContent).toBe('מחפש מדפסות נוספות...'));
  await vi.runAllTimersAsync();
  expect(await done).toBe(0);
  // The letters arrive in reverse, in the order in which they stand on paper from left to right.
  expect(strips).toEqual([['car', 'םולש']]);
  expect(isConnected()).toBe(false);
});

test('a connection that is lost ends the job: nothing is printed again elsewhere', async () => {
  const { port, strips, isConnected } = usePrinters('office', 'car');
  port.write.mockImplementationOnce(off);
  expect(await print()).toBe(4);
  expect(port.connect).toHaveBeenCalledOnce();
  expect([strips, isConnected()]).toEqual([[], false]);
  // A failing disconnect is only logged; the text is out, so the result stays 0.
  port.disconnect.mockImplementationOnce(off);
  expect(await print()).toBe(0);
});

// Each case fails at an earlier check than the one before, from unreachable printers back to a
// missing port.
test('says why nothing was printed', async () => {
  const { port } = usePrinters('office');
  port.connect.mockImplementation(off);
  expect(await print()).toBe(5);
  port.list.mockResolvedValueOnce([]);
  expect(await print()).toBe(3);
  port.list.mockImplementationOnce(off);
  await expect(printer.print('')).rejects.toThrow("ארעה בעיה עם חיבור הבלוטות'");
  port.isEnabled.mockResolvedValueOnce(false);
  expect(await print()).toBe(2);
  port.isOffered = false;
  expect(await print()).toBe(1);
});
