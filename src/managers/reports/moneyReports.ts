/*
 * Reckons the reports on money: VAT, advances on income tax, payments received, balances, expenses
 * and the year's summary, and also has the files of the open format made. Nearly all methods
 * follow one path: turn the period into seconds or a day's end, query the database, shape the rows
 * and return them with a caption from the callback given to `report`. A callback that returns
 * undefined has nothing to send. The open format goes through `send` instead, because its caller
 * needs the counts in the server's reply. Sums are added in whole cents, and the VAT report then
 * rounds to whole shekels.
 */
import { roundToCents, toCents } from '../../core/money';
import type { TimeSpan } from '../../core/TimeSpan';
import { database } from '../../database/Database';
import { EQUIPMENT, OTHER } from '../../database/money/vat';
import { addMonths, endOfDay, toSeconds } from '../../platform/DateUtils';
import { settingsManager } from '../SettingsManager';
import { caption, type PeriodType, periodCaption, spanCaption, teachersCaption, vehiclesCaption } from './captions';
import { type Ids, isExempt, loadTeachers, type Selection } from './gathering';
import { loadDocuments, OF_SCHOOL, OF_SPONSORS } from './invoices';
import type { OpenFormatCounts, OpenFormatReply } from './protocol';
import { type NotSent, type ReportResult, report, send } from './send';

/**
 * The figures depend on `period` alone; `periodType` only shapes the caption.
 */
export interface VatRequest {
  periodType: PeriodType;
  period: TimeSpan;
}

/**
 * 'Periodical' is excluded because `MONTHS` has no length for it, and both the period and the
 * social security payment need one.
 */
export interface IrsTaxRequest {
  periodType: Exclude<PeriodType, 'Periodical'>;
  /** A day of the first month, or of the year. */
  start: Date;
}

export interface PaymentsRequest extends Selection {
  from: Date;
  /** A moment of the last day, which counts whole. */
  to: Date;
  /** By date: 0 up, 1 down. */
  order: number;
}

/**
 * The balance can be limited by vehicle but not by teacher. `includeVat` chooses which sum of each
 * line is shown and totalled.
 */
export interface PeriodicBalanceRequest {
  from: Date;
  to: Date;
  includeVat: boolean;
  vehicleIds: Ids;
}

export interface MonthlySummaryRequest extends Selection {
  /** A day of the year. */
  year: Date;
  includeVat: boolean;
}

/** What the files of the open format hold. Times in whole seconds. */
export interface OpenFormatSummary {
  teacher: { Person: { idNum: number; firstName: string; lastName: string } };
  dateFrom: number;
  dateTo: number;
  inf: OpenFormatCounts;
}

/** All that came in, but for the VAT of earlier invoices: what a business without VAT has sold. */
async function loadReceived(from: number, to: number): Promise<number> {
  // The arguments are those of `sendPeriodicBalance`: [0] stands for all vehicles, and true takes
  // the place of `isExempt()`.
  const lines = await database.loadPeriodicBalance(from, to, [0], true);
  const income = lines.filter(({ type }) => type === 'הכנסות');
  // Adding cents avoids binary fractions: 0.1 and 0.2 become 10 + 20 = 30, hence 0.3 and not
  // 0.30000000000000004. Without income the result is 0.
  return income.reduce((cents, { beforeVat }) => cents + toCents(beforeVat), 0) / 100;
}

/** The tax authority wants whole shekels. */
const toShekels = Math.round;

/**
 * Used twice, for the length of the period and as the factor for the monthly social security
 * payment, so the two agree.
 */
const MONTHS = { monthly: 1, biMonthly: 2, annual: 12 };

/** The calendar months that a report on taxes is about. */
export function monthsFrom(periodType: IrsTaxRequest['periodType'], date: Date): TimeSpan {
  // An annual period goes back to January; the others begin with the month of the date itself. For
  // 15 March, `biMonthly` gives 1 March to the last millisecond of 30 April, and `annual` the
  // whole year.
  const start = new Date(date.getFullYear(), periodType === 'annual' ? 0 : date.getMonth(), 1);
  return { start, finish: new Date(addMonths(start, MONTHS[periodType]).getTime() - 1) };
}

/**
 * Builds a sending method from a report's name and the name of its query. The three kinds of
 * payment differ in nothing else, so a change here reaches all of them.
 */
