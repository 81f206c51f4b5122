const SELECT_JUSTIFICATION = 3;
const HEBREW = { first: 0xe0, last: 0xfa };

const toCharacter = (byte: number) =>
  String.fromCharCode(byte >= HEBREW.first && byte <= HEBREW.last ? byte - HEBREW.first + 'א'.charCodeAt(0) : byte);

/** What the receipt printer puts on paper for the bytes that it is sent: its lines, each from left to right. */
export const toStrip = (bytes: readonly number[]): string[] =>
  bytes.slice(SELECT_JUSTIFICATION).map(toCharacter).join('').split('\n');
