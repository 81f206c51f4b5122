import { saveFile } from '../../phone/handOff';
import { toBase64, toBitmap } from './bitmap';

export type ImageKind = 'PNG' | 'JPEG' | 'BMP';

export interface Size {
  width: number;
  height: number;
}

/** A copy in another size, on white paper where the image can't be transparent: ink on nothing would be all black. */
function copy(surface: HTMLCanvasElement, { width, height }: Size, onPaper: boolean): HTMLCanvasElement {
  const scaled = document.createElement('canvas');
  Object.assign(scaled, { width, height });
  const context = scaled.getContext('2d');
  if (onPaper && context) {
    context.fillStyle = '#fff';
    context.fillRect(0, 0, width, height);
  }
  context?.drawImage(surface, 0, 0, width, height);
  return scaled;
}

/** What is drawn as a data URL, in another size if one is given. Throws where the device can't make the image. */
export function toImage(surface: HTMLCanvasElement, kind: ImageKind, size: Size = surface): string {
  const picture = kind === 'PNG' && size === surface ? surface : copy(surface, size, kind !== 'PNG');
  if (kind === 'BMP') {
    const pixels = picture.getContext('2d')?.getImageData(0, 0, size.width, size.height);
    if (pixels) return `data:image/bmp;base64,${toBase64(toBitmap(pixels))}`;
  }
  const type = `image/${kind.toLowerCase()}`;
  const image = picture.toDataURL(type);
  if (!image.startsWith(`data:${type}`)) throw new Error('The drawing can not be made into an image');
  return image;
}

/** Saves an image as the browser saves downloads. */
export function saveImage(image: string, name: string): void {
  const bytes = atob(image.slice(image.indexOf(',') + 1));
  saveFile(
    name,
    Uint8Array.from(bytes, (byte) => byte.charCodeAt(0)),
  );
}
