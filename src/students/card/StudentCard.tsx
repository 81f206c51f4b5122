/*
 * Shows a student's totals, payments and balance history, and acts on what the user taps or holds
 * there. A load fetches everything at once, then redraws the totals, hides the payments again and
 * hands the prepared rows to the list. The list builds an entry for a row when it fills its place,
 * with the columns chosen at that moment, so a new choice or a changed record needs a refresh of
 * the list. Entries only report taps and holds; the card turns them into application events, a
 * comment panel or a document sent out.
 */
import { controllerEvents } from '../../core/events/controllerEvents';
import { eventCentral } from '../../core/events/EventCentral';
import { texts } from '../../core/languages/languages';
import { roundToCents, writeAmount } from '../../core/money';
import { settingsManager } from '../../managers/SettingsManager';
import { LESSON_MINUTES } from '../../model/Lesson';
import { StudentInvoice } from '../../model/StudentInvoice';
import { StudentReceipt } from '../../model/StudentReceipt';
import { isPhone } from '../../platform/phone/device';
import { Button } from '../../platform/ui/Button';
import { Component, create } from '../../platform/ui/Component';
import { GeneralCardEntry } from '../../platform/ui/lists/GeneralCardEntry';
import { RowList } from '../../platform/ui/lists/RowList';
import { Panel } from '../../platform/ui/Panel';
import { SegmentedButton } from '../../platform/ui/SegmentedButton';
import { balanceClass } from '../../ui/amounts';
import { handlePrintingOrSendingEmailForStudentFinancialDocument } from '../../ui/printOrMail';
import { type RunOptions, run } from '../../ui/run';
import { type ColumnChoice, flexOf, headings } from './columns';
import { type CardData, loadCard } from './loadCard';
import { type CardRow, prepareRows, sumPayments } from './prepareRows';
import { StudentCardEntry } from './StudentCardEntry';
import { showCardMenu } from './showCardMenu';
import './StudentCard.css';

const { DailyCalendarRequested, EntryEditRequested } = controllerEvents;

/**
 * The comment goes in as a text child, so any tags in it are shown as typed.
 */
function showComment(comment: string): void {
  const [width, height] = isPhone() ? ['260px', '220px'] : ['300px', '280px'];
  create(Panel, { title: 'הערה', width, height, children: <p class="student-card-comment">{comment}</p> }).show();
}

/**
 * All that moved a student's balance, newest first, with the balance after each. It needs only the student's id, and
 * shows nothing before `load`.
 */
export class StudentCard extends Component {
  static override readonly tag: string = 'student-card';

  /**
   * Has to be set before `load`, which looks the records up by it.
   */
  studentId = 0;

