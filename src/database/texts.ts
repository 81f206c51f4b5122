import { Message } from '../model/Message';
import type { Database } from './Database';

export const texts = {
  /** The message templates by their keys; defaults that have no row yet get one first. */
  async loadMessages(this: Database, defaults: Readonly<Record<string, string>>): Promise<Map<string, Message>> {
    await this.query(
      `INSERT INTO messages (key, value) SELECT key, value FROM json_each(?)
       WHERE key NOT IN (SELECT key FROM messages WHERE key IS NOT NULL)`,
      [JSON.stringify(defaults)],
    );
    const messages = await this.loadRecordsByConfig(Message);
    return new Map([...messages].map((message) => [message.key, message]));
  },

  /** 0 when there are no quick texts. */
  getMaxInstantTextsOrderIndex(this: Database): Promise<number> {
    return this.number('SELECT max(orderIndex) FROM instantText WHERE isDeleted IS NOT 1');
  },

  /** Whether the file's student hears of new lessons, and in which language. */
  async getMessageLanguageAndIsSendSmsByStudentFileId(
    this: Database,
    studentFileId: number,
  ): Promise<{ isSendSms: boolean; messageLanguage: number } | undefined> {
    const { rows } = await this.query(
      `SELECT sendSmsOnNewLesson, coalesce(messageLanguage, 1) FROM studentFiles
       JOIN students ON students.rowid = studentFiles.studentId WHERE studentFiles.rowid = ?`,
      [studentFileId],
    );
    return rows[0] && { isSendSms: rows[0][0] === 1, messageLanguage: Number(rows[0][1]) };
  },
};
