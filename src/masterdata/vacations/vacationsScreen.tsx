/*
 * Builds a screen class for the absences of one owner, a teacher or a vehicle, from a description
 * of what differs between them. Opening loads the periods into a store and makes a row for each;
 * edits, additions and removals change only the records in memory. Confirming checks the dates and
 * saves the whole store at once. A text snapshot taken at each load tells whether a reload would
 * throw changes away.
 */
import type { EventClass } from '../../core/events/event';
import type { FieldName, LoadConfig } from '../../data/loadConfig';
import type { ModelClass } from '../../data/Model';
import { today } from '../../platform/DateUtils';
import type { RecordStore } from '../../platform/RecordStore';
import { create, FieldSet, Form, findField, ToggleField } from '../../platform/ui';
import type { ComponentClass } from '../../platform/ui/Component';
import { confirm } from '../../platform/ui/messageBox';
import { refuse } from '../../ui/refuse';
import { Screen } from '../../ui/Screen';
import { contentsOf } from '../contentsOf';
import { type Vacation, VacationRow } from './VacationRow';

/** Who is away, and where that is kept. */
interface Subject<C extends ModelClass<Vacation>> {
  title: string;
  vacation: C;
  /** The field that names who is away. */
  owner: FieldName<C>;
  load: (config: LoadConfig<C>) => Promise<RecordStore<InstanceType<C>>>;
  save: (vacations: RecordStore<InstanceType<C>>) => Promise<void>;
  /**
   * The class, not an instance: the event is made only after saving has succeeded.
   */
  edited: EventClass;
}

/** The screen that says when one teacher or one vehicle is away. All periods are stored at once. */
export function vacationsScreen<C extends ModelClass<Vacation>>(
  tag: string,
  { title, vacation: VacationClass, owner, load, save, edited: Edited }: Subject<C>,
): ComponentClass<Screen> {
  type V = InstanceType<C>;
  return class extends Screen {
    static override readonly tag: string = tag;

    /**
     * Undefined until the first load is done; until then adding and confirming do nothing.
     */
    #vacations: RecordStore<V> | undefined;
    #stored = '';
    readonly #onlyFuture = create(ToggleField, {
      label: 'חופשות עתידיות בלבד',
      labelWidth: '50%',
      value: 1,
      onChange: (_, value) => void this.run(() => this.#switch(value), { mask: false }),
    });
    readonly #rows = create(Form, { children: <FieldSet>{this.#onlyFuture}</FieldSet> });

    /**
     * The old rows are destroyed only after the new periods have arrived, so a failed load leaves
     * the list and its records as they were.
     */
    async #open(): Promise<void> {
      const conditions = {
        [owner]: { equals: this.recordId },
        ...(this.#onlyFuture.value && { vacationTo: { larger: today() } }),
      };
      const vacations = await load({ fields: { conditions, order: { vacationFrom: 'asc' } } } as LoadConfig<C>);
      this.#vacations = vacations;
      this.#stored = contentsOf(vacations.allRecords);
      for (const row of this.all(VacationRow)) row.destroy();
      for (const vacation of vacations) this.#show(vacation);
    }

    /**
     * The toggle has already moved when this runs. On a no it is put back: switching off passes 0,
     * and 1 - 0 restores 1. The change is silent, as it would otherwise call this method again.
     */
    async #switch(onlyFuture: number): Promise<void> {
      const isChanged = contentsOf(this.#vacations?.allRecords ?? []) !== this.#stored;
      const question = 'הצגת הרשומות תבטל את השינויים שביצעת.\nהאם ברצונך להציג בכל זאת?';
      if (isChanged && !(await confirm('', question))) {
        this.#onlyFuture.setValue(1 - onlyFuture, { silent: true });
      } else await this.run(() => this.#open());
    }

    #show(vacation: V): VacationRow {
      const onRemove = (row: VacationRow) => void this.run(() => this.#remove(vacation, row), { mask: false });
      const row = create(VacationRow, { vacation, onRemove });
      this.#rows.append(row);
      return row;
    }

    async #remove(vacation: V, row: VacationRow): Promise<void> {
      if (!(await confirm('', 'האם לבטל את החופשה?'))) return;
      // A record that was never stored can simply leave the store. A stored one has to stay in it
      // with its mark, or the save would not know of the removal.
      if (vacation.phantom) this.#vacations?.remove(vacation);
      else vacation.isDeleted = 1;
      row.destroy();
    }

    protected override build(): void {
      this.title = title;
      this.confirmButtonVisible = true;
      this.addButtonVisible = true;
      this.append(this.#rows);
    }

    protected override initialize(): void {
      super.initialize();
      void this.run(() => this.#open());
    }

    protected override addItem(): void {
      if (!this.#vacations) return;
      // The owner is set at once, since the row has no field for it and loading filters on it.
      const vacation = new VacationClass({ [owner]: this.recordId }) as V;
      this.#vacations.add(vacation);
      this.#show(vacation).scrollIntoView({ behavior: 'smooth', block: 'nearest' });
    }

    protected override async confirm(): Promise<void> {
      const vacations = this.#vacations;
      if (!vacations) return;
      // Goes through the rows rather than the store, so removed periods are not checked. The first
      // missing date stops the save, the start being looked at before the end.
      for (const row of this.all(VacationRow)) {
        const missing = (['vacationFrom', 'vacationTo'] as const).find((name) => !row.vacation[name]);
        if (missing) return refuse(this, { message: 'חסרים תאריכים', field: findField(row, missing) });
      }
      // Completes only when run reports success; after a failure the screen stays open with
      // everything that was entered.
      if (await this.run(() => save(vacations))) this.complete(new Edited());
    }
  };
}
