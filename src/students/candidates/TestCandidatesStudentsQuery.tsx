/*
 * Lists the students who may take a driving test on a chosen day, narrowed by vehicles and
 * agreements. `#open` first builds the two selection buttons and then loads; a new selection or
 * date leads back to `#load`, which empties the list and asks again. A tap on a card sends the
 * student's id out both as an event of this screen and as a controller event.
 */
import { controllerEvents } from '../../core/events/controllerEvents';
import type { TestCandidate } from '../../database/figures/testCandidates';
import { studentsManager } from '../../managers/StudentsManager';
import { vehiclesManager } from '../../managers/VehiclesManager';
import type { Agreement } from '../../model/Agreement';
import type { Vehicle } from '../../model/Vehicle';
import { addDays } from '../../platform/DateUtils';
import { Button, chooseDateTime, create, DockedBar, RowList } from '../../platform/ui';
import { Screen, type ScreenEvents } from '../../ui/Screen';
import { SelectionButton } from '../../ui/SelectionButton';
import { agreements, vehicles } from '../../ui/selections';
import { CandidateCard } from './CandidateCard';
import './TestCandidatesStudentsQuery.css';

/** The students who may be put up for a driving test on a day. A tap chooses one, where someone has asked for that. */
export class TestCandidatesStudentsQuery extends Screen {
  static override readonly tag: string = 'test-candidates-students-query';
  declare readonly events: ScreenEvents & { studentSelected: [studentId: number] };

  date = new Date();
  /** 0 for all. */
  licenseCategory = 0;

  /**
   * Number of the newest question put by `#load`; an answer to a lower number is dropped.
   */
  #latest = 0;
  /**
   * Both buttons are created in `#open`, since they need their records first. Nothing may read
   * them before that has succeeded.
   */
  #vehicles!: SelectionButton<Vehicle>;
  #agreements!: SelectionButton<Agreement>;
  readonly #cards = create(RowList<TestCandidate, CandidateCard>, {
    ariaLabel: 'מועמדים',
    makeRow: () => create(CandidateCard),
    // The card's number comes from its place in the current list: the first candidate has index 0
    // and shows 1.
    fillRow: (card, candidate) => card.present(candidate, this.#cards.items.indexOf(candidate) + 1),
    onItemtap: ({ studentId }) => {
      this.emit('studentSelected', studentId);
      this.fire(new controllerEvents.StudentSelected({ studentId }));
    },
  });

  protected override build(): void {
    this.title = 'מועמדים לטסט';
    this.date = addDays(this.date, 0);
  }

  protected override initialize(): void {
    void this.#open();
  }

  async #open(): Promise<void> {
    const isOpened = await this.run(async () => {
      const onSelect = () => void this.#load();
      const { records } = await agreements.load();
      this.#agreements = create(SelectionButton<Agreement>, { selection: agreements, records, onSelect });
      // The user picks among active vehicles, though as long as no choice is made the list also
      // covers students whose vehicle is out of use.
      this.#vehicles = create(SelectionButton<Vehicle>, {
        selection: vehicles,
        records: vehiclesManager.getActiveVehicles().records,
        onSelect,
      });
    });
    // After a failed opening the buttons don't exist, and `#load` would break on reading their
    // ids.
    if (!isOpened) return this.close();
    this.append(
      <DockedBar edge="top">
        {this.#vehicles}
        {this.#agreements}
        <Button icon="calendar" ariaLabel="תאריך" onTap={(button: Button) => void this.#chooseDate(button)} />
      </DockedBar>,
      this.#cards,
    );
    await this.#load();
  }

  async #chooseDate(button: Button): Promise<void> {
    const date = await chooseDateTime({ isTimePicker: false, selectedDateTime: this.date }, button);
    // Leaving the picker without a date keeps the old day and the list as it is.
    if (!date) return;
    this.date = date;
    await this.#load();
  }

  /** Answers may overtake each other; the last question counts. */
  async #load(): Promise<void> {
    // If question 1 is still out when question 2 is put, `#latest` is 2 and the answer to 1 fails
    // the comparison below, whenever it arrives.
    const question = ++this.#latest;
    // Cleared so that the emptied list doesn't claim there are no candidates while the answer is
    // still awaited.
    this.#cards.emptyText = '';
    this.#cards.records = [];
    const load = async () => {
      const { date, licenseCategory } = this;
      const [vehicleIds, agreementIds] = [this.#vehicles.ids, this.#agreements.ids];
      const found = await studentsManager.loadTestCandidatesStudents(date, licenseCategory, vehicleIds, agreementIds);
      // Checked after the wait, because by then a newer question may have been put or the screen
      // closed.
      if (question !== this.#latest || this.isDestroyed) return;
      this.#cards.emptyText = 'אין תלמידים מועמדים לטסט';
      this.#cards.records = found;
    };
    // Without a mask the filters stay usable during a load, which is why answers can overtake each
    // other.
    await this.run(load, { mask: false });
  }
}
