/*
 * Keeps the licences in memory and turns them into options for select fields and pickers. The
 * start-up loads the records and builds the category texts from them; saving a licence reloads the
 * records and then the active vehicles. A category is offered only where a vehicle in use has a
 * licence of it, so the pickers match the category texts against vehicles, either those at hand or
 * ones read from the database.
 */
import type { SelectOption } from '../core/selectOptions';
import { provide } from '../core/services';
import type { License } from '../model/License';
import type { LicensesForRecords } from '../model/services';
import type { Vehicle } from '../model/Vehicle';
import { RecordStore } from '../platform/RecordStore';
import { Manager } from './Manager';
import { vehiclesManager } from './VehiclesManager';

const toOption = ({ id, name }: License): SelectOption => ({ text: name, value: id });

/** Keeps the licence types, and the categories that group them for tests. */
export class LicensesManager extends Manager implements LicensesForRecords {
  readonly #licenses = new RecordStore<License>();
  /** The names of each category's licences, as they were at the start. */
  #categories = new Map<number, string>();

  protected override async prepare(): Promise<void> {
    this.#licenses.setRecords(await this.loadLicenses());
    const categories = Map.groupBy(this.#licenses, ({ licenseCategory }) => licenseCategory);
    // A `Map` keeps insertion order, so sorting by category number here also orders the pickers.
    // Within a category the names run backwards: licences loaded as A, B read `B ,A`.
    this.#categories = new Map(
      [...categories]
        .sort(([a], [b]) => a - b)
        .map(([category, licenses]) => [
          category,
          licenses
            .map(({ name }) => name)
            .reverse()
            .join(' ,'),
        ]),
    );
  }

  loadLicenses(): Promise<RecordStore<License>> {
    return this.db.loadLicensesByConfig({ associations: { vehicle: { optional: true } } });
  }

  getLicenses(): RecordStore<License> {
    return this.#licenses;
  }

  getLicenseById(licenseId: number): License | undefined {
    return this.#licenses.getById(licenseId);
  }

  /**
   * Compares exactly, case included, and takes the first match.
   */
  getLicenseByLicenseName(name: string): License | undefined {
    return this.#licenses.records.find((license) => license.name === name);
  }

  getLicenseNameStringById(licenseId: number): string | undefined {
    return this.getLicenseById(licenseId)?.name;
  }

  async saveLicense(license: License): Promise<License> {
    await license.save();
    // The same store is refilled, so whoever holds it from `getLicenses` sees the new records.
    this.#licenses.setRecords(await this.loadLicenses());
    // The vehicles at hand bring their licences along.
    await vehiclesManager.initActiveVehicles();
    return license;
  }

  getAllLicensesForSelectField(): SelectOption[] {
    return this.#licenses.records.map(toOption);
  }

  getAllLicensesWithDescriptionForSelectField(): SelectOption[] {
    return this.#licenses.records.map(({ id, name, description }) => ({
      text: `${name}     ${description}`,
      value: id,
    }));
  }

  /** The licences outside a category. */
  getLicensesWithFilteredCategoriesForSelectField(category: number): SelectOption[] {
    return this.#licenses.records.filter(({ licenseCategory }) => licenseCategory !== category).map(toOption);
  }

  getLicenseCategoryStringById(category: number): string | undefined {
    return this.#categories.get(category);
  }

  /** The categories in which the school has a vehicle in use. */
  getLicenseCategoriesForPicker(): SelectOption[] {
    // Goes by the vehicles in memory, so `vehiclesManager` must have loaded them before.
    return this.#categoriesOf(vehiclesManager.getActiveVehicles());
  }

  /**
   * Asks the database instead, and loads the licence with each vehicle because the category is
   * read from it.
   */
  async loadLicenseCategoriesForPicker(): Promise<SelectOption[]> {
    return this.#categoriesOf(
      await vehiclesManager.loadVehiclesByConfig({
        associations: { license: {} },
        fields: { conditions: { active: { equals: 1 } } },
      }),
    );
  }

  #categoriesOf(vehicles: Iterable<Vehicle>): SelectOption[] {
    // A vehicle without a licence adds `undefined`, which matches no category number.
    const used = new Set([...vehicles].map(({ license }) => license?.licenseCategory));
    return [...this.#categories].filter(([value]) => used.has(value)).map(([value, text]) => ({ text, value }));
  }
}

export const licensesManager = provide('LicensesManager', new LicensesManager());
