import { Component, type ComponentEvents, create } from '../../platform/ui/Component';
import { Hour } from '../Hour';

/** The start times beside a layout of days, from top to bottom. */
export class Hours extends Component {
  static override readonly tag: string = 'calendar-hours';
  declare readonly events: ComponentEvents & { tap: [minutes: number] };

  hours: readonly number[] = [];

  /** The list of times has a new one at a position. */
  onNewHour(position: number): void {
    this.insertBefore(this.#makeLabel(this.hours[position]!), this.children[position] ?? null);
  }

  #makeLabel(hour: number): Hour {
    return create(Hour, { hour, onTap: (minutes) => this.emit('tap', minutes) });
  }

  protected override build(): void {
    this.append(...this.hours.map((hour) => this.#makeLabel(hour)));
  }
}
