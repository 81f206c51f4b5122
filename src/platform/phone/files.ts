import { openAddress } from './handOff';

const STORE = 'files';
/** Time enough for the other window to read the file. */
const KEPT = 60_000;

/** Files that the device keeps, to be looked at without a network. */
export const files = {
  async find(name: string): Promise<Blob | undefined> {
    return (await (await caches.open(STORE)).match(`/${encodeURIComponent(name)}`))?.blob();
  },

  async keep(name: string, file: Blob): Promise<void> {
    await (await caches.open(STORE)).put(`/${encodeURIComponent(name)}`, new Response(file));
  },
};

/** Shows a file in a window of its own. */
export async function openFile(file: Blob): Promise<boolean> {
  const address = URL.createObjectURL(file);
  const isOpen = await openAddress(address);
  setTimeout(() => URL.revokeObjectURL(address), KEPT);
  return isOpen;
}
