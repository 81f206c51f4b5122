import { notYet } from './notYet';
import { FAILED, type ReportResult, sendReport } from './send';

export interface ContactRequest {
  teacher: object;
  subject: string;
  content: string;
}

/** What goes to the vendor itself. */
export const support = {
  async sendingContactForm(request: ContactRequest): Promise<ReportResult> {
    const { status, message } = await sendReport('contactForm', () => ({ ...request, recipients: {} }));
    return status === 'ok' || (message ? { ...FAILED, message } : FAILED);
  },

  /** Tells the vendor that the school asks for a standing order. */
  sendDirectDebit: notYet<[], void>(),
};
