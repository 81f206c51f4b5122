import type { BrowserContext } from 'playwright-core';

/** Puts a paired receipt printer within reach of the pages. What it is given shows at `/vendor/deliveries`. */
export async function placePrinter(context: BrowserContext): Promise<void> {
  await context.addInitScript(() => {
    const write = (bytes: Uint8Array) =>
      fetch('/vendor/printer', {
        method: 'POST',
        headers: { 'content-type': 'application/json' },
        body: JSON.stringify([...bytes]),
      });
    const printer = {
      open: async () => {},
      close: async () => {},
      writable: new WritableStream<Uint8Array>({ write: async (bytes) => void (await write(bytes)) }),
      getInfo: () => ({ bluetoothServiceClassId: '00001101-0000-1000-8000-00805f9b34fb' }),
    };
    Object.defineProperty(navigator, 'serial', { value: { getPorts: async () => [printer] } });
  });
}
