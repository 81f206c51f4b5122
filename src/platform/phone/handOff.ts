import { ask } from '../ui/messageBox';
import { texts } from '../ui/texts';
import { systemName } from './device';

function open(address: string): boolean {
  if (/^(https?|blob):/.test(address)) {
    // One opened without a way back would answer null even when it opened.
    const opened = window.open(address, '_blank');
    if (opened) opened.opener = null;
    return opened !== null;
  }
  if (navigator.userActivation?.isActive === false) return false;
  const link = document.createElement('a');
  link.href = address;
  link.click();
  return true;
}

/**
 * Hands an address to whatever the device opens it with. A browser refuses that long after the user's tap: then a
 * button asks for another. False where the browser refuses even so.
 */
export async function openAddress(address: string): Promise<boolean> {
  if (open(address)) return true;
  const choices = [
    { text: texts.cancel, value: false },
    { text: texts.open, value: true, look: 'strong' as const },
  ];
  const isWanted = await ask({ title: texts.readyToOpen, choices, closable: true });
  return !isWanted || open(address);
}

export const dial = (number: string): Promise<boolean> => openAddress(`tel:${number.replace(/[^\d+*#]/g, '')}`);

/** Opens the text-message application with its numbers and text filled in. */
export function writeTextMessage(numbers: readonly string[], text: string): Promise<boolean> {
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
