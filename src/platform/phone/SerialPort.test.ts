import { expect, test } from 'vitest';
import { BrowserSerialPort } from './SerialPort';

/** A browser whose user lets the page see one paired printer, once asked. */
function aBrowser() {
  const written: number[] = [];
  const state = { isOpen: false, isGranted: false };
  const port = {
    async open() {
      state.isOpen = true;
    },
    async close() {
      state.isOpen = false;
    },
    writable: new WritableStream<Uint8Array>({ write: (bytes) => void written.push(...bytes) }),
    getInfo: () => ({}),
  };
  const serial = {
    getPorts: async () => (state.isGranted ? [port] : []),
    async requestPort() {
      state.isGranted = true;
      return port;
    },
  };
  return { serial, state, written };
}

test('writes to a device that the user has let the page see', async () => {
  const { serial, state, written } = aBrowser();
  const port = new BrowserSerialPort(serial);
  const [device] = await port.list();
  await expect(port.write(new Uint8Array([1]))).rejects.toThrow(/No port/);
  await port.connect(device!.address);
  await port.write(new Uint8Array([27, 64]));
  await port.write(new Uint8Array([10]));
  expect(written).toEqual([27, 64, 10]);
  await port.disconnect();
  expect(state.isOpen).toBe(false);
  await expect(port.connect('7')).rejects.toThrow(/no port 7/);
});
