/*
 * Shows a summary of the work in a period, for the chosen vehicles and teachers, as one table.
 * load fetches a single summary object, and present rebuilds the table from it: mileage, lessons
 * and tests first, then a block per party with invoices, receipts and their difference, then the
 * totals. The captions of the invoice and receipt lines open a panel with the documents behind
 * them, taken from the same summary without another query.
 */
import { roundToCents } from '../../core/money';
import { TimeSpan } from '../../core/TimeSpan';
import { queriesManager } from '../../managers/QueriesManager';
import { settingsManager } from '../../managers/SettingsManager';
import type { DocumentList, WorkSummary } from '../../managers/workSummary';
import type { Teacher } from '../../model/Teacher';
import type { Vehicle } from '../../model/Vehicle';
import { endOfDay, fromSeconds, today } from '../../platform/DateUtils';
import { formatDate } from '../../platform/formatDate';
import { type Child, type Column, ColumnList, create, onPress, Panel } from '../../platform/ui';
import { drawAmount } from '../../ui/amounts';
import type { SelectionButton } from '../../ui/SelectionButton';
import { teachers, vehicles } from '../../ui/selections';
import { PeriodBar } from '../PeriodBar';
import { QueryScreen } from '../QueryScreen';
import './summary.css';

/**
 * The summed lessons are divided by this to show them in units of equal length, with two decimals:
 * a sum of 130 gives 3.25.
 */
const LESSON_MINUTES = 40;
const shekels = (sum: number): Child => [drawAmount(sum), ' ₪'];

type Row = DocumentList<string>['rows'][number];

/**
 * These pairs of columns describe the other side of a document. Each pair takes 40% of the width,
 * because the four columns that showDocuments puts around it take 18, 10, 15 and 17%.
 */
const people: Column<Row>[] = [
  { title: 'שם', width: '20%', field: 'firstName', main: true },
  { title: 'משפחה', width: '20%', field: 'lastName', main: true },
];
const clients: Column<Row>[] = [
  { title: 'לקוח', width: '20%', field: 'client', main: true },
  { title: 'תאור', width: '20%', field: 'description' },
];
const suppliers: Column<Row>[] = [
  { title: 'ספק', width: '20%', field: 'supplier', main: true },
  { title: 'ס.הוצאה', width: '20%', field: 'expenseType' },
];

/**
 * Keys whose value is a plain number turn into never and drop out of the union. What remains are
 * the keys of the document lists, so a party can't point to a mere figure by mistake.
 */
type Documents = { [K in keyof WorkSummary]: WorkSummary[K] extends number ? never : K }[keyof WorkSummary];

/** Each party's invoices and receipts, and what its lists of them show. */
const parties: readonly {
  /**
   * The key picks the list out of the summary; the label serves as the caption of the line and as
   * the title of its panel.
   */
  invoices: readonly [label: string, key: Documents];
  receipts: readonly [label: string, key: Documents];
  columns: Column<Row>[];
}[] = [
  {
    invoices: ['חש. מתלמידים', 'studentInvoices'],
    receipts: ['קב. מתלמידים', 'studentReceipts'],
    columns: people,
  },
  { invoices: ['חש. הכנסות', 'incomeInvoices'], receipts: ['קב. הכנסות', 'incomeReceipts'], columns: clients },
  { invoices: ['חש. הוצאות', 'expenseInvoices'], receipts: ['קב. הוצאות', 'expenseReceipts'], columns: suppliers },
];

/** The documents behind a line. */
function showDocuments(label: string, rows: readonly Row[], columns: Column<Row>[]): void {
  const list = create(ColumnList<Row>, {
    records: rows,
    emptyText: 'לא נמצאו נתונים.',
    columns: [
      { title: 'תאריך', width: '18%', renderer: ({ date }) => formatDate(fromSeconds(date), 'd/m/y H:i') },
      ...columns,
      { title: 'סכום', width: '10%', renderer: ({ sum }) => drawAmount(sum), sortable: false, main: 'end' },
      { title: 'סוג', width: '15%', field: 'type', sortable: false },
      { title: 'א.תשלום', width: '17%', field: 'payments', sortable: false },
    ],
  });
  create(Panel, { title: `${label} - פירוט`, width: '95%', height: '80%', children: list }).show();
}

