import { postJson } from '../core/http';
import { Manager } from './Manager';
import { networkManager } from './NetworkManager';

/** Sends messages through the vendor's server, in the name of the school's first teacher. */
export class WhatsappManager extends Manager {
  /** Answers whether the server has taken the message. */
  async send(toNumber: string, whatsappText: string): Promise<boolean> {
    if (!networkManager.isOnline()) return false;
    const teacher = await this.db.loadFirstTeacherIdNumAndName();
    const message = { fromName: teacher?.name, fromIdNum: teacher?.id, toNumber, whatsappText };
    try {
      return (await postJson<{ status?: string }>('services/sendWhatsapp.php', message)).status === 'ok';
    } catch (error) {
      this.logger.error('A message was not sent', error, 'WhatsappManager');
      return false;
    }
  }
}

export const whatsappManager = new WhatsappManager();
