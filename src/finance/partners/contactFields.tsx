/*
 * Builds two groups of named inputs, one for an address and one for phone numbers, anew on each
 * call, so forms don't share field instances.
 */
import { DigitsField, NumberField, TextField } from '../../platform/ui';

/** Where clients and suppliers are. */
export const addressFields = () => (
  <>
    <TextField name="address" label="כתובת" placeholder="Address" />
    <TextField name="city" label="עיר" placeholder="City" />
    <NumberField name="zipCode" label="מיקוד" placeholder="ZIP code" />
  </>
);

/**
 * A JavaScript number can't keep a leading zero: 050 would become 50.
 */
export const phoneFields = () => (
  <>
    <DigitsField name="cellPhone" label="טלפון נייד" placeholder="Cellphone" />
    <DigitsField name="homePhone" label="טלפון" placeholder="Phone" />
    <DigitsField name="faxPhone" label="פקס" placeholder="Fax" />
  </>
);
