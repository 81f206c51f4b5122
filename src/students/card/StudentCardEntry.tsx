/*
 * Draws one row of the card and reports which of its cells was tapped or held. Building picks the
 * shown columns, draws a cell for each and chooses its colours, then leaves the layout to the base
 * class. The small functions before the class decide by the kind and status of a record, because
 * agreements, lessons, tests, payments and sponsor invoices don't all carry the same data. The
 * handlers rely on the same checks as the drawing, so a document that shows its number is also one
 * that can be sent.
 */
import { writeAmount } from '../../core/money';
import { Entry } from '../../model/Entry';
import { Lesson } from '../../model/Lesson';
import { SponsorInvoice } from '../../model/SponsorInvoice';
import { StudentFileAgreement } from '../../model/StudentFileAgreement';
import { StudentInvoice } from '../../model/StudentInvoice';
import { StudentReceipt } from '../../model/StudentReceipt';
import { signatureImage } from '../../model/signature';
import { Test } from '../../model/Test';
import { Theory } from '../../model/Theory';
import { resultOf } from '../../model/testResults';
import { fromSeconds, getDayName } from '../../platform/DateUtils';
import { formatDate } from '../../platform/formatDate';
import type { Child } from '../../platform/ui/Component';
import { icon } from '../../platform/ui/icons';
import { GeneralCardEntry } from '../../platform/ui/lists/GeneralCardEntry';
import { type Column, type ColumnChoice, drawMoment, flexOf } from './columns';
import { amountOf, type CardRecord, type CardRow } from './prepareRows';
import './StudentCardEntry.css';

const { STATUS_RESERVATION, STATUS_COMPLETE, STATUS_CANCELLED, STATUS_CANCELLED_CHARGED } = Entry;

const statusIcons: Record<number, string> = {
  [STATUS_RESERVATION]: 'Question-Mark',
  [STATUS_COMPLETE]: 'Ok-2',
  [STATUS_CANCELLED]: 'Cancel-2',
  [STATUS_CANCELLED_CHARGED]: 'Cancel-With-USD',
};

/**
 * A status that is missing here is coloured as cancelled, whether or not it was charged.
 */
const stages: Record<number, string> = { [STATUS_RESERVATION]: 'reservation', [STATUS_COMPLETE]: 'complete' };

/** Names the colours of a record's cells. */
function markOf(record: CardRecord): string {
  // An agreement gets no colour, and is sorted out before its status is ever asked for.
  if (record instanceof StudentFileAgreement) return '';
  if (record instanceof Theory) return 'theory';
  if (!(record instanceof Lesson || record instanceof Test)) return 'another';
  const kind = record instanceof Lesson ? 'Lesson' : record.isInternal ? 'InternalTest' : 'Test';
  // A reserved internal test gives `reservationInternalTest`, and a cancelled lesson, charged or
  // not, gives `cancelledLesson`. The style sheet has to know these joined names.
  return `${stages[record.getStatus()] ?? 'cancelled'}${kind}`;
}

const isComplete = (record: CardRecord) => record.getStatus() === STATUS_COMPLETE;

/**
 * Besides answering, this narrows the type, so callers may use the document's own methods. A
 * receipt or invoice that isn't complete doesn't pass.
 */
const isIssued = (record: CardRecord): record is StudentInvoice | StudentReceipt =>
  (record instanceof StudentInvoice || record instanceof StudentReceipt) && isComplete(record);

function drawDate(record: CardRecord): Child {
  if (record instanceof StudentFileAgreement) return '';
  const start = fromSeconds(record.getEntry().start);
  // The day's name is cut to three letters, so a Wednesday reads "רבי 04/03/26 08:00".
  return drawMoment(getDayName(start).slice(0, 3), formatDate(start, 'd/m/y'), formatDate(start, 'H:i'));
}

function drawStatus(record: CardRecord): Child {
  // A sent document carries a star after its number: 1 becomes 1*.
  if (isIssued(record)) return `${record.getDocumentNumStringForStudentCard()}${record.isPrinted() ? '* ' : ''}`;
  // The result is drawn as an icon, so its wording goes into the label for screen readers. A test
  // that isn't complete falls through to the icon of its status.
  if (record instanceof Test && isComplete(record)) {
    return (
      <span role="img" aria-label={record.getPassedAsString()}>
        {icon(resultOf(record.passed).icon)}
      </span>
    );
  }
  return icon(statusIcons[record.getStatus() ?? 0] ?? '');
}

