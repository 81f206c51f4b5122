import { controllerEvents } from '../core/events/controllerEvents';
import { TimeSpan } from '../core/TimeSpan';
import { settingsManager } from '../managers/SettingsManager';
import { addMonths, endOfDay, fromSeconds, today, toSeconds } from '../platform/DateUtils';
import { formatDate } from '../platform/formatDate';
import { Component, type ComponentEvents, create, SegmentedButton } from '../platform/ui';
import { ask } from '../ui/ask';
import { run } from '../ui/run';
import type { TextSetting } from '../ui/selections';
import './bars.css';

const { DateSelected, DateSelectionRequested } = controllerEvents;

const DAY = 'd/m/Y';

const spans = {
  today: () => new TimeSpan(today(), endOfDay(today())),
  month: () => {
    const { start } = new TimeSpan(new Date(today().setDate(1)));
    return new TimeSpan(start, new Date(addMonths(start, 1).getTime() - 1));
  },
};

/** The period that is asked about: today, this month, or another that the user chooses. */
export class PeriodBar extends Component {
  static override readonly tag: string = 'period-bar';
  declare readonly events: ComponentEvents & { change: [] };

  /** What is asked; the title says it with the period. */
  subject = '';
  /** The setting that keeps the period: "0" for today, "1" for this month, else the seconds of its bounds. */
  setting: TextSetting | undefined;
  /** What "other" proposes at first: this year until today. */
  other: TimeSpan = new TimeSpan(new Date(today().getFullYear(), 0, 1), endOfDay(today()));
  /** What is asked about at first, where no setting tells. */
  initial: 'today' | 'month' | 'other' = 'today';

  #asked: 'today' | 'month' | TimeSpan = this.other;
  readonly #buttons = create(SegmentedButton, {
    options: [
      { name: 'other', text: 'אחר' },
      { name: 'month', text: 'החודש' },
      { name: 'today', text: 'היום' },
    ],
  });

  /** Today is another day where the screen has stood open over midnight. */
  get span(): TimeSpan {
    return this.#asked instanceof TimeSpan ? this.#asked : spans[this.#asked]();
  }

  get heading(): string {
    const { start, finish } = this.span;
    if (this.#buttons.pressed === 'today') return `${this.subject} ל ${formatDate(start, DAY)}`;
    if (this.#buttons.pressed === 'month') return `${this.subject} לחודש ${formatDate(start, 'm/Y')}`;
    return `${this.subject} מ${formatDate(start, DAY)} עד ${formatDate(finish, DAY)}`;
  }

  #take(period: 'today' | 'month'): void {
    this.#asked = period;
    this.#tell(period === 'today' ? '0' : '1');
  }

  #tell(value: string): void {
    const { setting } = this;
    if (setting) void run(() => settingsManager.setUserSetting(setting, value), { mask: false });
    this.emit('change');
  }

  /** Asks again at each tap: another period may follow another. Given up, the period stays as it was. */
  async #choose(): Promise<void> {
    const chosen = await ask(this, new DateSelectionRequested({ timeSpan: this.other }), DateSelected);
    if (!chosen || this.isDestroyed) return;
    this.#asked = this.other = chosen.selectedDate as TimeSpan;
    const { start, finish } = this.other;
    this.#tell(`${toSeconds(start)}-${toSeconds(finish)}`);
  }

  #restore(): 'today' | 'month' | 'other' {
    const stored = this.setting && settingsManager.getUserSetting(this.setting);
    if (stored === '0') return 'today';
    if (stored === '1') return 'month';
    const [start, finish] = (stored ?? '').split('-').map(Number);
    if (!start || !finish) return this.initial;
    this.other = new TimeSpan(fromSeconds(start), fromSeconds(finish));
    return 'other';
  }

  protected override build(): void {
    const period = this.#restore();
    this.#asked = period === 'other' ? this.other : period;
    this.#buttons.setPressed(period, { silent: true });
    this.append(this.#buttons);
    // Also the one that is pressed asks anew.
    const [other, month, day] = this.#buttons.buttons;
    other!.on('tap', () => void run(() => this.#choose(), { mask: false }));
    month!.on('tap', () => this.#take('month'));
    day!.on('tap', () => this.#take('today'));
  }
}
