/*
 * Swaps the port of the shared printer manager for a fake one during a test and records what is
 * written to it. `connect`, `write` and `disconnect` share the current address, so each strip can
 * name its printer.
 */
import { onTestFinished, vi } from 'vitest';
import { bluetoothPrinterManager } from '../src/managers/BluetoothPrinterManager';
import type { SerialPort } from '../src/platform/phone/SerialPort';
import { toStrip } from './strip';

/** Paired printers, all within reach until a test says otherwise. Answers what came out of each. */
export function usePrinters(...addresses: string[]) {
  const strips: [address: string, ...lines: string[]][] = [];
  let connected: string | undefined;
  const port = {
    isOffered: true as boolean,
    isEnabled: vi.fn(async () => true),
    list: vi.fn(async () => addresses),
    choose: vi.fn(async () => false),
    connect: vi.fn(async (address: string) => {
      connected = address;
    }),
    write: vi.fn(async (bytes: Uint8Array) => {
      // One strip for each write, address first: after `connect('A')`, a write adds `['A',
      // ...lines]`.
      strips.push([connected!, ...toStrip([...bytes])]);
    }),
    disconnect: vi.fn(async () => {
      connected = undefined;
    }),
  } satisfies SerialPort;
  const before = bluetoothPrinterManager.port;
  bluetoothPrinterManager.port = port;
  // The manager outlives the test, so its former port is put back.
  onTestFinished(() => {
    bluetoothPrinterManager.port = before;
  });
  return { port, strips, isConnected: () => connected !== undefined };
}
