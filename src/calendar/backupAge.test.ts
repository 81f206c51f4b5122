/*
 * Checks the wording and the `isOld` flag for backups of different ages, on a phone and elsewhere.
 */
import { expect, test } from 'vitest';
import { describeBackup } from './backupAge';

test.each([
  ['2026-03-02 07:05', '07:05', '07:05', false],
  ['2026-03-01 23:30', '0 אתמול', 'אתמול', false],
  ['2026-03-01 07:00', '1 אתמול', 'אתמול', false],
  ['2026-02-28 06:00', '2 יום', '2 ימים. הורד גיבוי', true],
  // The device's clock was set back.
  ['2026-03-02 09:00', '-1 יום', '-1 ימים. הורד גיבוי', true],
])('a backup of %s reads "%s" on a phone', (backup, onPhone, elsewhere, isOld) => {
  // Against this fixed time 23:30 is 8.5 hours back, so 0 days but another date; 09:00 lies an
  // hour ahead and rounds down to -1.
  const now = new Date('2026-03-02 08:00');
  expect(describeBackup(new Date(backup), now, true)).toEqual({ text: onPhone, isOld });
  expect(describeBackup(new Date(backup), now, false)).toEqual({ text: elsewhere, isOld });
});
