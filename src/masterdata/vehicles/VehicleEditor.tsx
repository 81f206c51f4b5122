/*
 * Lets the user create or edit a vehicle: plate, licence, three expiry dates with reminders, and a
 * few switches. The fields carry the starting values of a new vehicle, while load supplies either
 * the stored vehicle or an empty one. Saving goes through vehiclesManager, after which completion
 * names the event and conclude may go on to give the vehicle to teachers who have none.
 */
import { controllerEvents } from '../../core/events/controllerEvents';
import type { NumberSettingKey } from '../../core/userSettings';
import { licensesManager } from '../../managers/LicensesManager';
import { settingsManager } from '../../managers/SettingsManager';
import { vehiclesManager } from '../../managers/VehiclesManager';
import { Vehicle } from '../../model/Vehicle';
import { today } from '../../platform/DateUtils';
import {
  Button,
  CheckboxField,
  DateTimePickerField,
  FieldSet,
  Form,
  NumberField,
  SelectField,
  SpinnerField,
  TextField,
} from '../../platform/ui';
import { EditorScreen } from '../../ui/EditorScreen';
import { showLicense } from '../../ui/showLicense';
import { assignMissingVehicles } from '../teachers/assignMissingVehicles';

const { VehicleCreated, VehicleEdited } = controllerEvents;

/** A date until which something holds, and how many days ahead the user is reminded. */
function Expiry({ date, label, days, usual }: { date: string; label: string; days: string; usual: NumberSettingKey }) {
  // Both values are starting points: today for the date, and the user's own setting for the number
  // of days. A date left untouched on a new vehicle is therefore stored as today, and a cleared
  // one as 0.
  return (
    <>
      <DateTimePickerField name={date} label={label} value={today()} initialDisplayedValue={today()} />
      <SpinnerField name={days} label="התרעת פג תוקף (בימים)" value={settingsManager.getUserSetting(usual)} />
    </>
  );
}

export class VehicleEditor extends EditorScreen<Vehicle> {
  static override readonly tag: string = 'vehicle-editor';

  protected override build(): void {
    this.title = this.recordId ? 'ערוך רכב' : 'צור רכב';
    // The button inside refers to the field that is still being made here. That works because the
    // callback reads license only on a tap, when the constant has long been assigned. Number turns
    // the field's value into the id the lookup takes.
    const license = (
      <SelectField name="licenseId" label="רשיון" options={licensesManager.getAllLicensesForSelectField()}>
        <Button
          icon="Info"
          look="plain"
          ariaLabel="תאור רשיון"
          onTap={() => showLicense(licensesManager.getLicenseById(Number(license.value)))}
        />
      </SelectField>
    ) as SelectField<number>;
    this.append(
      <Form>
        <FieldSet instructions="אנא הזן את הפרטים לעיל">
          <NumberField name="licensePlate" label="מספר רכב" />
          <TextField name="description" label="תיאור" />
          {license}
          <Expiry
            date="mandatoryInsuranceExpiry"
            label="ביטוח חובה עד"
            days="warningMandatoryExpired"
            usual="vehicleDefaultMandatoryInsuranceReminderInDays"
          />
          <Expiry
            date="comprehensiveInsuranceExpiry"
            label="ביטוח מקיף עד"
            days="warningComprehensiveExpired"
            usual="vehicleDefaultSupplementalInsuranceReminderInDays"
          />
          <Expiry
            date="licenseExpiry"
            label="רשיון רכב עד"
            days="warningLicenseExpired"
            usual="vehicleDefaultPermitReminderInDays"
          />
          <SpinnerField name="internalTestDuration" label="אורך מבחן פנימי" stepValue={5} minValue={0} />
          <CheckboxField name="mustEnterMileage" label="חובת דיווח מד-אוץ" checked />
          <CheckboxField name="active" label="פעיל" checked />
        </FieldSet>
      </Form>,
    );
  }

  protected override load() {
    return this.recordId ? vehiclesManager.loadVehicleByIdAndConfig(this.recordId) : new Vehicle();
  }

  protected override validate() {
    // An empty plate and 0 are both refused. The number of digits is not checked, so 7 and 8
    // digits pass alike.
    return this.get(NumberField, 'licensePlate').value ? undefined : 'מספר לוחית רישוי אינו תקין';
  }

  protected override save(vehicle: Vehicle) {
    return vehiclesManager.saveVehicle(vehicle);
  }

  protected override completion(vehicle: Vehicle, isNew: boolean) {
    const { id: vehicleId } = vehicle;
    // A created vehicle travels whole with its event, while an edited one is announced by id
    // alone.
    return isNew ? new VehicleCreated({ vehicle, vehicleId }) : new VehicleEdited({ vehicleId });
  }

  /** Several teachers may have been waiting for the school's first vehicle. */
  protected override async conclude(vehicle: Vehicle, isNew: boolean) {
    // The inherited conclusion is awaited first, so the assigning starts only after it is done. An
    // edited vehicle never triggers it.
    await super.conclude(vehicle, isNew);
    if (isNew) await assignMissingVehicles();
  }
}
