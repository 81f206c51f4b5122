/*
 * Edits a list of weekly hours, one row for each record. The rows are the only state: assigning
 * hours destroys the present rows and adds new ones, while reading hours writes the fields of each
 * row back into its record. Both the assignment and the button go through the same private method,
 * which decides whether a row can be removed.
 */
import { StandardTestTime } from '../../model/StandardTestTime';
import { DAY_NAMES } from '../../platform/DateUtils';
import { Button, Component, create, FieldSet, SelectField, SpinnerField } from '../../platform/ui';
import { TimeOfDayField } from './TimeOfDayField';
import './StandardHours.css';

const days = DAY_NAMES.map((text, value) => ({ text, value }));

class StandardHour extends Component {
  static override readonly tag: string = 'standard-hour';

  hour!: StandardTestTime;

  /** The record as the fields now say. */
  read(): StandardTestTime {
    // Changes the very record the row was given, so whoever holds that record sees the edit once
    // hours has been read.
    this.hour.setData({
      day: this.get(SelectField).value,
      timeInMinutes: this.get(TimeOfDayField).storedValue,
      numTests: this.get(SpinnerField).value,
    });
    return this.hour;
  }

  protected override build(children: Node[]): void {
    const { day, timeInMinutes, numTests } = this.hour;
    this.classList.add('fields-abreast');
    this.append(
      <SelectField label="יום" options={days} value={day} />,
      <TimeOfDayField label="שעה" storedValue={timeInMinutes} />,
      <SpinnerField label="מספר טסטים" minValue={1} value={numTests} />,
      ...children,
    );
  }
}

/** The weekly hours at which tests take place. There is always one. */
export class StandardHours extends FieldSet {
  static override readonly tag: string = 'standard-hours';

  readonly #buttons = (
    <div class="field-set-buttons">
      <Button text="הוסף" icon="add" onTap={() => this.#add()} />
    </div>
  ) as HTMLElement;

  get hours(): readonly StandardTestTime[] {
    return this.all(StandardHour).map((row) => row.read());
  }
  set hours(hours: readonly StandardTestTime[]) {
    for (const row of this.all(StandardHour)) row.destroy();
    for (const hour of hours) this.#add(hour);
    // An empty list still gets a row: day 0 at 420 minutes, which is 7:00, with 2 tests.
    if (!hours.length) this.#add();
  }

  #add(hour = new StandardTestTime({ day: 0, timeInMinutes: 420, numTests: 2 })): void {
    const isFirst = !this.all(StandardHour).length;
    // The row that comes first gets no button to remove it, which keeps the list from running
    // empty.
    const row: StandardHour = create(StandardHour, {
      hour,
      children: !isFirst && <Button icon="trash" look="plain" ariaLabel="הסר" onTap={() => row.destroy()} />,
    });
    // Passing the buttons along again moves them behind the new row.
    this.add(row, this.#buttons);
  }

  protected override build(): void {
    super.build([this.#buttons]);
  }
}
