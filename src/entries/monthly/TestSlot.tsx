import type { TestPlace } from '../../managers/allocateTests';
import type { Test } from '../../model/Test';
import { formatDate } from '../../platform/formatDate';
import { create, SpinnerField, TextField } from '../../platform/ui';
import { FieldSet } from '../../platform/ui/fields/FieldSet';
import { finishOf } from '../times';
import { TestSeat } from './TestSeat';

const MOST = 10;

/** A time of driving tests: one that is booked, or new ones for several students, one after another. */
export class TestSlot extends FieldSet {
  static override readonly tag: string = 'test-slot';

  start!: Date;
  test: Test | undefined;
  /** For new tests: how many there are at first, how many minutes each lasts, and for which licences they are. */
  count = 0;
  duration = 0;
  licenseCategory = 0;

  get seats(): TestSeat[] {
    return this.all(TestSeat);
  }

  getPlaces(): TestPlace[] {
    const comments = this.all(TextField);
    return this.seats.flatMap((seat, index) => seat.getPlaces(comments[index]?.value));
  }

  /** Makes room for so many students, or takes the last places away. */
  #resize(count: number): void {
    const { seats } = this;
    const comments = this.all(TextField);
    for (let index = seats.length; index < count; index++) {
      const { duration, licenseCategory } = this;
      const start = finishOf(this.start, index * duration);
      this.add([create(TestSeat, { start, duration, licenseCategory }), create(TextField, { label: 'הערה' })]);
    }
    for (const extra of [...seats.slice(count), ...comments.slice(count)]) extra.destroy();
  }

  protected override build(): void {
    const { start, test } = this;
    this.title = formatDate(start, 'l, j F Y, H:i');
    if (test) {
      const [duration, { licenseCategory }] = [test.getDuration() ?? 0, test];
      super.build([create(TestSeat, { start, test, duration, licenseCategory })]);
      return;
    }
    const count = create(SpinnerField, { label: 'מספר תלמידים', maxValue: MOST, value: this.count });
    super.build([count]);
    this.#resize(count.value);
    count.on('change', () => this.#resize(count.value));
  }
}
