/*
 * Ties the shared vacations screen to a single vehicle, whose id is the screen's recordId. Loading
 * filters on that id and make puts it on each new period, so what is added here belongs to the
 * same vehicle when it is loaded again.
 */
import { controllerEvents } from '../../core/events/controllerEvents';
import { vacationsManager } from '../../managers/VacationsManager';
import { VehicleVacation } from '../../model/VehicleVacation';
import type { RecordStore } from '../../platform/RecordStore';
import { VacationsScreen } from './VacationsScreen';

export class VehicleVacations extends VacationsScreen<VehicleVacation> {
  static override readonly tag: string = 'vehicle-vacations';

  protected override build(): void {
    this.title = 'השבתת רכב';
    super.build();
  }

  protected override load(after?: Date) {
    // The date condition is added only when a date is given. It tests the end of the period, so
    // one that began earlier but ends after the date is still loaded.
    const conditions = { vehicleId: { equals: this.recordId }, ...(after && { vacationTo: { larger: after } }) };
    return vacationsManager.loadVehicleVacations({ fields: { conditions, order: { vacationFrom: 'asc' } } });
  }

  protected override make() {
    return new VehicleVacation({ vehicleId: this.recordId });
  }

  protected override save(vacations: RecordStore<VehicleVacation>) {
    return vacationsManager.saveVehicleVacations(vacations);
  }

  protected override completion() {
    return new controllerEvents.VehicleVacationsEdited();
  }
}
