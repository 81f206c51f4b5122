/*
 * Renders the two form pages of the student editor: identity and contact details, then teaching,
 * billing and messages. Neither page keeps state or stores anything; the editor finds the fields
 * by name, fills them and reads them back. Values given here are presets, many of them from the
 * user's settings, and they remain for a new student because the editor skips filling a phantom
 * record. Renaming a field therefore means changing the editor as well.
 */
import { texts } from '../../core/languages/languages';
import { settingsManager } from '../../managers/SettingsManager';
import { addMonths, today } from '../../platform/DateUtils';
import {
  DateTimePickerField,
  DigitsField,
  EmailField,
  FieldSet,
  Form,
  NumberField,
  RadioField,
  SegmentedButton,
  SelectField,
  TextAreaField,
  TextField,
  ToggleField,
} from '../../platform/ui';
import { PickupPlaceField } from '../../ui/PickupPlaceField';
import { type Addressee, StudentLetters } from '../letters/StudentLetters';

/** Most begin when they are old enough for the driving test. */
const USUAL_AGE_IN_MONTHS = 16 * 12 + 9;

/** Who the student is. */
export function PersonalDetails() {
  const t = texts().editStudent;
  // `StudentEditor` looks up `firstName`, `lastName`, `idNum`, `gender` and `birthDate` by these
  // names; both radio buttons must keep the same one. The birth date is preset 16 * 12 + 9 = 201
  // months back, so 10 March 2026 gives 10 June 2009. That is beyond the 180 months the editor
  // demands, so an untouched preset passes its check. A zip code setting of 0 becomes null, which
  // leaves the field empty instead of showing a zero.
  return (
    <Form>
      <FieldSet title={t.permanentDetails_title}>
        <TextField name="firstName" label={t.firstName_label} />
        <TextField name="lastName" label={t.lastName_label} />
        <DigitsField name="idNum" label={t.idNum_label} />
      </FieldSet>
      <FieldSet>
        <TextAreaField name="comments" label={t.comments_label} />
      </FieldSet>
      <FieldSet title={t.gender_title}>
        <RadioField name="gender" label={t.gender_0_label} />
        <RadioField name="gender" label={t.gender_1_label} />
      </FieldSet>
      <FieldSet>
        <DateTimePickerField
          name="birthDate"
          label={t.birthDate_label}
          dateFormat="j/n/y"
          value={addMonths(today(), -USUAL_AGE_IN_MONTHS)}
          initialDisplayedValue={today()}
        />
        <TextField name="nickName" label={t.nickName_label} />
        <TextField name="address" label={t.address_label} />
        <TextField
          name="city"
          label={t.city_label}
          value={settingsManager.getUserSetting('defaultCityForNewStudentView')}
        />
        <NumberField
          name="zipCode"
          label={t.zipCode_label}
          value={settingsManager.getUserSetting('defaultZipCodeForNewStudentView') || null}
        />
        <DigitsField name="cellPhone" label={t.cellPhone_label} />
        <DigitsField name="homePhone" label={t.homePhone_label} />
        <DigitsField name="workPhone" label={t.workPhone_label} />
        <DigitsField name="faxPhone" label={t.faxPhone_label} />
        <EmailField name="email" label={t.email_label} />
        <TextField name="profession" label={t.profession_label} />
      </FieldSet>
    </Form>
  );
}

function DocumentDate({ name, label }: { name: string; label: string }) {
  // Unlike the birth date this gets no preset value, only a day for the picker to start from, so a
  // document without a date isn't given one by accident.
  return <DateTimePickerField name={name} label={label} dateFormat="j/n/y" initialDisplayedValue={today()} />;
}

/** How the student is taught, billed and written to. */
export function OtherDetails({ addressee }: { addressee: () => Addressee }) {
  const t = texts().editStudent;
  // Bound because it is called below as a bare function and would otherwise lose its `this`.
  const setting = settingsManager.getUserSetting.bind(settingsManager);
  // The names `credit` and `debit` are compared literally in `StudentEditor`, which makes the sign
  // of the balance from them; the amount itself is shown without one. In the select fields the
  // number is the value and the text only its label, so labels may be reworded but numbers must
  // keep their meaning. `addressee` is handed on uncalled: calling it here would freeze the name
  // and address as they were when the form was built.
  return (
    <Form>
      <FieldSet>
        <NumberField name="existingBalance" label={`${t.existingBalance_html}:`} value={0} />
        <SegmentedButton
          name="existingBalanceCredit"
          class="balance-sign"
          pressed="debit"
          options={[
            { name: 'credit', text: t.positiveCredit_text },
            { name: 'debit', text: t.negativeCredit_text },
          ]}
        />
        <ToggleField name="registrationFees" label={t.registrationFees_label} />
        <ToggleField name="glasses" label={t.glasses_label} />
      </FieldSet>
      <FieldSet>
        <ToggleField
          name="sendSmsOnNewLesson"
          label={t.sendSmsOnNewLesson_label}
          value={setting('defaultSendSmsOnNewLesson')}
        />
        <ToggleField
          name="sendSmsOnNewTest"
          label={t.sendSmsOnNewTest_label}
          value={setting('defaultSendSmsOnNewTest')}
        />
        <SelectField
          name="messageType"
          label={t.messageType_label}
          value={setting('defaultMessageType')}
          options={[
            { text: 'sms', value: 1 },
            { text: 'whatsApp', value: 2 },
          ]}
        />
        <SelectField
          name="messageLanguage"
          label={t.messageLanguage_label}
          value={setting('defaultMessageLanguage')}
          options={[
            { text: 'עברית', value: 1 },
            { text: 'ערבית', value: 2 },
            { text: 'רוסית', value: 3 },
          ]}
        />
        <ToggleField name="showHebrewDate" label={t.showHebrewDate_label} value={setting('defaultShowHebrewDate')} />
      </FieldSet>
      <FieldSet>
        <PickupPlaceField />
      </FieldSet>
      <FieldSet>
        <DocumentDate name="honestyDate" label={t.honestyDate_label} />
        <DocumentDate name="medicalDate" label={t.medicalDate_label} />
        <SelectField
          name="obligo"
          label={t.obligo_label}
          options={[
            { text: t.obligo_option1_text, value: 0 },
            { text: t.obligo_option2_text, value: 1 },
            { text: t.obligo_option3_text, value: 2 },
          ]}
        />
        <NumberField name="obligoSum" label={t.obligoSum_label} />
        <ToggleField name="hide" label={t.hide_label} />
        <ToggleField name="coronaVaccine" label={t.coronaVaccine_label} />
      </FieldSet>
      <StudentLetters addressee={addressee} />
    </Form>
  );
}
