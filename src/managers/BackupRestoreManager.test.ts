import { unzipSync } from 'fflate';
import { beforeEach, expect, test, vi } from 'vitest';
import { aTeacher, emptySchool } from '../../test/school';
import { useOwnVendor } from '../../test/vendor';
import { backupRestoreManager } from './BackupRestoreManager';
import { packBackup } from './packBackup';
import { settingsManager } from './SettingsManager';

const UPLOAD = 'data/qc/uploadZippedDatabase.php';

beforeEach(async () => {
  await emptySchool();
  await aTeacher();
  await settingsManager.init();
});

const lastBackup = () => settingsManager.getUserSetting('lastSuccessfulBackupPerformed');

test('a school goes to the server in pieces, once for two taps, and its figures follow', async () => {
  const vendor = useOwnVendor();
  const fractions: number[] = [];
  const onUploadProgress = (fraction: number) => fractions.push(fraction);
  // The second call joins the upload that the first began, so each index arrives once and the
  // progress goes to the first caller.
  await Promise.all([backupRestoreManager.sendBackup({ onUploadProgress }), backupRestoreManager.sendBackup()]);
  const received = await vendor.received();
  const pieces = received.filter(({ path }) => path === UPLOAD);
  const total = Number(pieces[0]!.query.totalChunks);
  expect(pieces.map(({ query }) => query.chunkIndex)).toEqual(Array.from({ length: total }, (_, i) => String(i)));
  expect(fractions).toHaveLength(total);
  expect(fractions.at(-1)).toBe(1);
  // The figures come last, after all the pieces.
  expect(received.at(-1)!.body).toMatchObject({ teacherName: 'מורה לוי', activeStudentsCount: 0 });
  expect(lastBackup()).toBeGreaterThan(0);
});

test('a refused piece is sent eleven times in all, and then the backup has failed', async () => {
  const vendor = useOwnVendor();
  vi.spyOn(console, 'warn').mockImplementation(() => {});
  await vendor.behave(UPLOAD, 'refuse');
  await expect(backupRestoreManager.sendBackup()).rejects.toThrow('refused');
  // One attempt and ten repeats, all of the first piece: no later piece and no figures are sent
  // after it.
  expect(await vendor.received()).toHaveLength(11);
  expect(lastBackup()).toBe(0);
});

test('the archive holds the file as it is', async () => {
  const file = crypto.getRandomValues(new Uint8Array(60_000));
  // Twenty copies of 60,000 random bytes, as getRandomValues fills at most 65,536 in one call.
  const large = new Uint8Array(1_200_000).map((_, i) => file[i % file.length]!);
  const archive = new Uint8Array(await (await packBackup(large)).arrayBuffer());
  const entries = unzipSync(archive);
  expect(Object.keys(entries)).toEqual(['backup.db']);
  expect(entries['backup.db']).toEqual(large);
});
