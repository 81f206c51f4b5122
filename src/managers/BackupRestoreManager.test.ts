import { expect, test } from 'vitest';
import { useOwnVendor } from '../../test/vendor';
import { files } from '../platform/phone/files';
import { backupRestoreManager } from './BackupRestoreManager';

test('the device keeps the documents on traffic law, until the server has newer ones', async () => {
  const vendor = useOwnVendor();
  await backupRestoreManager.restoreTrafficRules();
  const stored = await Promise.all(['TAKANOT.pdf', 'Indictments.pdf'].map((name) => files.find(name)));
  expect(stored.map((file) => file?.type)).toEqual(['application/pdf', 'application/pdf']);
  // Such as a page to sign in on.
  await vendor.behave('reports/Indictments.pdf', 'garble');
  await expect(backupRestoreManager.restoreTrafficRules()).rejects.toThrow('unreadable');
  expect(await (await files.find('Indictments.pdf'))!.text()).toMatch(/^%PDF/);
});