  #columns: ColumnChoice = 'amounts';
  /**
   * The number of the latest load, by which an older one learns that it has been overtaken.
   */
  #load = 0;
  readonly #totals = (<dl class="student-card-totals" />) as HTMLElement;
  readonly #payments = create(Button, { look: 'plain', onTap: () => this.#togglePayments() });
  /**
   * The payments' sum, written out and ready for the button to reveal.
   */
  #paid = '';
  readonly #header = (<div class="student-card-header" />) as HTMLElement;
  /**
   * Filling a place replaces its old entry with a new one, so no entry is ever switched to another
   * row.
   */
  readonly #rows = create(RowList<CardRow>, {
    ariaLabel: texts().editStudent.studentCardPanel_title,
    makeRow: () => (<div />) as HTMLElement,
    fillRow: (place, row) => place.replaceChildren(this.#makeEntry(row)),
  });

  /** Shows the card as it is stored now. */
  async load({ fromTop = true, ...options }: RunOptions & { fromTop?: boolean } = {}): Promise<void> {
    // If a second load starts before the first has finished, the counter goes from 1 to 2. The
    // first then finds 1 against 2 and drops its data, so a slow old answer can't cover a newer
    // one.
    const load = ++this.#load;
    await run(async () => {
      const card = await loadCard(this.studentId);
      // The card may also have been closed during the wait, and then there is nothing left to draw
      // on.
      if (load !== this.#load || this.isDestroyed) return;
      if (fromTop) this.#rows.scrollToTop();
      this.#show(card);
    }, options);
  }

  #show(card: CardData): void {
    this.style.fontSize = `${settingsManager.getUserSetting('cardFontSize')}%`;
    // Only the value 1 makes cancelled but charged entries count.
    const countsCharged = settingsManager.getUserSetting('studentCardHideCancelledAndChargedEntries') === 1;
    this.#showTotals(card);
    this.#paid = `${writeAmount(sumPayments(card.stores))} ש"ח`;
    // Each load puts the caption back, so a sum that was revealed before is hidden again.
    this.#payments.text = `(${texts().editStudent.studentCardPayments_html_show})`;
    this.#rows.records = prepareRows(card.stores, card.agreements, card.balance, countsCharged);
  }

  #showTotals(card: CardData): void {
    const t = texts().editStudent;
    const { balance } = card;
    // Tells the minutes driven as a number of lessons of a given length: 90 minutes by 40 make
    // 2.25.
    const by = (minutes: number) => [
      `${t.studentCardPanel_information_7_1} ${minutes} ${t.studentCardPanel_information_7_2}`,
      (card.lessonMinutes / minutes).toFixed(2),
    ];
    // The school's own lesson length gets a second line. It is left out when it is 0 or unset,
    // which would mean dividing by nothing, and when it would repeat the standard line.
    const usual = settingsManager.getUserSetting('calendarDefaultRowInterval');
    // The two balances must stay first, since the colouring below goes by position. The second is
    // rounded because adding fractions can leave stray digits: -150 and -150.5 should read -300.5.
    const totals = [
      [t.studentCardPanel_information_1, balance],
      [t.studentCardPanel_information_2, roundToCents(card.reservationBalance + balance)],
      [t.studentCardPanel_information_3, card.lessonCount],
      [t.studentCardPanel_information_4, card.testCount],
      [t.studentCardPanel_information_5, card.internalTestCount],
      [t.studentCardPanel_information_6, card.theoryCount],
      by(LESSON_MINUTES),
      ...(usual && usual !== LESSON_MINUTES ? [by(usual)] : []),
    ];
    this.#totals.replaceChildren(
      ...totals.map(([caption, value], index) => (
        <div>
          <dt>{caption}</dt>
          <dd dir="ltr" class={index < 2 ? balanceClass(Number(value)) : ''}>
            {value}
          </dd>
        </div>
      )),
    );
  }

  /**
   * The button's own text tells which state it is in: if it shows the caption, the sum replaces
   * it, and otherwise the caption returns.
   */
  #togglePayments(): void {
    const hidden = `(${texts().editStudent.studentCardPayments_html_show})`;
    this.#payments.text = this.#payments.text === hidden ? this.#paid : hidden;
  }

  /**
   * The column choice is read here, once for each entry, so entries already drawn keep their old
   * columns until the list is refreshed.
   */
  #makeEntry(row: CardRow): StudentCardEntry {
    return create(StudentCardEntry, {
      row,
      columns: this.#columns,
      onCommentTapped: showComment,
      onDateTapped: (start) => eventCentral.fire(this, new DailyCalendarRequested({ dateAndTime: start })),
      onTestTapped: (entryId) =>
        eventCentral.fire(this, new EntryEditRequested({ entryId, modelName: 'Test', jumpToResult: true })),
      onFinancicalDocumentTapped: (document, asOriginal) => void this.#sendDocument(document, asOriginal),
    });
  }

  /** A document that has gone out is marked from then on. */
  async #sendDocument(document: StudentInvoice | StudentReceipt, asOriginal: boolean): Promise<void> {
    // Printing or mailing needs the document's class along with its id, as invoices and receipts
    // are numbered by their own tables.
    const kind = document instanceof StudentInvoice ? StudentInvoice : StudentReceipt;
    // When nothing went out the document stays unmarked and the row as it is.
    if (!(await handlePrintingOrSendingEmailForStudentFinancialDocument(document.id, kind, asOriginal))) return;
    document.setPrinted();
    // The star beside the number is drawn with the entry, so it appears only after this refresh.
    this.#rows.refresh();
  }

  #chooseColumns(columns: ColumnChoice): void {
    // Set before the refresh below, which makes entries by this field.
    this.#columns = columns;
    // The header takes its widths from the same function as the rows, which keeps the headings
    // above their cells.
    this.#header.replaceChildren(
      create(GeneralCardEntry, { isHeader: true, flexObject: flexOf(columns), data: headings() }),
    );
    this.#rows.refresh();
  }

  protected override build(): void {
    const t = texts().editStudent;
    // The toggle also reports buttons that are released; those are ignored, so only the newly
    // pressed one changes the columns. After an action the menu reloads the card without a mask,
    // and the list returns to its top.
    this.append(
      this.#totals,
      <div class="student-card-payments">
        <b>{t.studentCardPayments_html}:</b>
        {this.#payments}
      </div>,
      <SegmentedButton
        options={[
          { name: 'amounts', text: t.chooseColumnsToShow_0_label },
          { name: 'details', text: t.chooseColumnsToShow_1_label },
        ]}
        pressed="amounts"
        onToggle={(_group, button, pressed) => pressed && this.#chooseColumns(button.name as ColumnChoice)}
      />,
      <div class="student-card-table">
        {this.#header}
        {this.#rows}
      </div>,
      <Button
        class="student-card-menu"
        icon="Menu-2"
        look="plain"
        ariaLabel="פעולות"
        onTap={() => showCardMenu(this.studentId, () => this.load({ mask: false }))}
      />,
    );
    // The header is empty until this call. The field's starting value has to agree with the button
    // drawn as pressed above.
    this.#chooseColumns(this.#columns);
  }
}
