import { downloadPdf } from '../core/downloadPdf';
import { addressOf } from '../core/http';
import { deviceType } from '../platform/phone/device';
import { Manager } from './Manager';

/** The documents on traffic law, on the vendor's server. */
export const trafficRules = { regulations: 'reports/TAKANOT.pdf', indictments: 'reports/Indictments.pdf' };

export class BackupRestoreManager extends Manager {
  /** Fetches the documents on traffic law afresh into the device's own store; a desktop needs none. */
  async restoreTrafficRules(): Promise<void> {
    if (deviceType() === 'desktop') return;
    for (const path of Object.values(trafficRules)) {
      await downloadPdf(addressOf(path), path.slice(path.lastIndexOf('/') + 1));
    }
  }
}

export const backupRestoreManager = new BackupRestoreManager();