/** Where it was driven and taught; a document names its own. */
function placeOf(record: CardRecord) {
  // Neither of these has a teacher or a vehicle to show, and their cells stay empty.
  if (record instanceof StudentFileAgreement || record instanceof SponsorInvoice) return undefined;
  // Lessons and the like keep teacher and vehicle on their student entry, while receipts and
  // student invoices hold them directly.
  return 'getStudentEntry' in record ? record.getStudentEntry() : record;
}

function drawSignature(record: CardRecord): Child {
  const image = 'getStudentEntry' in record ? signatureImage(record.getStudentEntry()) : undefined;
  // The question mark stands both for a record that can't be signed and for one without a
  // signature.
  if (!image) return '?';
  Object.assign(image.style, { width: '60px', height: '30px' });
  return image;
}

/**
 * The character at the position goes to neither half: "ab cd" split at 2 gives "ab" and "cd".
 */
const splitAt = (text: string, position: number) => [text.slice(0, position), text.slice(position + 1)] as const;

/**
 * The fixed direction keeps a minus sign in front of its number within Hebrew text.
 */
const drawAmount = (amount: number): Child => <bdi dir="ltr">{writeAmount(amount)}</bdi>;

/** A row of the student's card: what moved the balance, and the balance right after it. */
export class StudentCardEntry extends GeneralCardEntry {
  static override readonly tag: string = 'student-card-entry';
  declare readonly events: GeneralCardEntry['events'] & {
    /**
     * In seconds, as the entry stores it.
     */
    dateTapped: [start: number];
    testTapped: [testId: number];
    commentTapped: [comment: string];
    financicalDocumentTapped: [document: StudentInvoice | StudentReceipt, asOriginal: boolean];
  };

  /**
   * Must be given on creation, since both building and the handlers read it.
   */
  row!: CardRow;
  columns: ColumnChoice = 'amounts';

  /**
   * Empty for an agreement and for a row without a number, because the number's cell is the one
   * that opens the comment.
   */
  get #comment(): string {
    const { record, number } = this.row;
    return number && !(record instanceof StudentFileAgreement) ? record.getEntry().comment : '';
  }

  protected override build(): void {
    const { record, balance, number } = this.row;
    const text = record.getEntryTypeStringForStudentCard();
    // What a sponsor took over is too long for its cell, and goes on below.
    const [type, note] = record instanceof SponsorInvoice ? splitAt(text, text.indexOf(' ')) : [text];
    // These are functions so that a hidden column costs nothing: only the chosen ones are called
    // below. A teacher or vehicle that is gone leaves its cell empty.
    const draw: Record<Column, () => Child> = {
      number: () => number,
      date: () => drawDate(record),
      type: () => type,
      status: () => drawStatus(record),
      price: () => drawAmount(amountOf(record)),
      vehicle: () => placeOf(record)?.vehicle?.toStringDescriptionOrLicensePlate(),
      teacher: () => placeOf(record)?.teacher?.getFormattedName(),
      coronaSignature: () => drawSignature(record),
      balance: () => drawAmount(balance),
    };
    const flexObject = flexOf(this.columns);
    const shown = Object.keys(flexObject) as Column[];
    const mark = markOf(record);
    this.flexObject = flexObject;
    this.data = Object.fromEntries(shown.map((column) => [column, draw[column]()]));
    // The last two keys override the record's colour. A number is marked when there is a comment
    // to open, and a balance of exactly 0 has no colour.
    this.clsObject = {
      ...Object.fromEntries(shown.map((column) => [column, mark])),
      number: this.#comment && 'debt',
      balance: balance < 0 ? 'debt' : balance > 0 ? 'credit' : '',
    };
    // The base class lays out the fields set above, so they come first; the note is appended
    // afterwards to stand below the cells.
    super.build();
    if (note) this.append(<div class="student-card-note">{note}</div>);
  }

  protected override initialize(): void {
    const { record } = this.row;
    this.on('celltap', (column) => {
      if (column === 'number' && this.#comment) this.emit('commentTapped', this.#comment);
    });
    this.on('cellhold', (column) => {
      if (column === 'date' && !(record instanceof StudentFileAgreement)) {
        const { start } = record.getEntry();
        // An entry without a start time has no day to open in the calendar.
        if (start > 0) this.emit('dateTapped', start);
      } else if (column === 'status' && record instanceof Test && isComplete(record)) {
        this.emit('testTapped', record.id);
      } else if (isIssued(record) && ['type', 'status', 'price'].includes(column)) {
        // A hold on the price asks for the original, one on the type or status doesn't.
        this.emit('financicalDocumentTapped', record, column === 'price');
      }
    });
  }
}
