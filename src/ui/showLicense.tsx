/*
 * Turns one licence record into pairs of label and value, and shows them as a definition list in a
 * panel made anew for each call.
 */
import type { License } from '../model/License';
import { create } from '../platform/ui/Component';
import { Panel } from '../platform/ui/Panel';
import './showLicense.css';

/** Tells what a licence category asks of those who want it. */
export function showLicense(license: License | undefined): void {
  // A lookup that found nothing may be passed on as it is; no panel opens then.
  if (!license) return;
  // The rows appear in this order. The tuple type keeps each label a string, where inference would
  // mix it with the numeric ages.
  const lines: [string, string | number][] = [
    ['דרגה', license.name],
    ['סוג רשיון', license.description],
    ['גיל מינימלי למבחן עיוני', license.minAgeTheoreticalTest],
    ['גיל מינימלי למבחן מעשי', license.minAgePracticalTest],
    ['גיל מינימלי ללימוד', license.minAgeLearning],
    ['גיל מינימלי לקבלת רשיון', license.minAgeForLicense],
    ['מס. שיעורים מינימלי', license.minAmountLessons],
    ['תנאים לקבלת הרשיון', license.remarks],
  ];
  create(Panel, {
    title: 'תאור רשיון',
    width: 'min(25rem, 88vw)',
    children: (
      <dl class="license-details">
        {lines.map(([label, value]) => (
          <div>
            <dt>{label}: </dt>
            <dd>{value}</dd>
          </div>
        ))}
      </dl>
    ),
  }).show();
}
