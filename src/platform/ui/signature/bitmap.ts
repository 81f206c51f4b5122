/**
 * Writes pixels as the bytes of a BMP file and turns bytes into base64; `toImage` chains the two
 * into a data URL.
 */
const HEADER = 54;

/** A picture as a Windows bitmap with 24 bits a pixel, which has no transparency. */
export function toBitmap({ width, height, data }: ImageData): Uint8Array<ArrayBuffer> {
  // Each row is filled up to a multiple of 4 bytes: 150 pixels take 450 bytes, stored as 452.
  const row = Math.ceil((width * 3) / 4) * 4;
  const bytes = new Uint8Array(HEADER + row * height);
  const view = new DataView(bytes.buffer);
  bytes.set([0x42, 0x4d]);
  view.setUint32(2, bytes.length, true);
  view.setUint32(10, HEADER, true);
  view.setUint32(14, 40, true);
  view.setInt32(18, width, true);
  view.setInt32(22, height, true);
  view.setUint16(26, 1, true);
  view.setUint16(28, 24, true);
  view.setUint32(34, row * height, true);
  for (let y = 0; y < height; y++) {
    for (let x = 0; x < width; x++) {
      const from = (y * width + x) * 4;
      // A positive height in the header means the lowest row comes first, so y = 0 goes last.
      const to = HEADER + (height - 1 - y) * row + x * 3;
      // The order is blue, green, red; alpha is dropped.
      bytes[to] = data[from + 2]!;
      bytes[to + 1] = data[from + 1]!;
      bytes[to + 2] = data[from]!;
    }
  }
  return bytes;
}

export function toBase64(bytes: Uint8Array): string {
  let text = '';
  // One character per byte keeps the codes below 256, as `btoa` demands.
  for (const byte of bytes) text += String.fromCharCode(byte);
  return btoa(text);
}
