import type { Entry } from '../model/Entry';
import { fromSeconds } from '../platform/DateUtils';
import { alert, type ComponentEvents, create, DateTimePickerField, NumberField } from '../platform/ui';
import { FieldSet } from '../platform/ui/fields/FieldSet';
import { atTimeOf, finishOf, LONGEST, minutesUntil } from './times';

const USUAL_MINUTES = 40;
const SHORTEST_REPLACEMENT = 5;

/** What the user has changed, and how to take it back. */
export interface TimeChange {
  what: 'date' | 'start' | 'duration';
  undo: () => void;
}

const timeField = (name: string, label: string, dateFormat = 'H:i') =>
  create(DateTimePickerField, { name, label, dateFormat, isDatePicker: false, isTimePicker: true });

/**
 * When something is: its date, start and duration, from which the finish follows. What only has a moment, such as a
 * charge or a document, shows a date and an hour. `timechange` comes for what the user changes, once it is typed.
 */
export class TimeFields extends FieldSet {
  static override readonly tag: string = 'time-fields';
  declare readonly events: ComponentEvents & { timechange: [change: TimeChange] };

  hasDuration = true;
  /** Lets the user choose the finish, from which the duration follows. */
  finishEditable = false;

  /** The start that was shown at first. */
  #original = new Date();
  /** The duration that holds while another is being typed. */
  #minutes: number | null = USUAL_MINUTES;

  readonly #date = create(DateTimePickerField, { name: 'entryDate', label: 'תאריך', dateFormat: 'd/m/y' });
  readonly #time = timeField('entryStartTime', 'התחלה');
  readonly #duration = create(NumberField, { name: 'duration', label: 'משך', stepValue: 0.5, maxValue: 1000 });
  readonly #finish = timeField('entryFinishTime', 'סיום', 'H:i:s');

  set dateFormat(pattern: string) {
    this.#date.dateFormat = pattern;
  }

  /** Shows a stored time, or a new one of so many minutes. */
  setTime(time: Entry | Date, minutes?: number): void {
    const isNew = time instanceof Date;
    this.#original = isNew ? time : fromSeconds(time.start);
    this.#date.setValue(this.#original, { silent: true });
    this.#time.setValue(this.#original, { silent: true });
    this.minutes = isNew ? minutes || USUAL_MINUTES : (time.finish - time.start) / 60;
  }

  get start(): Date {
    const start = atTimeOf(this.#date.value ?? this.#original, this.#time.value ?? this.#original);
    // A stored start may have seconds, which the fields don't show.
    return +start === +atTimeOf(this.#original, this.#original) ? this.#original : start;
  }

  /** Takes another time of the day as if the user had chosen it. */
  chooseStart(time: Date): void {
    if (!this.disabled) this.#time.value = time;
  }

  get isMoved(): boolean {
    return this.start !== this.#original;
  }

  get end(): Date {
    return this.hasDuration ? finishOf(this.start, this.#minutes ?? 0) : this.start;
  }

  /** Null while the field is empty. */
  get minutes(): number | null {
    return this.#minutes;
  }
  /** Changes the duration without a `timechange`. */
  set minutes(minutes: number | null) {
    this.#minutes = minutes;
    this.#duration.setValue(minutes, { silent: true });
    this.#showFinish();
  }

  #showFinish(): void {
    this.#finish.setValue(this.end, { silent: true });
  }

  #follow(field: DateTimePickerField, what: 'date' | 'start'): void {
    field.on('change', (_field, _value, old) => {
      this.#showFinish();
      const undo = () => {
        field.setValue(old, { silent: true });
        this.#showFinish();
      };
      this.emit('timechange', { what, undo });
    });
  }

  #changeDuration(minutes: number | null): void {
    const old = this.#minutes;
    if (minutes === old) return;
    if (minutes !== null && (minutes < 0 || minutes > LONGEST)) {
      this.minutes = old || SHORTEST_REPLACEMENT;
      void alert('שגיאה', ` יש להקיש ערך גבוה מ-0 עד ${LONGEST}`);
      return;
    }
    this.minutes = minutes;
    const undo = () => {
      this.minutes = old;
    };
    this.emit('timechange', { what: 'duration', undo });
  }

  protected override build(): void {
    this.title = 'תאריך ושעה';
    if (this.hasDuration) {
      this.instructions = 'אנא הזן את הפרטים לעיל';
      super.build([this.#date, this.#time, this.#duration, this.#finish]);
    } else {
      this.#time.name = 'entryHour';
      this.#time.label = 'שעה';
      super.build([this.#date, this.#time]);
    }
  }

  protected override initialize(): void {
    this.#follow(this.#date, 'date');
    this.#follow(this.#time, 'start');
    // "45" is typed by way of "4": a typed duration counts when the typing has ended.
    this.#duration.on('change', (field, minutes) => {
      if (!field.contains(document.activeElement)) this.#changeDuration(minutes);
    });
    this.#duration.addEventListener('change', () => this.#changeDuration(this.#duration.value));
    this.#finish.disabled = !this.finishEditable;
    this.#finish.on('change', (_field, finish) => {
      if (finish) this.#changeDuration(minutesUntil(this.start, finish));
      this.#showFinish();
    });
  }

  override get disabled(): boolean {
    return this.#date.disabled;
  }
  override set disabled(disabled: boolean) {
    for (const field of [this.#date, this.#time, this.#duration]) field.disabled = disabled;
  }
}
