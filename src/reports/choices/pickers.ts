/*
 * Builds the teacher and vehicle pickers that the report screens share, each around a selection
 * that says how records are loaded and labelled.
 */
import { vehiclesManager } from '../../managers/VehiclesManager';
import type { Teacher } from '../../model/Teacher';
import type { Vehicle } from '../../model/Vehicle';
import { type Config, create } from '../../platform/ui/Component';
import { SelectionFieldSet } from '../../ui/SelectionFieldSet';
import { teachers, vehicles } from '../../ui/selections';

export const pickTeachers = (config: Config<SelectionFieldSet<Teacher>> = {}) =>
  create(SelectionFieldSet<Teacher>, { selection: teachers, ...config });

/**
 * The config is spread last, so a caller can replace even the selection, as `pickActiveVehicles`
 * does.
 */
export const pickVehicles = (config: Config<SelectionFieldSet<Vehicle>> = {}) =>
  create(SelectionFieldSet<Vehicle>, { selection: vehicles, ...config });

/** A report on vehicles: the user sees of which, and that it takes one. */
export const pickSomeVehicles = () => pickVehicles({ showsSingle: true, refusal: 'יש לבחור רכב' });

export const pickActiveVehicles = () =>
  pickVehicles({
    selection: {
      ...vehicles,
      // Only the loading differs: the labels stay those of `vehicles`, while the query keeps
      // vehicles with `active` equal to 1.
      load: () => vehiclesManager.loadVehiclesByConfig({ fields: { conditions: { active: { equals: 1 } } } }),
    },
    showsSingle: true,
  });
