/*
 * Gives screens that list money items by month their shared columns, month picker and contact
 * actions. The picker sits in the toolbar and holds the one piece of state here: its value starts
 * as today, and the bounds in seconds are derived from it on each read. Picking another month
 * reloads the list, and a failed reload silently sets the picker back, so that it agrees with the
 * rows still shown.
 */
import { userInterfaceManager } from '../../managers/UserInterfaceManager';
import type { Expense } from '../../model/Expense';
import type { Income } from '../../model/Income';
import { Invoice } from '../../model/Invoice';
import { today, toSeconds } from '../../platform/DateUtils';
import { formatDate } from '../../platform/formatDate';
import { ActionSheet, type Column, create, DateTimePickerField } from '../../platform/ui';
import type { Action } from '../../platform/ui/ActionSheet';
import { drawAmount } from '../../ui/amounts';
import { ListScreen } from '../../ui/ListScreen';
import type { Partner } from './PartnerField';
import { sendQuickText } from './sendQuickText';

type MoneyItem = Income | Expense;

/**
 * An item without a document gets the same mark as one whose document isn't an Invoice, because
 * undefined also fails the instanceof test.
 */
function kindOf(item: MoneyItem): string {
  const document = item.findDocument();
  if (!(document instanceof Invoice)) return '.קב';
  return document.isInvoiceAndReceipt() ? '.חש.-קב' : '.חש';
}

/** The columns that incomes and expenses have in common. */
export const momentColumn: Column<MoneyItem> = {
  title: 'תאריך ושעה',
  width: '24%',
  renderer: (item) => formatDate(item.getEntry().start, 'j/n/y H:i'),
};
export const sumColumn = (width: string): Column<MoneyItem> => ({
  title: 'סכום',
  width,
  main: 'end',
  renderer: (item) => drawAmount(item.findDocument()?.getSum() ?? 0),
});
export const kindColumn = (title: string): Column<MoneyItem> => ({ title, width: '10%', renderer: kindOf });

/** The base of the lists of a month's incomes or expenses, newest first. */
export abstract class MonthList<R extends MoneyItem> extends ListScreen<R> {
  static override readonly tag: string = 'month-list';

  protected override readonly menu = ActionSheet;
  readonly #month = create(DateTimePickerField, { label: 'תאריך', datePickerMode: 'month', dateFormat: 'n/Y' });

  /** The first and the last second of the month that the list shows. */
  protected get seconds(): [first: number, last: number] {
    const month = this.#month.value!;
    // The day defaults to the 1st at local midnight, and Date carries an index of 12 into the next
    // year. For December 2023 the calls get 11 and 12, so the range runs from 1 December 2023 to
    // one second before 1 January 2024.
    const firstOf = (index: number) => toSeconds(new Date(month.getFullYear(), index));
    return [firstOf(month.getMonth()), firstOf(month.getMonth() + 1) - 1];
  }

  protected override toolbar() {
    return this.#month;
  }

  protected override build(): void {
    this.#month.value = today();
    this.addButtonVisible = true;
    super.build();
  }

  protected override initialize(): void {
    super.initialize();
    this.#month.on('change', async (_field, _month, shown) => {
      // The rows that stay are those of the month before.
      if (!(await this.run(() => this.reload()))) this.#month.setValue(shown, { silent: true });
    });
  }

  /** Calls the partner, or writes to him. */
  protected contacts(partner: Partner | undefined, [call, write]: readonly [string, string]): Action[] {
    const person = partner?.person;
    return [
      {
        text: call,
        icon: 'Phone',
        // The numbers are read at the tap, and a missing partner or person gives an empty list.
        tap: () => userInterfaceManager.handleCallForPhoneNumbers(person?.getPhoneNumbersAsArray() ?? []),
      },
      { text: write, icon: 'Chat', tap: () => sendQuickText(person) },
    ];
  }
}
