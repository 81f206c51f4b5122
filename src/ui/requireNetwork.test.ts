/*
 * Checks that requireNetwork goes by whether the server answers and not by navigator.onLine, which
 * stays true after the unplugging, and that false comes once the message is acknowledged.
 */
import { expect, test, vi } from 'vitest';
import { acknowledge } from '../../test/screens';
import { useOwnVendor } from '../../test/vendor';
import { requireNetwork } from './requireNetwork';

test('a Wi-Fi without internet is no network, and the user is told', async () => {
  vi.spyOn(console, 'info').mockImplementation(() => {});
  const vendor = useOwnVendor();
  expect(await requireNetwork()).toBe(true);
  vendor.unplug();
  expect(navigator.onLine).toBe(true);
  const answer = requireNetwork();
  await acknowledge('אינך מחובר לאינטרנט');
  expect(await answer).toBe(false);
});
