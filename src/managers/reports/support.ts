import { FAILED, myEmail, type ReportResult, send } from './send';

export interface ContactRequest {
  teacher: object;
  subject: string;
  content: string;
}

/** What goes to the vendor itself. */
export const support = {
  async sendingContactForm(request: ContactRequest): Promise<ReportResult> {
    const reply = await send('contactForm', () => ({ ...request, recipients: {} }));
    return reply?.status === 'ok' || { ...FAILED, message: reply?.message || FAILED.message };
  },

  /** Tells the vendor that the school asks for a standing order. */
  async sendDirectDebit(): Promise<void> {
    await send('directDebit', () => ({ recipients: {}, email: myEmail() }));
  },
};