/** What was driven, tested, billed and paid in a period. */
export class WorkSummeryQuery extends QueryScreen<WorkSummary> {
  static override readonly tag: string = 'work-summery-query';

  /**
   * Assigned in prepare, which must be over before load asks them for their ids.
   */
  #teachers!: SelectionButton<Teacher>;
  #vehicles!: SelectionButton<Vehicle>;
  readonly #period: PeriodBar = create(PeriodBar, {
    subject: 'סיכום עבודה',
    other: new TimeSpan(today(), endOfDay(today())),
    onChange: () => void this.refresh(),
  });
  readonly #table = (<div class="work-summary" />) as HTMLElement;

  protected override get heading(): string {
    return this.#period.heading;
  }

  protected override async prepare(): Promise<void> {
    this.#vehicles = await this.offer(vehicles);
    this.#teachers = await this.offer(teachers);
    this.append(
      <div class="query-bar">
        {this.#vehicles}
        {this.#teachers}
        {this.#period}
      </div>,
      this.#table,
    );
  }

  protected override load() {
    // The vehicles go before the teachers here. Both are lists of ids, so mind the order when
    // changing the call.
    return queriesManager.loadWorkSummary(this.#period.span, this.#vehicles.ids, this.#teachers.ids);
  }

  /** A line of documents. A hold on it shows them. */
  #makeDocuments(label: string, { rows, sum }: DocumentList<string>, columns: Column<Row>[]): Node {
    const caption = (
      <button type="button" title="לחיצה ארוכה מציגה פירוט">
        {label}
      </button>
    ) as HTMLElement;
    // The rows are those of the summary this line was built from. A later load makes new lines
    // with handlers of their own.
    onPress(caption, { tap: () => false, hold: () => showDocuments(label, rows, columns) });
    // The empty third cell keeps the sum in the last column, level with the amounts that line
    // produces.
    return (
      <tr>
        <th scope="row">{caption}</th>
        <td>{rows.length}</td>
        <td />
        <td>{shekels(sum)}</td>
      </tr>
    );
  }

  protected override present(summary: WorkSummary): void {
    // Pads from the left to three cells: one amount gives two blanks and then the amount, so that
    // it lands in the last column, while three cells push the blanks out altogether.
    const line = (label: string, ...cells: Child[]) => (
      <tr>
        <th scope="row">{label}</th>
        {['', '', '', ...cells].slice(-3).map((cell) => (
          <td>{cell}</td>
        ))}
      </tr>
    );
    // The size is read again with each result, so a changed setting takes effect at the next
    // refresh.
    this.#table.style.fontSize = `${settingsManager.getUserSetting('workSummeryFontSize')}%`;
    this.#table.replaceChildren(
      <table>
        <tbody>
          {line("מד אוץ'", summary.sumMileage, '', '')}
          {line(
            'שיעורים',
            summary.countingLessons,
            'לפי 40 דקות',
            (Math.round((summary.sumLessons / LESSON_MINUTES) * 100) / 100).toFixed(2),
          )}
          {line('טסטים ', summary.countingTests, 'מ.פ', summary.countingInternalTests)}
        </tbody>
        {parties.map(({ invoices, receipts, columns }) => {
          // The second item of each pair is the key into the summary. The cast tells the compiler
          // that both values are document lists, whatever the type of their rows.
          const [invoiced, received] = [summary[invoices[1]], summary[receipts[1]]] as DocumentList<string>[];
          // The difference is invoiced less received: 500 billed and 420 paid leave 80, and it
          // turns negative when more was received than billed. It is rounded because the
          // subtraction can leave stray fractions.
          return (
            <tbody>
              {this.#makeDocuments(invoices[0], invoiced!, columns)}
              {this.#makeDocuments(receipts[0], received!, columns)}
              {line('הפרש', shekels(roundToCents(invoiced!.sum - received!.sum)))}
            </tbody>
          );
        })}
        <tbody>
          {line('סה"כ הכנסות', shekels(summary.sumIncomes))}
          {line('מע"מ', shekels(summary.vat))}
          {line('רווח/הפסד', shekels(summary.gainAndLost))}
        </tbody>
      </table>,
    );
  }
}
