/*
 * Steps a number up and down between two bounds and tells listeners of it. Each new value passes
 * through the setter, which redraws the text and emits "change"; an arrow then emits an event of
 * its own, so a listener can tell a step from a value set by code.
 */
import { Component, type ComponentEvents } from '../Component';
import { icon } from '../icons';
import { texts } from '../texts';

/** A value between an arrow up and an arrow down, which stop at its bounds. */
export class VerticalSpinner extends Component {
  static override readonly tag: string = 'vertical-spinner';
  declare readonly events: ComponentEvents & {
    spinup: [value: number];
    spindown: [value: number];
    change: [value: number];
    textbuttontapped: [value: number];
  };

  minValue = 1;
  maxValue = 100;
  stepValue = 1;
  formatFunc: ((value: number) => string) | undefined;
  #value = 1;
  readonly #text = (
    <button type="button" class="vertical-spinner-value" onclick={() => this.emit('textbuttontapped', this.#value)} />
  ) as HTMLButtonElement;

  get value(): number {
    return this.#value;
  }
  /**
   * Doesn't hold the value to the bounds, which are checked in the arrows' path alone, and emits
   * "change" even for an equal value.
   */
  set value(value: number) {
    this.#value = value;
    this.#text.textContent = this.formatFunc?.(value) ?? String(value);
    this.emit('change', value);
  }

  protected override build(): void {
    const { ariaLabel: name } = this;
    this.role = 'group';
    this.append(
      <button type="button" aria-label={`${name} ${texts.more}`} onclick={() => this.#spin('spinup', this.stepValue)}>
        {icon('sort-up')}
      </button>,
      this.#text,
      <button
        type="button"
        aria-label={`${name} ${texts.less}`}
        onclick={() => this.#spin('spindown', -this.stepValue)}
      >
        {icon('sort-down')}
      </button>,
    );
    // Not idle: the setter draws the first text, with formatFunc if there is one.
    this.value = this.#value;
  }

  #spin(event: 'spinup' | 'spindown', step: number): void {
    if (step > 0 ? this.#value >= this.maxValue : this.#value <= this.minValue) return;
    this.value += step;
    this.emit(event, this.#value);
  }
}
