import type { Model } from './Model';

/** One rule that a record's class states for one of its fields. */
export interface Validation {
  readonly field: string;
  readonly message: string;
  isValid(value: unknown): boolean;
}

export interface ValidationFailure {
  field: string;
  message: string;
}

const isPresent = (value: unknown) => value !== undefined && value !== null && value !== '';

export const presence = (field: string, message = 'חסר ערך'): Validation => ({ field, message, isValid: isPresent });

/** A flag: 0 or 1. */
export const flag = (field: string, message = 'הערך חייב להיות 0 או 1'): Validation => ({
  field,
  message,
  isValid: (value) => value === 0 || value === 1,
});

export const positive = (field: string, message: string): Validation => ({
  field,
  message,
  isValid: (value) => Number(value) > 0,
});

/** A share of the whole, from 0 to 1. */
export const percentage = (field: string, message = 'האחוז חייב להיות בין 0% ל-100%'): Validation => ({
  field,
  message,
  isValid: (value) => isPresent(value) && Number(value) >= 0 && Number(value) <= 1,
});

/** What is wrong with a record, in the order of its class's `validations`; nothing when it may be saved. */
export function validate(record: Model): ValidationFailure[] {
  const { validations = [] } = record.modelClass as { validations?: readonly Validation[] };
  return validations
    .filter(({ field, isValid }) => !isValid(record.get(field)))
    .map(({ field, message }) => ({ field, message }));
}
