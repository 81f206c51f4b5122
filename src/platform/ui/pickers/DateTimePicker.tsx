/*
 * Joins a DatePicker and a TimePicker into one value, in the page or on a bottom sheet.
 * DateTimePicker builds the parts asked for and merges them in getValue. The sheet holds up to two
 * DateTimePickers, one for the date and one for the time, and merges their values itself when
 * confirmed. The starting date and the kinds are read while building, so they have to be set
 * before.
 */
import { BottomSheet } from '../BottomSheet';
import { Button } from '../Button';
import { Component, type ComponentEvents, create } from '../Component';
import { SegmentedButton } from '../SegmentedButton';
import { texts } from '../texts';
import { DatePicker } from './DatePicker';
import type { DateMode } from './periods';
import { TimePicker } from './TimePicker';
import './DateTimePicker.css';

/** What to pick, and where to begin; without a date that is the beginning of 1970. */
export interface DateTimeChoice {
  isDatePicker?: boolean;
  isTimePicker?: boolean;
  selectedDateTime?: Date | null | undefined;
  datePickerMode?: DateMode;
}

/** A date with the hours and minutes of another. */
function atTimeOf(date: Date, time: Date): Date {
  // Works on a copy. Seconds and milliseconds remain those of the date: 5 March 00:00:20 with a
  // time of 14:30:45 gives 5 March 14:30:20.
  const moment = new Date(date);
  moment.setHours(time.getHours(), time.getMinutes());
  return moment;
}

/** A date picker, a time picker or both. A date alone is chosen by a tap, a time by the confirm button. */
export class DateTimePicker extends Component implements DateTimeChoice {
  static override readonly tag: string = 'date-time-picker';
  declare readonly events: ComponentEvents & { userselected: [date: Date] };

  isDatePicker = true;
  isTimePicker = true;
  datePickerMode: DateMode = 'day';
  selectedDateTime: Date | null | undefined;
  showConfirmButton = true;
  #date: DatePicker | undefined;
  #time: TimePicker | undefined;

  getValue(): Date {
    const date = this.#date?.selectedDate;
    const time = this.#time?.getValue();
    // With one picker its value is taken as it is; with neither, the beginning of 1970.
    return date && time ? atTimeOf(date, time) : (date ?? time ?? new Date(0));
  }

  protected override build(): void {
    const opening = new Date(this.selectedDateTime ?? 0);
    if (!this.isDatePicker && !this.isTimePicker) {
      console.error('DateTimePicker has to be a date picker, or a time picker, or both, but not neither.');
    }
    if (this.isDatePicker) {
      this.#date = create(DatePicker, { selectedDate: opening, mode: this.datePickerMode });
      // With a time picker beside it, a tapped date is just half the answer and waits for the
      // confirm button.
      if (!this.isTimePicker) this.#date.on('userselected', (date) => this.emit('userselected', date));
      this.append(this.#date);
    }
    // A date alone gets no confirm button, whatever showConfirmButton says.
    if (!this.isTimePicker) return;
    this.#time = create(TimePicker, { selectedTime: opening });
    this.append(this.#time);
    if (this.showConfirmButton) {
      this.append(<Button look="strong" text={texts.ok} onTap={() => this.emit('userselected', this.getValue())} />);
    }
  }
}

/** The pickers on a sheet, for phones: taps only mark, and the confirm button chooses. */
export class DateTimePickerSheet extends BottomSheet implements DateTimeChoice {
  static override readonly tag: string = 'date-time-picker-sheet';
  declare readonly events: ComponentEvents & { confirm: []; userselected: [date: Date] };

  isDatePicker = true;
  isTimePicker = true;
  datePickerMode: DateMode = 'day';
  selectedDateTime: Date | null | undefined;
  #date: DateTimePicker | undefined;
  #time: DateTimePicker | undefined;

  #makePicker(isDatePicker: boolean): DateTimePicker {
    const { selectedDateTime, datePickerMode } = this;
    // Each inner picker is of exactly one kind, so its getValue gives that part alone. It has no
    // button of its own, as the sheet confirms for both.
    const kind = { isDatePicker, isTimePicker: !isDatePicker, showConfirmButton: false };
    return create(DateTimePicker, { ...kind, selectedDateTime, datePickerMode });
  }

  override confirm(): void {
    const date = this.#date?.getValue();
    const time = this.#time?.getValue();
    // A hidden picker counts too: whoever never turns to the time still gets the one that its
    // picker holds. Without any picker no date is fired, but the sheet is confirmed all the same.
    const chosen = date && time ? atTimeOf(date, time) : (date ?? time);
    if (chosen) this.emit('userselected', chosen);
    super.confirm();
  }

  protected override build(): void {
    if (this.isDatePicker) this.#date = this.#makePicker(true);
    if (this.isTimePicker) this.#time = this.#makePicker(false);
    const [date, time] = [this.#date, this.#time];
    if (date && time) {
      // Matches the segment that is pressed at first.
      time.hidden = true;
      this.middle = (
        <SegmentedButton
          pressed="date"
          ariaLabel={texts.date}
          onToggle={(_, { name }, pressed) => {
            // A call concerns one button, so a change takes two: date let go hides the dates, time
            // pressed shows the time.
            (name === 'date' ? date : time).hidden = !pressed;
          }}
        >
          <Button name="date" text={texts.date} />
          <Button name="time" text={texts.time} />
        </SegmentedButton>
      );
    }
    super.build([date, time].filter((picker) => picker !== undefined));
  }
}
