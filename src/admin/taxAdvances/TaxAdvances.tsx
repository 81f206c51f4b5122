/*
 * Shows the stored percentages as a column of field sets, one for each range, and writes them back
 * as one JSON setting. The field sets are the only state, and their order in the form is the order
 * of the ranges. At least one is there at all times, because reading supplies a default and
 * removing refuses the last. Whatever adds or removes a range must call the method that opens the
 * last one afterwards, so that the final end stays empty and disabled.
 */
import { controllerEvents } from '../../core/events/controllerEvents';
import { toPercent } from '../../core/money';
import { settingsManager } from '../../managers/SettingsManager';
import { addDays, compareDates, fromSeconds, today, toSeconds } from '../../platform/DateUtils';
import { alert, Button, create, DateTimePickerField, DockedBar, FieldSet, Form, NumberField } from '../../platform/ui';
import { Screen } from '../../ui/Screen';
import { readTaxRanges, type TaxRange } from './ranges';

/** The percentages of the income-tax advances, by consecutive ranges of days. The last one is open. */
export class TaxAdvances extends Screen {
  static override readonly tag: string = 'tax-advances';

  readonly #form = create(Form);

  /**
   * Looks the fields up anew on each access, so a result taken before a range is added or removed
   * is out of date afterwards.
   */
  get #ranges(): { percentage: NumberField; finish: DateTimePickerField; group: FieldSet }[] {
    return this.all(FieldSet).map((group) => ({
      percentage: group.get(NumberField),
      finish: group.get(DateTimePickerField),
      group,
    }));
  }

  protected override build(): void {
    this.title = 'מקדמות מס הכנסה';
    this.confirmButtonVisible = true;
    this.append(
      this.#form,
      <DockedBar edge="bottom">
        <Button name="trashRangeButton" text="מחק" icon="trash" onTap={() => this.#removeRange()} />
        <Button name="addRangeButton" text="הוסף" icon="add" onTap={() => this.#addRange()} />
      </DockedBar>,
    );
    for (const range of readTaxRanges()) this.#append(range);
    this.#openLast();
  }

  #append(range?: TaxRange): void {
    this.#form.append(
      <FieldSet>
        <NumberField
          name="percentage"
          label="אחוז מקדמה"
          labelWidth="40%"
          stepValue={0.001}
          value={range ? toPercent(range.percentage) : null}
        />
        <DateTimePickerField
          name="finish"
          label="עד תאריך"
          dateFormat="d/m/y"
          labelWidth="40%"
          value={range ? fromSeconds(range.finish) : null}
          onChange={(field: DateTimePickerField, date: Date | null, old: Date | null) => {
            // Checks a change from one date to another only. Filling an empty end or emptying one
            // passes, which lets the methods below close and open ranges without a message.
            if (date && old) void this.#check(field, date, old);
          }}
        />
      </FieldSet>,
    );
  }

  /** The last range has no end. */
  #openLast(): void {
    const { finish } = this.#ranges.at(-1)!;
    finish.value = null;
    finish.disabled = true;
  }

  /** Takes back an end that lies in the future or beyond a neighbour's. */
  async #check(field: DateTimePickerField, date: Date, old: Date): Promise<void> {
    const ends = this.#ranges.map(({ finish }) => finish);
    const index = ends.indexOf(field);
    // compareDates is negative when its first date is the later one. A missing date is never after
    // another, so the first range, which has no predecessor, and the open end of the last need no
    // case of their own.
    const isAfter = (a: Date | null | undefined, b: Date | null | undefined) => a && b && compareDates(a, b) < 0;
    const refusal =
      (isAfter(date, new Date()) && 'תאריך לא יכול להיות עתידי') ||
      (isAfter(ends[index - 1]?.value, date) && 'תאריך לא יכול נמוך מתאריך קודם') ||
      (isAfter(date, ends[index + 1]?.value) && 'תאריך לא יכול מאוחר מתאריך הבא');
    if (!refusal) return;
    // Set silently, so that putting the old date back does not start another check.
    field.setValue(old, { silent: true });
    await alert('שגיאה', refusal);
  }

  async #addRange(): Promise<void> {
    const last = this.#ranges.at(-1)!;
    if (!(Number(last.percentage.value) > 0)) return alert('שגיאה', 'ערך אחרון נותר ריק');
    // The range that was open so far is closed with today, and the new one takes over as the open
    // range.
    last.finish.disabled = false;
    last.finish.value = today();
    this.#append();
    this.#openLast();
    this.#ranges.at(-1)!.group.scrollIntoView({ behavior: 'smooth', block: 'center' });
  }

  async #removeRange(): Promise<void> {
    const ranges = this.#ranges;
    if (ranges.length === 1) return alert('שגיאה', 'אי אפשר למחוק את הטווח היחידי');
    ranges.at(-1)!.group.destroy();
    // The range before the removed one becomes the last and loses its end.
    this.#openLast();
  }

  protected override async confirm(): Promise<void> {
    // Turns 12.5 into 0.125, rounded to eight places against noise from the division. addDays with
    // 0 days drops the time of day, and the open range is stored with an end of 0.
    const ranges: TaxRange[] = this.#ranges.map(({ percentage, finish }) => ({
      percentage: Number(((percentage.value ?? 0) / 100).toFixed(8)),
      finish: finish.value ? toSeconds(addDays(finish.value, 0)) : 0,
    }));
    const save = () => settingsManager.setUserSetting('taxPercentages', JSON.stringify(ranges));
    // The screen completes and announces the change only if saving succeeded; otherwise it stays
    // open with what was typed.
    if (await this.run(save)) this.complete(new controllerEvents.TaxPercentagesEdited());
  }
}
