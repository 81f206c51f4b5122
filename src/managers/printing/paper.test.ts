/*
 * Pins down the text that reaches the printer: the order of characters in a line, where long lines
 * break, and the bytes for letters and signs. The first two are tested on their own, the last
 * through the whole conversion.
 */
import { expect, test } from 'vitest';
import { prepareBreakLines, reverse, toPrinterBytes } from './paper';

// Expected lines stand as the printer writes them, from left to right; so their letters are spelt out one by one.
const written = (...pieces: string[]) => pieces.join('');
/**
 * Spelt backwards by code, so that no editor's display can confuse the order.
 */
const HOUR = [...'בשעה'].reverse().join('');

test.each([
  ['שלום 150', written('150 ', 'םולש')],
  ['בשעה 10:30', written('10:30 ', HOUR)],
  ['בשעה 10:30 [Bit]', written('[Bit] 10:30 ', HOUR)],
  ['בשעה (05/03/2026)', written('(05/03/2026) ', HOUR)],
  ['בשעה: 052-123-4567', written('052-123-4567 :', HOUR)],
  ['99.50 ש"ח', written('ח"ש', ' 99.50')],
])('%s reads right on the strip', (read, printed) => expect(reverse(read)).toBe(printed));

test('long lines break between words, and no word is lost', () => {
  const ten = Array(10).fill('אבגד').join(' ');
  const long = 'ת'.repeat(40);
  const lines = (text: string) => prepareBreakLines(text).split('\n');
  expect(lines('א'.repeat(32))).toHaveLength(1);
  // Ten words of four letters make 49 characters. Six fill 29, a seventh would need 34 of the 32
  // allowed, and the other four take 19.
  expect(lines(ten).map((line) => line.length)).toEqual([29, 19]);
  // Only the word of 40 letters is cut, after 32; its last eight share a line with the next word.
  // The empty line survives.
  expect(lines(`${long} אבג\n\nד`)).toEqual(['ת'.repeat(32), 'תתתתתתתת אבג', '', 'ד']);
  expect(lines(' '.repeat(40))).toEqual(['']);
});

test('the printer gets its own letters, and no commands from what people typed', () => {
  // Drops the three bytes that centre the text.
  const bytes = (text: string) => [...toPrinterBytes(text)].slice(3);
  expect([...toPrinterBytes('א\nב')]).toEqual([27, 97, 49, 0xe0, 10, 0xe1]);
  expect(bytes('תך')).toEqual([0xea, 0xfa]);
  // The escape character vanishes, the accent is dropped, the Hebrew quotation sign becomes a
  // plain one, and the car becomes a single question mark.
  expect(bytes('\u001b@é ״🚗')).toEqual(bytes('@e "?'));
});
