/*
 * Runs the request helpers against a vendor that each test gets anew, so behaviour set in one
 * doesn't leak into the next.
 */
import { beforeEach, expect, test } from 'vitest';
import { useOwnVendor } from '../../test/vendor';
import { getJson, postJson, request } from './http';

let vendor: ReturnType<typeof useOwnVendor>;
beforeEach(() => {
  vendor = useOwnVendor();
});

test('a request carries its query and its body as they are', async () => {
  await getJson('data/clients/getHolidays.php', { code: 'a&b=ג #1' });
  expect(await postJson('log/sendLogs.php', { lines: ['"\''] })).toEqual({ status: 'ok' });
  expect(await vendor.received()).toMatchObject([
    { method: 'GET', path: 'data/clients/getHolidays.php', query: { code: 'a&b=ג #1' } },
    { method: 'POST', body: { lines: ['"\''] } },
  ]);
});

test('whatever goes wrong is a rejection that says what', async () => {
  const path = 'data/clients/getHolidays.php';
  await vendor.behave(path, 'silent');
  await expect(getJson(path, {}, { timeout: 100 })).rejects.toMatchObject({ failure: 'timeout' });
  await vendor.behave('*', 'silent');
  // Posting goes through `XMLHttpRequest` with a timeout of its own, so the `fetch` case above
  // doesn't cover it.
  await expect(postJson('log/sendLogs.php', {}, { timeout: 100 })).rejects.toMatchObject({ failure: 'timeout' });
  await vendor.behave(path, 'fail');
  await expect(getJson(path)).rejects.toMatchObject({ failure: 'status', status: 500 });
  // The answer arrives with a good status, and only parsing it as JSON fails.
  await vendor.behave(path, 'garble');
  await expect(getJson(path)).rejects.toMatchObject({ failure: 'unreadable' });
  // This comes last, because the steps before it need a vendor that answers or at least accepts
  // the connection.
  vendor.unplug();
  await expect(request(path)).rejects.toMatchObject({ failure: 'unreachable' });
});
