import { Zip, ZipDeflate } from 'fflate';

/** What a backup's archive holds. */
const ENTRY = 'backup.db';
const LEVEL = 6;
/** Small enough that the page stays responsive between two of them. */
const SLICE = 512 * 1024;

/** Packs a database file, slice by slice, so that the page never stands still; only what is packed takes more memory. */
export async function packBackup(file: Uint8Array): Promise<Blob> {
  const packed: Uint8Array<ArrayBuffer>[] = [];
  const archive = new Zip((error, chunk) => {
    if (error) throw error;
    packed.push(chunk as Uint8Array<ArrayBuffer>);
  });
  const entry = new ZipDeflate(ENTRY, { level: LEVEL });
  archive.add(entry);
  for (let start = 0; start < file.length; start += SLICE) {
    entry.push(file.subarray(start, start + SLICE));
    await new Promise((resolve) => setTimeout(resolve));
  }
  entry.push(new Uint8Array(), true);
  archive.end();
  return new Blob(packed, { type: 'application/zip' });
}
