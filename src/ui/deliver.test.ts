/*
 * Checks that deliver shows progress on the mask, tells why a report did not go out, and answers
 * false or true accordingly.
 */
import { expect, test } from 'vitest';
import { acknowledge } from '../../test/screens';
import { isMasked } from '../platform/ui/Mask';
import { seen } from '../platform/ui/testing';
import { deliver } from './deliver';

test('a report shows how far it is, and then why it did not go out', async () => {
  // Not awaited yet: deliver ends only after its alert has been acknowledged, so awaiting it here
  // would hang.
  const delivering = deliver(async (onProgress) => {
    onProgress(0.4);
    await new Promise(requestAnimationFrame);
    expect(document.body.textContent).toContain('אנא המתן 40%');
    return { title: 'אין נתונים', message: 'אין תלמידים בנתונים המבוקשים' };
  });
  await acknowledge('אין תלמידים בנתונים המבוקשים');
  expect(await delivering).toBe(false);
  expect(isMasked()).toBe(false);
  expect(await deliver(async () => true)).toBe(true);
  expect(seen('dialog')).toBeUndefined();
});
