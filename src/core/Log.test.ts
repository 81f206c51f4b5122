import { beforeEach, expect, test, vi } from 'vitest';
import { aTeacher, emptySchool } from '../../test/school';
import { useOwnVendor } from '../../test/vendor';
import type { Database } from '../database/Database';
import { settingsManager } from '../managers/SettingsManager';
import { LOG_LEVEL_WARNING, Log } from './Log';

let db: Database;
const log = new Log();
beforeEach(async () => {
  db = await emptySchool();
  await settingsManager.init();
  vi.spyOn(console, 'info').mockImplementation(() => {});
  vi.spyOn(console, 'error').mockImplementation(() => {});
});

const storedMessages = () => db.values<string>('SELECT message FROM log');

test('lines are stored while the user wants it, and removed once the server has them', async () => {
  const vendor = useOwnVendor();
  const teacher = await aTeacher();
  log.info('before');
  await settingsManager.setUserSetting('collectErrors', 1);
  log.log(LOG_LEVEL_WARNING, `it's "quoted"`, 'Test');
  // The insert is not awaited by `log`, so the test polls. Exact equality also proves that
  // 'before' was dropped.
  await vi.waitFor(async () => expect(await storedMessages()).toEqual([`it's "quoted"`]));

  await vendor.behave('log/sendLogs.php', 'refuse');
  expect(await log.sendLogsToServer()).toBe(false);
  expect(await storedMessages()).toHaveLength(1);

  await vendor.behave('log/sendLogs.php', 'answer');
  const upload = log.sendLogsToServer();
  // Runs until the second upload arrives. Lines stored after its SELECT have higher rowids and
  // must survive the DELETE.
  while ((await vendor.received()).length < 2) log.info('written meanwhile');
  expect(await upload).toBe(true);
  const messages = await storedMessages();
  expect(messages).not.toContain(`it's "quoted"`);
  const { body } = (await vendor.received()).at(-1)!;
  expect(body).toMatchObject({
    teacherIdNum: teacher.person?.idNum,
    lines: [{ level: LOG_LEVEL_WARNING, component: 'Test', message: `it's "quoted"`, dateTime: expect.any(Number) }],
  });
});

test('a name is measured from its first call to its second', async () => {
  log.measure('launch');
  log.measure('initDatabase');
  await log.sleep(30);
  log.measure('launch');
  expect(log.finishedMeasurements).toMatchObject([{ id: 'launch' }]);
  expect(log.finishedMeasurements[0]!.delta).toBeGreaterThanOrEqual(29);
  log.measure('launch');
  // A Map keeps insertion order: 'launch' was deleted and set anew, so it now follows
  // 'initDatabase'.
  expect([...log.measurements.keys()]).toEqual(['initDatabase', 'launch']);
});
