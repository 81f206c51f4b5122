/*
 * Runs the real manager against a vendor server of the test's own, which records what it receives
 * and can be told to refuse or fail. The answer of `send` and the recorded requests are checked
 * together.
 */
import { expect, test, vi } from 'vitest';
import { aTeacher, emptySchool } from '../../test/school';
import { useOwnVendor } from '../../test/vendor';
import { networkManager } from './NetworkManager';
import { whatsappManager } from './WhatsappManager';

test("messages leave in the first teacher's name, and only a taken one counts as sent", async () => {
  await emptySchool();
  const vendor = useOwnVendor();
  vi.spyOn(console, 'info').mockImplementation(() => {});
  const { person } = await aTeacher();
  expect(await whatsappManager.send('0501234567', 'שיעור ב־10:00')).toBe(true);
  expect((await vendor.received())[0]?.body).toEqual({
    fromName: person?.getFormattedName(),
    fromIdNum: person?.idNum,
    toNumber: '0501234567',
    whatsappText: 'שיעור ב־10:00',
  });
  expect(await networkManager.checkIsOnline()).toBe(true);
  for (const behaviour of ['refuse', 'fail'] as const) {
    // The asterisk covers the online check as well, which is why checkIsOnline answers false after
    // the loop.
    await vendor.behave('*', behaviour);
    expect(await whatsappManager.send('0501234567', 'א')).toBe(false);
  }
  expect(await networkManager.checkIsOnline()).toBe(false);

  // An unchanged number of requests shows that `send` gave up before calling the server, not after
  // a failed call.
  const before = (await vendor.received()).length;
  vi.spyOn(navigator, 'onLine', 'get').mockReturnValue(false);
  expect(await whatsappManager.send('0501234567', 'א')).toBe(false);
  expect(await vendor.received()).toHaveLength(before);
});