const payments =
  (
    name: 'chequePayments' | 'creditPayments' | 'appPayments',
    load: 'loadChequePaymentsByTimespan' | 'loadCreditPaymentsByTimespan' | 'loadAppPaymentsByTimespan',
  ) =>
  ({ from, to, order, vehicleIds, teacherIds }: PaymentsRequest): Promise<ReportResult> =>
    report(name, async () => {
      // The query and the report's `to` use the end of the day, so that payments made later than
      // the moment given still count.
      const end = endOfDay(to);
      const rows = await database[load](from, end, order, vehicleIds, teacherIds);
      if (!rows.length) return undefined;
      return {
        from: toSeconds(from),
        to: toSeconds(end),
        caption: await caption(
          spanCaption({ start: from, finish: to }),
          vehiclesCaption(vehicleIds),
          teachersCaption(teacherIds),
        ),
        rows,
        teacherIds,
      };
    });

export const moneyReports = {
  sendVatReport({ periodType, period }: VatRequest): Promise<ReportResult> {
    return report('vatReport', async () => {
      // A tuple, so that it can be spread into the two leading parameters of each query.
      const span = [toSeconds(period.start), toSeconds(period.finish)] as const;
      const { total, beforeVat } = await database.transactionsMustSum(...span);
      // A business that issues receipts alone has sold what it received.
      const isByReceipts = isExempt() && !total;
      // Both conditions are needed: an exempt business whose invoices come to more than 0 in the
      // period gets the figure from the database, like any other.
      const exempt = toShekels(await (isByReceipts ? loadReceived(...span) : database.getVatExemptOrZeroRate(...span)));
      // The tax is rounded by itself, so sales and tax needn't add up to the rounded total: 12
      // with 9.5 before VAT gives a tax of 3 and sales of 10.
      const salesTax = toShekels(total - beforeVat);
      // Input taxes are rounded before `due` is reckoned, so that it matches the figures shown:
      // 180 - 50 - 30 = 100. It is negative when the input taxes exceed the tax on sales.
      const equipmentTax = toShekels(await database.inputTaxForEquipmentAndFixedAssets(...span));
      const otherTax = toShekels(await database.taxOnOtherInputs(...span));
      return {
        caption: periodCaption(periodType, period),
        exempt,
        sales: toShekels(beforeVat),
        salesTax,
        equipmentTax,
        otherTax,
        due: salesTax - equipmentTax - otherTax,
      };
    });
  },

  // The lines behind the VAT report, with expenses split by `EQUIPMENT` and `OTHER`. It never
  // returns undefined, so a period without lines still goes out, with empty lists.
  sendVatReportDetails({ periodType, period }: VatRequest): Promise<ReportResult> {
    return report('vatDetails', async () => {
      const span = [toSeconds(period.start), toSeconds(period.finish)] as const;
      return {
        caption: periodCaption(periodType, period),
        sales: await database.loadTransactionsMust(...span),
        equipment: await database.loadExpensesForExpenseEssence(...span, EQUIPMENT),
        other: await database.loadExpensesForExpenseEssence(...span, OTHER),
      };
    });
  },

  /** What the advances on income tax are reckoned from. */
  sendIrsTaxReport({ periodType, start }: IrsTaxRequest): Promise<ReportResult> {
    return report('incomeTaxReport', async () => {
      const period = monthsFrom(periodType, start);
      const span = [toSeconds(period.start), toSeconds(period.finish)] as const;
      // An exempt business lists no sales; all it received goes into `exempt`. Unlike the VAT
      // report, this asks for no total of 0.
      const sales = isExempt() ? [] : await database.loadTransactionsMust(...span);
      const exempt = isExempt() ? await loadReceived(...span) : await database.getVatExemptOrZeroRate(...span);
      if (!sales.length && !exempt) return undefined;
      // `taxPercentages` is stored as JSON text, and text that doesn't parse makes this callback
      // fail. A monthly payment of 200 becomes 400 in a two-month report.
      return {
        caption: periodCaption(periodType, period),
        sales,
        exempt,
        percentages: JSON.parse(settingsManager.getUserSetting('taxPercentages')),
        socialSecurity: settingsManager.getUserSetting('socialSecurityMonthlyPayment') * MONTHS[periodType],
      };
    });
  },

  /** False where no files were made, null where they were and no summary came. */
  async createOpenFormat(from: Date, to: Date): Promise<OpenFormatSummary | false | null> {
    // 0 stands for all, as the files cover the whole school.
    const all = { teacherIds: [0], vehicleIds: [0] };
    const [dateFrom, dateTo] = [toSeconds(from), toSeconds(to)];
    // Sponsor documents are always loaded, since the protocol requires their lists here, even
    // empty ones. The query gets the dates themselves, the server whole seconds.
    const reply: OpenFormatReply | undefined = await send('openFormat', async () => ({
      from: dateFrom,
      to: dateTo,
      ...(await loadDocuments([...OF_SCHOOL, ...OF_SPONSORS], { start: from, finish: to }, all)),
    }));
    // No reply at all counts as a failure too.
    if (reply?.status !== 'ok') return false;
    const person = (await loadTeachers()).first()?.person;
    // By now the files exist, so a missing teacher is reported as a missing summary, not as a
    // failure.
    if (!reply.counts || !person) return null;
    const { idNum, firstName, lastName } = person;
    return { teacher: { Person: { idNum, firstName, lastName } }, dateFrom, dateTo, inf: reply.counts };
  },

  sendChequePaymentsReceivedReport: payments('chequePayments', 'loadChequePaymentsByTimespan'),
  sendCreditPaymentsReceivedReport: payments('creditPayments', 'loadCreditPaymentsByTimespan'),
  sendAppPaymentsReceivedReport: payments('appPayments', 'loadAppPaymentsByTimespan'),

  /** What came in and went out, by its kind. The last day counts whole. */
  sendPeriodicBalance({ from, to, includeVat, vehicleIds }: PeriodicBalanceRequest): Promise<ReportResult> {
    return report('periodicBalance', async () => {
      const span = [toSeconds(from), toSeconds(endOfDay(to))] as const;
      const lines = await database.loadPeriodicBalance(...span, vehicleIds, isExempt());
      // The choice is made once per line, so the rows, both totals and the profit all follow
      // `includeVat`.
      const rows = lines.map(({ type, name, sum, beforeVat }) => ({ type, name, sum: includeVat ? sum : beforeVat }));
      const total = (type: string) =>
        rows.reduce((cents, row) => cents + (row.type === type ? toCents(row.sum) : 0), 0) / 100;
      // These words must equal the `type` that the query gives. A line of another type stays in
      // `rows` but enters neither total.
      const [income, expenses] = [total('הכנסות'), total('הוצאות')];
      // The profit is rounded once more because subtracting can bring a fraction back: 0.3 - 0.1
      // is 0.19999999999999998.
      return {
        from: span[0],
        to: span[1],
        caption: await caption(spanCaption({ start: from, finish: to }), vehiclesCaption(vehicleIds)),
        rows,
        includeVat,
        income,
        expenses,
        profit: roundToCents(income - expenses),
      };
    });
  },

  /** The last day counts whole. */
  sendExpenseByExpenseType({ vehicleIds, from, to }: { vehicleIds: Ids; from: Date; to: Date }): Promise<ReportResult> {
    // Replaces the usual refusal with one that speaks of expenses.
    const nothing: NotSent = { title: 'שגיאה', message: 'אין הוצאות בטווח המבוקש' };
    return report(
      'expensesByType',
      async () => {
        const end = endOfDay(to);
        const rows = await database.loadExpensesByExpenseTypeForReport(vehicleIds, from, end);
        if (!rows) return undefined;
        return {
          from: toSeconds(from),
          to: toSeconds(end),
          caption: await caption(spanCaption({ start: from, finish: to }), vehiclesCaption(vehicleIds)),
          rows,
        };
      },
      { nothing },
    );
  },

  monthlySummaryByYear({ year, includeVat, teacherIds, vehicleIds }: MonthlySummaryRequest): Promise<ReportResult> {
    return report('monthlySummary', async () => {
      // The queries below take year, vehicles and teachers in this order, which is not that of the
      // captions.
      const of = [year, vehicleIds, teacherIds] as const;
      const lessons = await database.countingAllStatusMonthlyLessonsByYearFilterVehicle(...of);
      const tests = await database.countingAllStatusMonthlyTestsByYearFilterVehicle(...of);
      const internalTests = await database.countingAllStatusMonthlyInternalTestsByYearFilterVehicle(...of);
      const passed = await database.countingMonthlyPassedTestStudentsByYear(...of);
      const begun = await database.countingMonthlyNewStudentsByYear(...of);
      const money = await database.loadMoneyOfYear(...of, isExempt());
      // The lists are matched by position: index 0 is January and becomes month 1. `passed` and
      // `begun` need an element for each month of `money`, or reading `cnt` throws.
      return {
        caption: await caption(teachersCaption(teacherIds), vehiclesCaption(vehicleIds)),
        year: year.getFullYear(),
        includeVat,
        months: money.map(({ income, incomeBeforeVat, expenses, expensesBeforeVat }, month) => ({
          month: month + 1,
          lessons: lessons[month],
          tests: tests[month],
          internalTests: internalTests[month],
          passed: passed[month]!.cnt,
          newStudents: begun[month]!.cnt,
          income: includeVat ? income : incomeBeforeVat,
          expenses: includeVat ? expenses : expensesBeforeVat,
        })),
        teacherIds,
      };
    });
  },
};
