/*
 * Sends the whole school to the vendor's server as a packed archive, hands it to the user as a
 * file, and fetches the traffic law documents. A backup exports the database once, packs it,
 * uploads it piece by piece in order, notes the time of success and then reports some figures. A
 * failed upload ends this chain before the time is noted, while failed figures change nothing.
 */
import { downloadPdf } from '../core/downloadPdf';
import { addressOf, post, request } from '../core/http';
import { TAMRIX_VERSION } from '../core/version';
import { toSeconds } from '../platform/DateUtils';
import { deviceType } from '../platform/phone/device';
import { saveFile } from '../platform/phone/handOff';
import { Manager } from './Manager';
import { packBackup } from './packBackup';
import { settingsManager } from './SettingsManager';
import { studentsManager } from './StudentsManager';

/** The documents on traffic law, on the vendor's server. */
export const trafficRules = { regulations: 'reports/TAKANOT.pdf', indictments: 'reports/Indictments.pdf' };

const LOCAL_COPY = 'TamrixBackup.db';
/**
 * Bytes in one piece. An archive of 500,000 bytes makes three: two full ones and a last one of
 * 90,400.
 */
const CHUNK = 204_800;
/**
 * Repeats after the first attempt, counted anew for each piece.
 */
const RETRIES = 10;

interface Sender {
  teacherIdNum: number;
  teacherName: string;
  userDeviceNumber: number;
}

export class BackupRestoreManager extends Manager {
  #sending: Promise<void> | undefined;

  /**
   * Uploads the whole school, as it is at one moment. Rejects when it isn't safe on the server. A backup that is under way
   * already is not begun again.
   */
  sendBackup(options: { onUploadProgress?: (fraction: number) => void } = {}): Promise<void> {
    // A second caller gets the same promise, and its own onUploadProgress is not called. The field
    // is cleared after failure as well as success, or no later backup could begin.
    this.#sending ??= this.#send(options).finally(() => {
      this.#sending = undefined;
    });
    return this.#sending;
  }

  /** Gives the user the whole school as a file, and answers its name. */
  async saveLocalCopy(): Promise<string> {
    saveFile(LOCAL_COPY, await this.db.connection.export());
    return LOCAL_COPY;
  }

  async #send({ onUploadProgress }: { onUploadProgress?: (fraction: number) => void }): Promise<void> {
    const begin = Date.now();
    const teacher = await this.db.loadFirstTeacherIdNumAndName();
    // A school without a teacher still gets its backup, under number 0.
    const sender: Sender = {
      teacherIdNum: teacher?.id ?? 0,
      teacherName: teacher?.name ?? '',
      userDeviceNumber: settingsManager.getUserSetting('userDeviceNumber'),
    };
    // The export is taken once, before the first piece leaves, so edits made during the upload
    // can't mix two states of the school in one archive.
    await this.#upload(await packBackup(await this.db.connection.export()), sender, onUploadProgress);
    await settingsManager.setUserSetting('lastSuccessfulBackupPerformed', toSeconds(new Date()));
    // The school is safe by now, whatever becomes of its figures.
    await this.#reportFigures(sender, begin).catch((error) => console.error('The backup was not reported', error));
  }

  async #upload(archive: Blob, sender: Sender, onProgress?: (fraction: number) => void): Promise<void> {
    const totalChunks = Math.ceil(archive.size / CHUNK);
    // Taken once for all pieces, so that they share one number.
    const uniqueId = toSeconds(new Date());
    for (let chunkIndex = 0; chunkIndex < totalChunks; chunkIndex++) {
      const chunk = archive.slice(chunkIndex * CHUNK, (chunkIndex + 1) * CHUNK);
      const query = { ...sender, chunkSize: CHUNK, chunkIndex, totalChunks, uniqueId };
      // Sends the piece again at once, without a pause. With left going from 10 down to 0 there
      // are eleven attempts before the error, which also keeps the later pieces from being sent.
      for (let left = RETRIES; !(await this.#isAccepted(chunk, query)); left--) {
        if (!left) throw new Error(`The server refused part ${chunkIndex} of the backup`);
      }
      onProgress?.((chunkIndex + 1) / totalChunks);
    }
  }

  /**
   * Never rejects: a refusal, a lost connection and a reply that isn't JSON all come out as false,
   * so the caller has one case to repeat. A reply of null counts as a refusal.
   */
  async #isAccepted(body: Blob, query: Record<string, string | number>): Promise<boolean> {
    try {
      const reply = await request('data/qc/uploadZippedDatabase.php', { method: 'POST', body, query });
      const { success, reason } = JSON.parse(reply) ?? {};
      if (!success) console.warn('A part of the backup was refused', reason);
      return Boolean(success);
    } catch (error) {
      console.warn('A part of the backup did not arrive', error);
      return false;
    }
  }

  async #reportFigures(sender: Sender, begin: number): Promise<void> {
    // Whole seconds from before the export to the end of the upload, rounded down: 2.9 seconds
    // count as 2.
    const duration = Math.floor((Date.now() - begin) / 1000);
    await post('data/qc/dataAboutTeacherBackup.php', {
      ...sender,
      duration,
      version: TAMRIX_VERSION,
      activeStudentsCount: studentsManager.getActiveStudents().allRecords.length,
      passedTestSuccesfulyStudents: await studentsManager.loadPassedTestSuccesfulyStudentsCount(0, 0),
    });
  }

  /** Fetches the documents on traffic law afresh into the device's own store; a desktop needs none. */
  async restoreTrafficRules(): Promise<void> {
    if (deviceType() === 'desktop') return;
    for (const path of Object.values(trafficRules)) {
      // The stored name is what follows the last slash: reports/TAKANOT.pdf becomes TAKANOT.pdf.
      await downloadPdf(addressOf(path), path.slice(path.lastIndexOf('/') + 1));
    }
  }
}

export const backupRestoreManager = new BackupRestoreManager();
