/*
 * Lists the school's vehicles by plate and description and offers to delete, suspend or edit each.
 * Loading sets no condition, so vehicles out of use come along too, and isActive tells the two
 * kinds apart. Editing and adding go through edit with a request event, suspending fires its own
 * event, and deleting relies on the checks given in deletion.
 */
import { controllerEvents } from '../../core/events/controllerEvents';
import { vehiclesManager } from '../../managers/VehiclesManager';
import type { Vehicle } from '../../model/Vehicle';
import { ListScreen } from '../../ui/ListScreen';
import './VehiclesList.css';

const { VehicleCreationRequested, VehicleEditRequested, VehicleVacationsRequested } = controllerEvents;

/** Seven digits as 12-345-67, others in threes from the end. */
function formatPlate({ licensePlate }: Vehicle): string {
  const digits = String(licensePlate);
  // The second pattern puts a hyphen wherever a multiple of three digits is left, so 12345678
  // becomes 12-345-678. The \B keeps one from landing in front: 123456 gives 123-456.
  return digits.length === 7 ? digits.replace(/(..)(...)(..)/, '$1-$2-$3') : digits.replace(/\B(?=(\d{3})+$)/g, '-');
}

export class VehiclesList extends ListScreen<Vehicle> {
  static override readonly tag: string = 'vehicles-list';

  protected override readonly columns = [
    { title: 'מספר', width: '50%', field: 'licensePlate', renderer: formatPlate, class: 'plate' },
    { title: 'תאור', width: '50%', field: 'description' },
  ] as const;

  protected override build(): void {
    this.title = 'רכבים';
    this.addButtonVisible = true;
    super.build();
  }

  protected override load() {
    return vehiclesManager.loadVehiclesByConfig();
  }

  protected override isActive({ active }: Vehicle) {
    return active === 1;
  }

  protected override actions(vehicle: Vehicle) {
    const { id: vehicleId } = vehicle;
    return [
      { text: 'מחק', icon: 'Delete', tap: () => this.delete(vehicle) },
      { text: 'השבת', icon: 'Cancel-2', tap: () => this.fire(new VehicleVacationsRequested({ vehicleId })) },
      { text: 'ערוך', icon: 'Pencil', tap: () => this.edit(new VehicleEditRequested({ vehicleId })) },
    ];
  }

  protected override addItem() {
    return this.edit(new VehicleCreationRequested());
  }

  protected override deletion() {
    return {
      refusal: 'לא ניתן למחוק רכב זה',
      // Asked with the vehicle's id; a vehicle in use is kept and the refusal is shown instead.
      isInUse: (id: number) => vehiclesManager.isInUse(id),
      delete: (id: number) => vehiclesManager.deletingVehicle(id),
    };
  }
}
