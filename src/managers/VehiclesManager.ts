/*
 * Holds one store of the vehicles in use and answers lookups, counts and picker options from it
 * without a query. Loading fills the store; after that, a vehicle save, a branch link or a
 * deletion made here goes to the database first, and #refresh then reads that one vehicle back
 * into the store. The choice by dialog reads the database instead, so it doesn't depend on the
 * store being loaded. Data events about vehicles are passed on as manager events, and passing them
 * on leaves the store as it is.
 */
import { dataEvents } from '../core/events/dataEvents';
import { getDataForSelectFromStore, type SelectOption } from '../core/selectOptions';
import { provide } from '../core/services';
import type { LoadConfig } from '../data/loadConfig';
import type { License } from '../model/License';
import type { VehiclesForRecords } from '../model/services';
import type { Teacher } from '../model/Teacher';
import { Vehicle } from '../model/Vehicle';
import type { VehicleBranch } from '../model/VehicleBranch';
import { RecordStore } from '../platform/RecordStore';
import { alert } from '../platform/ui/messageBox';
import { chooseFromList } from '../platform/ui/pickers/chooseOption';
import { forwarding } from './forwarding';
import { Manager } from './Manager';
import { patchStore } from './patchStore';

const ACTIVE = { fields: { conditions: { active: { equals: 1 } } } } satisfies LoadConfig<typeof Vehicle>;
/**
 * Serves both the full load and the refresh of a single vehicle, so that a refreshed record has
 * the same associations as its neighbours. The condition on `active` matters to the refresh too: a
 * vehicle just taken out of use is not found with it and so leaves the store.
 */
const CACHED: LoadConfig<typeof Vehicle> = {
  ...ACTIVE,
  associations: { license: { optional: true }, vehicleBranch: { associations: { branch: {} } } },
};

const textOf = (vehicle: Vehicle) => vehicle.toStringDescriptionOrLicensePlate();

