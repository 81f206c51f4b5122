/*
 * Lists the expense types and lets the user add, edit, delete and reorder them, or ask for the
 * card file of one. The base class runs the list; the overrides supply its data, order, menu and
 * events. Managers do the loading and storing, while other screens are reached through events.
 */
import { controllerEvents } from '../../core/events/controllerEvents';
import { expensesManager } from '../../managers/ExpensesManager';
import type { ExpenseType } from '../../model/ExpenseType';
import type { RecordStore } from '../../platform/RecordStore';
import { ActionSheet } from '../../platform/ui';
import { OrderedListScreen } from '../../ui/OrderedListScreen';
import { activityColumn } from '../../ui/people';

const events = controllerEvents;

/** The types of expenses, in the order in which expenses offer them. */
export class ExpenseTypesList extends OrderedListScreen<ExpenseType> {
  static override readonly tag: string = 'expense-types-list';

  protected override readonly menu = ActionSheet;
  protected override readonly columns = [{ title: 'שם', width: '50%', field: 'name' } as const, activityColumn('50%')];

  protected override build(): void {
    this.title = 'סוגי הוצאה';
    this.addButtonVisible = true;
    super.build();
  }

  protected override load() {
    return expensesManager.loadExpenseTypesByConfig();
  }

  protected override compare(a: ExpenseType, b: ExpenseType): number {
    // Active types come first: for an active a and an inactive b this gives 0 - 1 = -1. Only types
    // of equal activity are left to the order of the base class.
    return b.isActive - a.isActive || super.compare(a, b);
  }

  protected override actions(type: ExpenseType) {
    const { id: expenseTypeId } = type;
    return [
      ...this.moves(type),
      { text: 'מחק', icon: 'Delete', tap: () => this.delete(type) },
      { text: 'ערוך', icon: 'Pencil', tap: () => this.edit(new events.ExpenseTypeEditRequested({ expenseTypeId })) },
      {
        text: 'כרטסת',
        icon: 'Bill',
        tap: () => this.fire(new events.ExpenseTypeCardFileRequested({ expenseTypeId })),
      },
    ];
  }

  /**
   * The event is made before it is known which type will go, so it carries 0, and a listener
   * cannot learn the deleted type from it.
   */
  protected override deletion() {
    return {
      refusal: { title: 'שגיאה', message: 'לא ניתן למחוק סוג הוצאה זה, אשר יש בו שימוש' },
      isInUse: (id: number) => expensesManager.isTypeInUse(id),
      delete: (id: number) => expensesManager.deleteExpenseType(id),
      event: new events.ExpenseTypeEdited({ expenseTypeId: 0 }),
    };
  }

  protected override addItem() {
    return this.edit(new events.ExpenseTypeCreationRequested());
  }

  /**
   * Takes the whole store, because moving one type also changes the place of another.
   */
  protected override saveOrder(types: RecordStore<ExpenseType>) {
    return expensesManager.saveExpenseTypesStore(types);
  }

  protected override completion() {
    return new events.ExpenseTypesListEdited();
  }
}
