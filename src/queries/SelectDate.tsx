import { controllerEvents } from '../core/events/controllerEvents';
import type { TimeSpan } from '../core/TimeSpan';
import { create, Form } from '../platform/ui';
import { DateRangeFieldSet } from '../ui/DateRangeFieldSet';
import { Screen } from '../ui/Screen';

/**
 * Lets the user choose a period of whole days: `const chosen = await this.ask(new DateSelectionRequested({ timeSpan }),
 * DateSelected)`. Whoever asks judges what was chosen.
 */
export class SelectDate extends Screen {
  static override readonly tag: string = 'select-date';

  /** "monthRange" shows months where "dayRange" shows days. */
  type = 'dayRange';
  /** What is chosen at first; today, if nothing. */
  timeSpan: TimeSpan | undefined;

  readonly #dates = create(DateRangeFieldSet, { title: 'תאריכים' });

  protected override build(): void {
    this.title = 'בחר תאריכים';
    this.confirmButtonVisible = true;
    const { start, finish } = this.timeSpan ?? { start: new Date(), finish: new Date() };
    Object.assign(this.#dates, {
      from: start,
      to: finish,
      dateFormat: this.type === 'monthRange' ? 'm/Y' : 'd/m/Y',
    });
    this.append(<Form>{this.#dates}</Form>);
  }

  protected override confirm(): void {
    this.complete(new controllerEvents.DateSelected({ selectedDate: this.#dates.span }));
  }
}
