/*
 * Shows until when the insurances and the licence of the chosen vehicles hold. `prepare` has to
 * finish first, since it creates the selection whose ids `load` filters by; `present` then
 * replaces the blocks and leaves the bar above them alone.
 */
import { vehiclesManager } from '../managers/VehiclesManager';
import type { Vehicle } from '../model/Vehicle';
import { addDays, countDays, fromSeconds, today } from '../platform/DateUtils';
import { formatDate } from '../platform/formatDate';
import { FieldSet, Form } from '../platform/ui';
import type { SelectionButton } from '../ui/SelectionButton';
import { vehicles } from '../ui/selections';
import { QueryScreen } from './QueryScreen';
import './vehicles.css';

/**
 * Keeps the rest of the shared selection but offers active vehicles only, the same source that
 * `load` reads.
 */
const activeVehicles = { ...vehicles, load: async () => vehiclesManager.getActiveVehicles() };

/** Until when something holds. Within the time of its warning, the days left or gone are counted. */
function Expiry({ caption, until, warning }: { caption: string; until: number; warning: number }) {
  // 0 stands for a date not entered; without this it would show as a day in 1970.
  if (!until) return <p>{`${caption}לא הוזן`}</p>;
  const day = fromSeconds(until);
  const days = countDays(today(), day);
  // On the last day itself `days` is 0, which doesn't count as expired yet.
  const isExpired = days < 0;
  // With a warning of 30, the count appears from 29 days left; at exactly 30 the two dates are
  // equal and nothing is added.
  const isNear = addDays(day, -warning) < today();
  // `days` is negative once expired, so -3 is shown as 3 with the word for days gone.
  const rest = isNear ? `, ${isExpired ? 'חלפו' : 'נותרו'} ${Math.abs(days)} ימים` : '';
  return <p class={isExpired ? 'expired' : ''}>{`${caption}${formatDate(day, 'j/n/y')}${rest}`}</p>;
}

/** Until when the insurances and the licence of each vehicle in use hold. */
export class ExpiryDatesForVehicleQuery extends QueryScreen<readonly Vehicle[]> {
  static override readonly tag: string = 'expiry-dates-for-vehicle-query';

  #vehicles!: SelectionButton<Vehicle>;
  readonly #blocks = (<div class="expiry-dates" />) as HTMLElement;

  protected override build(): void {
    this.title = 'רכבים - תאריכי פגי תוקף';
  }

  protected override async prepare(): Promise<void> {
    this.#vehicles = await this.offer(activeVehicles, 'expiryDatesForVehicleVehiclesFilter');
    this.append(
      <Form>
        <div class="query-bar">{this.#vehicles}</div>
        {this.#blocks}
      </Form>,
    );
  }

  protected override async load() {
    // Read anew at each question, so changed vehicles show up. The order is the manager's, not
    // that of the choice.
    return [...vehiclesManager.getActiveVehicles()].filter(({ id }) => this.#vehicles.ids.includes(id));
  }

  protected override present(chosen: readonly Vehicle[]): void {
    this.#blocks.replaceChildren(
      ...chosen.map((vehicle) => (
        <FieldSet title={vehicle.toStringDescriptionOrLicensePlate()}>
          <Expiry
            caption="ביטוח חובה עד: "
            until={vehicle.mandatoryInsuranceExpiry}
            warning={vehicle.warningMandatoryExpired}
          />
          <Expiry
            caption="ביטוח מקיף עד: "
            until={vehicle.comprehensiveInsuranceExpiry}
            warning={vehicle.warningComprehensiveExpired}
          />
          <Expiry caption="רישיון רכב עד: " until={vehicle.licenseExpiry} warning={vehicle.warningLicenseExpired} />
        </FieldSet>
      )),
    );
  }
}
