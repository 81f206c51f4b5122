/*
 * Lets the user enter a vehicle's odometer readings for one day and stores them together. A change
 * of vehicle or day leads through #turn, which guards unsaved entries, to #load, which replaces
 * the rides, their rows and the summary. Rows write into their rides and report back; whether
 * something is unsaved is found by comparing the rides with the text kept at the last load.
 * Confirming checks the readings, asks about odd ones, saves, and loads again.
 */
import { settingsManager } from '../../managers/SettingsManager';
import { vehiclesManager } from '../../managers/VehiclesManager';
import { VehicleMileageEntry } from '../../model/VehicleMileageEntry';
import { fromSeconds, isSameDay, today, toSeconds } from '../../platform/DateUtils';
import { formatDate } from '../../platform/formatDate';
import { create, DateTimePickerField, FieldSet, Form, findField, NumberField, SelectField } from '../../platform/ui';
import { alert, confirm } from '../../platform/ui/messageBox';
import { insists } from '../../ui/insists';
import { refuse } from '../../ui/refuse';
import { Screen } from '../../ui/Screen';
import { contentsOf } from '../contentsOf';
import { checkReadings, type Finding } from './checkReadings';
import { DaySummary } from './DaySummary';
import { MileageRow } from './MileageRow';
import './DailyMileage.css';

const WEEKDAY_AND_DATE = 'l, d-m-Y';
/** More kilometres than a vehicle drives unnoticed since its last ride. */
const ALLOWED_GAP = 500;

/**
 * A comment doesn't count as a reading: a ride with nothing but a comment is empty, yet not
 * untouched.
 */
const isEmpty = ({ startKm, endKm }: VehicleMileageEntry) => !startKm && !endKm;
/** A ride that was offered, and that nobody has made anything of. */
const isUntouched = (ride: VehicleMileageEntry) => ride.phantom && isEmpty(ride) && !ride.comment;

/** The rides of one vehicle on one day, read off its odometer. */
export class DailyMileage extends Screen {
  static override readonly tag: string = 'daily-mileage';

