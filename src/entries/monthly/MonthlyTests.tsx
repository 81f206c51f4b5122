/*
 * Lays out a month's tests as slots in a form, lets more slots be added, and stores the result in
 * one go. Opening loads the standard hours and the month's tests side by side, and each test
 * becomes a slot. The two buttons differ only in how they come to a time; both then ask for
 * licence category and duration and insert a slot. Confirming gathers the places of all slots,
 * hands them to allocateTests in a single call, and fires its events only after that has
 * succeeded.
 */
import { controllerEvents } from '../../core/events/controllerEvents';
import { allocateTests } from '../../managers/allocateTests';
import { testsManager } from '../../managers/TestsManager';
import { Entry } from '../../model/Entry';
import type { StandardTestTime } from '../../model/StandardTestTime';
import { addDays, addMonths } from '../../platform/DateUtils';
import { formatDate } from '../../platform/formatDate';
import { alert, Button, chooseDateTime, chooseOption, create, DockedBar, Form } from '../../platform/ui';
import { Screen } from '../../ui/Screen';
import { chooseLicenseCategory, chooseTestDuration } from '../tests/chooseForTest';
import { TestSlot } from './TestSlot';

const { TestAllocatedPerStudent, TestAllocationsCreated } = controllerEvents;

/**
 * Seats a new slot starts with when its time is picked by hand; a standard hour brings its own
 * number instead.
 */
const USUAL_COUNT = 2;

/** Gives a month's driving tests to students, and makes new ones. Nothing is stored before all of it is confirmed. */
export class MonthlyTests extends Screen {
  static override readonly tag: string = 'monthly-tests';

  /** Any day of the month. */
  date = new Date();
  /**
   * Empty until #open has finished; #chooseStandardTime builds its options from it.
   */
  #hours: readonly StandardTestTime[] = [];
  readonly #slots = create(Form);

  get #firstDay(): Date {
    return new Date(this.date.getFullYear(), this.date.getMonth(), 1);
  }

  protected override build(): void {
    this.title = 'הקצאת טסטים';
    this.confirmButtonVisible = true;
    const add = (choose: (button: Button) => Promise<Time | undefined>) => (button: Button) =>
      void this.run(() => this.#add(() => choose(button)), { mask: false });
    this.append(
      this.#slots,
      <DockedBar edge="bottom">
        <Button text="הוסף שעה סטנדרטית" onTap={add((button) => this.#chooseStandardTime(button))} />
        <Button text="הוסף שעה ידנית" onTap={add((button) => this.#chooseTime(button))} />
      </DockedBar>,
    );
  }

  protected override initialize(): void {
    void this.#open();
  }

  async #open(): Promise<void> {
    const isOpened = await this.run(async () => {
      const [hours, tests] = await Promise.all([testsManager.loadStandardTestHours(), this.#loadTests()]);
      this.#hours = hours.records;
      this.#slots.append(...Array.from(tests, (test) => create(TestSlot, { start: test.getStartDate(), test })));
    });
    // When loading fails, the screen closes instead of standing there without its tests.
    if (!isOpened) await this.close();
  }

  #loadTests() {
    // The upper bound is one millisecond before the next month: for March, the range runs from 1
    // March 00:00 to 31 March 23:59:59.999.
    const [first, next] = [this.#firstDay, addMonths(this.#firstDay, 1)];
    return testsManager.loadEntries({
      fields: { conditions: { isInternal: { equals: 0 } } },
      associations: {
        studentEntry: {
          associations: {
            entry: {
              fields: {
                conditions: {
                  start: { between: [first, new Date(+next - 1)] },
                  status: { not: [Entry.STATUS_CANCELLED] },
                },
                order: { start: 'asc' },
              },
            },
            studentFile: { optional: true, associations: { student: { associations: { person: {} } } } },
          },
        },
      },
    });
  }

  /** The school's test hours on all days of the month. */
  #chooseStandardTime(beside: Button): Promise<Time | undefined> {
    const options = [];
    // The getter makes a new Date at each reading, so stepping the day does not shift the month it
    // is compared with.
    for (let day = this.#firstDay; day.getMonth() === this.#firstDay.getMonth(); day = addDays(day, 1)) {
      for (const { timeInMinutes, numTests: count } of this.#hours.filter((hour) => hour.day === day.getDay())) {
        const start = new Date(day);
        // Minutes above 59 carry over into hours: 450 gives 07:30.
        start.setHours(0, timeInMinutes);
        options.push({ text: formatDate(start, 'l, j F, H:i'), value: { start, count } });
      }
    }
    return chooseOption(options, { beside });
  }

  async #chooseTime(beside: Button): Promise<Time | undefined> {
    const start = await chooseDateTime({ selectedDateTime: this.#firstDay }, beside);
    return start && { start, count: USUAL_COUNT };
  }

  async #add(chooseTime: () => Promise<Time | undefined>): Promise<void> {
    const time = await chooseTime();
    const licenseCategory = time && (await chooseLicenseCategory());
    // Compared with undefined, so that only a dismissed choice ends the questions, not a category
    // whose number is 0.
    const duration = licenseCategory === undefined ? undefined : await chooseTestDuration();
    if (!time || !duration) return;
    const slot = create(TestSlot, { ...time, licenseCategory: licenseCategory!, duration });
    // The first slot that starts later. With slots at 08:00 and 10:00, a new one at 08:00 goes
    // between them; if none is later, null puts it at the end.
    const next = this.all(TestSlot).find(({ start }) => start > time.start);
    this.#slots.insertBefore(slot, next ?? null);
    slot.scrollIntoView({ block: 'center' });
  }

  protected override async confirm(): Promise<void> {
    const obstacles = this.all(TestSlot).flatMap(({ seats }) => seats.flatMap((seat) => seat.obstacle ?? []));
    // The message does not end the confirmation: seats with an obstacle yield no places, and the
    // rest are stored.
    if (obstacles.length) await alert('שגיאה', obstacles.join('\n'));
    const places = this.all(TestSlot).flatMap((slot) => slot.getPlaces());
    let testId: number | undefined;
    const isStored = await this.run(async () => {
      const tests = await allocateTests(places);
      // Set only if the last place carries a student's file; otherwise, as with no places at all,
      // the event for a single student is not fired.
      testId = places.at(-1)?.file && tests.at(-1)?.id;
    });
    if (!isStored) return;
    this.complete(new TestAllocationsCreated());
    if (testId) this.fire(new TestAllocatedPerStudent({ testId }));
  }
}

interface Time {
  start: Date;
  /** How many students are usual. */
  count: number;
}
