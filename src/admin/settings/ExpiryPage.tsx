/*
 * Draws two groups of spinners from one table of documents, first the validity in months and then
 * the warning time in days. Since every spinner is named after a setting, filling and storing are
 * left to SettingsPage.
 */
import type { UserSettingKey } from '../../core/userSettings';
import { FieldSet, SpinnerField } from '../../platform/ui';
import { SettingsPage } from './SettingsPage';

/**
 * One row feeds both groups: the first gives theoryValidityInMonths to the upper one and
 * notifyTheoryExpiredInDays to the lower one under the same label. A new document needs just a row
 * here.
 */
const documents: readonly [label: string, validity: UserSettingKey, warning: UserSettingKey][] = [
  ['תאוריה', 'theoryValidityInMonths', 'notifyTheoryExpiredInDays'],
  ['משרד רישוי', 'dmvValidityInMonths', 'notifyDmvExpiredInDays'],
  ['בדיקה רפואית', 'physicalValidityInMonths', 'notifyPhysicalExpiredInDays'],
  ['בדיקת עיניים', 'eyeValidityInMonths', 'notifyEyeExpiredInDays'],
  ['תעודת יושר', 'honestyValidityInMonths', 'notifyHonestyExpiredInDays'],
  ['מכון רפואי', 'medicalValidityInMonths', 'notifyMedicalExpiredInDays'],
  ['קורס עיוני', 'teoreticalCourseValidityInMonths', 'notifyTeoreticalCourseExpiredInDays'],
];

/**
 * The name is what links the spinner to its setting; the range of 0 to 1000 applies to months and
 * days alike.
 */
const spinner = (label: string, name: UserSettingKey) => (
  <SpinnerField name={name} label={label} minValue={0} maxValue={1000} />
);

/** How long a student's documents hold, and how early the teacher hears of their end. */
export class ExpiryPage extends SettingsPage {
  static override readonly tag: string = 'expiry-page';

  protected override makeFields() {
    return [
      <FieldSet title="תוקף" instructions="יש להזין את התוקף במספר חודשים">
        {documents.map(([label, validity]) => spinner(label, validity))}
      </FieldSet>,
      <FieldSet title="זמני התרעה" instructions="יש להזין את זמני ההתרעה במספר ימים">
        {documents.map(([label, , warning]) => spinner(label, warning))}
      </FieldSet>,
    ];
  }
}
