import { Manager } from './Manager';

export class BackupRestoreManager extends Manager {}

export const backupRestoreManager = new BackupRestoreManager();