  readonly #vehicle = create(SelectField<number>, {
    label: 'רכב',
    options: vehiclesManager.getFormattedVehiclesIdPickerData(),
  });
  readonly #day = create(DateTimePickerField, {
    name: 'dailyMileageDatePicker',
    label: 'יום',
    dateFormat: WEEKDAY_AND_DATE,
    value: today(),
  });
  readonly #last = (<p class="mileage-last" />) as HTMLElement;
  readonly #unsaved = (<p class="mileage-unsaved" role="status" />) as HTMLElement;
  readonly #rows = (<div />) as HTMLElement;
  readonly #summary = (<div />) as HTMLElement;

  /** What the rows belong to; the pickers may be ahead of it. */
  #shown = { vehicleId: 0, day: today() };
  /** The day's rides in their order, those too that a save will delete. */
  #rides: VehicleMileageEntry[] = [];
  /**
   * The rides as contentsOf gave them at the last load, the yardstick for #isUnsaved.
   */
  #stored = '';
  /**
   * The larger reading of the vehicle's previous entry; 0 if there is none, which also switches
   * off the check for a gap.
   */
  #lastKm = 0;
  #today = today();

  /**
   * What a save gets: rides marked as deleted are included, the blank ride that was merely offered
   * is not.
   */
  get #changes(): VehicleMileageEntry[] {
    return this.#rides.filter((ride) => !isUntouched(ride));
  }
  get #isUnsaved(): boolean {
    return contentsOf(this.#changes) !== this.#stored;
  }

  #tellUnsaved(): void {
    this.#unsaved.textContent = this.#isUnsaved ? 'שים לב, יש שינויים שלא נשמרו' : '';
  }

  /**
   * The pickers have already changed when this runs. If the user keeps the entries, both go back
   * to what the rows belong to, silently, as a change event would lead here again.
   */
  async #turn(): Promise<void> {
    const title = 'האם לבטל את השינויים?';
    const message = 'יש לשמור את השינויים לפני מעבר ליום או תאריך אחר. לחץ "לא" לחזרה למסך';
    if (this.#isUnsaved && !(await confirm(title, message))) {
      this.#vehicle.setValue(this.#shown.vehicleId, { silent: true });
      this.#day.setValue(this.#shown.day, { silent: true });
    } else await this.run(() => this.#load());
  }

  async #load(): Promise<void> {
    const vehicleId = this.#vehicle.value ?? 0;
    const day = this.#day.value ?? today();
    const conditions = { vehicleId: { equals: vehicleId }, date: { equals: day } };
    // Nothing on the screen is touched until all five answers are there, so a failing query leaves
    // the former day and its rides in place.
    const [internalTests, tests, lessonMinutes, last, rides] = await Promise.all([
      vehiclesManager.getNumberOfInternalTestsInDayForVehicle(vehicleId, day),
      vehiclesManager.getNumberOfExternalTestsInDayForVehicle(vehicleId, day),
      vehiclesManager.getNumberOfLessonMinutesInDayForVehicle(vehicleId, day),
      vehiclesManager.loadLastMileageByVehicleId(day, vehicleId),
      vehiclesManager.loadVehicleMileageEntriesByConfig({ fields: { conditions } }),
    ]);
    this.#shown = { vehicleId, day };
    this.#showLast(last.first());
    this.#rides = [...rides];
    // Must come before #addRide: a blank ride in this text would make an empty day look changed,
    // since #changes leaves it out.
    this.#stored = contentsOf(this.#rides);
    for (const row of this.all(MileageRow)) row.destroy();
    for (const ride of rides) this.#show(ride);
    if (!this.#rides.length) this.#addRide();
    this.#tellUnsaved();
    const done = { rides: this.#rides, internalTests, tests, lessonMinutes };
    this.#summary.replaceChildren(<DaySummary {...done} />);
  }

  #showLast(last: VehicleMileageEntry | undefined): void {
    // The end may be missing: 400 and 480 give 480, but 450 and 0 give 450.
    this.#lastKm = last ? Math.max(last.startKm, last.endKm) : 0;
    const date = last && <time>{formatDate(fromSeconds(last.date), WEEKDAY_AND_DATE)}</time>;
    this.#last.replaceChildren(
      ...(date ? [`ק"מ קודם שהוזן : ${last.startKm} בתאריך: `, date] : ['לא הוזנו רשומות מד-אוץ לרכב']),
    );
  }

  /**
   * Only the day's first ride gets the previous reading as a hint, so the ride has to be in #rides
   * before its row is made.
   */
  #show(ride: VehicleMileageEntry): MileageRow {
    const row = create(MileageRow, {
      ride,
      lastKm: ride === this.#rides[0] ? this.#lastKm : 0,
      onChange: () => this.#tellUnsaved(),
      onRemove: () => void this.run(() => this.#remove(row), { mask: false }),
    });
    this.#rows.append(row);
    return row;
  }

  #addRide(): MileageRow {
    // Taken from #shown and not from the pickers, which may already stand on another day.
    const { vehicleId, day } = this.#shown;
    const ride = new VehicleMileageEntry({ vehicleId, date: toSeconds(day) });
    this.#rides.push(ride);
    return this.#show(ride);
  }

  async #remove(row: MileageRow): Promise<void> {
    const message = 'מחיקת הרשומה תתבצע סופית בלחיצה על כפתור האישור בראש הדף';
    if (!(await confirm('האם אתה בטוח?', message))) return;
    const { ride } = row;
    // A phantom ride is simply dropped. Any other stays in #rides with its mark, or the save would
    // never hear of the deletion.
    if (ride.phantom) this.#rides = this.#rides.filter((one) => one !== ride);
    else ride.isDeleted = 1;
    row.destroy();
    this.#tellUnsaved();
  }

  /** Enter leads from reading to reading, and behind the last one to a further ride. */
  #goOn(event: KeyboardEvent): void {
    if (event.key !== 'Enter' || !(event.target instanceof HTMLInputElement)) return;
    event.preventDefault();
    // Hidden inputs are skipped, such as the comment of a work ride; focus can't go there.
    const inputs = [...this.#rows.querySelectorAll('input')].filter((input) => input.checkVisibility());
    const next = inputs[inputs.indexOf(event.target) + 1];
    if (next) next.focus();
    else void this.run(() => this.addItem(), { mask: false });
  }

  protected override build(): void {
    this.title = 'מד-אוץ';
    this.confirmButtonVisible = true;
    this.addButtonVisible = true;
    const usual = settingsManager.getUserSetting('defaultVehicleIdForSpeedometerView');
    // The preferred vehicle may be gone; then the picker stays without a choice and #load asks for
    // id 0.
    if (vehiclesManager.getVehicleById(usual)) this.#vehicle.value = usual;
    this.append(
      <Form>
        <FieldSet>
          {this.#vehicle}
          {this.#day}
        </FieldSet>
        {this.#last}
        {this.#unsaved}
        <h2 class="mileage-heading">רישומי מד-אוץ יומיים</h2>
        {this.#rows}
        <FieldSet title="סיכום יומי">{this.#summary}</FieldSet>
      </Form>,
    );
  }

  protected override initialize(): void {
    super.initialize();
    for (const picker of [this.#vehicle, this.#day]) {
      picker.on('change', () => void this.run(() => this.#turn(), { mask: false }));
    }
    // Listens on the container, so rows added later are covered as well.
    this.#rows.addEventListener('keydown', (event) => this.#goOn(event));
    void this.run(() => this.#load());
    this.whenBack(() => this.#followToday());
  }

  /** Left open over night, it asks for the new day's readings. */
  #followToday(): void {
    const left = this.#today;
    this.#today = today();
    // Moves on only if the date has changed, the rows show the day that was today until now, and
    // nothing is unsaved. Someone looking at an older day stays there.
    if (isSameDay(left, this.#today) || !isSameDay(left, this.#shown.day) || this.#isUnsaved) return;
    // Not silent: the change event is what makes #turn load the new day.
    this.#day.value = this.#today;
  }

  override get holdsWork(): boolean {
    return this.#isUnsaved;
  }

  /** Vehicles may have come since it was opened. */
  override askedAgain(): void {
    this.#vehicle.options = vehiclesManager.getFormattedVehiclesIdPickerData();
  }

  protected override async addItem(): Promise<void> {
    // Allows one blank ride at a time; a blank one that is marked as deleted doesn't count.
    if (this.#rides.some((ride) => !ride.isDeleted && isEmpty(ride))) return alert('שגיאה', 'כבר קיימת רשומה ריקה');
    const row = this.#addRide();
    this.#tellUnsaved();
    row.get(NumberField, 'startKm').focus();
  }

  /**
   * A row is sure to be found: the ride comes from those not deleted, and a row goes only when its
   * ride is removed.
   */
  #refuse({ ride, reading, message }: Finding): Promise<void> {
    const row = this.all(MileageRow).find((one) => one.ride === ride)!;
    return refuse(this, { message, field: findField(row, reading) });
  }

  /** Whether the user means readings that are possible, but odd. */
  async #insists(rides: readonly VehicleMileageEntry[], warning: Finding | undefined): Promise<boolean> {
    if (warning && !(await insists(warning.message, ['חזור', 'המשך']))) return false;
    // Each start is measured against the previous entry, not against the ride before it. After
    // 480, a start of 980 is 500 away and passes; 981 brings the question.
    const isFar = this.#lastKm > 0 && rides.some(({ startKm }) => startKm - this.#lastKm > ALLOWED_GAP);
    const question = 'קיים פער של מעל 500 ק"מ מהרשומה האחרונה לרכב. לחץ "כן" להמשך או "לא" לביטול';
    // A day that is already stored as shown isn't questioned again.
    return !isFar || !this.#isUnsaved || confirm('התרעת פער ק"מ', question);
  }

  /**
   * Handles the screen's confirm button; the bare confirm in other methods is the message box. An
   * error stops the save, a warning or a wide gap needs the user's consent.
   */
  protected override async confirm(): Promise<void> {
    // Removed rides aren't checked, so a wrong reading in one can't block the save.
    const rides = this.#rides.filter(({ isDeleted }) => !isDeleted);
    const { error, warning } = checkReadings(rides, this.#lastKm);
    if (error) return this.#refuse(error);
    if (!(await this.#insists(rides, warning))) return;
    await this.run(async () => {
      await vehiclesManager.saveDailyMileageEntries(this.#changes);
      // Loading again renews #stored and the summary; without it the saved entries would still
      // count as unsaved.
      await this.#load();
    });
  }
}
