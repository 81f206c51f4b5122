/*
 * Draws on a pad with made-up pointer events and looks at the pixels of its images, then checks a
 * bitmap byte by byte. The first test is one sequence on a shared pad: untouched, drawn on,
 * failing, reset.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { create } from '../Component';
import { toBitmap } from './bitmap';
import { SignaturePad } from './SignaturePad';

const pad = create(SignaturePad);
afterEach(() => pad.remove());

test('a pad answers what was drawn, nothing for an untouched one, and refuses to hand on a failure', async () => {
  document.body.append(pad);
  const canvas = pad.querySelector('canvas')!;
  // Made-up events have no active pointer, so the real capture would throw, and without a capture
  // the pad ignores moves.
  Object.assign(canvas, { setPointerCapture: () => {}, hasPointerCapture: () => true });
  const { left, top } = canvas.getBoundingClientRect();
  const draw = (type: string, x: number) =>
    canvas.dispatchEvent(
      new PointerEvent(type, {
        clientX: left + canvas.clientLeft + x,
        clientY: top + canvas.clientTop + 50,
        pointerId: 1,
        isPrimary: true,
      }),
    );
  expect(pad.getSignatureAsImage()).toBe('');
  draw('pointerdown', 20);
  draw('pointermove', 120);
  expect(pad.getSignatureAsImage()).toMatch(/^data:image\/png;base64,/);
  expect(pad.getSignatureAsImage('BMP')).toMatch(/^data:image\/bmp;base64,Qk1/);
  const image = new Image();
  image.src = pad.getSignatureAsImage('JPEG', { width: 150, height: 100 });
  await image.decode();
  const copy = new OffscreenCanvas(image.width, image.height).getContext('2d')!;
  copy.drawImage(image, 0, 0);
  const greyAt = (x: number, y: number) => copy.getImageData(x, y, 1, 1).data[0];
  // At half size the stroke from x 20 to 120 at y 50 runs from 10 to 60 at y 25: (5, 5) is paper,
  // (30, 25) ink.
  expect([image.width, image.height, greyAt(5, 5)]).toEqual([150, 100, 255]);
  expect(greyAt(30, 25)).toBeLessThan(100);
  expect(canvas.getContext('2d')!.getImageData(60, 50, 1, 1).data[3]).toBeGreaterThan(100);
  // Browsers answer `data:,` for a canvas they can't encode.
  vi.spyOn(canvas, 'toDataURL').mockReturnValue('data:,');
  expect(() => pad.getSignatureAsImage()).toThrow();
  pad.reset();
  // The spy still stands, so '' shows that an empty pad never gets as far as encoding.
  expect(pad.getSignatureAsImage()).toBe('');
});

test('a bitmap counts the bytes that fill its rows and begins with the lowest row', () => {
  const picture = new ImageData(301, 2);
  // The first pixel of the lower row: red 1, green 2, blue 3.
  picture.data.set([1, 2, 3, 255], 301 * 4);
  const bytes = toBitmap(picture);
  const view = new DataView(bytes.buffer);
  // 301 pixels take 903 bytes, filled up to 904.
  expect([view.getUint32(2, true), view.getUint32(34, true)]).toEqual([54 + 904 * 2, 904 * 2]);
  expect([...bytes.slice(54, 57)]).toEqual([3, 2, 1]);
});
