import { systemName } from './device';

/**
 * Hands an address to whatever the device opens it with. Without a user's tap a browser refuses new windows, which
 * is told by answering false.
 */
export function openAddress(address: string): boolean {
  if (/^(https?|blob):/.test(address)) return window.open(address, '_blank', 'noopener') !== null || hasOpened();
  const link = document.createElement('a');
  link.href = address;
  link.click();
  return true;
}

/** A window opened without a way back answers null even when it opened. */
const hasOpened = () => navigator.userActivation?.hasBeenActive ?? true;

export const dial = (number: string): boolean => openAddress(`tel:${number.replace(/[^\d+*#]/g, '')}`);

/** Opens the text-message application with its numbers and text filled in. */
export function writeTextMessage(numbers: readonly string[], text: string): boolean {
  const to = numbers.map((number) => number.replace(/[^\d+]/g, '')).join(',');
  const mark = /iPhone|iPad|Macintosh/.test(systemName()) ? '&' : '?';
  return openAddress(`sms:${to}${mark}body=${encodeURIComponent(text)}`);
}

/** Saves a file as the browser saves downloads. */
export function saveFile(name: string, content: Blob | Uint8Array | string, type = 'application/octet-stream'): void {
  const blob = content instanceof Blob ? content : new Blob([content as BlobPart], { type });
  const link = document.createElement('a');
  link.href = URL.createObjectURL(blob);
  link.download = name;
  link.click();
  setTimeout(() => URL.revokeObjectURL(link.href), 60_000);
}