/** Keeps the vehicles in use at hand for the calendar and the pickers. */
export class VehiclesManager
  extends forwarding(
    Manager,
    'getNumberOfExternalTestsInDayForVehicle',
    'getNumberOfInternalTestsInDayForVehicle',
    'getNumberOfLessonMinutesInDayForVehicle',
    'getUnreportedWorkMileageVehicleIdForDayByStudentEntryId',
    'getUnreportedWorkMileageVehicleIdsInDoneLessonsForDay',
    'isVehicleOccupied',
    'isVehicleOnVacation',
    'loadDefaultVehicleId',
    'loadLastKmBeforeDateByVehicleId',
    'loadMileageByTimeSpanAndVehiclesIfVehicleInUsedAtDate',
    'loadMonthlyMileageEntries',
    'loadVehicleByIdAndConfig',
    'loadVehicleMileageEntriesByConfig',
    'loadVehiclesByConfig',
    'loadVehiclesByTeacherIdAndConfig',
    'removeDailyMileageEntry',
    'saveDailyMileageEntries',
    'saveDailyMileageEntry',
    'sumMileageByTimeSpanAndVehicles',
  )
  implements VehiclesForRecords
{
  /**
   * Callers get this very object from getActiveVehicles and may keep it, so its contents are
   * changed and the store itself is never replaced.
   */
  readonly #activeVehicles = new RecordStore<Vehicle>();

  protected override async prepare(): Promise<void> {
    const start = performance.now();
    await this.initActiveVehicles();
    this.logger.info(`init vehicles: ${Math.round(performance.now() - start)}`);
    // A manager that is ready already has its listeners. Running this again then only reloads the
    // vehicles; without the check each event would be passed on twice.
    if (this.isReady) return;
    for (const name of ['VehicleDeleted', 'VehicleCreated', 'VehicleChangedActiveState'] as const) {
      this.eventCentral.listen(dataEvents[name], (_, { vehicleId }) => this.fireManagerEvent(name, { vehicleId }));
    }
  }

  /** Those in use that the teacher may drive, as they are stored now. */
  loadActiveVehiclesOfTeacher(teacherId: number): Promise<RecordStore<Vehicle>> {
    // The result is a store of its own, which later saves don't patch. Branches are not asked for
    // here, unlike in CACHED.
    return this.loadVehiclesByTeacherIdAndConfig(teacherId, {
      ...ACTIVE,
      associations: { license: { optional: true } },
    });
  }

  /** Loads all vehicles in use anew; the store stays the same. */
  async initActiveVehicles(): Promise<void> {
    // The old records stay in place until the load has succeeded, so a failed load leaves the
    // store as it was.
    this.#activeVehicles.setRecords(await this.loadVehiclesByConfig(CACHED));
  }

  getActiveVehicles(): RecordStore<Vehicle> {
    return this.#activeVehicles;
  }

  getNumberOfVehicles(): number {
    // Counts the loaded store, so vehicles out of use are not included, whatever the name
    // suggests.
    return this.#activeVehicles.getCount();
  }

  getNumberOfActiveVehicles(): number {
    return this.getNumberOfVehicles();
  }

  countActiveVehicles(): number {
    return this.getNumberOfVehicles();
  }

  /** Nothing for a vehicle that is no longer in use. */
  getVehicleById(vehicleId: number): Vehicle | undefined {
    return this.#activeVehicles.getById(vehicleId);
  }

  getLicenseByVehicleId(vehicleId: number): License | undefined {
    return this.getVehicleById(vehicleId)?.license;
  }

  getVehiclesForPicker(): SelectOption<Vehicle>[] {
    return this.getVehiclesPickerData(this.#activeVehicles);
  }

  getVehiclesPickerData(vehicles: Iterable<Vehicle>): SelectOption<Vehicle>[] {
    // With `true` the options carry the vehicles themselves; without it, as in the method below,
    // they carry ids.
    return getDataForSelectFromStore(vehicles, textOf, true);
  }

  getFormattedVehiclesIdPickerData(): SelectOption[] {
    return getDataForSelectFromStore(this.#activeVehicles, textOf);
  }

  formatLicensePlate(licensePlate: number): string {
    // The vehicle made here only lends its formatting and is never stored.
    return new Vehicle({ licensePlate }).getFormattedLicensePlate();
  }

  async saveVehicle(vehicle: Vehicle): Promise<Vehicle> {
    const saved = await this.db.saveVehicle(vehicle);
    // Has to follow the write, since it reads the vehicle back from the database.
    await this.#refresh(saved.id);
    return saved;
  }

  async saveVehicleBranch(link: VehicleBranch): Promise<void> {
    await this.db.saveVehicleBranch(link);
    await this.#refresh(link.vehicleId);
  }

  async isInUse(vehicleId: number): Promise<boolean> {
    // The query answers a number, and anything above 0 means that the vehicle is in use.
    return (await this.db.ifCanDelete(vehicleId)) > 0;
  }

  async deletingVehicle(vehicleId: number): Promise<void> {
    await this.db.deletingVehicle(vehicleId);
    // The deleted vehicle is no longer found, which takes it out of the store.
    await this.#refresh(vehicleId);
  }

  async #refresh(vehicleId: number): Promise<void> {
    patchStore(this.#activeVehicles, vehicleId, await this.loadVehicleByIdAndConfig(vehicleId, CACHED));
  }

  /** The vehicle's last ride before the date, if any, in a store. */
  loadLastMileageByVehicleId(date: Date, vehicleId: number) {
    return this.db.loadLastMileageByVehicleId(date, vehicleId);
  }

  /** Of the vehicles that the teacher may drive, or of all when none is given; nothing when none was chosen. */
  async promptUserToSelectActiveVehicle(selectedId?: number, teacher?: Teacher): Promise<number | undefined> {
    const vehicles = teacher
      ? await this.db.loadVehiclesByConfigWithPermittedTeacher(teacher, ACTIVE)
      : await this.loadVehiclesByConfig(ACTIVE);
    if (vehicles.getCount()) {
      return chooseFromList(getDataForSelectFromStore(vehicles, textOf), { title: 'בחר רכב', selected: selectedId });
    }
    // Waits until the message is dismissed, so the caller goes on only after the user has seen it.
    await alert('', 'אין רכבים המשוייכים למורה זה');
    return undefined;
  }
}

export const vehiclesManager = provide('VehiclesManager', new VehiclesManager());
