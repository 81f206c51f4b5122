import type { Row, SchoolTables } from './SchoolTables.ts';

type Means = 'appPayments' | 'cashPayments' | 'chequePayments' | 'creditPayments' | 'transferPayments';

/** How students pay: with something ahead, or once they owe more than some sum. */
const HABITS: readonly { means: Means; ahead?: number; mayOwe?: number }[] = [
  { means: 'cashPayments' },
  { means: 'appPayments' },
  { means: 'creditPayments', ahead: 320 },
  { means: 'transferPayments', ahead: 480 },
  { means: 'cashPayments', mayOwe: 480 },
];

/** The built-in suppliers and types of expenses. Who takes taxes sends no invoice. */
const FUEL = { supplierId: 1, expenseTypeId: 4 };
const SOFTWARE = { supplierId: 5, expenseTypeId: 6 };
const SOCIAL_SECURITY = { supplierId: 2, expenseTypeId: 2 };
const INCOME_TAX = { supplierId: 3, expenseTypeId: 1 };
const VAT = { supplierId: 4, expenseTypeId: 3 };

const BOOKED = { vehicleId: 1, teacherId: 1 };

export interface Payer {
  readonly number: number;
  readonly studentId: number;
  readonly isSponsored: boolean;
  /** What is left of the payments, or is owed where it is below 0. */
  balance: number;
}

/** The money of the small school: what students, the sponsor and the client pay, and what the teacher does. */
export class SmallSchoolBooks {
  #receipts = 0;
  /** What was sold since taxes were paid last. */
  #turnover = 0;
  /** What the sponsor will be billed for, and the sum of the bill before. */
  #unbilled: { payer: Payer; studentEntryId: number; price: number }[] = [];
  #billed = 0;

  constructor(private readonly tables: SchoolTables) {}

  /** Takes what a student pays after something of this price: answers the id of the document, or 0. */
  charge(payer: Payer, time: number, price: number, paysAhead: boolean): number {
    payer.balance -= price;
    const { means, ahead = 0, mayOwe = 0 } = HABITS[payer.number % HABITS.length]!;
    if (payer.isSponsored || -payer.balance <= mayOwe) return 0;
    return this.sell(payer, time, (paysAhead ? ahead : 0) - payer.balance, means);
  }

  sell(payer: Payer, time: number, sum: number, means: Means): number {
    payer.balance += sum;
    const invoiceId = this.#invoice(time, sum, this.#receipt(time, sum, means));
    return this.tables.add('studentInvoices', { invoiceId, studentId: payer.studentId, ...BOOKED });
  }

  leaveToSponsor(payer: Payer, studentEntryId: number, price: number): void {
    this.#unbilled.push({ payer, studentEntryId, price });
  }

  fillUp(time: number, sum: number): void {
    this.#spend(time, FUEL, sum);
  }

  /** What a date of the month brings. No two documents have the same time. */
  keep(date: number, time: number): void {
    if (date % 10 === 1) this.#billSponsor(time + 60);
    if (date === 10) this.#spend(time + 120, SOFTWARE, 118);
    if (date === 15) {
      const net = this.#turnover / 1.18;
      this.#turnover = 0;
      this.#spend(time + 180, SOCIAL_SECURITY, 1480, false);
      this.#spend(time + 240, INCOME_TAX, Math.round(net * 0.1), false);
      this.#spend(time + 300, VAT, Math.round(net * 0.16), false);
    }
    if (date === 20) this.#lecture(time + 360, 590);
  }

  #lecture(time: number, sum: number): void {
    const income = { clientId: 1, entryId: this.tables.entry(time), description: 'הרצאה: נהיגה מונעת', amount: 1 };
    const incomeId = this.tables.add('incomes', { ...income, ...BOOKED });
    const invoiceId = this.#invoice(time, sum, this.#receipt(time, sum, 'transferPayments'));
    this.tables.add('incomeInvoices', { incomeId, invoiceId });
  }

  /** The sponsor pays the bill before, and gets a new one. */
  #billSponsor(time: number): void {
    if (this.#billed) {
      const receiptId = this.#receipt(time, this.#billed, 'transferPayments');
      this.tables.add('sponsorReceipts', { receiptId, sponsorId: 1 });
    }
    this.#billed = this.#unbilled.reduce((sum, { price }) => sum + price, 0);
    if (!this.#billed) return;
    const invoiceId = this.#invoice(time, this.#billed);
    this.tables.add('sponsorInvoices', { invoiceId, sponsorId: 1 });
    for (const { payer, studentEntryId, price } of this.#unbilled.splice(0)) {
      payer.balance += price;
      this.tables.add('invoiceStudentEntries', { invoiceId, studentEntryId, isDeleted: 0 });
    }
  }

  #spend(time: number, purchase: Row, sum: number, hasInvoice = true): void {
    const expense = { ...purchase, entryId: this.tables.entry(time), amount: 1, expenseEssence: 0, isDeleted: 0 };
    const expenseId = this.tables.add('expenses', { ...expense, ...BOOKED });
    const receiptId = this.#receipt(time, sum, 'transferPayments');
    if (!hasInvoice) this.tables.add('expenseReceipts', { expenseId, receiptId });
    else {
      const invoiceId = this.tables.invoice(time, sum, receiptId, { description: '' });
      this.tables.add('expenseInvoices', { expenseId, invoiceId });
    }
  }

  #invoice(time: number, sum: number, receiptId = 0): number {
    this.#turnover += sum;
    return this.tables.invoice(time, sum, receiptId, { description: 'לימודי נהיגה' });
  }

  #receipt(time: number, sum: number, means: Means): number {
    const number = ++this.#receipts;
    const details: Record<Means, Row> = {
      appPayments: { account: 0, confirmationNumber: 40_000 + number, applicationName: 'ארנק' },
      cashPayments: {},
      chequePayments: { bankId: 12, branch: 600, account: 123456, number: 1000 + number, redemption: time },
      creditPayments: { confirmationNumber: 70_000 + number, isPaymentClearing: 0, lastCreditDigits: '4580' },
      transferPayments: { bankId: 12, branch: 600, confirmation: 90_000 + number },
    };
    return this.tables.receipt(time, sum, means, details[means]);
  }
}
