/*
 * Lets a time of day be set by two spinners and a button for the half of the day. The spinners
 * hold a clock hour from 1 to 12 and the minutes, while a flag keeps the half of the day; getValue
 * joins the three on the day of selectedTime. At the start build splits selectedTime into them,
 * and later changes redraw the result through showResult. A tap on a number swaps the spinners for
 * a grid, and a choice there swaps them back.
 */
import { formatDate } from '../../formatDate';
import { animate } from '../animate';
import { Button } from '../Button';
import { Component, create } from '../Component';
import { texts } from '../texts';
import { VerticalSpinner } from './VerticalSpinner';
import './TimePicker.css';

const twoDigits = (value: number) => String(value).padStart(2, '0');
/**
 * For the minutes, dozen(0, 5) gives 0, 5, 10 and so on to 55.
 */
const dozen = (first: number, step: number) => Array.from({ length: 12 }, (_, index) => first + index * step);

/** Hours and minutes on a 12-hour clock. A tap on either number offers a grid of numbers to set it at once. */
export class TimePicker extends Component {
  static override readonly tag: string = 'time-picker';

  /** The day of the result, and the time it opens at. */
  selectedTime = new Date(0);
  #isAfternoon = false;

  readonly #hours = this.#makeSpinner(texts.hours, 1, 12, () => dozen(1, 1));
  readonly #minutes = this.#makeSpinner(texts.minutes, 0, 59, () => dozen(0, 5));
  readonly #result = (<b class="time-picker-result" />) as HTMLElement;
  readonly #period = create(Button, { onTap: () => this.#changePeriod() });
  readonly #spinners = (
    <div class="time-picker-spinners">
      {this.#hours}
      {this.#minutes}
      <div class="time-picker-period">
        {this.#period}
        {this.#result}
      </div>
    </div>
  ) as HTMLElement;
  readonly #numbers = (<div class="time-picker-numbers" hidden />) as HTMLElement;

  getValue(): Date {
    const value = new Date(this.selectedTime);
    // The remainder turns 12 into 0 before the half of the day is added: 12 before noon is 0, 12
    // after noon is 12, and 11 after noon is 23.
    value.setHours((this.#hours.value % 12) + (this.#isAfternoon ? 12 : 0), this.#minutes.value, 0, 0);
    return value;
  }

  #makeSpinner(ariaLabel: string, minValue: number, maxValue: number, numbers: () => number[]): VerticalSpinner {
    const spinner = create(VerticalSpinner, { ariaLabel, minValue, maxValue, formatFunc: twoDigits });
    spinner.on('textbuttontapped', () => this.#offerNumbers(spinner, numbers()));
    return spinner;
  }

  #offerNumbers(spinner: VerticalSpinner, numbers: readonly number[]): void {
    this.#numbers.replaceChildren(
      ...numbers.map((number) => (
        <Button
          text={String(number)}
          onTap={() => {
            // The setter emits "change", which redraws the result, but no "spinup" or "spindown",
            // so the half of the day stays as it was.
            spinner.value = number;
            void this.#swap(this.#numbers, this.#spinners);
          }}
        />
      )),
    );
    void this.#swap(this.#spinners, this.#numbers);
  }

  async #swap(old: HTMLElement, shown: HTMLElement): Promise<void> {
    await animate(old, [{}, { opacity: 0 }], 150);
    // Hidden only once it has faded, and before the other appears, so the two never stand in the
    // layout together.
    old.hidden = true;
    shown.hidden = false;
    void animate(shown, [{ opacity: 0 }, {}], 150);
  }

  #changePeriod(): void {
    this.#isAfternoon = !this.#isAfternoon;
    this.#showResult();
  }

  #showResult(): void {
    this.#period.text = this.#isAfternoon ? texts.afterNoon : texts.beforeNoon;
    this.#result.textContent = formatDate(this.getValue(), 'H:i');
  }

  protected override build(): void {
    const hours = this.selectedTime.getHours();
    this.#isAfternoon = hours >= 12;
    // Hour 0 becomes 12, 12 stays 12 and 13 becomes 1.
    this.#hours.value = hours % 12 || 12;
    this.#minutes.value = this.selectedTime.getMinutes();
    this.append(this.#spinners, this.#numbers);
    this.#hours.on('change', () => this.#showResult());
    this.#minutes.on('change', () => this.#showResult());
    // An hour after 11:20 is 12:20, not midnight.
    this.#hours.on('spinup', (hour) => hour === 12 && this.#changePeriod());
    // The event brings the hour after the step, so 11 here means a step down from 12.
    this.#hours.on('spindown', (hour) => hour === 11 && this.#changePeriod());
    this.#showResult();
  }
}
