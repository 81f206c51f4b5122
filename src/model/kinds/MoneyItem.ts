import { roundToCents } from '../../core/money';
import { formatDate } from '../../platform/formatDate';
import type { Entry } from '../Entry';
import type { Invoice } from '../Invoice';
import type { Receipt } from '../Receipt';
import type { Vehicle } from '../Vehicle';
import type { IconDetailField, TapMember } from './CalendarItem';
import { loaded } from './EntryItem';
import type { FinancialDocument } from './FinancialDocument';
import { MoneyMoment } from './MoneyMoment';

/** What incomes and expenses have in common: a moment, and one document that backs them. */
export abstract class MoneyItem extends MoneyMoment {
  declare entry?: Entry;
  declare amount: number;
  declare vehicleId: number;
  declare teacherId: number;
  declare vehicle?: Vehicle;

  protected abstract getInvoices(): (Invoice | undefined)[];
  protected abstract getReceipts(): (Receipt | undefined)[];
  abstract getLabelTextForNewCalendar(): string;

  getEntry(): Entry {
    return loaded(this, this.entry, 'entry');
  }

  /** It has one: an invoice, an invoice-receipt or a receipt. */
  getDocument(): FinancialDocument {
    return loaded(this, this.findDocument(), 'document');
  }

  /** Rows that older versions have left behind may lack it. */
  findDocument(): FinancialDocument | undefined {
    return this.getInvoices()[0] ?? this.getReceipts()[0];
  }

  /** The sum of the documents; that of an invoice-receipt is its receipt's. */
  getSum(): number {
    const documents = [...this.getInvoices().map((invoice) => invoice?.receipt ?? invoice), ...this.getReceipts()];
    return roundToCents(documents.reduce((sum, document) => sum + (document?.getSum() ?? 0), 0));
  }

  getVehicleId(): number {
    return this.vehicleId;
  }

  protected getTextWithTime(text: string): string {
    return `${formatDate(this.getEntry().start, 'H:i')} ${text}`;
  }

  protected listDetails(icon: string, tapMember: TapMember, partner: IconDetailField): IconDetailField[] {
    return [
      { icon, label: 'זמן', modelField: 'labelTextForCalendar', modelFuncName: tapMember },
      { icon: 'Shekel', label: 'סכום', modelField: 'sum' },
      partner,
    ];
  }

  protected listNewDetails(icon: string, partner: IconDetailField): IconDetailField[] {
    return [
      { icon: this.getEntry().getStatusIconCls(), name: 'status' },
      { icon, name: 'labelText', modelField: 'labelTextForNewCalendar' },
      { icon: 'Shekel', modelField: 'sum' },
      partner,
    ];
  }
}
