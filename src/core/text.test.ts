/*
 * Checks the helpers for digits, phone numbers, Base64, identity numbers and e-mail addresses
 * against sample values.
 */
import { expect, test } from 'vitest';
import { base64ArrayBuffer, getFormattedPhoneNumber, isNumber } from './text';
import { validateEmailFormat, validateIdNum } from './Validation';

// The last seven digits split into three and four, and something must stand before them; a number
// of just seven therefore stays whole.
test.each([
  ['0501234567', '050-123-4567'],
  ['031234567', '03-123-4567'],
  ['1234567', '1234567'],
])('phone number %s', (plain, formatted) => expect(getFormattedPhoneNumber(plain)).toBe(formatted));

test('digits', () => {
  expect(['', '12', '12a', '1.5'].map(isNumber)).toEqual([true, true, false, false]);
  // These bytes bring out `/`, `+` and the padding: three fill four characters, the fourth needs
  // `==`.
  expect(base64ArrayBuffer(new Uint8Array([255, 0, 254, 1]).buffer)).toBe('/wD+AQ==');
});

test.each([
  ['000000018', true],
  [18, true],
  ['123456782', true],
  ['123456789', false],
  ['1234567825', true],
  ['21299', true],
  ['', true],
  ['12345678x', false],
])('identity number %s', (value, valid) => expect(validateIdNum(value)).toBe(valid));

test.each([
  ["o'neil.dana+x@mail.co.il", true],
  ['dana@mail', false],
  ['dana..x@mail.com', false],
  ['dana@mail.com, b@mail.com', false],
  ['דנה@mail.com', false],
])('e-mail address %s', (text, valid) => expect(validateEmailFormat(text)).toBe(valid));
