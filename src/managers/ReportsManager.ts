import { postJson } from '../core/http';
import { Manager } from './Manager';

export interface ContactRequest {
  teacher: object;
  subject: string;
  content: string;
}

export class ReportsManager extends Manager {
  /** Sends a question to the vendor's support. Answers whether it was sent, or what to tell the teacher. */
  async sendingContactForm(request: ContactRequest): Promise<boolean | string> {
    try {
      const { status, message } = await postJson<{ status?: string; message?: string }>(
        'reports/contactForm.php',
        request,
      );
      return message || status === 'ok';
    } catch (error) {
      console.error('The contact form was not sent', error);
      return false;
    }
  }
}

export const reportsManager = new ReportsManager();
