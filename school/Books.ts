import { PACKAGE } from './basics.ts';
import type { Student } from './School.ts';
import type { Row, SchoolTables } from './SchoolTables.ts';

type Means = 'appPayments' | 'cashPayments' | 'chequePayments' | 'creditPayments' | 'transferPayments';

/** How a student pays: with something ahead, or once they owe more than some sum. */
export interface Habit {
  means: Means;
  ahead?: number;
  mayOwe?: number;
  withoutInvoice?: boolean;
}

/** The built-in suppliers and types of expenses. Who takes taxes sends no invoice. */
export const FUEL = { supplierId: 1, expenseTypeId: 4 };
const SOFTWARE = { supplierId: 5, expenseTypeId: 6 };
const SOCIAL_SECURITY = { supplierId: 2, expenseTypeId: 2 };
const INCOME_TAX = { supplierId: 3, expenseTypeId: 1 };
const VAT = { supplierId: 4, expenseTypeId: 3 };

const BOOKED: Row = { teacherId: 1, vehicleId: 1 };

/** The money of a school: what students, the sponsor and the client pay, and what the teacher does. */
export class Books {
  /** What was sold since taxes were paid last. */
  #turnover = 0;
  /** What the sponsor will be billed for, and the sum of the bill before. */
  #unbilled: { student: Student; studentEntryId: number; price: number }[] = [];
  #billed = 0;

  constructor(private readonly tables: SchoolTables) {}

  /** Has the student, or the sponsor, pay for what was done: answers the id of the student's invoice, or 0. */
  charge(student: Student, studentEntryId: number, time: number, price: number): number {
    student.balance -= price;
    if (student.isSponsored) {
      if (price) this.#unbilled.push({ student, studentEntryId, price });
      return 0;
    }
    const { ahead = 0, mayOwe = 0 } = student.habit;
    if (-student.balance <= mayOwe) return 0;
    // Towards the end, nobody pays ahead any more.
    return this.sell(student, time, (student.lessons < PACKAGE.lessons - 4 ? ahead : 0) - student.balance);
  }

  sell(student: Student, time: number, sum: number, { means, withoutInvoice } = student.habit): number {
    student.balance += sum;
    const receiptId = this.#receipt(time, sum, means);
    const owner = { studentId: student.id, ...student.booked };
    if (!withoutInvoice) {
      return this.tables.add('studentInvoices', { invoiceId: this.#sale(time, sum, receiptId), ...owner });
    }
    this.tables.add('studentReceipts', { receiptId, ...owner });
    return 0;
  }

  /** What a date of the month brings. No two documents have the same time. */
  keep(date: number, time: number): void {
    if (date === 1 || date === 11 || date === 21) {
      this.#receiveFromSponsor(time + 30);
      this.billSponsor(time + 60);
    }
    if (date === 10) this.spend(time + 120, 118, SOFTWARE);
    if (date === 15) {
      const net = this.#turnover / 1.18;
      this.#turnover = 0;
      this.spend(time + 180, 1480, SOCIAL_SECURITY, false);
      this.spend(time + 240, Math.round(net * 0.1), INCOME_TAX, false);
      this.spend(time + 300, Math.round(net * 0.16), VAT, false);
    }
    if (date === 20) this.lecture(time + 360, 590);
  }

  lecture(time: number, sum: number, booked = BOOKED): void {
    const income = { clientId: 1, entryId: this.tables.entry(time), description: 'הרצאה: נהיגה מונעת', amount: 1 };
    const incomeId = this.tables.add('incomes', { ...income, ...booked });
    const invoiceId = this.#sale(time, sum, this.#receipt(time, sum, 'transferPayments'));
    this.tables.add('incomeInvoices', { incomeId, invoiceId });
  }

  spend(time: number, sum: number, purchase: Row, hasInvoice = true): void {
    const expense = { entryId: this.tables.entry(time), amount: 1, expenseEssence: 0, isDeleted: 0 };
    const expenseId = this.tables.add('expenses', { ...expense, ...BOOKED, ...purchase });
    const receiptId = this.#receipt(time, sum, 'transferPayments');
    if (!hasInvoice) this.tables.add('expenseReceipts', { expenseId, receiptId });
    else this.tables.add('expenseInvoices', { expenseId, invoiceId: this.#invoice(time, sum, receiptId, '') });
  }

  billSponsor(time: number): void {
    this.#billed = this.#unbilled.reduce((sum, { price }) => sum + price, 0);
    if (!this.#billed) return;
    const invoiceId = this.#sale(time, this.#billed);
    this.tables.add('sponsorInvoices', { invoiceId, sponsorId: 1 });
    for (const { student, studentEntryId, price } of this.#unbilled.splice(0)) {
      student.balance += price;
      this.tables.add('invoiceStudentEntries', { invoiceId, studentEntryId, isDeleted: 0 });
    }
  }

  #receiveFromSponsor(time: number): void {
    if (!this.#billed) return;
    const receiptId = this.#receipt(time, this.#billed, 'transferPayments');
    this.tables.add('sponsorReceipts', { receiptId, sponsorId: 1 });
  }

  #sale(time: number, sum: number, receiptId = 0): number {
    this.#turnover += sum;
    return this.#invoice(time, sum, receiptId, 'לימודי נהיגה');
  }

  /** A printed invoice; with a receipt the two are one document. */
  #invoice(time: number, sum: number, receiptId: number, description: string): number {
    return this.tables.add('invoices', {
      entryId: this.tables.entry(time),
      sum,
      originalPrinted: 1,
      receiptId,
      description,
    });
  }

  #receipt(time: number, sum: number, means: Means): number {
    const receiptId = this.tables.add('receipts', {
      entryId: this.tables.entry(time),
      originalPrinted: 1,
      readonly_sum: sum,
    });
    const details: Record<Means, Row> = {
      appPayments: { account: 0, confirmationNumber: 40_000 + receiptId, applicationName: 'ארנק' },
      cashPayments: {},
      chequePayments: { bankId: 12, branch: 600, account: 123456, number: 1000 + receiptId, redemption: time },
      creditPayments: { confirmationNumber: 70_000 + receiptId, isPaymentClearing: 0, lastCreditDigits: '4580' },
      transferPayments: { bankId: 12, branch: 600, confirmation: 90_000 + receiptId },
    };
    this.tables.add(means, { receiptId, sum, isDeleted: 0, ...details[means] });
    return receiptId;
  }
}
