/*
 * Stores a setting as three texts: key, value and type.
 */
import { text } from '../data/fields';
import { record } from '../data/Model';

export class SystemSetting extends record('SystemSetting', 'systemSettings', {
  key: text(),
  value: text(),
  type: text(),
}) {}
