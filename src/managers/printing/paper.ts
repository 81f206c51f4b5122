import bidiFactory from 'bidi-js';

const bidi = bidiFactory();

/** Characters of a printed line. */
const LINE = 32;
export const STARS = '*'.repeat(LINE);
export const DASHES = '-'.repeat(LINE);

/** Keeps together what a line shouldn't break, such as a date. */
export const unbroken = (text: string): string => text.replaceAll(' ', '\u00a0');

/** Signs that the printer doesn't know, and what says the same. */
const SIGNS: Record<string, string> = {
  '״': '"',
  '“': '"',
  '”': '"',
  '„': '"',
  '׳': "'",
  '‘': "'",
  '’': "'",
  '־': '-',
  '–': '-',
  '—': '-',
  '…': '...',
  '₪': 'ש"ח',
  '\t': ' ',
};

/** Letters lose their points and accents. Whatever would command the printer goes. */
function simplify(text: string): string {
  return text
    .normalize('NFD')
    .replace(/[\p{M}\p{Cf}]/gu, '')
    .replace(/[^ -~א-ת\n\u00a0]/gu, (sign) => SIGNS[sign] ?? (/\p{Cc}/u.test(sign) ? '' : '?'));
}

/** Breaks long lines between words; a word is only cut where it is longer than a line. */
export function prepareBreakLines(text: string): string {
  const broken = /[^ ](?:.{0,30}[^ ])?(?![^ ])|[^ ]{32}/g;
  const lines = text.split('\n').flatMap((line) => (line.length > LINE ? (line.match(broken) ?? '') : line));
  return lines.join('\n');
}

/**
 * Turns a Hebrew line round for a printer that writes from left to right only. Numbers, dates, times and words in Latin
 * letters keep their own order.
 */
export function reverse(line: string): string {
  return bidi.getReorderedString(line, bidi.getEmbeddingLevels(line, 'rtl'));
}

const CENTRED = [27, 97, 49];
const LETTERS_FROM = 'א'.charCodeAt(0) - 0xe0;

/** What the printer is sent for a text as people read it. */
export function toPrinterBytes(text: string): Uint8Array {
  const lines = prepareBreakLines(simplify(text)).split('\n').map(reverse);
  const characters = Array.from(lines.join('\n').replaceAll('\u00a0', ' '), (character) => character.charCodeAt(0));
  return new Uint8Array([...CENTRED, ...characters.map((code) => (code > 127 ? code - LETTERS_FROM : code))]);
}
