import type { Expense } from '../../model/Expense';

/** The vehicle that an expense was made for. */
export const nameOfVehicle = ({ vehicle }: Expense): string =>
  vehicle?.toStringDescriptionOrLicensePlate() ?? 'כל הרכבים';
