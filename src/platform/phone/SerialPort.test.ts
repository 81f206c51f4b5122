/*
 * Runs the port class against a made-up browser, whose set of granted ports outlives each instance
 * as a real browser's permissions do. The test changes what the user wants between calls, taps
 * through the question that comes first, and at the end compares the bytes that reached each
 * device.
 */
import { expect, test } from 'vitest';
import { press } from '../ui/testing';
import { BrowserSerialPort } from './SerialPort';

const SERIAL_SERVICE = '00001101-0000-1000-8000-00805f9b34fb';

/** A browser with two paired printers and a scale; its user lets the page see what he has in mind, once asked. */
function aBrowser() {
  const written: [string, ...number[]][] = [];
  const granted = new Set<ReturnType<typeof aPort>>();
  const aPort = (name: string, bluetoothServiceClassId?: string) => ({
    isOpen: false,
    async open() {
      this.isOpen = true;
    },
    async close() {
      this.isOpen = false;
    },
    async forget() {
      granted.delete(this);
    },
    writable: new WritableStream<Uint8Array>({ write: (bytes) => void written.push([name, ...bytes]) }),
    // The scale has no service class, so list must pass over it although it is granted.
    getInfo: () => (bluetoothServiceClassId ? { bluetoothServiceClassId } : {}),
  });
  const [office, car, scale] = [aPort('office', SERIAL_SERVICE), aPort('car', SERIAL_SERVICE), aPort('scale')];
  granted.add(scale);
  const user = { wants: office as typeof office | undefined };
  const serial = {
    getPorts: async () => [...granted],
    async requestPort() {
      if (!user.wants) throw new DOMException('', 'NotFoundError');
      granted.add(user.wants);
      return user.wants;
    },
  };
  return { serial, written, user, office, car };
}

async function afterTap<T>(label: string, asked: Promise<T>): Promise<T> {
  // The question appears only after list has awaited the granted ports, so the tap has to wait a
  // turn.
  await new Promise((resolve) => setTimeout(resolve));
  press(label);
  return asked;
}

test('prints where the user last chose to', async () => {
  const { serial, written, user, office, car } = aBrowser();
  const port = new BrowserSerialPort(serial);
  expect(await afterTap('ביטול', port.list())).toEqual([]);
  const [address] = await afterTap('בחר', port.list());
  // Listing opens nothing; writing needs connect first.
  await expect(port.write(new Uint8Array([1]))).rejects.toThrow(/No port/);
  await port.connect(address!);
  await port.write(new Uint8Array([27, 64]));
  await port.write(new Uint8Array([10]));
  await port.disconnect();
  expect(office.isOpen).toBe(false);
  await expect(port.connect('7')).rejects.toThrow(/no port 7/);

  user.wants = car;
  expect(await afterTap('בחר', port.choose())).toBe(true);
  user.wants = undefined;
  // Giving up returns before any port is forgotten, so the car printer stays chosen.
  expect(await afterTap('בחר', port.choose())).toBe(false);
  const afterRestart = new BrowserSerialPort(serial);
  // A new instance knows no ports until list loads them. Choosing the car printer forgot the
  // office one, so address 0 is the car.
  await afterRestart.connect((await afterRestart.list())[0]!);
  await afterRestart.write(new Uint8Array([7]));
  expect(written).toEqual([
    ['office', 27, 64],
    ['office', 10],
    ['car', 7],
  ]);
});
