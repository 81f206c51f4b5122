/*
 * Describes a school vehicle with its expiry dates and warning marks, and words it for display.
 * The description is optional, and the texts fall back on the formatted plate when it is empty.
 */
import { belongsTo, hasMany } from '../data/associations';
import { int, text } from '../data/fields';
import { record } from '../data/Model';
import type { RecordStore } from '../platform/RecordStore';
import { License } from './License';
import { VehicleBranch } from './VehicleBranch';

export class Vehicle extends record('Vehicle', 'vehicles', {
  licensePlate: int(),
  licenseId: int(),
  mandatoryInsuranceExpiry: int(),
  warningMandatoryExpired: int(),
  description: text(),
  comprehensiveInsuranceExpiry: int(),
  warningComprehensiveExpired: int(),
  licenseExpiry: int(),
  warningLicenseExpired: int(),
  active: int(1),
  isDeleted: int(),
  mustEnterMileage: int(1),
  internalTestDuration: int(30),
}) {
  static readonly associations = {
    license: belongsTo(() => License, 'licenseId', { dataName: 'license' }),
    vehicleBranch: hasMany(() => VehicleBranch, 'vehicleId', { property: 'vehicleBranches' }),
  };
  declare license?: License;
  declare vehicleBranches: RecordStore<VehicleBranch>;

  /**
   * Groups exactly seven digits, so 1234567 becomes 12-345-67. A number of another length does not
   * match the pattern and is returned without dashes.
   */
  getFormattedLicensePlate(): string {
    return String(this.licensePlate).replace(/^(\d{2})(\d{3})(\d{2})$/, '$1-$2-$3');
  }

  getFormattedLicensePlateAndDescription(): string {
    // An empty description makes the `&&` yield an empty string, so no empty brackets are added.
    return this.getFormattedLicensePlate() + (this.description && ` (${this.description})`);
  }

  /** What the user calls the vehicle. */
  toStringDescriptionOrLicensePlate(): string {
    return this.description || this.getFormattedLicensePlate();
  }
}
